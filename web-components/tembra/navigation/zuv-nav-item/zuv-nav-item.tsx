import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  Watch,
  forceUpdate,
  h,
} from '@stencil/core';
import { KeyCode, toSafeMarkup, trackComponentUsage } from '../../utils';

/** By the level of the group around an entry. */
const LEVELS: Record<string, string> = { root: 'level-1', L1: 'level-2', L2: 'level-3' };
/** The header entry of a group has the group's own level. */
const HEADER_LEVELS: Record<string, string> = { L1: 'level-1', L2: 'level-2' };

/** An entry of a navigation: a text, or a link as its child. */
@Component({ tag: 'zuv-nav-item', styleUrl: 'zuv-nav-item.scss', shadow: true })
export class ZuvNavItem {
  /** The rich text, cleaned. */
  private markup = '';

  @Element() private host!: HTMLElement;

  @Prop() value?: string;
  /** Rich text in place of `value`. */
  @Prop() htmlValue?: string;
  /** Where the entry leads, when it has no link as its child. */
  @Prop() href?: string;
  /** "level-1" to "level-3"; by default it follows from the groups around the entry. */
  @Prop({ reflect: true, mutable: true }) level?: string;
  /** The look for dark surfaces; without it the entry takes that of its group. */
  @Prop({ reflect: true }) isDark?: boolean;
  @Prop({ reflect: true, mutable: true }) selected = false;
  /** The one entry of its navigation that Tab goes to. */
  @Prop({ reflect: true, mutable: true }) focusable = false;
  /** The entry opens and closes a group. */
  @Prop({ reflect: true }) accordion = false;
  /** The entry is the header that a group renders. */
  @Prop({ reflect: true }) groupItem = false;
  /** The group that the entry heads is open. */
  @Prop({ reflect: true }) expand = false;
  @Prop() maintainOpen = false;
  @Prop() showAccordionIcon = false;
  @Prop({ reflect: true }) badgeValue?: string;
  /** What the badge counts, for screen readers. */
  @Prop({ reflect: true }) badgeAriaLabel?: string;
  /** The look of a navigation inside a page's content. */
  @Prop() isPageContentNavItem = false;
  @Prop() compactMode = false;

  /** The user chose the entry. */
  @Event() zuvNavItemChange!: EventEmitter<void>;
  /** The user opens (true) or closes the group that the entry heads. */
  @Event() zuvNavAccordionExpanded!: EventEmitter<boolean>;

  async componentWillLoad() {
    this.level ??= LEVELS[this.host.closest('[data-level]')?.getAttribute('data-level') ?? ''];
    await this.cleanHtmlValue();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('htmlValue')
  protected async cleanHtmlValue() {
    const { htmlValue } = this;
    const markup = htmlValue ? await toSafeMarkup(htmlValue) : '';
    if (htmlValue !== this.htmlValue || markup === this.markup) return;
    this.markup = markup;
    forceUpdate(this);
  }

  /** The headers of the groups around it show where the selected entry is. */
  @Watch('selected')
  protected tellGroups() {
    if (this.groupItem) return;
    let group = this.host.closest('zuv-nav-item-group');
    while (group) {
      forceUpdate(group);
      group = group.parentElement?.closest('zuv-nav-item-group') ?? null;
    }
  }

  private get link(): HTMLAnchorElement | null {
    return this.host.querySelector<HTMLAnchorElement>('a[href]') ?? this.host.shadowRoot!.querySelector('a');
  }

  /** Same as pressing Enter: chooses the entry, follows its link, or toggles its group. */
  @Method()
  async handleEnter(): Promise<void> {
    this.host.click();
  }

  @Listen('keydown')
  protected async pressWithKey(event: KeyboardEvent) {
    if (event.target !== this.host || (event.keyCode !== KeyCode.ENTER && event.keyCode !== KeyCode.SPACE)) return;
    event.preventDefault();
    if (!event.repeat) await this.handleEnter();
  }

  /** Runs before the page's listeners: a click beside the link becomes one on the link, and they get only that. */
  @Listen('click', { capture: true })
  protected followLink(event: MouseEvent) {
    const { link } = this;
    if (!link || event.composedPath().includes(link)) return;
    event.stopImmediatePropagation();
    link.click();
  }

  @Listen('click')
  protected choose() {
    if (this.accordion) {
      this.zuvNavAccordionExpanded.emit(!this.expand);
      return;
    }
    this.selected = true;
    this.zuvNavItemChange.emit();
  }

  @Listen('focus')
  protected becomeTabStop() {
    this.focusable = true;
  }

  private get isOnDark() {
    return this.isDark ?? this.host.closest('[data-dark]')?.getAttribute('data-dark') === 'true';
  }

  private renderText() {
    if (this.markup) return <span class="text-span" innerHTML={this.markup}></span>;
    const text = [this.value, <slot onSlotchange={this.leaveTabStopToItem}></slot>];
    return this.href && !this.host.querySelector('a') ? (
      <a class="text-span" href={this.href} tabindex="-1">
        {text}
      </a>
    ) : (
      <span class="text-span">{text}</span>
    );
  }

  /** The arrow keys go from entry to entry, so Tab must not stop at the links inside. */
  private leaveTabStopToItem = () => {
    for (const link of this.host.querySelectorAll('a')) link.tabIndex = -1;
  };

  render() {
    const { accordion, badgeValue, expand, selected } = this;
    const level = HEADER_LEVELS[this.level ?? ''] ?? this.level;
    return (
      <Host
        role={this.host.closest('[role="menubar"]') ? 'menuitem' : 'button'}
        tabindex={this.focusable ? '0' : '-1'}
        aria-expanded={accordion ? String(expand) : undefined}
        aria-current={selected && !accordion ? 'page' : undefined}
        class={{
          [`${level}`]: !!level,
          // An open group shows its selected entry itself.
          'nav-item-selected': selected && !(accordion && expand),
          'nav-accordion-selected': selected && accordion,
          'nav-item-dark': this.isOnDark,
          'zuv-is-page-content-nav-item': this.isPageContentNavItem,
        }}>
        <div class={{ 'nav-item-wrapper': true, compact: this.compactMode }}>
          <div class="nav-item-text">{this.renderText()}</div>
          {badgeValue && (
            <zuv-badge
              value={badgeValue}
              color="important"
              role={this.badgeAriaLabel ? 'img' : undefined}
              aria-label={this.badgeAriaLabel}></zuv-badge>
          )}
          {(accordion || this.showAccordionIcon) && (
            <div class={{ 'zuv-icon-wrapper': true, 'zuv-icon-wrapper-expanded': expand }}>
              <zuv-icon name="expand-more"></zuv-icon>
            </div>
          )}
        </div>
      </Host>
    );
  }
}
