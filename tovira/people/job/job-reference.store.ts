/*
 * Keeps the reference lists of the job form as plain entries that hold a list, an error or
 * nothing. A load action empties the entry, and the success or fail action that follows replaces
 * it with its payload, so a list and an error are not kept side by side. Lists that depend on a
 * country, company or code type have one entry per key. The selectors read the feature state
 * 'people' and mostly return the entry itself, which leaves it to the caller to tell loading,
 * loaded and failed apart.
 */
import { createAction, createFeatureSelector, createReducer, createSelector, on } from '@ngrx/store';
import type { Code } from '@tovira/core/people';
import type { JobGroup, JobRecord, OrgLevel, PayGroup, PayScale } from './job-api';

/** A list, or the failure of its load; neither while it loads. */
export interface ListEntry<Item> {
  list?: Item[];
  error?: unknown;
}
/**
 * The undefined in the type makes callers handle keys that were never requested.
 */
type EntriesByKey<Item> = Record<string, ListEntry<Item> | undefined>;

/**
 * LoadPayGroups('A1') gets the payload { key: 'A1' }; loading and answered use this key to find
 * the entry.
 */
const withKey = (key: string) => ({ payload: { key } });
/**
 * The empty outer call fixes the item type, and the inner function builds the payload. The default
 * value replaces undefined only, so a reply without a list is stored as [] and counts as loaded.
 */
const keyedList =
  <Item>() =>
  (key: string, list: Item[] = []) => ({ payload: { key, list } });
/**
 * The payload needs exactly these names: answered removes the key and stores what is left as the
 * entry.
 */
const keyedError = (key: string, error: unknown) => ({ payload: { key, error } });
/**
 * The payload has the shape of a ListEntry, so the reducers of the single lists can store it
 * unchanged. The same holds for withError.
 */
const withList =
  <Item>() =>
  (list: Item[] = []) => ({ payload: { list } });
const withError = (error: unknown) => ({ payload: { error } });

/** By `countryCode`. */
export const LoadJobGroups = createAction('[Job Reference] Load Job Groups', withKey);
export const LoadJobGroupsSuccess = createAction('[Job Reference API] Load Job Groups Success', keyedList<JobGroup>());
export const LoadJobGroupsFail = createAction('[Job Reference API] Load Job Groups Fail', keyedError);
export const ResetJobGroups = createAction('[Job Reference] Reset Job Groups');

/** By `countryCode`. */
export const LoadJobsByCountry = createAction('[Job Reference] Load Jobs By Country', withKey);
export const LoadJobsByCountrySuccess = createAction(
  '[Job Reference API] Load Jobs By Country Success',
  keyedList<JobRecord>(),
);
export const LoadJobsByCountryFail = createAction('[Job Reference API] Load Jobs By Country Fail', keyedError);
export const ResetJobsByCountry = createAction('[Job Reference] Reset Jobs By Country');

/** By `coid`. */
export const LoadPayGroups = createAction('[Job Reference] Load Pay Groups', withKey);
export const LoadPayGroupsSuccess = createAction('[Job Reference API] Load Pay Groups Success', keyedList<PayGroup>());
export const LoadPayGroupsFail = createAction('[Job Reference API] Load Pay Groups Fail', keyedError);
export const ResetPayGroups = createAction('[Job Reference] Reset Pay Groups');

/** By `codeType`. */
export const LoadGenericCodes = createAction('[Job Reference] Load Generic Codes', withKey);
export const LoadGenericCodesSuccess = createAction(
  '[Job Reference API] Load Generic Codes Success',
  keyedList<Code>(),
);
export const LoadGenericCodesFail = createAction('[Job Reference API] Load Generic Codes Fail', keyedError);

export const LoadOrgLevels = createAction('[Job Reference] Load Org Levels');
export const LoadOrgLevelsSuccess = createAction('[Job Reference API] Load Org Levels Success', withList<OrgLevel>());
export const LoadOrgLevelsFail = createAction('[Job Reference API] Load Org Levels Fail', withError);
export const ResetOrgLevels = createAction('[Job Reference] Reset Org Levels');

export const LoadPayScales = createAction('[Job Reference] Load Pay Scales');
export const LoadPayScalesSuccess = createAction('[Job Reference API] Load Pay Scales Success', withList<PayScale>());
export const LoadPayScalesFail = createAction('[Job Reference API] Load Pay Scales Fail', withError);

export const LoadJobReasons = createAction('[Job Reference] Load Job Reasons');
export const LoadJobReasonsSuccess = createAction('[Job Reference API] Load Job Reasons Success', withList<Code>());
export const LoadJobReasonsFail = createAction('[Job Reference API] Load Job Reasons Fail', withError);

/**
 * Puts an empty entry in place of the old one, so an earlier list or error is gone while the new
 * load runs. Other keys keep their entries: { US: { list }, CA: { list } } becomes { US: {}, CA: {
 * list } } when 'US' is loaded.
 */
