/*
 * Keeps the current page and page size of a list, draws the buttons and menus that change them,
 * and reports the matching range of items, counted from 0. Buttons, menu choices, `setPage` and
 * changed properties come together in `moveTo`, which stores the page and sends `zuvPageChanged`.
 * Only "Show all" bypasses it: setting `isShowingAll` sends its own event from a watcher. Page
 * count, range and disabled buttons are derived from the total, page and size when needed, so they
 * can't disagree. Until the first render is done, `initialized` holds back moves, and only
 * `zuvPageWillLoad` is sent.
 */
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
import type { MenuOption } from '../../choices/zuv-menu-container/menu-option';
import {
  type ComponentTextOptions,
  formatNumber,
  moveFocusTo,
  tembraConfig,
  trackComponentUsage,
  translateComponentText,
} from '../../utils';
import type { PageRange, PaginatorChangeDetail } from './paginator-change';

type MenuName = 'rows' | 'page';

/**
 * Menu value beside the page numbers. It isn't a number, so `choose` can tell it from every page.
 */
const SHOW_ALL = 'show-all';

/**
 * Reads the translation function at each call, so a render uses the one configured at that moment.
 */
const text = (key: string, english: string, options?: ComponentTextOptions) =>
  translateComponentText(tembraConfig.get('_t'), key, english, options);

/** Pages through a list that it does not hold: it reports each page's range, and the page shows or loads it. */
@Component({ tag: 'zuv-paginator', styleUrl: 'zuv-paginator.scss', scoped: true })
export class ZuvPaginator {
  /**
   * Set after the first render. Until then `moveTo` returns early, which lets `componentWillLoad`
   * reuse `changePageSize` without sending a change.
   */
  private initialized = false;
  private readonly menus: Partial<Record<MenuName, HTMLZuvMenuElement>> = {};

  /** The button for another page that has the focus. */
  private focusedStep?: HTMLZuvButtonElement;

  @Element() private host!: HTMLElement;

  /** Negative while it is not known. Every change sends `zuvPageChanged`. */
  @Prop() totalItems: number | null = -1;
  /**
   * Read as a whole number; a value that gives none above 0 leaves the size in use as it is. A
   * choice in the menu changes `currRows` and isn't written back here.
   */
  @Prop() rowsPerPage: string | number = '25';
  /** A new page size leads back to page 1. */
  @Prop() resetOnChange = false;
  /** The page sizes on offer. A list shorter than the smallest shows no paginator. */
  @Prop() rowsOptions: readonly number[] = [5, 10, 25, 50];
  /**
   * Shows the range and the number of items, as "1-25 of 60". Without a known total there is
   * nothing to show.
   */
  @Prop() hasPageRange = true;
  /** Has no effect. */
  @Prop() pageRangeAlignment = 'left';
  @Prop() hasStartEndButtons = true;
  /** Shows the button for the page size. */
  @Prop() hasRowCount = true;
  /** Shows the button that leads to any page. */
  @Prop() hasPageSelection = true;
  /**
   * The four disable properties add to the paginator's own rules: they can switch a button off,
   * but not switch on one that the current page disables.
   */
  @Prop() disableStartButton = false;
  @Prop() disablePrevButton = false;
  @Prop() disableNextButton = false;
  @Prop() disableEndButton = false;
  /** The menus don't mark the current entry. */
  @Prop() noCheckmark = false;
  @Prop() firstPageAriaLabel?: string;
  @Prop() prevPageAriaLabel?: string;
  @Prop() nextPageAriaLabel?: string;
  @Prop() lastPageAriaLabel?: string;
  /** All items are on one page. */
  @Prop({ mutable: true }) isShowingAll = false;
  /** The page menu offers "Show all". */
  @Prop() enableShowAll = false;
  /** Shown after the number of items when all of them are shown. */
  @Prop() showingAllItemsLabel?: string;

  /**
   * Counted from 1 and written by `moveTo`. Showing all items leaves it alone, although the event
   * sent then names page 1.
   */
  @State() currentPage = 1;
  /**
   * The size that all calculations use. It can differ from `rowsPerPage` after a choice in the
   * menu or an unusable property value.
   */
  @State() currRows = 25;
  @State() openMenu?: MenuName;

  /** Sent once, before the first render, with page 1. */
  @Event() zuvPageWillLoad!: EventEmitter<PaginatorChangeDetail>;
  /** Sent for every move, also for one that stays on the same page. */
  @Event() zuvPageChanged!: EventEmitter<PaginatorChangeDetail>;

  componentWillLoad() {
    // Watchers don't run for initial values, so the starting size is parsed here, before the event
    // below describes the first range.
    this.changePageSize(this.rowsPerPage);
    this.zuvPageWillLoad.emit(this.describePage(null));
  }

