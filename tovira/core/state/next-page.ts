interface LoadedPage<Row> {
  /** From 1. */
  page: number;
  rows: readonly Row[];
  /** Servers may leave it out. */
  hasMore?: boolean;
}

/**
 * The number of the page after this one, null after the last one. If the server doesn't say whether there are more, the
 * list goes on until a page brings nothing new.
 *
 * @param known the rows that the list has already
 */
export function pageAfter<Row>(
  { page, rows, hasMore }: LoadedPage<Row>,
  known: readonly Row[],
  keyOf: (row: Row) => unknown,
): number | null {
  const knownKeys = new Set(page === 1 ? [] : known.map(keyOf));
  return (hasMore ?? rows.some(row => !knownKeys.has(keyOf(row)))) ? page + 1 : null;
}
