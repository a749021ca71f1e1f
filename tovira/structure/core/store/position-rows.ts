import type { PositionRecord, PositionRow } from '../positions-api';

/** The element ids of the two tables, and the prefixes of their rows' keys. */
export const ALL_POSITIONS_TABLE_ID = 'all-positions-table';
export const POSITIONS_TABLE_ID = 'positions-table';

export interface PositionRowsInput {
  allPositionsData: readonly PositionRecord[];
  childPositions?: readonly PositionRecord[];
  action:
    'allPositionsSuccess' | 'childPositionsNode' | 'childPositions' | 'childPositionsSuccess' | 'resetChildPosition';
  parentPosition?: Pick<PositionRow, 'positionId' | 'isExpanded'>;
  prefix?: string;
}

/** Copies the rows. Numbers them after a load, or changes the versions and the state of one row. */
export function buildPositionRows(input: PositionRowsInput): PositionRow[] {
  const { allPositionsData, childPositions = [], action, parentPosition, prefix } = input;
  return allPositionsData.map((position, index) => {
    const row = { ...position } as PositionRow;
    if (action === 'allPositionsSuccess' || action === 'childPositionsNode') row.nodeId = `${prefix}-${index + 1}`;
    if (row.positionId !== parentPosition?.positionId) return row;
    switch (action) {
      case 'childPositions':
        return { ...row, isLoading: true, isExpanded: true, children: [] };
      case 'childPositionsSuccess': {
        const children = buildPositionRows({
          allPositionsData: childPositions,
          action: 'childPositionsNode',
          parentPosition,
          prefix: row.nodeId,
        });
        return { ...row, isLoading: false, children };
      }
      case 'resetChildPosition':
        return { ...row, isExpanded: parentPosition.isExpanded };
      default:
        return row;
    }
  });
}