  componentDidLoad() {
    this.initialized = true;
    trackComponentUsage(this.host);
  }

  /** A button loses the focus as soon as it is disabled, so remember beforehand which one had it. */
  componentWillRender() {
    // `:focus-within` also matches when the focus is on an element inside the button.
    // `componentDidRender` picks up the result once the new disabled states are set.
    this.focusedStep = this.stepButtons.find(button => button.matches(':focus-within'));
  }

  /** On the last page "Next page" is disabled: moves the focus to the nearest button that isn't. */
  componentDidRender() {
    const { focusedStep, stepButtons } = this;
    if (!focusedStep?.disabled) return;
    const at = stepButtons.indexOf(focusedStep);
    const enabled = stepButtons.filter(({ disabled }) => !disabled);
    // The nearest enabled button before the focused one wins, else the first enabled one. On the
    // last page "Next page" hands over to "Previous page"; on page 1 "First page" has nothing
    // before it, so "Next page" gets the focus.
    const next = enabled.filter(button => stepButtons.indexOf(button) < at).at(-1) ?? enabled[0];
    requestAnimationFrame(() => void moveFocusTo(next));
  }

  /** Goes to a page, counted from 1. Does nothing before the first render. */
  @Method()
  async setPage(page: number): Promise<void> {
    this.moveTo(page);
  }

  @Method()
  async getPageNumber(): Promise<number> {
    return this.currentPage;
  }

  /** The page size in use. */
  @Method()
  async getRowCount(): Promise<number> {
    return this.currRows;
  }

  @Watch('totalItems')
  protected followTotal() {
    // Pulls the page back when the list shrinks: on page 4 at 25 per page, a total that falls from
    // 100 to 60 leaves ceil(60 / 25) = 3 pages, so page 3 is reported. If the page still exists,
    // it is reported again with its new range.
    this.moveWithinPages(this.currentPage);
  }

  @Watch('rowsPerPage')
  protected changePageSize(value: string | number) {
    const size = parseInt(String(value), 10);
    // Written as a negation so that NaN, from text without a leading number, is turned away
    // together with 0 and negative sizes.
    if (!(size > 0)) return;
    this.currRows = size;
    // The new size must be stored before this line, because the page limit depends on it. On page
    // 3 of 60 items at 25 per page, a change to 50 leaves 2 pages, so page 2 with items 50 to 59
    // is reported.
    this.moveWithinPages(this.resetOnChange ? 1 : this.currentPage);
  }

  @Watch('isShowingAll')
  protected reportShowingAll(isShowingAll: boolean) {
    // Leaving "Show all" sends nothing from here; when a page is picked in the menu, `choose`
    // moves to it and that sends the event.
    if (!isShowingAll) return;
    const total = this.total ?? -1;
    this.zuvPageChanged.emit({
      range: { start: 0, end: total - 1 },
      pageInfo: { currentPage: 1, rowsPerPage: total },
      nextPage: false,
    });
  }

  @Listen('resize', { target: 'window', passive: true })
  protected detectWrap() {
    const [state, buttons] = Array.from(this.host.querySelectorAll('.zuv-paginator-div'), row =>
      row.getBoundingClientRect(),
    );
    // Compares the tops of the range row and the button row: if the range is higher, the rows have
    // wrapped. With only one row drawn the class stays as it was.
    if (state && buttons) this.host.classList.toggle('zuv-paginator-wrapping', state.top < buttons.top);
  }

  /**
   * In document order: first, previous, next, last, or just the middle two without the start and
   * end buttons. Found by id prefix, so the ids in `renderNavigation` must keep it.
   */
  private get stepButtons(): HTMLZuvButtonElement[] {
    return Array.from(this.host.querySelectorAll<HTMLZuvButtonElement>('[id^="paginate-"]'));
  }

  /**
   * Turns null and negative numbers into undefined, the one sign for an unknown total that the
   * other getters test for. 0 is a known total.
   */
  private get total(): number | undefined {
    return typeof this.totalItems === 'number' && this.totalItems >= 0 ? this.totalItems : undefined;
  }

  private get totalPages(): number | undefined {
    // An empty list still counts as one page, so limiting a page to this number can't give page 0.
    return this.total === undefined ? undefined : Math.max(1, Math.ceil(this.total / this.currRows));
  }

