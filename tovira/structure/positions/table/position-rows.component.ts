/*
 * Renders the body of a positions table from a flat list of rows, each of which can carry its
 * versions as `children`. It keeps no state of its own: `isExpanded` and `isLoading` on the row
 * decide what appears beneath it, and the events of the rows are passed up to the parent. A toggle
 * therefore shows only once the parent supplies a changed row.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import type { PositionRow } from '../../core';
import { PositionRowComponent, PositionVersionRowComponent, type RowMenuRequest } from './position-row.components';

/** The rows of positions. An expanded position is followed by its versions. */
@Component({
  selector: 'tbody[bsPaPositionRows]',
  imports: [PositionRowComponent, PositionVersionRowComponent, TranslatePipe],
  template: `
    @for (row of rows(); track row.nodeId) {
      <tr
        bsPaPositionRow
        [row]="row"
        [isViewAllPositions]="isViewAllPositions()"
        [enableJobTypeColumn]="enableJobTypeColumn()"
        [isNarrow]="isNarrow()"
        (openPathModalEvent)="openPathModalEvent.emit($event)"
        (menuEvent)="menuEvent.emit($event)"
        (employeeModalEvent)="employeeModalEvent.emit($event)"
        (toggled)="toggled.emit($event)"
        (viewOrDeleteModalEvent)="positionOpened.emit($event)"></tr>
      @if (row.isExpanded) {
        @for (version of row.children; track version.nodeId) {
          <tr
            bsPaPositionVersionRow
            [childRow]="version"
            [isViewAllPositions]="isViewAllPositions()"
            [enableJobTypeColumn]="enableJobTypeColumn()"
            [isNarrow]="isNarrow()"
            (openPathModalEvent)="openPathModalEvent.emit($event)"
            (menuEvent)="menuEvent.emit($event)"
            (employeeModalEvent)="employeeModalEvent.emit($event)"
            (viewOrDeleteModalEvent)="versionOpened.emit($event)"></tr>
        } @empty {
          <tr [class]="row.nodeId + '-1'" [id]="row.nodeId + '-1'">
            <td [colSpan]="columnCount()">{{ versionsNoteOf(row) | translate }}</td>
          </tr>
        }
      } @else {
        <tr hidden [class]="row.nodeId + '-1'" [id]="row.nodeId + '-1'"></tr>
      }
    }
  `,
  styles: `
    td {
      padding-block: var(--zuv_ref_spacing_16);
    }
  `,
})
export class PositionRowsComponent {
  readonly rows = input.required<PositionRow[]>();
  /**
   * Lets the note in place of the versions span the full width of the table, so it has to match
   * the number of columns shown.
   */
  readonly columnCount = input.required<number>();
  readonly isViewAllPositions = input(false);
  readonly enableJobTypeColumn = input(false);
  readonly isNarrow = input(false);

  readonly openPathModalEvent = output<PositionRow>();
  readonly menuEvent = output<RowMenuRequest>();
  readonly employeeModalEvent = output<PositionRow>();
  /**
   * Comes from position rows only; version rows have no binding for it.
   */
  readonly toggled = output<PositionRow>();
  /**
   * Both kinds of row emit `viewOrDeleteModalEvent` for a click on the name. It is split into this
   * output and `versionOpened`, so the parent knows which kind was clicked.
   */
  readonly positionOpened = output<PositionRow>();
  readonly versionOpened = output<PositionRow>();

  /** Shown instead of the versions of an expanded row. */
  protected versionsNoteOf({ isLoading, children }: PositionRow): string {
    // Loading goes first, because `children` may still be unset then. After that, an empty array
    // is truthy and means that there are no versions, while undefined means that they have not
    // been loaded.
    if (isLoading) return 'cxhr.positionStructure.positions.loadingVersions';
    return children
      ? 'cxhr.positionStructure.positions.noChildRowMessage'
      : 'cxhr.positionStructure.positions.versionsNotLoaded';
  }
}