const loading = <Item>(state: EntriesByKey<Item>, { payload }: ReturnType<typeof withKey>) => ({
  ...state,
  [payload.key]: {},
});
/**
 * Serves success and failure alike. The rest pattern takes the key out of the payload, so { key:
 * 'US', list: [] } is stored as { US: { list: [] } } and { key: 'US', error } as { US: { error }
 * }. The entry is replaced and not merged, so nothing of the former answer remains.
 */
const answered = <Item>(
  state: EntriesByKey<Item>,
  { payload: { key, ...entry } }: { payload: { key: string } & ListEntry<Item> },
) => ({ ...state, [key]: entry });

/**
 * For the single lists, an empty object stands both for a list that was never requested and for
 * one that is loading. The job reasons differ from the others: their list is stored as reasons, so
 * their success action can't store its payload directly as the fail action does.
 */
export const jobReferenceReducers = {
  jobGroups: createReducer<EntriesByKey<JobGroup>>(
    {},
    on(LoadJobGroups, (state, action) => loading(state, action)),
    on(LoadJobGroupsSuccess, LoadJobGroupsFail, (state, action) => answered(state, action)),
    on(ResetJobGroups, () => ({})),
  ),
  jobsByCountry: createReducer<EntriesByKey<JobRecord>>(
    {},
    on(LoadJobsByCountry, (state, action) => loading(state, action)),
    on(LoadJobsByCountrySuccess, LoadJobsByCountryFail, (state, action) => answered(state, action)),
    on(ResetJobsByCountry, () => ({})),
  ),
  payGroups: createReducer<EntriesByKey<PayGroup>>(
    {},
    on(LoadPayGroups, (state, action) => loading(state, action)),
    on(LoadPayGroupsSuccess, LoadPayGroupsFail, (state, action) => answered(state, action)),
    on(ResetPayGroups, () => ({})),
  ),
  genericCodes: createReducer<EntriesByKey<Code>>(
    {},
    on(LoadGenericCodes, (state, action) => loading(state, action)),
    on(LoadGenericCodesSuccess, LoadGenericCodesFail, (state, action) => answered(state, action)),
  ),
  orgLevels: createReducer<ListEntry<OrgLevel>>(
    {},
    on(LoadOrgLevels, ResetOrgLevels, () => ({})),
    on(LoadOrgLevelsSuccess, LoadOrgLevelsFail, (_state, { payload }) => payload),
  ),
  payScales: createReducer<ListEntry<PayScale>>(
    {},
    on(LoadPayScales, () => ({})),
    on(LoadPayScalesSuccess, LoadPayScalesFail, (_state, { payload }) => payload),
  ),
  jobReasons: createReducer<{ reasons?: Code[]; error?: unknown }>(
    {},
    on(LoadJobReasons, () => ({})),
    on(LoadJobReasonsSuccess, (_state, { payload }) => ({ reasons: payload.list })),
    on(LoadJobReasonsFail, (_state, { payload }) => payload),
  ),
};

/**
 * Follows the reducers' return types, so a renamed or added reducer shows up in the selectors at
 * compile time.
 */
type Slices = { [Name in keyof typeof jobReferenceReducers]: ReturnType<(typeof jobReferenceReducers)[Name]> };
/**
 * Works only if the reducers are registered under the name 'people'; without that feature the
 * selectors below would read from undefined and throw.
 */
const selectSlices = createFeatureSelector<Slices>('people');

export const getJobReasonsState = createSelector(selectSlices, state => state.jobReasons);
/**
 * Null while the reasons are missing, loading or failed, and [] if they were loaded without items.
 * Use getJobReasonsState to see the error.
 */
export const selectJobReasons = createSelector(getJobReasonsState, ({ reasons }) => reasons ?? null);
/**
 * Never null, unlike the selectors with a key: before the first answer it gives an empty object.
 */
export const selectOrgLevels = createSelector(selectSlices, state => state.orgLevels);
export const selectPayScales = createSelector(selectSlices, state => state.payScales);
/**
 * Null means that the country was never requested or that the groups were reset, while {} means
 * that the load is running. Each call returns a new selector with its own memory, so repeated use
 * should share one.
 */
export const selectJobGroupsByCountryCode = ({ countryCode }: { countryCode: string }) =>
  createSelector(selectSlices, state => state.jobGroups[countryCode] ?? null);
export const selectJobsByCountryCode = ({ countryCode }: { countryCode: string }) =>
  createSelector(selectSlices, state => state.jobsByCountry[countryCode] ?? null);
export const selectPayGroupsByCoid = ({ coid }: { coid: string }) =>
  createSelector(selectSlices, state => state.payGroups[coid] ?? null);
/**
 * The code types have no reset action, so an entry that was requested once doesn't go back to null
 * here.
 */
export const selectGenericCodes = ({ codeType }: { codeType: string }) =>
  createSelector(selectSlices, state => state.genericCodes[codeType] ?? null);