  private get range(): PageRange {
    // Page 3 at 25 per page starts at 50. The maximum stops pages below 1 from giving a negative
    // start, and `|| 0` catches NaN, which `Math.max` lets through.
    const start = Math.max(0, (this.currentPage - 1) * this.currRows) || 0;
    // The end is inclusive and stops at the last item: page 3 of 60 items at 25 per page ends at
    // 59, not 74. With an unknown total the full page is reported.
    return { start, end: Math.min(start + this.currRows, this.total ?? Infinity) - 1 };
  }

  private describePage(nextPage: boolean | null): PaginatorChangeDetail {
    return { range: this.range, pageInfo: { currentPage: this.currentPage, rowsPerPage: this.currRows }, nextPage };
  }

  private moveTo(page: number) {
    if (!this.initialized) return;
    // Compared before the page is overwritten, since afterwards both would be equal. Staying on
    // the same page counts as not forward.
    const isForward = page > this.currentPage;
    this.currentPage = page;
    this.zuvPageChanged.emit(this.describePage(isForward));
  }

  /**
   * Applies the upper limit that `moveTo` itself doesn't have. An unknown total sets no limit.
   */
  private moveWithinPages(page: number) {
    this.moveTo(Math.min(page, this.totalPages ?? Infinity));
  }

  private choose(menu: MenuName, value: unknown) {
    if (typeof value !== 'string' || !value) return;
    if (menu === 'rows') return this.changePageSize(value);
    // The assignment runs `reportShowingAll` when the value changes, so "Show all" needs no move.
    // For a page number the flag is cleared first and the move then sends the event.
    this.isShowingAll = value === SHOW_ALL;
    if (!this.isShowingAll) this.moveWithinPages(parseInt(value, 10));
  }

  private renderRange(totalItems: number) {
    const itemsLabel = this.showingAllItemsLabel ?? text('PAGINATOR.ITEMS.message', 'items');
    const [first, last, total] = [this.range.start + 1, this.range.end + 1, totalItems].map(count =>
      formatNumber(count),
    );
    // A last page with a single item shows one number: item 51 of 51 reads "51 of 51", not "51-51
    // of 51".
    const isOneItem = this.range.start >= this.range.end;
    return (
      <span
        class="description range-numbers"
        id={this.isShowingAll ? 'showing-all-range' : 'page-range'}
        aria-live="polite">
        {this.isShowingAll
          ? text('PAGINATOR.TOTAL_ITEMS.message', `${total} ${itemsLabel}`, { totalItems, itemsLabel })
          : `${isOneItem ? last : `${first}-${last}`} ${text('PAGINATOR.OF.message', 'of')} ${total}`}
      </span>
    );
  }

  /**
   * The button asks the matching menu from `menus` to open. Its caret follows `openMenu`, which
   * the menu's own events set, so it also turns back when the menu closes by itself.
   */
  private renderMenuButton(menu: MenuName, label: string) {
    const isRows = menu === 'rows';
    return (
      <zuv-button
        key={menu}
        id={isRows ? 'row-count-button' : 'page-of-button'}
        class={isRows ? 'rows-per-page-trigger' : 'zuv-page-of-trigger'}
        inToolbar
        emphasis="low"
        aria-haspopup="listbox"
        childIcon={this.openMenu === menu ? 'menu-caret-up' : 'menu-caret-down'}
        onZuvMenuTrigger={({ detail, target }) => this.menus[menu]?.present(detail, target)}>
        {label}
      </zuv-button>
    );
  }

  private renderStateDisplay() {
    const total = this.hasPageRange ? this.total : undefined;
    if (!this.hasRowCount && total === undefined) return undefined;
    const perPage = `${this.currRows} ${text('PAGINATOR.PER_PAGE.message', 'per page')}`;
    return (
      <div
        key="state"
        class="state-display zuv-paginator-div"
        role="group"
        aria-label={text('PAGINATOR.ARIALABEL.message', 'paginator')}>
        {total !== undefined && this.renderRange(total)}
        {this.hasRowCount && !this.isShowingAll && (
          <zuv-toolbar key="toolbar" class="paginator-toolbar" disableWrap disableVerticalPadding>
            <zuv-button-group slot="right" noMargin>
              {this.renderMenuButton('rows', perPage)}
            </zuv-button-group>
          </zuv-toolbar>
        )}
      </div>
    );
  }

