/*
 * Supplies the table rows for a position and for one of its versions, two components that render
 * the same template file. A shared base class holds the display flags, the derived cell values and
 * the outputs, and each subclass contributes the row signal and an `isVersion` constant. Data
 * comes in through inputs, and clicks leave as outputs that carry the row.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, Directive, computed, input, output, type Signal } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import type { PositionRow } from '../../core';
import { POSITION_STATUSES } from './position-status';
import { FormatEffectiveDatePipe, IncumbentSummaryPipe } from './position.pipes';

export interface RowMenuRequest {
  row: PositionRow;
  isVersion: boolean;
}

/** The cells of a position or of one of its versions, which use the same columns. */
@Directive()
abstract class PositionCells {
  readonly isViewAllPositions = input(false);
  readonly enableJobTypeColumn = input(false);
  /** A phone has room for the name alone, with the most important below it. */
  readonly isNarrow = input(false);
  readonly openPathModalEvent = output<PositionRow>();
  readonly menuEvent = output<RowMenuRequest>();
  readonly employeeModalEvent = output<PositionRow>();
  readonly toggled = output<PositionRow>();
  /** The user has clicked the name. */
  readonly viewOrDeleteModalEvent = output<PositionRow>();

  /**
   * The computed values below read this signal lazily. Subclass fields are set after those of the
   * base class, so reading it in a base constructor or plain initializer would find undefined.
   */
  protected abstract readonly row: Signal<PositionRow>;
  protected abstract readonly isVersion: boolean;
  /**
   * A status without an entry shows its raw text in a neutral tone, and a null one an empty label.
   */
  protected readonly status = computed(
    () => POSITION_STATUSES[this.row().status] ?? { label: this.row().status ?? '', tone: 'neutral' },
  );
  /**
   * Keeps the last two segments: "A/B/C" gives "B/C", "A" stays "A", and a missing path gives an
   * empty string.
   */
  protected readonly pathEnd = computed(() => (this.row().path ?? '').split('/').slice(-2).join('/'));
  protected readonly code = computed(() =>
    this.isViewAllPositions() ? this.row().jobCode : this.row().positionNumber,
  );
  protected readonly expandButtonClass = computed(() =>
    this.isViewAllPositions()
      ? 'all-positions-container__expand-position-button'
      : 'positions-container__expand-position-button',
  );
}

@Component({
  selector: 'tr[bsPaPositionRow]',
  imports: [FormatEffectiveDatePipe, IncumbentSummaryPipe, NgTemplateOutlet, PlaSharedModule],
  templateUrl: './position-row.component.html',
  styleUrl: './position-row.css',
  host: {
    '[class]': 'row().nodeId',
    '[class.zuv-table-row-expanded]': 'row().isExpanded',
    '[class.zuv-table-row-expandable]': '!row().isExpanded',
  },
})
export class PositionRowComponent extends PositionCells {
  readonly row = input.required<PositionRow>();
  protected readonly isVersion = false;
}

@Component({
  selector: 'tr[bsPaPositionVersionRow]',
  imports: [FormatEffectiveDatePipe, IncumbentSummaryPipe, NgTemplateOutlet, PlaSharedModule],
  templateUrl: './position-row.component.html',
  styleUrl: './position-row.css',
  host: { class: 'zuv-row-highlight', '[class]': 'row().nodeId', '[id]': 'row().nodeId' },
})
export class PositionVersionRowComponent extends PositionCells {
  readonly childRow = input.required<PositionRow>();
  /**
   * The same signal under the name that the base class and the host bindings read. It must stay
   * below `childRow`, since fields are initialized in order.
   */
  protected readonly row = this.childRow;
  protected readonly isVersion = true;
}
