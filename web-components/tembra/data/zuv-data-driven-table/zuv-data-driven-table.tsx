/*
 * Copies the page's records into `rows`, gives each a number in the whole list, and renders from
 * there. `rows` stays in the order of `dataSource`; sorting and paging are worked out again in
 * `shownRows` at each render, so they can be undone without losing the order or the selection.
 * Clicks and check box events replace `rows` or the sort state, which leads to a new render, after
 * which the sticky columns are measured and placed. With a paginator, `range` and `totalItems`
 * decide whether the list counts as all pages or as one.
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
  forceUpdate,
  h,
} from '@stencil/core';
import type { CheckboxDetail } from '../../forms/toggle/zuv-checkbox-icon/zuv-checkbox-icon';
import { KeyCode, tembraConfig, trackComponentUsage, translateComponentText, makeUniqueId } from '../../utils';
import {
  ARIA_SORT,
  ColumnLabel,
  LoadingBar,
  NEXT_DIRECTION,
  SelectBox,
  type SortChangeDetail,
  type SortDirection,
  findNeighbour,
  selectAllText,
  toSortChange,
} from '../table/cells';
import { HeadingBar } from '../table/heading-bar';
import { positionStickyColumns } from '../table/sticky-columns';
import type { PageRange } from '../zuv-paginator/paginator-change';
import type { DataTableColumn, DataTableColumns, DataTableRow } from './data-table-row';
import { type Column, getColumnClasses, renderAvatarCell, renderDataCell } from './row-cells';
import { sortRows } from './sort-rows';

/**
 * Both optional fields are filled in when the records are copied, so the code below can rely on
 * `selected` and `index`.
 */
type Row = Required<DataTableRow>;

const text = (key: string, english: string) => translateComponentText(tembraConfig.get('_t'), key, english);

/**
 * A table built from records, which sorts, pages and selects by itself. Its children show while it has no rows;
 * the slots "selection-bar", "left" and "right" lead into the heading bar.
 */
@Component({ tag: 'zuv-data-driven-table', styleUrl: 'zuv-data-driven-table.scss', scoped: true })
export class ZuvDataDrivenTable {
  /**
   * Links the table to its heading through `aria-labelledby`, and starts the ids of the rows.
   */
  private readonly headerId = makeUniqueId('data-table-header');
  private readonly sizeChanges = new ResizeObserver(() => this.placeStickyColumns());
  /**
   * Set only while there is a `range`, as the menu is not rendered without one.
   */
  private menu?: HTMLZuvMenuElement;

  @Element() private host!: HTMLElement;

  /** The rows. A new list starts a new selection, from its rows' `selected`. */
  @Prop() dataSource?: DataTableRow[];
  /** Without it, the columns are the keys of the first row. */
  @Prop() columnNames?: DataTableColumns;
  /** The page to show. Set by the container. */
  @Prop() range?: PageRange;
  /** The number of rows on all pages. Set by the container. */
  @Prop() totalItems?: number | null;
  @Prop() selectable = false;
  /** In a container, the table sets this itself: whether it holds the rows of all pages. */
  @Prop({ mutable: true }) canSelectAll = true;
  @Prop() isSortable = false;
  /** The page sorts, and calls `sort` to show it. */
  @Prop() disableDefaultSort = false;
  @Prop() hasAvatar = false;
  @Prop() hasStickyCheckbox = false;
  /** The avatar column is sticky, and so are the check boxes before it. */
  @Prop() hasStickyAvatar = false;
  @Prop() loading = false;
  /** "left", "center" or "right". */
  @Prop() align = 'left';
  @Prop() heading?: string;
  @Prop() headingLevel = 1;
  /** Shown instead of the table's own count, for pages where more rows are selected than the table holds. */
  @Prop() selectionCount?: number;
  @Prop() selectionLabel = 'selected';
  /** Shown while there are no rows. */
  @Prop() message?: string;
  @Prop({ mutable: true }) headerHasLeftSlot = false;
  @Prop({ mutable: true }) headerHasRightSlot = false;

  /** The table's own copies: the page's records are never changed. */
  @State() rows: Row[] = [];
  @State() sortDirection: SortDirection = 'none';
  @State() currentColumnSorted?: string;