  private renderNavigation() {
    const { total, totalPages, currentPage, range, hasStartEndButtons } = this;
    // Without a total neither end can be worked out, so previous and next stay enabled unless
    // their disable properties are set. "Last page" is disabled then, as there is no page number
    // to go to.
    const isAtStart = this.isShowingAll || (total !== undefined && range.start <= 0);
    const isAtEnd = this.isShowingAll || (total !== undefined && range.end >= total - 1);
    // `page` is a function so that the target is worked out at the click, from the page current at
    // that time and not at the render.
    const button = (id: string, icon: string, label: string, disabled: boolean, page: () => number) => (
      <zuv-button
        key={id}
        id={id}
        emphasis="low"
        iconOnly
        parentIcon={icon}
        aria-label={label}
        disabled={disabled}
        onClick={() => this.moveTo(page())}></zuv-button>
    );
    const pageOf = this.isShowingAll
      ? text('PAGINATOR.SHOWING_ALL.message', 'Showing all')
      : text('PAGINATOR.PAGE_OF.message', `Page ${currentPage} of ${totalPages}`, { currentPage, totalPages });
    return (
      <div key="navigation" class="zuv-paginator-button-group-section zuv-paginator-div">
        {this.offersPages && this.renderMenuButton('page', pageOf)}
        <zuv-button-group
          key={`buttons-${hasStartEndButtons}`}
          noMargin
          forIcons
          noWrap
          role="group"
          aria-label={text('PAGINATOR.NAVIGATE_ARIALABEL.message', 'navigate')}>
          {hasStartEndButtons &&
            button(
              'paginate-first-page-btn',
              'paginate-first-page',
              this.firstPageAriaLabel ?? text('PAGINATOR.FIRST_PAGE.message', 'First page'),
              isAtStart || this.disableStartButton,
              () => 1,
            )}
          {button(
            'paginate-prev-page-btn',
            'paginate-left',
            this.prevPageAriaLabel ?? text('PAGINATOR.PREV_PAGE.message', 'Previous page'),
            isAtStart || this.disablePrevButton,
            () => this.currentPage - 1,
          )}
          {button(
            'paginate-next-page-btn',
            'paginate-right',
            this.nextPageAriaLabel ?? text('PAGINATOR.NEXT_PAGE.message', 'Next page'),
            isAtEnd || this.disableNextButton,
            () => this.currentPage + 1,
          )}
          {hasStartEndButtons &&
            button(
              'paginate-last-page-btn',
              'paginate-last-page',
              this.lastPageAriaLabel ?? text('PAGINATOR.LAST_PAGE.message', 'Last page'),
              isAtEnd || !totalPages || this.disableEndButton,
              () => this.totalPages ?? 1,
            )}
        </zuv-button-group>
      </div>
    );
  }

  /**
   * True from two known pages on. The button and the entries of the page menu both depend on it.
   */
  private get offersPages() {
    return this.hasPageSelection && (this.totalPages ?? 0) > 1;
  }

  private get pageEntries() {
    if (!this.offersPages) return [];
    // Values are page numbers as text, which `choose` parses again. While all items are shown no
    // page is marked as selected.
    const pages = Array.from({ length: this.totalPages ?? 0 }, (_, index) => ({
      id: `page-${index + 1}-menu-item`,
      value: String(index + 1),
      label: String(index + 1),
      selected: !this.isShowingAll && index + 1 === this.currentPage,
    }));
    const label = text('PAGINATOR.SHOW_ALL.message', 'Show all');
    const showAll = { id: 'page-show-all-menu-item', value: SHOW_ALL, label, selected: this.isShowingAll };
    return this.enableShowAll ? [showAll, ...pages] : pages;
  }

  private renderMenu(menu: MenuName, name: string, entries: MenuOption[]) {
    return (
      <zuv-menu
        key={menu}
        ref={element => (this.menus[menu] = element)}
        matchWidth={this.noCheckmark}
        selectable={!this.noCheckmark}
        // Passed as data, not as child elements: a long list has hundreds of pages.
        items={entries}
        popoverLabel={name}
        onZuvMenuPresented={() => (this.openMenu = menu)}
        onZuvMenuDismissed={() => (this.openMenu = undefined)}
        onZuvMenuChanged={({ detail }) => this.choose(menu, detail?.value)}></zuv-menu>
    );
  }

  render() {
    const { total } = this;
    // A copy: the list may be frozen store data.
    const sizes = total ? [...this.rowsOptions].sort((a, b) => a - b) : this.rowsOptions;
    const sizeEntries = sizes.map((size, index) => ({
      id: String(index),
      value: String(size),
      label: String(size),
      selected: size === this.currRows,
    }));
    return (
      <Host class={{ 'zuv-hidden': total !== undefined && (total === 0 || sizes[0] > total) }}>
        {this.renderStateDisplay()}
        {this.renderNavigation()}
        {this.renderMenu('rows', text('PAGINATOR.MENU_ARIALABEL.message', 'paginator menu'), sizeEntries)}
        {this.renderMenu('page', text('PAGINATOR.PAGE_MENU_ARIALABEL.message', 'page menu'), this.pageEntries)}
      </Host>
    );
  }
}
