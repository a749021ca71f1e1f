/*
 * Draws a column header as a label, a "select all" box or an unseen text, and lets the user sort
 * by it. A click, or a key that is turned into one, ends in `setSortedColumn`, which clears the
 * other headers of the table, advances its own direction and sends the sort event. The headers
 * share no store: they find each other in the document and reset each other through
 * `setSortDirection`. The header doesn't reorder rows or tick their boxes, but leaves that to
 * whoever listens.
 */
import { Component, Element, Event, type EventEmitter, Host, Method, Prop, State, h } from '@stencil/core';
import type { CheckboxDetail } from '../../forms/toggle/zuv-checkbox-icon/zuv-checkbox-icon';
import { KeyCode, trackComponentUsage } from '../../utils';
import {
  ARIA_SORT,
  ColumnLabel,
  NEXT_DIRECTION,
  SelectBox,
  type SortChangeDetail,
  type SortDirection,
  findNeighbour,
  selectAllText,
  toSortChange,
} from '../table/cells';

/** A column header of a `zuv-data-table`. Enter and Space on a sortable one click it, so a page can sort on `click`. */
@Component({ tag: 'zuv-th', styleUrl: 'zuv-th.scss', scoped: true })
export class ZuvTh {
  @Element() private host!: HTMLElement;

  /** "default", "parent-checkbox", "parent-checkbox-menu" (needs a `zuv-menu` inside), or "empty" above avatars. */
  @Prop() type = 'default';
  /** Id of the `zuv-menu` to open, when the header holds several. */
  @Prop() opens: string | null = null;
  /**
   * Turns on sorting by click and keys, the tab stop and `aria-sort`.
   */
  @Prop() sortable = false;
  /** "none", "asc" or "desc". */
  @Prop() initialSortDirection = 'none';
  /** "left" or "right": the column stays at that edge. */
  @Prop() sticky: string | boolean = false;
  /** "left", "center" or "right". */
  @Prop() align = 'left';
  /** When false, the label is there for screen readers only. */
  @Prop() visible = true;
  /** The key in the sort event; without it, the id. */
  @Prop() sortKey?: string;

  @State() sortDirection: SortDirection = 'none';
  /**
   * "mixed" stands for a partial selection. The owner sets it through `setParentCheckbox`, as the
   * header doesn't know the rows.
   */
  @State() parentChecked: boolean | 'mixed' = false;

  @Event() zuvDataTableSortChanged!: EventEmitter<SortChangeDetail>;
  /** The user toggled the box of a "parent-checkbox" header. */
  @Event() zuvDataTableCheckboxChanged!: EventEmitter<void>;

  componentWillLoad() {
    // The property is read once. Later changes to it have no effect; `setSortDirection` is the way
    // to change the arrow.
    this.sortDirection = toDirection(this.initialSortDirection);
  }

  componentDidLoad() {
    trackComponentUsage(this.host);
  }

  @Method()
  async setParentCheckbox(state: boolean | 'mixed'): Promise<void> {
    this.parentChecked = state;
  }

  /** Shows the arrow for "asc" or "desc", or none; sends no event. */
  @Method()
  async setSortDirection(direction: string): Promise<void> {
    this.sortDirection = toDirection(direction);
  }

  private get sortableHeaders(): HTMLZuvThElement[] {
    // Without a surrounding table, the headers under the same parent count as its neighbours. The
    // result includes this header, which arrow keys need as their starting point.
    const table = this.host.closest('table, zuv-data-table') ?? this.host.parentElement;
    return Array.from(table?.querySelectorAll('zuv-th') ?? []).filter(header => header.sortable);
  }

  private setSortedColumn = () => {
    if (!this.sortable) return;
    // Resets the others through a method that sends no event, so one click gives one sort event,
    // from this header.
    for (const header of this.sortableHeaders) if (header !== this.host) void header.setSortDirection('none');
    this.sortDirection = NEXT_DIRECTION[this.sortDirection];
    this.zuvDataTableSortChanged.emit(toSortChange(this.sortKey ?? this.host.id, this.sortDirection));
  };

