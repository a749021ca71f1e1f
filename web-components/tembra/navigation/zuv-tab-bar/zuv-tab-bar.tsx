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
  forceUpdate,
  h,
} from '@stencil/core';
import {
  debounce,
  getBlendedBackgroundColor,
  isColorDark,
  prefersReducedMotion,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import { SlidingSelection } from './sliding-selection';
import { getTabs, placeTabStop } from './tabs';

/** The share of the visible row that one press of a scroll button scrolls. */
const SCROLL_SHARE = 0.75;

/** A row of `zuv-tab` elements, of which one is selected. */
@Component({ tag: 'zuv-tab-bar', styleUrl: 'zuv-tab-bar.scss', scoped: true })
export class ZuvTabBar {
  private row?: HTMLElement;
  private readonly selection = new SlidingSelection<HTMLZuvTabElement>({
    getEntries: () => this.tabs,
    onSelect: detail => this.zuvTabSelected.emit(detail),
    onArrive: () => this.zuvTabAnimationFinished.emit(),
  });
  /** Until the user scrolls the row, it follows the selected tab: the tabs get their sizes one by one. */
  private isUntouched = true;
  private readonly measureSoon = debounce(() => this.measure(), 20);
  /** Also notices removed tabs, as their size becomes zero. */
  private readonly sizes = new ResizeObserver(() => this.measureSoon());

  @Element() private host!: HTMLElement;

  /** "left", "right", "start" or "end"; anything else centres the tabs. */
  @Prop() align?: string;
  /** The tabs share the whole width. */
  @Prop() isStretched = false;
  @Prop() hasDivider = false;
  /** "leading" or "top"; when set, it holds for all tabs. */
  @Prop() iconPosition?: string;
  /** The bar is below the content that it switches. */
  @Prop() belowContent = false;
  @Prop() leftScrollButtonAriaLabel?: string;
  @Prop() rightScrollButtonAriaLabel?: string;

  @State() isScrolling = false;
  @State() hasLeftCaret = false;
  @State() hasRightCaret = false;

  /** Another tab was chosen. Sent as the underline starts to move, so that the content need not wait for it. */
  @Event() zuvTabSelected!: EventEmitter<{ identifier: string; index: number }>;
  /** The underline has arrived, and the tab is `isActive`. */
  @Event() zuvTabAnimationFinished!: EventEmitter<void>;

  connectedCallback() {
    if (this.row) this.watchSizes(this.row);
  }

  disconnectedCallback() {
    this.sizes.disconnect();
    this.measureSoon.cancel();
    this.selection.end();
  }

  componentDidLoad() {
    this.watchSizes(this.row!);
    trackComponentUsage(this.host);
  }

  @Listen('zuvTabCreated')
  protected onTabCreated({ target }: CustomEvent<void>) {
    const tab = target as HTMLZuvTabElement;
    if (this.iconPosition) tab.iconPosition = this.iconPosition;
    if (this.belowContent) tab.belowContent = true;
    this.sizes.observe(tab);
  }

  @Watch('iconPosition')
  protected handDownIconPosition() {
    for (const tab of this.tabs) tab.iconPosition = this.iconPosition ?? 'leading';
  }

  @Watch('belowContent')
  protected handDownSide() {
    for (const tab of this.tabs) tab.belowContent = this.belowContent;
  }

  @Listen('pointerdown', { passive: true })
  @Listen('wheel', { passive: true })
  @Listen('focusin')
  protected leaveRowToUser() {
    this.isUntouched = false;
  }

  @Listen('zuvSelectTab')
  protected onTabSelected({ target }: CustomEvent<void>) {
    this.select(target as HTMLZuvTabElement);
  }

  /** Selects the tab at a position from 0; does not wait for the underline. */
  @Method()
  async selectTab(position: number): Promise<void> {
    const tab = this.tabs[position];
    if (tab) this.select(tab);
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  private get tabs() {
    return getTabs(this.host);
  }

  private select(target: HTMLZuvTabElement) {
    if (!target.isDisabled && this.selection.select(target)) this.reveal(target, this.scrollBehavior);
  }

  /** Scrolls only the row; `scrollIntoView` would also scroll the page. */
  private reveal(tab: HTMLElement, behavior: ScrollBehavior) {
    if (!this.row) return;
    const [row, box] = [this.row.getBoundingClientRect(), tab.getBoundingClientRect()];
    const left = Math.min(box.left - row.left, 0) || Math.max(box.right - row.right, 0);
    if (left) this.row.scrollBy({ left, behavior });
  }

  private get scrollBehavior(): ScrollBehavior {
    return prefersReducedMotion() ? 'instant' : 'smooth';
  }

  private watchSizes(row: HTMLElement) {
    for (const element of [row, ...this.tabs]) this.sizes.observe(element);
  }

  private measure() {
    if (!this.row) return;
    const { current } = this.selection;
    if (current && this.isUntouched) this.reveal(current, 'instant');
    const { scrollWidth, clientWidth, scrollLeft } = this.row;
    // Compared with the bar, not the row: the buttons take room from the row, and would never go away again.
    const tabsWidth = this.tabs.reduce((sum, tab) => sum + tab.getBoundingClientRect().width, 0);
    this.isScrolling = tabsWidth > this.host.getBoundingClientRect().width + 1;
    this.hasLeftCaret = Math.abs(scrollLeft) > 1;
    this.hasRightCaret = Math.abs(scrollLeft) + clientWidth < scrollWidth - 1;
    placeTabStop(this.host);
  }

  private scrollRow(direction: 1 | -1) {
    const sign = getComputedStyle(this.host).direction === 'rtl' ? -direction : direction;
    this.row?.scrollBy({ left: sign * this.row.clientWidth * SCROLL_SHARE, behavior: this.scrollBehavior });
  }

  private renderScrollButton(direction: 1 | -1) {
    const isBack = direction < 0;
    const translate = tembraConfig.get('_t');
    const label = isBack
      ? (this.leftScrollButtonAriaLabel ??
        translateComponentText(translate, 'TAB_BAR.SCROLL_BACK.message', 'Scroll tabs back'))
      : (this.rightScrollButtonAriaLabel ??
        translateComponentText(translate, 'TAB_BAR.SCROLL_FORWARD.message', 'Scroll tabs forward'));
    return (
      <button
        type="button"
        class="zuv-tabs-scroll-button"
        tabindex="-1"
        hidden={!(isBack ? this.hasLeftCaret : this.hasRightCaret)}
        aria-label={label}
        onClick={() => this.scrollRow(direction)}>
        <zuv-icon name={isBack ? 'paginate-left' : 'paginate-right'} flipRtl getBackground lazy></zuv-icon>
      </button>
    );
  }

  render() {
    const align = ['left', 'right', 'start', 'end'].find(side => side === this.align) ?? 'center';
    return (
      <Host
        role="tablist"
        class={{
          'zuv-is-scrolling': this.isScrolling,
          'zuv-has-divider': this.hasDivider,
          'zuv-tabs-below-content': this.belowContent,
          'zuv-is-stretched': this.isStretched,
          'zuv-is-dark': isColorDark(getBlendedBackgroundColor(this.host)),
        }}>
        {this.renderScrollButton(-1)}
        <div
          class={`zuv-tabs-container zuv-tabs-${align}`}
          role="presentation"
          ref={row => (this.row = row)}
          onScroll={this.measureSoon}>
          <slot></slot>
        </div>
        {this.renderScrollButton(1)}
      </Host>
    );
  }
}
