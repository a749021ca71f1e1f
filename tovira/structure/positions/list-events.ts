/** The events between the two position tables and their pages. */
import type { Incumbent, PositionRow } from '../core';

/** "deletePositon" is how the all-positions page spells it. */
export type RowAction =
  | 'editPosition'
  | 'viewPosition'
  | 'positionHistory'
  | 'movePosition'
  | 'deletePosition'
  | 'deletePositon'
  | 'deletePositionVersion'
  | 'PathValidation';

export interface RowActionRequest {
  row: PositionRow;
  action: RowAction;
}

export interface RowToggle {
  data: PositionRow;
  status: 'update' | 'reset';
}

export interface SortRequest {
  isAsc: 'asc' | 'desc';
  key: string;
}

export interface PageRequest {
  pageInfo: { currentPage: number; rowsPerPage: number };
}

/** An org level that the filter drawer offers. */
export interface OrgLevelOption {
  code: string;
  title: string;
}

export interface PositionFilterValues {
  /** Status codes, joined by commas. */
  statusValues: string;
  /** Codes of org levels, joined by commas. Their titles depend on the user's language. */
  orgLevelValues: string;
  fteStart?: string;
  fteEnd?: string;
  fromEffectiveDate?: string;
  toEffectiveDate?: string;
}

export interface TreeRedirect {
  searchNode: { structureNodeId: string; pathAction?: 'positionLink' };
}

/** Both fields are missing while they load. */
export interface Incumbents {
  employees?: readonly (Omit<Incumbent, 'employeeNumber'> & { employeeId?: string; employeeNumber?: string })[];
  failed?: boolean;
}
