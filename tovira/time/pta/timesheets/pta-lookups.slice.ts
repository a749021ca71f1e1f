/*
 * Keeps the choices that the fields of a work day's forms offer, as one paged list for each
 * combination of entry type, field, date, `wrksId` and employee. Every action carries the whole
 * key, so an answer reaches its own list in whatever order the answers come. The selectors build
 * the same id from the key.
 */
import { withPayload } from '@frame/contracts';
import { failed, loading } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { selectPtaTimesheetsState } from '../../store/time.selectors';
import type { PtaNamedRecord, PtaPage } from '../pta-api';
import { toPage } from '../pta-page';
import type { PtaLookupEntryType, PtaLookupField } from './pta-timesheets-api';

/** Names the list that one field of a work day's forms offers. */
export interface PtaLookupKey {
  entryType: PtaLookupEntryType;
  entryField: PtaLookupField;
  /**
   * `index` and `max` only select a page and don't count for the id. The string "2031-03-05" and a
   * Date of that midnight in UTC both become 1930435200000 and share a list.
   */
  parameters: { date: Date | string; wrksId: number; empId?: number; index?: number; max?: number };
}

export const LoadPtaLookup = createAction('[PTA Timesheets] Load Lookup', withPayload<PtaLookupKey>());
export const LoadMorePtaLookup = createAction('[PTA Timesheets] Load More Lookup', withPayload<PtaLookupKey>());
export const LoadPtaLookupSuccess = createAction(
  '[PTA Timesheets] Load Lookup Success',
  withPayload<PtaLookupKey & { page: PtaPage<PtaNamedRecord> }>(),
);
export const LoadPtaLookupFail = createAction(
  '[PTA Timesheets] Load Lookup Fail',
  withPayload<PtaLookupKey & { error: unknown }>(),
);

type Lookup = Paged<PtaNamedRecord>;

/** Keys are compared by value, and without the page. */
export const ptaLookupId = ({ entryType, entryField, parameters: { date, wrksId, empId } }: PtaLookupKey) =>
  [entryType, entryField, +new Date(date), wrksId, empId].join('|');

/**
 * Changes a single list; one not yet in the state starts from noPages().
 */
const change = (state: ByKey<Lookup>, key: PtaLookupKey, changes: (lookup: Lookup) => Lookup) =>
  withEntry(state, ptaLookupId(key), noPages(), changes);

export const ptaLookupsReducer = createReducer<ByKey<Lookup>>(
  {},
  on(LoadPtaLookup, LoadMorePtaLookup, (state, { payload }) => change(state, payload, loading)),
  on(LoadPtaLookupSuccess, (state, { payload: { page, ...key } }) =>
    change(state, key, lookup => withPage(lookup, toPage(page), ({ name }) => name)),
  ),
  on(LoadPtaLookupFail, (state, { payload }) => change(state, payload, lookup => failed(lookup, payload.error))),
);

/**
 * One shared object, so that a missing lookup gives the same result each time the selector runs.
 */
const NOT_LOADED: Lookup = noPages();

/**
 * Takes the part to read first, then the key. Each key call creates a new selector, so keep it for
 * repeated reads.
 */
const selectOfLookup =
  <Value>(valueOf: (lookup: Lookup) => Value) =>
  (key: PtaLookupKey) =>
    createSelector(selectPtaTimesheetsState, ({ lookups }) => valueOf(lookups[ptaLookupId(key)] ?? NOT_LOADED));

export const selectPtaLookup = selectOfLookup(lookup => lookup);
export const selectPtaLookupItems = selectOfLookup(({ value }) => value);
export const selectPtaLookupHasMore = selectOfLookup(({ next }) => next !== null);
export const selectPtaLookupLoading = selectOfLookup(({ loading }) => loading);
export const selectPtaLookupError = selectOfLookup(({ error }) => error);
