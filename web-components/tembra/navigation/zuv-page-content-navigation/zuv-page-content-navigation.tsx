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
  forceUpdate,
  h,
} from '@stencil/core';
import {
  ScreenBreakpoint,
  applyFocusVisible,
  debounce,
  getBlendedBackgroundColor,
  isColorDark,
  prefersReducedMotion,
  trackComponentUsage,
} from '../../utils';
import { SlidingSelection } from '../zuv-tab-bar/sliding-selection';

type Item = HTMLZuvPageContentNavItemElement;

/** Milliseconds without scrolling after which the page has arrived at the chosen part. */
const ARRIVAL_TIME = 150;

/** The parts of a page as a column beside it. It marks the part at the top of the window, and leads to a chosen one. */
@Component({ tag: 'zuv-page-content-navigation', styleUrl: 'zuv-page-content-navigation.scss', scoped: true })
export class ZuvPageContentNavigation {
  @Element() private host!: HTMLElement;

  /** In a narrower window the navigation is above the content and scrolls away with it. */
  @Prop() mobileBreakpoint: number = ScreenBreakpoint.XS;
  /** The id of the element in which the parts stand; without it they may stand anywhere. */
  @Prop() parentId?: string;
  /** How many px of the window's top something else covers, such as a header. */
  @Prop() offset = 0;

  @State() private windowWidth = window.innerWidth;

  /** Another entry becomes current. Sent as the bar starts to move. */
  @Event() zuvPageContentNavItemSelected!: EventEmitter<{ identifier: string; index: number }>;
  /** The bar has arrived, and the entry is `isActive`. */
  @Event() zuvPageContentNavItemAnimationFinished!: EventEmitter<void>;

  private readonly selection = new SlidingSelection<Item>({
    getEntries: () => this.navItems,
    onSelect: detail => this.zuvPageContentNavItemSelected.emit(detail),
    onArrive: () => this.zuvPageContentNavItemAnimationFinished.emit(),
    axis: 'Y',
  });
  /** True while the page scrolls to a chosen part: the parts that it passes don't become current. */
  private isOnItsWay = false;
  private readonly arriveSoon = debounce(() => (this.isOnItsWay = false), ARRIVAL_TIME);

  componentDidLoad() {
    applyFocusVisible(document, true);
    trackComponentUsage(this.host);
    // Without a current entry, the keyboard couldn't reach the navigation.
    const current = this.navItems.find(item => item.isActive) ?? this.navItems.find(item => !item.isDisabled);
    if (current) current.isActive = true;
  }

  disconnectedCallback() {
    this.selection.end();
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('zuvPageContentNavItemCreated')
  protected onPageContentNavItemCreated({ target }: CustomEvent<void>) {
    (target as Item).breakpoint = this.mobileBreakpoint;
  }

  @Listen('zuvSelectPageContentNavItem')
  protected onPageContentNavItemSelected({ target }: CustomEvent<void>) {
    const item = target as Item;
    if (item.isDisabled) return;
    this.selection.select(item);
    const part = this.partOf(item);
    if (!part) return;
    this.isOnItsWay = true;
    this.arriveSoon();
    window.scrollBy({
      top: part.getBoundingClientRect().top - this.offset,
      behavior: prefersReducedMotion() ? 'instant' : 'smooth',
    });
  }

  @Listen('resize', { target: 'window', passive: true })
  protected onResize() {
    this.windowWidth = window.innerWidth;
    this.onScroll();
  }

  @Listen('scroll', { target: 'window', passive: true })
  protected onScroll() {
    if (this.isOnItsWay) return this.arriveSoon();
    const items = this.navItems.filter(item => !item.isDisabled && this.partOf(item));
    const { scrollTop, clientHeight, scrollHeight } = document.documentElement;
    // A short last part never reaches the top.
    const isAtEnd = scrollTop > 0 && Math.ceil(scrollTop + clientHeight) >= scrollHeight;
    const reached = items.filter(item => isAtEnd || this.partOf(item)!.getBoundingClientRect().top <= this.offset + 1);
    const current = reached.at(-1) ?? items[0];
    if (current) this.selection.select(current);
  }

  private get navItems(): Item[] {
    return Array.from(this.host.querySelectorAll('zuv-page-content-nav-item'));
  }

  private partOf({ identifier }: Item): Element | null {
    const parent = this.parentId ? document.getElementById(this.parentId) : document;
    return (identifier && parent?.querySelector(`#${CSS.escape(identifier)}`)) || null;
  }

  render() {
    return (
      <Host
        role="tablist"
        aria-orientation="vertical"
        class={{
          'zuv-is-mobile': this.windowWidth < this.mobileBreakpoint,
          'zuv-is-dark': isColorDark(getBlendedBackgroundColor(this.host)),
        }}
        style={{ top: `${this.offset}px` }}>
        <div class="zuv-page-content-navigation-container">
          <slot></slot>
        </div>
      </Host>
    );
  }
}