  private handleKeyDown = (event: KeyboardEvent) => {
    // Keys pressed in something inside the header, such as its checkbox or menu, bubble up here
    // and must not sort.
    if (!this.sortable || event.target !== this.host) return;
    const { keyCode } = event;
    if (keyCode === KeyCode.ENTER || keyCode === KeyCode.SPACE) {
      // Stops Space from scrolling the page. The click below then runs `setSortedColumn` and also
      // reaches listeners of the page.
      event.preventDefault();
      this.host.click();
    } else if (keyCode === KeyCode.LEFT || keyCode === KeyCode.RIGHT) {
      event.preventDefault();
      this.showFocus(false);
      findNeighbour<HTMLElement>(this.sortableHeaders, this.host, keyCode === KeyCode.RIGHT)?.focus();
    } else if (keyCode === KeyCode.TAB) this.showFocus(false);
  };

  /**
   * The focus mark belongs to the keyboard: key up sets it, mouse down removes it. After Tab or an
   * arrow key the key up arrives at the newly focused header, so the mark moves along with the
   * focus.
   */
  private showFocus(isShown: boolean) {
    this.host.classList.toggle('zuv-sort-focus', isShown && this.sortable);
  }

  private reportCheckbox = ({ detail }: CustomEvent<CheckboxDetail>) => {
    // Change events from boxes in the slotted content can bubble up to the same listener. Only the
    // header's own box has the value "parent".
    if (detail.value !== 'parent') return;
    this.parentChecked = detail.checked;
    this.zuvDataTableCheckboxChanged.emit();
  };

  private findMenu() {
    const menus = Array.from(this.host.querySelectorAll('zuv-menu'));
    // Falls back to the first menu when `opens` is null or matches no id.
    return menus.find(menu => menu.id === this.opens) ?? menus[0];
  }

  private renderCheckbox() {
    const hasMenu = this.type === 'parent-checkbox-menu';
    // Fails at render, since a menu button with nothing to open would otherwise go unnoticed until
    // someone clicks it.
    if (hasMenu && !this.findMenu()) {
      throw new Error("Zuv-th: A zuv-menu must inside the zuv-th component to use the 'parent-checkbox-menu' type");
    }
    return (
      <div key="checkbox" {...{ onZuvCheckboxChanged: this.reportCheckbox }}>
        <SelectBox
          id={`zuv-table-checkbox-parent-${this.host.id || 'id'}`}
          value="parent"
          label={selectAllText()}
          checked={this.parentChecked}
          openMenu={hasMenu ? (event, button) => void this.findMenu()?.present(event, button) : undefined}
        />
        <span class="unseen">
          <slot></slot>
        </span>
      </div>
    );
  }

  private renderLabel() {
    // The slot is still rendered, so screen readers keep a name for the column.
    if (this.type === 'empty' || !this.visible) {
      return (
        <span key="unseen" class="unseen">
          <slot></slot>
        </span>
      );
    }
    return (
      <ColumnLabel align={this.align} direction={this.sortDirection}>
        <slot></slot>
      </ColumnLabel>
    );
  }

  render() {
    const { sortable, sticky, type } = this;
    const hasCheckbox = type === 'parent-checkbox' || type === 'parent-checkbox-menu';
    return (
      <Host
        role="columnheader"
        tabindex={sortable ? '0' : '-1'}
        aria-sort={sortable ? ARIA_SORT[this.sortDirection] : undefined}
        class={{
          'zuv-table-column-checkbox': hasCheckbox,
          'zuv-toolbar': hasCheckbox,
          'zuv-table-column-avatar-header': type === 'empty',
          'data-cell': true,
          'zuv-sort': sortable,
          'zuv-is-sticky': sticky === 'left' || sticky === 'right',
          'zuv-is-sticky--left': sticky === 'left',
          'zuv-is-sticky--right': sticky === 'right',
        }}
        onClick={this.setSortedColumn}
        onMouseDown={() => this.showFocus(false)}
        onKeyDown={this.handleKeyDown}
        onKeyUp={() => this.showFocus(true)}>
        {hasCheckbox ? this.renderCheckbox() : this.renderLabel()}
      </Host>
    );
  }
}

/**
 * Anything but the exact words "asc" and "desc" counts as unsorted, so "ASC" gives "none".
 */
function toDirection(value: string): SortDirection {
  return value === 'asc' || value === 'desc' ? value : 'none';
}
