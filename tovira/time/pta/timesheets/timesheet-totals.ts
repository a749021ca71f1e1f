/*
 * Adds up minutes, either over a list of worked days or over a table of time codes and hour types.
 * For a table, every cell is read twice, once grouped by column and once by row, so both halves of
 * the result reach the same grand total.
 */
import type { PtaCodeSummary } from './pta-timesheet-status';
import type { PtaCodeMatrix, PtaWorkSummary } from './pta-timesheets-api';

const sumOf = (entries: readonly { minutes: number }[]) => entries.reduce((sum, { minutes }) => sum + minutes, 0);
const totalled = <T extends { minutes: number }>(details: T[]) => ({ minutes: sumOf(details), details });

export const minutesWorked = (days: readonly Pick<PtaWorkSummary, 'wrkMins'>[]): number =>
  days.reduce((sum, { wrkMins }) => sum + wrkMins, 0);

/** The minutes in a table of time codes (rows) and hour types (columns), added up both ways. */
export function totalsByCode(table: Partial<PtaCodeMatrix> | null): Omit<PtaCodeSummary, 'id'> {
  // A null table or one without some of its parts counts as empty, which gives totals of 0 with
  // empty `details`.
  const [cols, rows, matrix] = [table?.cols ?? [], table?.rows ?? [], table?.matrix ?? []];
  // A missing row or cell counts as 0, so a short row can't turn a sum into NaN.
  const cell = (row: number, column: number) => matrix[row]?.row?.[column] ?? 0;
  return {
    hourType: totalled(
      cols.map((hourType, column) => ({
        hourType,
        ...totalled(rows.map((timeCode, row) => ({ timeCode, minutes: cell(row, column) }))),
      })),
    ),
    timeCode: totalled(
      rows.map((timeCode, row) => ({
        timeCode,
        ...totalled(cols.map((hourType, column) => ({ hourType, minutes: cell(row, column) }))),
      })),
    ),
  };
}
