import {
  Component,
  Element,
  Event,
  type EventEmitter,
  Host,
  Listen,
  Method,
  Prop,
  forceUpdate,
  h,
} from '@stencil/core';
import { readState } from '../../forms/toggle/checked-state';
import type { CheckboxDetail } from '../../forms/toggle/zuv-checkbox-icon/zuv-checkbox-icon';
import { createKzrLogger, trackComponentUsage, makeUniqueId } from '../../utils';
import { LoadingBar } from '../table/cells';
import { HeadingBar } from '../table/heading-bar';
import type { Side } from '../table/sticky-columns';
import type { PageRange } from '../zuv-paginator/paginator-change';
import { layColumns } from './columns';
import { ExpandableRows, type ZebraPattern, updateCustomZebraPattern } from './expandable-rows';
import { PinnedGroups } from './pinned-groups';

const logger = createKzrLogger('zuv-data-table');

const ROW_CHECKBOX =
  'tbody :is(.zuv-table-column-checkbox, .zuv-data-table-checkbox-button, td:first-child) zuv-checkbox-icon';
const STRUCTURE = 'table, thead, tbody, tfoot, tr, td, th, zuv-th';

/**
 * Gives the page's own `table` the system's look, sticky parts and expandable rows. The page sorts, pages and selects.
 * Slots besides the table: "left" and "right" in the heading bar.
 */
@Component({ tag: 'zuv-data-table', styleUrl: 'zuv-data-table.scss', scoped: true })
export class ZuvDataTable {
  private readonly headerId = makeUniqueId('data-table-header');
  private tableWrapper!: HTMLElement;
  private pinnedGroups?: PinnedGroups;
  private readonly shownStates = new WeakMap<Element, unknown>();
  private readonly sizeChanges = new ResizeObserver(() => this.followSize());
  private readonly pageChanges = new MutationObserver(changes => this.followPage(changes));

  @Element() private host!: HTMLElement;

  @Prop() heading?: string;
  @Prop() headingLevel = 1;
  /** When set, the heading bar says how many rows are selected. */
  @Prop() selectionCount?: number;
  @Prop() selectionLabel = 'selected';
  /** Hides the table and shows what has the class "zuv-empty-message". */
  @Prop() isEmpty = false;
  @Prop() loading = false;
  /** The header stays in view: in the table's box with `--zuv-data-table-max-height`, else in the page. */
  @Prop() stickyHeaders = false;
  @Prop() stickyFooters = false;
  /** Tints every second row. */
  @Prop() zebra = false;
  /** Tints the shown rows in blocks; true is every second one. */
  // `string` is among the types as the Angular wrapper (output target 1.5) would turn objects into booleans.
  @Prop() customZebra: ZebraPattern | boolean | string = false;
  @Prop() noRowHover = false;
  /** The column, counted from 1, in which child rows are indented. */
  @Prop() indentedColumn = 2;
  /** 0 switches the indentation off. */
  @Prop() indentationScaler = 1;
  @Prop() hasChildRowBorders = false;
  @Prop() hasStickyCheckbox = false;
  /** The column under the "empty" header is sticky, and so are the check boxes before it. */
  @Prop() hasStickyAvatar = false;
  /** "left", "center" or "right". */
  @Prop() align = 'left';
  /** Accepted as by `zuv-data-driven-table`; here the markup decides. */
  @Prop() hasAvatar?: boolean;
  /** Accepted as by `zuv-data-driven-table`; here the markup decides. */
  @Prop() columnNames?: object;
  /** Accepted as by `zuv-data-driven-table`; here each `zuv-th` is `sortable` or not. */
  @Prop() isSortable = false;
  /** Accepted as by `zuv-data-driven-table`; here the page always sorts. */
  @Prop() disableDefaultSort = false;
  /** Set by the container. */
  @Prop() range?: PageRange;
  /** Accepted as by `zuv-data-driven-table`; here the page selects. */
  @Prop() canSelectAll = true;
  @Prop({ mutable: true }) headerHasLeftSlot = false;
  @Prop({ mutable: true }) headerHasRightSlot = false;

