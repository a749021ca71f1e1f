import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  State,
  Watch,
  h,
} from '@stencil/core';
import type { MenuOption } from '../../../choices/zuv-menu-container/menu-option';
import { fitSelectPopover, openedFrom } from '../../../overlays/manager';
import {
  debounce,
  isInsideTag,
  makeUniqueId,
  moveFocusTo,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../../utils';

type Field = HTMLElement & { value?: string | null };

const ANNOUNCEMENT_WAIT = 1500;
/** A list of more rows scrolls. */
const ROWS_IN_SIGHT = 4;
const LEAVING_KEYS = ['Tab', 'Escape', 'ArrowLeft', 'ArrowRight'];

/**
 * Shows suggestions below the input inside it. The page does the searching and sets the results. An element in
 * the slot "custom-content" is shown instead of a list.
 */
@Component({ tag: 'zuv-autocomplete', styleUrl: 'zuv-autocomplete.scss', scoped: true })
export class ZuvAutocomplete {
  private menu?: HTMLZuvMenuElement;
  private popover?: HTMLElement;
  /** Removes the listeners of the open list; undefined while it is closed. */
  private showing?: AbortController;
  /** The focus is in the input or in the list. */
  private focusedIn = false;
  private readonly announce = debounce(() => this.countSuggestions(), ANNOUNCEMENT_WAIT);

  @Element() private host!: HTMLElement;

  /** Shown before a search. */
  @Prop() initialResults: MenuOption[] = [];
  @Prop() searchResults: MenuOption[] = [];
  /** Shows `searchResults` instead of `initialResults`. */
  @Prop() showSearchResults = false;
  /** Opens the popover for the custom content. */
  @Prop() showCustomSearch = false;
  /** The page can add more results, on `zuvInfiniteScroll`. */
  @Prop() hasMore = true;
  @Prop() loading = false;
  /** Shows the results in their groups. */
  @Prop() groupBy = false;
  @Prop() noResultsLabel = '';
  /** "small", "large" or "none". */
  @Prop() fixedHeight = 'small';
  /** Id of the input; by default the first one inside. */
  @Prop() focusableId: string | null = null;
  /** Id of the element below which the list opens. */
  @Prop() inputId?: string;
  /** The element below which the list opens; by default the row of the field. */
  @Prop() triggerElement?: HTMLElement;
  /** Selector of an element whose scrolling closes the list. */
  @Prop() scrollingElement: string | null = null;
  /** Only `present` opens the list. */
  @Prop() manuallyPresent = false;

  @State() private liveRegionContent = '';

  @Event() zuvAutocompleteLoad!: EventEmitter<void>;
  @Event() zuvAutocompletePresented!: EventEmitter<void>;
  @Event() zuvAutocompleteWillDismiss!: EventEmitter<void>;
  @Event() zuvAutocompleteDismissed!: EventEmitter<void>;
  /** The user has chosen a suggestion. */
  @Event() zuvSelect!: EventEmitter<{ value: any }>;
  /** The user has scrolled to the end of the list. */
  @Event() zuvInfiniteScroll!: EventEmitter<void>;
  /** The focus has left both the input and the list. */
  @Event() zuvFocusedOut!: EventEmitter<void>;

  componentDidLoad() {
    trackComponentUsage(this.host);
    const roles = {
      role: 'combobox',
      'aria-autocomplete': 'list',
      'aria-haspopup': 'dialog',
      'aria-expanded': 'false',
    };
    for (const [name, value] of Object.entries(roles)) this.field?.setAttribute(name, value);
    this.zuvAutocompleteLoad.emit();
  }

  disconnectedCallback() {
    this.announce.cancel();
    // Moving the element within the document disconnects it for a moment, too.
    queueMicrotask(() => {
      if (!this.host.isConnected) void this.close();
    });
  }

  /** Opens the list, when there is something to show. */
  @Method()
  async present(): Promise<void> {
    const { field, menu } = this;
    if (this.showing || !menu || !this.hasContent) return;
    const { signal } = (this.showing = new AbortController());
    const anchor = this.triggerElement ?? this.inputId ?? this.host.closest<HTMLElement>('zuv-item') ?? this.host;
    const popover = await menu.present(openedFrom(field ?? this.host), anchor, false, 1);
    if (!popover || signal.aborted) return void (this.showing || popover?.dismiss());
    this.popover = popover;
    popover.id ||= makeUniqueId('suggestions');
    field?.setAttribute('aria-controls', popover.id);
    this.follow(popover, signal);
    popover.querySelector('.zuv-ssi-selected')?.scrollIntoView({ block: 'nearest' });
    this.zuvAutocompletePresented.emit();
    this.announce();
    const count = this.initialResults.length;
    if (count && this.isInChipInput) await popover.querySelector('zuv-menu-container')?.lockSize(count);
  }

  /** Closes the list and puts the focus into the input. */
  @Method()
  async dismiss(): Promise<void> {
    if (this.showing) await this.close(() => this.focusField());
  }

  /** Draws the open list again, after its results have changed in place. */
  @Method()
  async update(): Promise<void> {
    await this.popover?.querySelector('zuv-menu-container')?.update();
    this.followResults();
  }

  private get field(): Field | null {
    const { focusableId: id, host } = this;
    if (!id) return host.querySelector<Field>('zuv-input, input');
    return host.querySelector<Field>(`#${CSS.escape(id)}`) ?? document.getElementById(id);
  }

  private get results() {
    return this.showSearchResults ? this.searchResults : this.initialResults;
  }

  private get shownCount() {
    return this.results.filter(({ hidden }) => !hidden).length;
  }

  private get hasContent() {
    return this.initialResults.length > 0 || this.showSearchResults || this.showCustomSearch;
  }

  private get isInChipInput() {
    return isInsideTag('zuv-chip-input', this.host);
  }

  private isOwn(node: EventTarget | null): boolean {
    return node instanceof Node && [this.host, this.field, this.popover].some(part => part?.contains(node));
  }

  private async focusField() {
    // Set this first: focus that arrives from outside would open the list.
    this.focusedIn = true;
    await moveFocusTo(this.field);
  }

  /** @param meanwhile what happens between the two events */
  private async close(meanwhile?: () => Promise<void>) {
    if (!this.showing) return;
    this.showing.abort();
    this.showing = undefined;
    this.announce.cancel();
    this.liveRegionContent = '';
    this.zuvAutocompleteWillDismiss.emit();
    await Promise.all([meanwhile?.(), this.menu?.dismiss()]);
    this.zuvAutocompleteDismissed.emit();
  }

  private presentByItself() {
    if (!this.manuallyPresent && this.focusedIn) void this.present();
  }

  @Watch('showSearchResults')
  protected followSearch(isOn: boolean) {
    if (isOn) this.presentByItself();
    this.followResults();
  }

  @Watch('showCustomSearch')
  protected followCustomSearch(isOn: boolean) {
    if (isOn) this.presentByItself();
    else void this.dismiss();
  }

  @Watch('initialResults')
  @Watch('searchResults')
  protected followResults() {
    const { showing } = this;
    if (!showing) return;
    this.announce();
    // Runs once all properties of this change have been set and the rows are rendered.
    const settle = () => {
      if (showing.signal.aborted) return;
      if (!this.hasContent) void this.close();
      else if (this.popover) fitSelectPopover(this.popover);
    };
    requestAnimationFrame(() => setTimeout(settle));
  }

  private countSuggestions() {
    const count = this.shownCount;
    const english = count === 1 ? 'There is 1 suggestion' : `There are ${count || 'no'} suggestions`;
    const translate = tembraConfig.get('_t');
    this.liveRegionContent = translateComponentText(translate, 'AUTOCOMPLETE.SUGGESTIONS.message', english, { count });
  }

  private follow(popover: HTMLElement, signal: AbortSignal) {
    const list = popover.querySelector('zuv-menu-container');
    list?.addEventListener('keydown', this.handleListKey, { signal });
    // A tap on a row leaves the focus, and with it a phone's keyboard, where it is.
    list?.addEventListener('mousedown', event => event.preventDefault(), { signal });
    popover.addEventListener('focusout', event => event.relatedTarget && this.handleFocusOut(event), { signal });
    // On a phone, a tap on an empty part of the page doesn't move the focus.
    const closeBeside = ({ target }: Event) => {
      if (!this.isOwn(target) && !this.host.closest('zuv-item')?.contains(target as Node)) void this.close();
    };
    document.addEventListener('pointerdown', closeBeside, { signal, capture: true });

    const scroller = this.scrollingElement ? document.querySelector(this.scrollingElement) : null;
    const closeOnScroll = ({ type, target }: Event) => {
      const scrollsList = popover.contains(target as Node) && (type !== 'touchmove' || this.shownCount > ROWS_IN_SIGHT);
      if (!scrollsList) void this.dismiss();
    };
    for (const name of ['scroll', 'wheel', 'touchmove']) {
      scroller?.addEventListener(name, closeOnScroll, { signal, passive: true });
    }
  }

  /** Typing continues in the input, whichever row has the focus. */
  private handleListKey = (event: KeyboardEvent) => {
    const { field } = this;
    const { key, ctrlKey, metaKey, altKey } = event;
    if (!field) return;
    if (/^\S$/u.test(key) && !ctrlKey && !metaKey && !altKey) {
      field.value = (field.value ?? '') + key.toLowerCase();
      void this.focusField();
    } else if (key === 'Backspace' || LEAVING_KEYS.includes(key)) {
      if (key === 'Backspace' && field.value) field.value = field.value.slice(0, -1);
      void this.dismiss();
    } else {
      return;
    }
    event.preventDefault();
    event.stopPropagation();
  };

  @Listen('keydown')
  protected handleFieldKey(event: KeyboardEvent) {
    const row = this.showing && this.popover?.querySelector<HTMLElement>('zuv-select-item:not(.zuv-ssi-is-disabled)');
    if (event.key === 'ArrowDown') {
      event.preventDefault();
      if (row) void this.menu?.setFocus();
      else this.presentByItself();
    } else if (event.key === 'Enter' && row && this.field?.value && !this.isInChipInput) {
      event.preventDefault();
      row.click();
    }
  }

  @Listen('focusin')
  protected handleFocusIn() {
    if (this.focusedIn) return;
    this.focusedIn = true;
    this.presentByItself();
  }

  /** Reopens the list when the user has closed it and continues to type. */
  @Listen('click')
  @Listen('input')
  protected handleUse() {
    this.presentByItself();
  }

  @Listen('focusout')
  protected handleFocusOut({ relatedTarget }: FocusEvent) {
    if (this.isOwn(relatedTarget)) return;
    this.focusedIn = false;
    void this.close();
    this.zuvFocusedOut.emit();
  }

  /** A choice or Escape has closed the menu. */
  @Listen('zuvMenuWillDismiss')
  protected followMenu() {
    void this.close();
  }

  @Listen('zuvMenuChanged')
  protected reportChoice({ detail }: CustomEvent<{ value: unknown }>) {
    this.zuvSelect.emit({ value: detail.value });
  }

  @Listen('zuvScroll')
  protected askForMore() {
    if (this.hasMore) this.zuvInfiniteScroll.emit();
  }

  render() {
    const translate = tembraConfig.get('_t');
    return (
      <Host>
        <zuv-live-region role="status" ariaLive="polite" ariaAtomic="true" ariaRelevant="additions text">
          {this.liveRegionContent}
        </zuv-live-region>
        <slot></slot>
        <zuv-menu
          items={this.results}
          emptyLabel={this.noResultsLabel}
          fixedHeight={this.fixedHeight}
          customInfiniteScroll={this.hasMore}
          loading={this.loading}
          groupBy={this.groupBy}
          liveUpdate
          matchWidth
          focusOnPresent={false}
          backdrop={false}
          popoverLabel={translateComponentText(translate, 'MENU_CONTAINER.POPOVER_LABEL.message', 'Suggestions')}
          ref={menu => (this.menu = menu)}>
          <slot name="custom-content" slot="custom-content"></slot>
        </zuv-menu>
      </Host>
    );
  }
}
