import type { EmployeeRecord } from '@tovira/core/people';

/** The values are the classes of a row's element. */
export enum OrgChartRowState {
  NO_REPORTS = 'no-reports',
  NO_MANAGER = 'no-manager',
  LOADING = 'loading',
}

export enum OrgChartCellState {
  HIDDEN,
  HAS_DATA,
  /** A placeholder for somebody who has not been loaded yet. */
  GHOST,
}

export enum RowPosition {
  TOP,
  CENTER,
  BOTTOM,
}

/** By position in the whole list; a gap is somebody who is not loaded yet. */
export type PeopleByIndex = readonly (EmployeeRecord | undefined)[];

/** What slides in from above or below while the rows move. */
export interface GhostRow {
  y: number;
  state: OrgChartRowState | null;
  elementRef: HTMLElement;
}

/** Lengths are in px. */
export interface OrgChartStage extends StageGeometry {
  ghostManagerRow: GhostRow;
  ghostReportsRow: GhostRow;
}

export interface StageGeometry {
  width: number;
  cellWidth: number;
  rowHeight: number;
  avatarSize: number;
  cellsPerRow: number;
  centerPosOffset: number;
  /** How much shows of the avatars that peek in at both sides of a row, the nubs. */
  nubSize: number;
  avatarToEdge: number;
  focusedAvatarScale: number;
}

export interface OrgChartRow {
  readonly id: number;
  position: RowPosition;
  y: number;
  x: number;
  initialX: number;
  initialY: number;
  opacity: number;
  /** The data index of the leftmost visible cell; negative if the first entry is further to the right. */
  sliderAt: number;
  totalCount: number;
  loadedData: PeopleByIndex;
  state: OrgChartRowState | null;
  readonly elementRef: HTMLElement;
  readonly sliderRef: HTMLElement;
  leftCell?: OrgChartCell;
  centerCell?: OrgChartCell;
  rightCell?: OrgChartCell;
  leftNubCell?: OrgChartCell;
  rightNubCell?: OrgChartCell;
}

export interface OrgChartCell {
  readonly id: number;
  readonly rowId: number;
  /** The data index that it shows. */
  position: number;
  x: number;
  dirty: boolean;
  state: OrgChartCellState;
  data: EmployeeRecord | null;
  avatarScale: number;
  avatarOffsetX: number;
  isFocused: boolean;
  readonly elementRef: HTMLElement;
  readonly avatarRef: HTMLElement;
  readonly labelRef: HTMLElement;
}

const SMALLEST_AVATAR = 24;
const LARGEST_AVATAR = 64;
const MOST_CELLS_PER_ROW = 7;
/** Enough for the widest stage and its two nubs, so that resizing makes no elements. */
export const POOL_LENGTH = MOST_CELLS_PER_ROW + 2;

/** @param rem the size of the user's text, with which the cells grow */
export function measureStage(width: number, height: number, rem = 16): StageGeometry {
  const fitting = Math.floor(width / (9 * rem));
  // An odd number, so that one cell is in the middle.
  const cellsPerRow = Math.min(MOST_CELLS_PER_ROW, Math.max(width < 18 * rem ? 1 : 3, fitting - 1 + (fitting % 2)));
  const cellWidth = Math.floor(width / cellsPerRow);
  // A name and a job title, with spaces around them. On a phone on its side, there is little room left for the avatar.
  const labelHeight = 2.25 * rem + 16;
  const rowHeight = Math.max(Math.floor(height / 3), labelHeight + SMALLEST_AVATAR);
  const avatarSize = Math.min(LARGEST_AVATAR, rowHeight - labelHeight);
  return {
    width,
    cellWidth,
    rowHeight,
    avatarSize,
    cellsPerRow,
    centerPosOffset: (cellsPerRow - 1) / 2,
    nubSize: 14,
    avatarToEdge: (cellWidth - avatarSize) / 2,
    focusedAvatarScale: 1.35,
  };
}

/** Finds the rows and cells among the chart's elements. */
export function readRows(host: HTMLElement): { rows: OrgChartRow[]; cells: OrgChartCell[][] } {
  const part = (parent: HTMLElement, selector: string) => parent.querySelector<HTMLElement>(selector)!;
  const rows = Array.from(host.querySelectorAll<HTMLElement>('[data-row-id]'), (elementRef, id): OrgChartRow => ({
    id,
    position: id,
    y: 0,
    x: 0,
    initialX: 0,
    initialY: 0,
    opacity: 1,
    sliderAt: 0,
    totalCount: 0,
    loadedData: [],
    state: null,
    elementRef,
    sliderRef: part(elementRef, '.slider'),
  }));
  const cells = rows.map(row =>
    Array.from(row.sliderRef.querySelectorAll<HTMLElement>('[data-cell-id]'), (elementRef, index): OrgChartCell => ({
      id: row.id * POOL_LENGTH + index,
      rowId: row.id,
      position: index,
      x: 0,
      dirty: true,
      state: OrgChartCellState.HIDDEN,
      data: null,
      avatarScale: 1,
      avatarOffsetX: 0,
      isFocused: false,
      elementRef,
      avatarRef: part(elementRef, '.avatar'),
      labelRef: part(elementRef, '.label'),
    })),
  );
  return { rows, cells };
}

export const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value));
