/*
 * Maps the query of a position list to parameters of the page's address and back. Reading fills
 * gaps with the defaults, and writing sets null for a value that equals its default, so only real
 * choices are spelled out. Both directions take their defaults from one function, which keeps them
 * in agreement.
 */
import { injectQuery } from '@frame/navigation';
import { DEFAULT_PER_PAGE_COUNT, DEFAULT_SORT_FIELD, SortOrder, type PositionQuery } from '../core';

export const prepareQueryForSearchablePositions = (structureId: string): PositionQuery => ({
  structureId,
  searchValue: '',
  pageNumber: 1,
  perPageCount: DEFAULT_PER_PAGE_COUNT,
  statusFilter: '',
  orgLevelFilter: '',
  sortField: DEFAULT_SORT_FIELD,
  sortOrder: SortOrder.asc,
});

/**
 * Keeps what the user has chosen to see of a list of positions in the page's address, so that they find it again after
 * opening a position.
 */
export function injectListQuery() {
  // The keys are fields of PositionQuery, the strings are names in the address. Renaming a string
  // makes addresses that were kept earlier lose that choice.
  const texts = {
    searchValue: injectQuery('search'),
    statusFilter: injectQuery('status'),
    orgLevelFilter: injectQuery('levels'),
    fteStart: injectQuery('fteFrom'),
    fteEnd: injectQuery('fteTo'),
    fromEffectiveDate: injectQuery('from'),
    toEffectiveDate: injectQuery('to'),
    sortField: injectQuery('sort'),
  };
  const [page, size, order] = [injectQuery('page'), injectQuery('size'), injectQuery('order')];
  const defaults = prepareQueryForSearchablePositions('');
  const parameters = Object.entries(texts) as [keyof typeof texts, typeof page][];

  return {
    // For the page and its size, text that is no number and 0 give the default, as || replaces
    // both NaN and 0.
    read: (): PositionQuery => ({
      ...defaults,
      ...Object.fromEntries(parameters.flatMap(([field, parameter]) => (parameter() ? [[field, parameter()]] : []))),
      pageNumber: Number(page()) || defaults.pageNumber,
      perPageCount: Number(size()) || defaults.perPageCount,
      sortOrder: order() === SortOrder.desc.direction ? SortOrder.desc : SortOrder.asc,
    }),
    write: (query: PositionQuery): void => {
      // Page 1 gives null and page 2 gives '2'. An empty value gives null as well.
      const unlessDefault = (value: unknown, standard: unknown) => (value && value !== standard ? String(value) : null);
      for (const [field, parameter] of parameters) parameter.set(unlessDefault(query[field], defaults[field]));
      page.set(unlessDefault(query.pageNumber, defaults.pageNumber));
      size.set(unlessDefault(query.perPageCount, defaults.perPageCount));
      order.set(unlessDefault(query.sortOrder.direction, defaults.sortOrder.direction));
    },
  };
}