  @Event() zuvDataTableSortChanged!: EventEmitter<SortChangeDetail>;
  /** The user changed the selection; carries all selected rows. */
  @Event() zuvRowSelected!: EventEmitter<DataTableRow[]>;
  @Event() zuvParentCheckboxChanged!: EventEmitter<CheckboxDetail>;
  /** A control in a cell changed; carries the detail of its event. */
  @Event() zuvCellChanged!: EventEmitter<unknown>;

  connectedCallback() {
    // Leaving the document stops the observer, and coming back need not cause a render, so the
    // headers are watched again here. On the first connection there are none yet.
    this.watchHeaders();
  }

  disconnectedCallback() {
    this.sizeChanges.disconnect();
  }

  componentWillLoad() {
    // Only direct children count, so a "left" slot inside a nested element does not open one here.
    // The children are looked at once, before the first render.
    this.headerHasLeftSlot = !!this.host.querySelector(':scope > [slot="left"]');
    this.headerHasRightSlot = !!this.host.querySelector(':scope > [slot="right"]');
    // Watchers do not run for the values a component starts with, so the first list is taken over
    // by hand. This comes before the sort settings, which do not depend on it.
    this.dataSourceHandler();
    // Only the first column with a `sorted` entry counts. If its value is neither "asc" nor
    // "desc", the table starts unsorted, even if a later column has a valid one.
    const key = this.isSortable
      ? Object.keys(this.columnNames ?? {}).find(key => this.getEntry(key).sorted)
      : undefined;
    const sorted = key && this.getEntry(key).sorted;
    if (sorted === 'asc' || sorted === 'desc') [this.currentColumnSorted, this.sortDirection] = [key, sorted];
  }

