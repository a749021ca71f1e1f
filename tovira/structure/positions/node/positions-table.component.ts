/*
 * Declares the table for the positions of one job node: its columns, its inputs and the events it
 * sends to the page around it. It changes no data itself; a click on a row becomes an event, and
 * the page does the checks and the navigation. What it shares with other position tables comes
 * from PositionsTableBase.
 */
import { Component, computed, input, output } from '@angular/core';
import { POSITIONS_TABLE_ID, type NodeSummary, type PositionRow } from '../../core';
import type { RowActionRequest, TreeRedirect } from '../list-events';
import { PositionsTableBase, initializeColumns } from '../table/positions-table-base';
import { TABLE_IMPORTS } from '../table/table-imports';

@Component({
  selector: 'bs-pa-positions-table',
  imports: [TABLE_IMPORTS],
  templateUrl: './positions-table.component.html',
  styleUrl: '../table/list-page.css',
})
export class PositionsTableComponent extends PositionsTableBase {
  readonly nodeSummary = input<NodeSummary>();

  readonly treeNodePathClicked = output<TreeRedirect>();
  readonly redirectToBsTreeEvent = output<TreeRedirect>();
  readonly viewAllAssignedEmployees = output<PositionRow>();
  /** The user wants to load the incumbents again after a failure. */
  readonly assignedEmployeesError = output<PositionRow>();
  readonly deletePositionClickEvent = output<RowActionRequest>();
  readonly validateMovePositionEvent = output<RowActionRequest>();
  readonly positionRefreshEvent = output();

  /**
   * Relies on a structureNodeId in the query, which the node's page puts there in its constructor.
   */
  protected readonly nodeId = computed(() => this.searchAblePositionQuery().structureNodeId!);
  protected readonly tableId = POSITIONS_TABLE_ID;
  protected readonly positionsColumnNames = initializeColumns(
    'positionNumber',
    'alternatePositionNumber',
    'title',
    'fte',
    'startDate',
    'incumbents',
    'status',
  );

  protected openPosition(row: PositionRow): void {
    // Editing is only requested here: the page checks the job node first and opens the form
    // afterwards.
    if (this.canChange()) this.validateJobNodeEvent.emit({ row, action: 'editPosition' });
    else this.view(row);
  }
}
