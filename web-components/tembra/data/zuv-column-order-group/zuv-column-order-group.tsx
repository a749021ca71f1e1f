import { Component, Element, Event, type EventEmitter, Host, Listen, Prop, Watch, h } from '@stencil/core';
import { KeyCode, trackComponentUsage } from '../../utils';
import type { DataTableColumns } from '../zuv-data-driven-table/data-table-row';
import { swapRows } from './swap-rows';

export interface ColumnOrderDetail {
  /** The column that moved. */
  columnKey: string;
  /** All keys in their new order. */
  order: string[];
}

/** Lets the user put columns in another order. Its rows come from `columnNames`, or are its own children. */
@Component({ tag: 'zuv-column-order-group', styleUrl: 'zuv-column-order-group.scss', scoped: true })
export class ZuvColumnOrderGroup {
  private isMoving = false;
  /** Rows are moved in the DOM without the renderer knowing, so new columns need new rows. */
  private generation = 0;
  private renderedOrder?: string[];
  private readonly rowChanges = new MutationObserver(() => this.updateRows());

  @Element() private host!: HTMLElement;

  /** As for a table: the heading by column key. */
  @Prop() columnNames?: DataTableColumns;
  /** In place of "Move up" in the user's language. */
  @Prop() goUpButtonTooltipText = '';
  /** In place of "Move down" in the user's language. */
  @Prop() goDownButtonTooltipText = '';

  /** A row has moved up. */
  @Event() zuvReorderColumnToLeft!: EventEmitter<ColumnOrderDetail>;
  /** A row has moved down. */
  @Event() zuvReorderColumnToRight!: EventEmitter<ColumnOrderDetail>;
  @Event() zuvColumnOrderGroupWillAnimate!: EventEmitter<void>;
  @Event() zuvColumnOrderGroupDidAnimate!: EventEmitter<void>;

  connectedCallback() {
    this.rowChanges.observe(this.host, { childList: true });
  }

  disconnectedCallback() {
    this.rowChanges.disconnect();
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Watch('columnNames')
  protected followColumns(columns: DataTableColumns | undefined) {
    // If the page sets the order that it was just told, the rows stay, and with them the focus.
    if (Object.keys(columns ?? {}).join() !== this.order.join()) {
      this.generation++;
      this.renderedOrder = undefined;
    }
  }

  @Listen('zuvColumnOrderItemLoaded')
  protected onColumnOrderItemLoaded({ target }: CustomEvent<void>) {
    const row = target as HTMLZuvColumnOrderItemElement;
    row.goUpButtonTooltipText ||= this.goUpButtonTooltipText;
    row.goDownButtonTooltipText ||= this.goDownButtonTooltipText;
  }

  /** The arrow keys lead from row to row. */
  @Listen('keydown')
  protected moveFocus(event: KeyboardEvent) {
    if (event.keyCode !== KeyCode.UP && event.keyCode !== KeyCode.DOWN) return;
    event.preventDefault();
    const index = this.rows.findIndex(row => row.contains(event.target as Node));
    this.rows[index + (event.keyCode === KeyCode.UP ? -1 : 1)]?.querySelector('zuv-card')?.focus();
  }

  @Listen('zuvReorderColumnUpClicked')
  @Listen('zuvReorderColumnDownClicked')
  protected async moveRow({ type, target }: CustomEvent<void>) {
    const row = target as HTMLZuvColumnOrderItemElement;
    const isUp = type === 'zuvReorderColumnUpClicked';
    const step = isUp ? -1 : 1;
    const index = this.rows.indexOf(row);
    const neighbour = this.rows[index + step];
    if (this.isMoving || !neighbour) return;

    this.isMoving = true;
    this.zuvColumnOrderGroupWillAnimate.emit();
    // Move the neighbour instead: moving the row itself would lose its focus.
    await swapRows(row, neighbour, isUp, () => {
      if (this.rows.includes(neighbour)) row.insertAdjacentElement(isUp ? 'afterend' : 'beforebegin', neighbour);
    });
    this.isMoving = false;
    // At the end of the list the pressed button becomes disabled.
    if (!this.rows[index + 2 * step] && row.matches(':focus-within')) row.querySelector('zuv-card')?.focus();
    (isUp ? this.zuvReorderColumnToLeft : this.zuvReorderColumnToRight).emit({
      columnKey: row.columnKey,
      order: this.order,
    });
    this.zuvColumnOrderGroupDidAnimate.emit();
  }

  private get rows() {
    return Array.from(this.host.querySelectorAll('zuv-column-order-item'));
  }

  private get order() {
    return this.rows.map(row => row.columnKey);
  }

  private updateRows() {
    for (const row of this.rows) void row.updateIndex();
  }

  render() {
    const columns = this.columnNames ?? {};
    this.renderedOrder = this.columnNames && (this.renderedOrder ?? Object.keys(columns));
    return (
      <Host>
        {this.renderedOrder?.map(key => {
          const entry = columns[key];
          return (
            <zuv-column-order-item
              key={`${this.generation}-${key}`}
              columnKey={key}
              columnName={typeof entry === 'string' ? entry : (entry?.label ?? key)}
              goUpButtonTooltipText={this.goUpButtonTooltipText}
              goDownButtonTooltipText={this.goDownButtonTooltipText}></zuv-column-order-item>
          );
        })}
      </Host>
    );
  }
}
