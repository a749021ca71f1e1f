import { loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';

/** A list that loads page by page. The rows loaded so far stay while the next page loads, and if it fails. */
export interface Paged<Row, Next = number> extends Loadable<Row[]> {
  /** The next page's number, offset or cursor. Null after the last page. */
  next: Next | null;
  /** The query for which the rows were loaded, if it can change. */
  query?: unknown;
}

export interface Page<Row, Next = number> {
  rows: readonly Row[];
  next: Next | null;
  /** The first page replaces all rows. */
  isFirst: boolean;
}

export const noPages = <Row, Next = number>(): Paged<Row, Next> => ({ ...notLoaded<Row[]>([]), next: null });

/**
 * Starts loading the list from its first page. If the query has changed, such as the week or filter, the old rows are
 * removed at once.
 */
export const loadingFor = <Row, Next>(list: Paged<Row, Next>, query: unknown): Paged<Row, Next> =>
  loading(JSON.stringify(list.query) === JSON.stringify(query) ? list : { ...noPages<Row, Next>(), query });

/** Adds the rows of a page. */
export const withPage = <Row, Next, State extends Paged<Row, Next>>(
  state: State & Paged<Row, Next>,
  { rows, next, isFirst }: Page<Row, Next>,
  keyOf: (row: Row) => unknown,
): State => ({ ...state, ...loaded(uniqueRows(isFirst ? rows : [...state.value, ...rows], keyOf)), next });

/**
 * Removes duplicates: when a row has been added at the top of the list, the last row of one page is also the first row
 * of the next. A row without a key is never a duplicate.
 */
export const uniqueRows = <Row>(rows: readonly Row[], keyOf: (row: Row) => unknown): Row[] => [
  ...new Map(rows.map(row => [keyOf(row) ?? row, row])).values(),
];