  componentDidRender() {
    this.placeStickyColumns();
    // A render can add or remove headers, so the observer is given the present ones each time.
    this.watchHeaders();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('dataSource')
  protected dataSourceHandler() {
    // Without a list, the rows already shown stay and only lose their selection. The copies are
    // shallow: `data` is still the page's object, so nothing here may write to it.
    this.updateCanSelectAll();
    this.rows =
      this.dataSource?.map(({ data, selected }, position) => ({
        data,
        selected: !!selected,
        index: this.getIndex(position),
      })) ?? this.rows.map(row => ({ ...row, selected: false }));
  }

  /** The page may set a new list before the paginator's new total, and the rows may be numbered as one page till then. */
  @Watch('totalItems')
  protected followTotal() {
    this.updateCanSelectAll();
    // With a page that starts at 2, a new list of two rows is numbered 2 and 3 while the total is
    // still 4. Once the total becomes 2, the rows are numbered 0 and 1. This works by position
    // because `rows` keeps the order of `dataSource`; the selection is carried over.
    if (this.holdsAllPages) this.rows = this.rows.map((row, position) => ({ ...row, index: this.getIndex(position) }));
  }

  private updateCanSelectAll() {
    // An undefined total means that no container has set one, and the page's own `canSelectAll`
    // stands. Null does count as set, and no list length equals it, so the result is then false.
    if (this.totalItems !== undefined) this.canSelectAll = this.holdsAllPages;
  }

  private get holdsAllPages() {
    return this.dataSource?.length === this.totalItems;
  }

  /**
   * A number of 0 or more in the record wins. Otherwise the position is used, moved on by the
   * start of the page if the list is only one page: position 1 on a page that starts at 2 gives 3.
   */
  private getIndex(position: number): number {
    const index = this.dataSource?.[position]?.index;
    if (typeof index === 'number' && index > -1) return index;
    return position + (this.holdsAllPages ? 0 : (this.range?.start ?? 0));
  }

  /** With `disableDefaultSort`: shows a column as sorted. */
  @Method()
  async sort(key: string, isAsc: boolean): Promise<void> {
    // Calls for an unknown, hidden or unsortable column are ignored without an error. No event is
    // emitted, and the rows stay as the page has ordered them.
    if (!this.disableDefaultSort || !this.columns.some(column => column.key === key && column.isSortable)) return;
    this.currentColumnSorted = key;
    this.sortDirection = isAsc ? 'asc' : 'desc';
  }

  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('zuvChange')
  protected handleChange({ target, detail }: CustomEvent<unknown>) {
    // Events from controls outside the data cells, such as those in the heading bar, are not cell
    // changes.
    if ((target as Element).closest('.data-cell')) this.zuvCellChanged.emit(detail);
  }

  @Listen('zuvCheckboxChanged')
  protected onZuvCheckboxChanged({ target, detail }: CustomEvent<CheckboxDetail>) {
    if (!this.host.querySelector('table')?.contains(target as Node)) return;
    // "parent" gives NaN here, which does no harm because that value is tested first. A check box
    // whose value matches no row number belongs to a cell, and its change is passed on as a cell
    // change.
    const index = parseInt(detail.value, 10);
    if (detail.value === 'parent') {
      this.select(() => true, !!detail.checked);
      this.zuvParentCheckboxChanged.emit(detail);
    } else if (this.rows.some(row => row.index === index)) this.select(row => row.index === index, !!detail.checked);
    else this.zuvCellChanged.emit({ ...detail });
  }

  private select(isMeant: (row: Row) => boolean, selected: boolean) {
    // The changed rows and the array are new objects, so the state change is noticed and a render
    // follows. The event comes after the assignment and therefore carries the new selection,
    // including rows on other pages, as copies that the listener may change.
    this.rows = this.rows.map(row => (isMeant(row) ? { ...row, selected } : row));
    this.zuvRowSelected.emit(this.selectedRows.map(row => ({ ...row })));
  }

  private get selectedRows() {
    return this.rows.filter(row => row.selected);
  }

  /** The rows on the current page, as they are shown. A table that holds all pages is sorted before it is paged. */
  private get shownRows(): Row[] {
    const { rows, range, currentColumnSorted, sortDirection } = this;
    const isSorted = !!currentColumnSorted && !this.disableDefaultSort;
    const sort = (rows: Row[]) => (isSorted ? sortRows(rows, currentColumnSorted, sortDirection === 'asc') : rows);
    // A range that ends at 0 or below is treated as no paging, and all rows are shown.
    if (!range || range.end <= 0) return sort(rows);
    // `end` is inclusive, hence the + 1. With a range of 2 to 3, the sorted names Al, Bo, Cy, Di
    // give Cy and Di.
    if (isSorted && this.holdsAllPages) return sort(rows).slice(range.start, range.end + 1);
    const isOnPage = ({ index }: Row) => index >= range.start && index <= range.end;
    // Rows are picked by their number, not by their position, so a list holding one page is
    // matched against the whole list. `filter` makes a new array, so sorting it in place leaves
    // `rows` alone.
    return sort(rows.filter(isOnPage).sort((a, b) => a.index - b.index));
  }

  /**
   * The set compares by identity: `shownRows` has to return the very objects of `rows`, as copies
   * would match nothing. Rows selected on other pages stay selected.
   */
  private selectPage = () => {
    const shown = new Set(this.shownRows);
    this.select(row => shown.has(row), true);
  };

  private getEntry(key: string): DataTableColumn {
    const entry = this.columnNames?.[key];
    // Brings both forms to one: "Note" becomes a `label` of "Note", and a key without an entry
    // gets empty settings.
    return typeof entry === 'string' ? { label: entry } : (entry ?? {});
  }

  private get columns(): Column[] {
    const keys = Object.keys(this.columnNames ?? this.rows[0]?.data ?? {}).filter(
      key => !this.hasAvatar || key !== 'avatar',
    );
    // The position is counted before hidden columns are dropped, but after the avatar column is
    // taken out. With a hidden first column, the second keeps position 1, so styles tied to a
    // column number still fit.
    return keys.flatMap((key, position) => {
      const { label = key, align = this.align, sticky, sortable = true, visible = true } = this.getEntry(key);
      const side = sticky === 'left' || sticky === 'right' ? sticky : undefined;
      return visible ? [{ key, position, label, align, sticky: side, isSortable: this.isSortable && sortable }] : [];
    });
  }

  private get headers() {
    // The child selectors leave out the headers of a table nested in a cell. Check box and avatar
    // headers are included, since their widths count for the sticky offsets.
    return Array.from(this.host.querySelectorAll<HTMLElement>('.zuv-table-wrapper > table > thead th'));
  }

  /** Header sizes change with the window, with a drawer beside the table, and with what loads in the cells. */
  private watchHeaders() {
    this.sizeChanges.disconnect();
    // A table that has left the document must not start observing again after the observer was
    // stopped.
    if (this.host.isConnected) for (const header of this.headers) this.sizeChanges.observe(header);
  }

  private placeStickyColumns() {
    positionStickyColumns(this.headers, this.host.querySelectorAll('.zuv-table-wrapper > table > tbody > tr'));
  }

  private getDirection(key: string): SortDirection {
    return key === this.currentColumnSorted ? this.sortDirection : 'none';
  }

  private setSortedColumn({ key, isSortable }: Column) {
    if (!isSortable) return;
    // The direction goes from none to up, down and back to none; another column starts at up,
    // since its own direction is "none". At "none" the key is cleared too. With
    // `disableDefaultSort` the state waits for the page to call `sort`, and the click only emits
    // the event.
    if (!this.disableDefaultSort) {
      this.sortDirection = NEXT_DIRECTION[this.getDirection(key)];
      this.currentColumnSorted = this.sortDirection === 'none' ? undefined : key;
    }
    this.zuvDataTableSortChanged.emit(toSortChange(key, this.sortDirection));
  }

  private handleHeaderCellKeyDown(event: KeyboardEvent, column: Column) {
    const sorts = event.keyCode === KeyCode.ENTER || event.keyCode === KeyCode.SPACE;
    // Other keys, above all Tab, pass through untouched. The four handled ones are stopped, so
    // that Space and the arrows do not scroll the page.
    if (!sorts && event.keyCode !== KeyCode.LEFT && event.keyCode !== KeyCode.RIGHT) return;
    event.preventDefault();
    event.stopPropagation();
    if (sorts) this.setSortedColumn(column);
    else if (column.isSortable) {
      // The arrows move between sortable headers only; the others have a tabindex of -1 and are
      // skipped.
      const sortable = this.headers.filter(header => header.classList.contains('zuv-sort'));
      findNeighbour(sortable, event.currentTarget as HTMLElement, event.keyCode === KeyCode.RIGHT)?.focus();
    }
  }

  /** Scrolls the header to the middle: at an edge, a sticky column could cover it. */
  private scrollToFocusedColumn = ({ currentTarget }: FocusEvent) => {
    const header = currentTarget as HTMLElement;
    if (header.classList.contains('focus-visible')) header.scrollIntoView({ block: 'nearest', inline: 'center' });
  };

  private showSortFocus(isShown: boolean) {
    // Toggled on all headers at once: a key released on a header shows the mark, and a mouse press
    // on one hides it.
    for (const header of this.headers) header.classList.toggle('zuv-sort-focus', isShown);
  }

  private get checkboxClasses() {
    // Used for the header and the body cells, so the column sticks as a whole.
    return { 'zuv-table-column-checkbox': true, 'zuv-is-sticky--left': this.hasStickyCheckbox || this.hasStickyAvatar };
  }

  private renderParentCheckbox() {
    const { range } = this;
    // The box is checked when the count equals the number of rows and mixed when it lies between.
    // Zero of zero cannot look checked, because the table is not rendered without rows. With a
    // `range`, the box opens the menu; the page entry counts both ends, so 0 to 1 gives 2.
    const count = this.selectedRows.length;
    return (
      <th scope="col" key="checkbox-column" class={{ ...this.checkboxClasses, 'zuv-toolbar': true }}>
        {range && (
          <zuv-menu ref={menu => (this.menu = menu)}>
            <zuv-menu-item id="data-table-select-page" clickHandler={this.selectPage}>
              {` ${text('DATA_TABLE.SELECT_ALL_ON_PAGE.message', 'Select all on page')} (${range.end + 1 - range.start})`}
            </zuv-menu-item>
            <zuv-menu-item
              id="data-table-select-all"
              disabled={!this.canSelectAll}
              clickHandler={() => this.select(() => true, true)}>
              {selectAllText()}
            </zuv-menu-item>
            <zuv-menu-item
              id="data-table-deselect-all"
              disabled={!count}
              hasDivider
              clickHandler={() => this.select(() => true, false)}>
              {text('DATA_TABLE.DESELECT_ALL.message', 'Deselect all')}
            </zuv-menu-item>
          </zuv-menu>
        )}
        <SelectBox
          id="zuv-table-checkbox-parent"
          value="parent"
          label={selectAllText()}
          checked={count === this.rows.length || (count > 0 && 'mixed')}
          openMenu={range && ((event, button) => void this.menu?.present(event, button))}
        />
      </th>
    );
  }

  private renderColumnHeader(column: Column) {
    const { key, isSortable } = column;
    // "none" for a column other than the sorted one, so at most one header shows a direction.
    const direction = this.getDirection(key);
    return (
      <th
        scope="col"
        key={key}
        id={`zuv-data-table-col-${column.position}`}
        class={{ ...getColumnClasses(column), 'zuv-sort': isSortable }}
        tabindex={isSortable ? '0' : '-1'}
        aria-sort={isSortable ? ARIA_SORT[direction] : undefined}
        onClick={() => this.setSortedColumn(column)}
        onKeyDown={event => this.handleHeaderCellKeyDown(event, column)}
        onKeyUp={() => this.showSortFocus(true)}
        onMouseDown={() => this.showSortFocus(false)}
        onFocus={this.scrollToFocusedColumn}>
        <ColumnLabel align={column.align} direction={direction} isKey={!this.columnNames}>
          {column.label}
        </ColumnLabel>
      </th>
    );
  }

  private renderRows(columns: Column[]) {
    const { range } = this;
    const isPaged = !!range && range.end > 0;
    const name = text('CHECKBOX.ARIA_LABEL.message', 'Checkbox Icon');
    // The row's number serves as its key, so an element stays with its record when sorting moves
    // it. Row numbers for screen readers start at 1 with the header: the first row of a page that
    // starts at 2 is 2 + 0 + 2 = 4.
    return this.shownRows.map(({ data, selected, index }, position) => {
      // The first visible column names the row's check box if it holds a non-empty text; a number
      // or an element there leads to the general name.
      const title = data[columns[0]?.key];
      return (
        <tr
          key={index}
          id={`${this.headerId}-row-${isPaged ? index : position}`}
          class={{ 'zuv-table-row-selected': selected }}
          aria-rowindex={isPaged ? range.start + position + 2 : undefined}>
          {this.selectable && (
            <td key="checkbox-column" class={this.checkboxClasses}>
              <SelectBox
                value={String(index)}
                label={(typeof title === 'string' && title) || name}
                checked={selected}
              />
            </td>
          )}
          {this.hasAvatar && renderAvatarCell(data['avatar'], this.hasStickyAvatar)}
          {columns.map(column => renderDataCell(data[column.key], column))}
        </tr>
      );
    });
  }

  private renderTable() {
    // Each read of `columns` builds the list anew, so it is read once and handed to header and
    // body.
    const { columns, range } = this;
    return (
      <table
        key="table"
        role="table"
        aria-labelledby={this.heading ? this.headerId : undefined}
        aria-rowcount={range && this.rows.length + 1}>
        <thead>
          <tr aria-rowindex={range && 1}>
            {this.selectable && this.renderParentCheckbox()}
            {this.hasAvatar && (
              <th
                scope="col"
                key="avatar-column"
                class={{ 'zuv-table-column-avatar-header': true, 'zuv-is-sticky--left': this.hasStickyAvatar }}></th>
            )}
            {columns.map(column => this.renderColumnHeader(column))}
          </tr>
        </thead>
        <tbody>{this.renderRows(columns)}</tbody>
      </table>
    );
  }

  render() {
    const { heading, headingLevel, headerId, selectable, selectionLabel, range } = this;
    // The selection bar belongs to every selectable table, while the side slots open only if they
    // have content.
    const slots = { 'selection-bar': selectable, left: this.headerHasLeftSlot, right: this.headerHasRightSlot };
    const count = this.selectedRows.length;
    // The children are hidden by a class and their slot stays rendered, so they can show again as
    // soon as the rows are gone.
    const hasRows = this.rows.length > 0;
    return (
      <Host
        class={{
          'zuv-table-paging': !!(range?.start || range?.end),
          'zuv-is-loading': this.loading,
          'zuv-has-content': hasRows,
          'zuv-right-align': this.align === 'right',
          'zuv-center-align': this.align === 'center',
          zuv_sys_helper_scrollbarDark: true,
        }}>
        {(heading || selectable || slots.left || slots.right) && (
          <HeadingBar
            {...{ heading, headingLevel, headerId, selectionLabel, slots }}
            selectionNumber={this.selectionCount ?? count}
            selected={selectable || count > 0}
          />
        )}
        {this.loading && <LoadingBar />}
        <div key="wrapper" class={{ 'zuv-table-wrapper': true, 'zuv-has-bottom-border': !!range }}>
          {hasRows && this.renderTable()}
          <div key="empty" class={{ 'main-content': true, 'zuv-data-table-invisible': hasRows }}>
            <span>{this.message}</span>
            <slot></slot>
          </div>
        </div>
      </Host>
    );
  }
}
