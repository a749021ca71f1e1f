/** The indexes, from 0, of the first and the last item of a page. */
export interface PageRange {
  start: number;
  end: number;
}

export interface PaginatorChangeDetail {
  range: PageRange;
  /** Pages count from 1. */
  pageInfo: { currentPage: number; rowsPerPage: number };
  /** Whether the move went forward; null before the first one. */
  nextPage: boolean | null;
}
