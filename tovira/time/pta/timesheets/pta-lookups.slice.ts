import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { selectPtaTimesheetsState } from '../../store/time.selectors';
import type { PtaNamedRecord, PtaPage } from '../pta-api';
import type { PtaLookupEntryType, PtaLookupField } from './pta-timesheets-api';

/** Names the list that one field of a work day's forms offers. */
export interface PtaLookupKey {
  entryType: PtaLookupEntryType;
  entryField: PtaLookupField;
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

interface Lookup {
  items: PtaNamedRecord[];
  hasMore: boolean;
  loading: boolean;
  error: unknown;
}
type Lookups = Record<string, Lookup | undefined>;

const NOT_LOADED: Lookup = { items: [], hasMore: false, loading: false, error: null };

/** Keys are compared by value, and without the page. */
export const ptaLookupId = ({ entryType, entryField, parameters: { date, wrksId, empId } }: PtaLookupKey) =>
  [entryType, entryField, +new Date(date), wrksId, empId].join('|');

const change = (state: Lookups, key: PtaLookupKey, changes: (lookup: Lookup) => Partial<Lookup>): Lookups => {
  const lookup = state[ptaLookupId(key)] ?? NOT_LOADED;
  return { ...state, [ptaLookupId(key)]: { ...lookup, ...changes(lookup) } };
};

export const ptaLookupsReducer = createReducer<Lookups>(
  {},
  on(LoadPtaLookup, LoadMorePtaLookup, (state, { payload }) =>
    change(state, payload, () => ({ loading: true, error: null })),
  ),
  on(LoadPtaLookupSuccess, (state, { payload: { page, ...key } }) =>
    change(state, key, ({ items }) => ({
      items: [...items.slice(0, page.index), ...page.entities],
      hasMore: page.hasMore,
      loading: false,
    })),
  ),
  on(LoadPtaLookupFail, (state, { payload }) =>
    change(state, payload, () => ({ loading: false, error: payload.error })),
  ),
);

const selectOfLookup =
  <Field extends keyof Lookup>(field: Field) =>
  (key: PtaLookupKey) =>
    createSelector(selectPtaTimesheetsState, ({ lookups }) => (lookups[ptaLookupId(key)] ?? NOT_LOADED)[field]);

export const selectPtaLookupItems = selectOfLookup('items');
export const selectPtaLookupHasMore = selectOfLookup('hasMore');
export const selectPtaLookupLoading = selectOfLookup('loading');
export const selectPtaLookupError = selectOfLookup('error');