  @Event() zuvExpandableRowToggled!: EventEmitter<void>;
  /** The user toggled the check box of a row. */
  @Event() zuvRowSelected!: EventEmitter<CheckboxDetail>;
  /** Another control in a cell changed; carries the detail of its event. */
  @Event() zuvCellChanged!: EventEmitter<unknown>;
  /** The user toggled the check box in the header. */
  @Event() zuvParentCheckboxChanged!: EventEmitter<CheckboxDetail>;

  connectedCallback() {
    this.pageChanges.observe(this.host, { childList: true, subtree: true, attributeFilter: ['style'] });
    if (this.pinnedGroups) forceUpdate(this);
  }

  disconnectedCallback() {
    this.pageChanges.disconnect();
    this.sizeChanges.disconnect();
    this.stopPinning();
  }

  componentWillLoad() {
    this.headerHasLeftSlot = !!this.host.querySelector(':scope > [slot="left"]');
    this.headerHasRightSlot = !!this.host.querySelector(':scope > [slot="right"]');
  }

  componentDidRender() {
    if (!this.host.isConnected) return;
    this.pinnedGroups ??= new PinnedGroups(this.host, this.tableWrapper);
    this.repairHeaderRow();
    this.prepareTree();
    this.updateRowPattern();
    this.nameTable();
    for (const box of this.host.querySelectorAll<HTMLZuvCheckboxIconElement>(ROW_CHECKBOX))
      this.showCheckbox(box, false);
    layColumns(this.host, this.getStickySide);
    this.toggleSticky();
    // Watch the headers too: columns can change their size while the parent keeps its own.
    this.sizeChanges.disconnect();
    for (const element of [this.host.parentElement ?? this.host, ...this.host.querySelectorAll('zuv-th')])
      this.sizeChanges.observe(element);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  /** Expands or collapses the row whose control has this class: the row's name followed by "-button". */
  @Method()
  async toggleCollapse(controlName: string): Promise<void> {
    const result = new ExpandableRows(this.host).toggle(controlName);
    if (result === 'missing') {
      logger.warn(`Either the row or button associated the row-expansion button id '${controlName}' does not exist`);
    }
    if (result !== 'toggled') return;
    this.updateRowPattern();
    this.zuvExpandableRowToggled.emit();
  }

  /** Updates the tree after rows have changed their names. Added and removed rows are noticed automatically. */
  @Method()
  async forceRender(): Promise<void> {
    forceUpdate(this);
  }

  @Listen('zuvChange')
  protected handleChange({ target, detail }: CustomEvent<unknown>) {
    if ((target as Element).closest('td')) this.zuvCellChanged.emit(detail);
  }

  @Listen('zuvCheckboxChanged')
  protected onZuvCheckboxChanged({ target, detail }: CustomEvent<CheckboxDetail>) {
    const box = target as Element;
    if (box.closest('thead')) this.zuvParentCheckboxChanged.emit(detail);
    else if (box.matches(ROW_CHECKBOX)) this.zuvRowSelected.emit(detail);
    else if (box.closest('td')) this.zuvCellChanged.emit(detail);
  }

  @Listen('zuvCheckboxCheckedChanged')
  protected setSelectedRowClass({ target }: CustomEvent<CheckboxDetail>) {
    const box = target as HTMLZuvCheckboxIconElement;
    if (box.matches(ROW_CHECKBOX)) this.showCheckbox(box, true);
  }

  /** Unless the box has changed, a row keeps the selected look that the page gave it. */
  private showCheckbox(box: HTMLZuvCheckboxIconElement, hasChanged: boolean) {
    const state = readState(box.checked);
    if (state === true || hasChanged) box.closest('tr')?.classList.toggle('zuv-table-row-selected', state === true);
    if (this.shownStates.get(box) === state) return;
    this.shownStates.set(box, state);
    const button = box.closest('zuv-button');
    // Once rendered, a button has moved its role to the native button inside.
    if (button?.role === 'checkbox' || button?.shadowRoot?.querySelector('[role="checkbox"]'))
      button.setAttribute('aria-checked', String(state));
  }

  private followPage(changes: MutationRecord[]) {
    const isStructure = (node: Node) => node instanceof HTMLElement && !node.inert && node.matches(STRUCTURE);
    if (changes.some(({ addedNodes, removedNodes }) => [...addedNodes, ...removedNodes].some(isStructure))) {
      // Before the buttons in new rows render for the first time: they would render again for the attributes set here.
      this.prepareTree();
      forceUpdate(this);
    }
    if (changes.some(({ type, target }) => type === 'attributes' && target === this.host)) this.toggleSticky();
  }

  private prepareTree() {
    if (this.host.id) new ExpandableRows(this.host).prepare(this.host.id, this);
  }

  private followSize() {
    layColumns(this.host, this.getStickySide);
    // In the next frame, because a ResizeObserver's callback must not change the sizes that it watches.
    if (this.host.classList.contains('zuv-page-sticky')) requestAnimationFrame(this.resizePinned);
  }

  private resizePinned = () => {
    this.pinnedGroups?.resize();
    this.toggleSticky();
  };

  private getStickySide = ({ sticky, type }: HTMLZuvThElement): Side | undefined => {
    if (sticky === 'left' || sticky === 'right') return sticky;
    const isCheckbox = type === 'parent-checkbox' || type === 'parent-checkbox-menu';
    const sticks = isCheckbox
      ? this.hasStickyCheckbox || this.hasStickyAvatar
      : type === 'empty' && this.hasStickyAvatar;
    return sticks ? 'left' : undefined;
  };

  /** The HTML parser moves unknown elements out of a table row. */
  private repairHeaderRow() {
    const row = this.host.querySelector('thead tr');
    if (row && !row.children.length) row.append(...this.host.querySelectorAll('zuv-th'));
  }

  private nameTable() {
    const table = this.host.querySelector('table');
    const current = table?.getAttribute('aria-labelledby');
    if (this.heading && !current) table?.setAttribute('aria-labelledby', this.headerId);
    else if (!this.heading && current === this.headerId) table?.removeAttribute('aria-labelledby');
  }

  private updateRowPattern() {
    const { customZebra } = this;
    const everySecond = { numberOfNonTintedRows: 1, numberOfTintedRows: 1 };
    const pattern = typeof customZebra === 'object' ? customZebra : readState(customZebra) && everySecond;
    if (pattern) updateCustomZebraPattern(this.host, pattern);
  }

  private toggleSticky() {
    const sticks = (this.stickyHeaders || this.stickyFooters) && this.host.isConnected;
    if (!sticks || getComputedStyle(this.host).getPropertyValue('--zuv-data-table-max-height'))
      return this.stopPinning();
    window.addEventListener('scroll', this.handleFixedTableElements, { capture: true, passive: true });
    this.handleFixedTableElements();
  }

  private stopPinning() {
    window.removeEventListener('scroll', this.handleFixedTableElements, { capture: true });
    this.pinnedGroups?.releaseAll();
  }

  private handleFixedTableElements = () => {
    this.pinnedGroups?.update({ headers: this.stickyHeaders, footers: this.stickyFooters });
  };

  render() {
    const { heading, headingLevel, headerId, selectionCount, selectionLabel, range } = this;
    const slots = { left: this.headerHasLeftSlot, right: this.headerHasRightSlot };
    const selected = typeof selectionCount === 'number';
    return (
      <Host
        class={{
          'zuv-sticky-headers': this.stickyHeaders,
          'zuv-sticky-footers': this.stickyFooters,
          'zuv-table-zebra': this.zebra,
          'zuv-no-row-hover': this.noRowHover,
          'zuv-right-align': this.align === 'right',
          'zuv-center-align': this.align === 'center',
          'zuv-table-paging': !!(range?.start || range?.end),
          'zuv-is-loading': this.loading,
        }}>
        {(heading || selected || slots.left || slots.right) && (
          <HeadingBar
            {...{ heading, headingLevel, headerId, selectionLabel, selected, slots }}
            selectionNumber={selectionCount}
          />
        )}
        {this.loading && <LoadingBar />}
        <div
          key="wrapper"
          class={{ 'zuv-table-wrapper': true, 'zuv-empty-table-message': this.isEmpty }}
          aria-busy={this.loading ? 'true' : undefined}
          ref={wrapper => (this.tableWrapper = wrapper!)}>
          <slot></slot>
        </div>
      </Host>
    );
  }
}
