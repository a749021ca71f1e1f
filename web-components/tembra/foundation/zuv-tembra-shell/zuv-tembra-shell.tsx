import { Component, Element, Event, type EventEmitter, Host, Method, Prop, Watch, forceUpdate, h } from '@stencil/core';
import {
  clearBackgroundColorCache,
  createKzrLogger,
  type TembraTheme,
  tembraConfig,
  trackComponentUsage,
} from '../../utils';
import { type ComponentTextTable, createComponentTranslator } from '../texts/component-texts';
import { loadOverrides, loadTable, mergeTables } from './text-tables';
import { applyTheme } from './theme';

const LOADING = 'zuv-theme-loading';
/** Until the date library is requested again, in ms. Each further wait is twice as long. */
const FIRST_WAIT = 1000;
const LONGEST_WAIT = 60_000;

/**
 * Gives all elements of the page, also those outside it, the page's language, texts, dates and theme. Usually wraps the
 * page's content.
 */
@Component({ tag: 'zuv-tembra-shell', styleUrl: 'zuv-tembra-shell.scss', scoped: true })
export class ZuvTembraShell {
  private readonly logger = createKzrLogger('zuv-tembra-shell');
  /** The latest request for texts; the response to an older one is ignored. */
  private request = 0;
  private loaded = false;
  private areDatesWanted = false;
  private nextDatesRequest?: ReturnType<typeof setTimeout>;

  @Element() private host!: HTMLElement;

  /** The host's language tag, such as "fr-CA". */
  @Prop() language?: string;
  /** `brand.background` and `brand.contrast` are the company's colours. */
  @Prop() theme?: TembraTheme;
  /** In the notation of the date library, "L" for the locale's short form. */
  @Prop() dateFormat?: string;
  /** The folder that holds the library's "svg" folder. */
  @Prop() assetPrefix?: string;
  /** The address of the content delivery, from which `zuv-live-code` loads the library. */
  @Prop() contentDeliveryUrl?: string;
  /** Take the component texts from where the library keeps them, whatever `assetBaseUrl` says. */
  @Prop() defaultTranslationPath = false;
  /** The folder that holds the library's "localization" folder. */
  @Prop() assetBaseUrl?: string;
  /** Component texts to use instead of a file. */
  @Prop() languageJson?: ComponentTextTable;
  /** Also load the host's own wording, from the folder "overrides" beside the tables. */
  @Prop() loadOverrides = false;

  /** The language, the texts and the theme are in place. */
  @Event() zuvTembraShellLoaded!: EventEmitter<void>;

  connectedCallback() {
    if (!this.loaded) this.host.classList.add(LOADING);
  }

  /** The elements inside wait for this one, so that their first words are in the right language. */
  async componentWillLoad() {
    document.documentElement.setAttribute('data-useragent', navigator.userAgent);
    this.shareTheme();
    this.shareDateFormat();
    this.shareAssetPrefix();
    this.shareContentDelivery();
    for (const key of ['moment', 'momentLocale'] as const) tembraConfig.whenWanted(key, () => this.startDates());
    await this.shareLanguage();
  }

  componentDidLoad() {
    this.loaded = true;
    this.host.classList.remove(LOADING);
    trackComponentUsage(this.host);
    this.zuvTembraShellLoaded.emit();
  }

  @Watch('theme')
  shareTheme() {
    applyTheme(this.theme);
    clearBackgroundColorCache();
    tembraConfig.set('theme', this.theme);
  }

  @Watch('dateFormat')
  shareDateFormat() {
    tembraConfig.set('dateFormat', this.dateFormat);
  }

  @Watch('assetPrefix')
  shareAssetPrefix() {
    tembraConfig.set('assetPrefix', this.assetPrefix);
  }

  @Watch('contentDeliveryUrl')
  shareContentDelivery() {
    tembraConfig.set('contentDeliveryUrl', this.contentDeliveryUrl);
  }

  @Watch('language')
  @Watch('languageJson')
  @Watch('assetBaseUrl')
  async shareLanguage() {
    const request = ++this.request;
    const { language } = this;
    const [table] = await Promise.all([this.findTexts(), this.areDatesWanted && this.shareDates()]);
    if (request !== this.request) return;
    tembraConfig.set('_t', table && createComponentTranslator(table, language));
    tembraConfig.set('i18nextLocale', language);
    tembraConfig.set('language', language);
    if (this.loaded) this.renderElementsAgain();
  }

  /** Clears the cached background of each element. Call it after the page has changed its colours. */
  @Method()
  async clearElementColorCache(): Promise<void> {
    clearBackgroundColorCache();
  }

  private async findTexts(): Promise<ComponentTextTable | undefined> {
    const base = this.defaultTranslationPath ? undefined : this.assetBaseUrl;
    try {
      const [table, overrides] = await Promise.all([
        this.languageJson ?? loadTable(this.language, base),
        this.loadOverrides ? loadOverrides(this.language, base).catch(this.goWithoutOverrides) : {},
      ]);
      return mergeTables(table, overrides);
    } catch (failure) {
      this.logger.warn('The elements show their English texts.', failure);
      window.addEventListener('online', this.askAgain, { once: true });
      return this.languageJson;
    }
  }

  private askAgain = () => void this.shareLanguage();

  /** A host need not have its own wording in every language. */
  private goWithoutOverrides = (failure: unknown): ComponentTextTable => {
    this.logger.warn(`No wording of the page's own in the language "${this.language}".`, failure);
    return {};
  };

  private startDates() {
    if (this.areDatesWanted) return;
    this.areDatesWanted = true;
    void this.shareDates();
  }

  private async shareDates(wait = FIRST_WAIT): Promise<void> {
    const { language } = this;
    clearTimeout(this.nextDatesRequest);
    try {
      const { moment, setDateLanguage } = await import('./date-library');
      tembraConfig.set('moment', moment);
      const locale = await setDateLanguage(language);
      if (language === this.language) tembraConfig.set('momentLocale', locale);
    } catch (failure) {
      this.logger.warn(`No dates in the language "${language}".`, failure);
      if (language !== this.language) return;
      tembraConfig.set('momentLocale', undefined);
      clearTimeout(this.nextDatesRequest);
      this.nextDatesRequest = setTimeout(() => void this.shareDates(Math.min(2 * wait, LONGEST_WAIT)), wait);
      window.addEventListener('online', this.askForDatesAgain, { once: true });
    }
  }

  private askForDatesAgain = () => void this.shareDates();

  /** Most elements read their texts only when they render. */
  private renderElementsAgain(inside: ParentNode = document) {
    for (const element of inside.querySelectorAll('.hydrated')) {
      if (!element.localName.startsWith('zuv-') || element === this.host) continue;
      forceUpdate(element);
      if (element.shadowRoot) this.renderElementsAgain(element.shadowRoot);
    }
  }

  // No slot: moving the content would load the frames and the routed pages inside it a second time.
  render() {
    return <Host></Host>;
  }
}
