import { loaded, loading, notLoaded, type Loadable } from './loadable';

/** A list that comes page by page. The pages that are there stay while the next one loads, and if that fails. */
export interface Paged<Row, Next = number> extends Loadable<Row[]> {
  /** What the next page is asked for with: its number, offset or cursor. Null after the last page. */
  next: Next | null;
  /** What the rows were asked for with, where that changes. */
  query?: unknown;
}

export interface Page<Row, Next = number> {
  rows: readonly Row[];
  next: Next | null;
  /** The first page takes the place of all that are there. */
  isFirst: boolean;
}

export const noPages = <Row, Next = number>(): Paged<Row, Next> => ({ ...notLoaded<Row[]>([]), next: null });

/** Begins to load a list anew. The rows of another week, filter or search go at once: they aren't the answer. */
export const loadingFor = <Row, Next>(list: Paged<Row, Next>, query: unknown): Paged<Row, Next> =>
  loading(JSON.stringify(list.query) === JSON.stringify(query) ? list : { ...noPages<Row, Next>(), query });

/** Adds a page. */
export const withPage = <Row, Next, State extends Paged<Row, Next>>(
  state: State & Paged<Row, Next>,
  { rows, next, isFirst }: Page<Row, Next>,
  keyOf: (row: Row) => unknown,
): State => ({ ...state, ...loaded(uniqueRows(isFirst ? rows : [...state.value, ...rows], keyOf)), next });

/** A new row at the top pushes the last one of a page onto the next page, which has come with it again. */
export const uniqueRows = <Row>(rows: readonly Row[], keyOf: (row: Row) => unknown): Row[] => [
  ...new Map(rows.map(row => [keyOf(row), row])).values(),
];
