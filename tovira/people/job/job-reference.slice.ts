/*
 * Holds the actions, reducers and selectors for the reference lists of the job form. A load action
 * marks a list as loading, and a success or fail action stores the outcome. Lists that depend on a
 * country, company or code type are kept in one entry per key; the others are a single entry. Two
 * factories build all the reducers, so lists of the same kind behave alike. The selectors read
 * from the feature state 'people' and return whole entries, so that callers can tell a failure
 * from a list that is still missing.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import {
  createAction,
  createFeatureSelector,
  createReducer,
  createSelector,
  on,
  type Action,
  type ActionCreator,
} from '@ngrx/store';
import type { Code } from '@tovira/core/people';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import type { JobGroup, JobRecord, OrgLevel, PayGroup, PayScale } from './job-api';

/**
 * The value stays null until a list has been loaded. An empty array means loaded, but without
 * items.
 */
export type List<Item> = Loadable<Item[] | null>;

/**
 * Builds the payload of a load action: LoadJobGroups('US') carries { key: 'US' }. The effects and
 * reducers both read the key from there.
 */
const withKey = (key: string) => ({ payload: { key } });
/**
 * The outer call takes no arguments and only fixes the item type, which TypeScript could not infer
 * from the action's name. A missing or null list becomes [], so a reply without a list ends as
 * loaded and empty. If null were stored, the data service would keep waiting for a value or an
 * error.
 */
const keyedList =
  <Item>() =>
  (key: string, list?: Item[] | null) => ({ payload: { key, list: list ?? [] } });
/**
 * Carries the key next to the error, so that a failure for one country leaves the entries of other
 * countries alone.
 */
const keyedError = (key: string, error: unknown) => ({ payload: { key, error } });
/**
 * Like keyedList, with the same fallback to [], for lists that exist only once.
 */
const withList =
  <Item>() =>
  (list?: Item[] | null) => ({ payload: { list: list ?? [] } });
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
/**
 * There is no reset action for the codes. An entry, once loaded, is replaced only by a further
 * load of the same code type.
 */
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
 * Describes an action creator by its arguments and payload. The reducer factories use it to infer
 * the item type from the success action, and to make sure that the load, success and fail actions
 * they are given fit together.
 */
type Creator<Args extends unknown[], Payload> = ActionCreator<string, (...args: Args) => Action & { payload: Payload }>;

/**
 * One shared object serves as the starting state of a single list, as its state after a reset and
 * as the base of an entry that doesn't exist yet. Resetting a list that isn't loaded therefore
 * returns the same reference, and selectors don't emit again.
 */
const NOT_LOADED = notLoaded(null);

/** Keeps a list for each country, company or code type. */
const listsByKey = <Item>(
  load: Creator<[string], { key: string }>,
  success: Creator<[string, Item[]?], { key: string; list: Item[] }>,
  fail: Creator<[string, unknown], { key: string; error: unknown }>,
  ...reset: ActionCreator[]
) =>
  createReducer<ByKey<List<Item>>>(
    {},
    on(load, (state, { payload: { key } }) => withEntry<List<Item>>(state, key, NOT_LOADED, loading)),
    on(success, (state, { payload: { key, list } }) => withEntry(state, key, NOT_LOADED, () => loaded(list))),
    on(fail, (state, { payload: { key, error } }) =>
      withEntry<List<Item>>(state, key, NOT_LOADED, entry => failed(entry, error)),
    ),
    ...reset.map(action => on(action, (): ByKey<List<Item>> => ({}))),
  );

/** Keeps the one list that holds for the whole tenant. */
const oneList = <Item>(
  load: ActionCreator,
  success: Creator<[Item[]?], { list: Item[] }>,
  fail: Creator<[unknown], { error: unknown }>,
  ...reset: ActionCreator[]
) =>
  createReducer<List<Item>>(
    NOT_LOADED,
    on(load, state => loading(state)),
    on(success, (_state, { payload }) => loaded(payload.list)),
    on(fail, (state, { payload }) => failed(state, payload.error)),
    ...reset.map(action => on(action, (): List<Item> => NOT_LOADED)),
  );

/**
 * The property names are also the names that the selectors below read. Lists without a reset
 * action simply leave out the last argument of their factory, whose rest parameter is then empty.
 */
export const jobReferenceReducers = {
  jobGroups: listsByKey(LoadJobGroups, LoadJobGroupsSuccess, LoadJobGroupsFail, ResetJobGroups),
  jobsByCountry: listsByKey(LoadJobsByCountry, LoadJobsByCountrySuccess, LoadJobsByCountryFail, ResetJobsByCountry),
  payGroups: listsByKey(LoadPayGroups, LoadPayGroupsSuccess, LoadPayGroupsFail, ResetPayGroups),
  genericCodes: listsByKey(LoadGenericCodes, LoadGenericCodesSuccess, LoadGenericCodesFail),
  orgLevels: oneList(LoadOrgLevels, LoadOrgLevelsSuccess, LoadOrgLevelsFail, ResetOrgLevels),
  payScales: oneList(LoadPayScales, LoadPayScalesSuccess, LoadPayScalesFail),
  jobReasons: oneList(LoadJobReasons, LoadJobReasonsSuccess, LoadJobReasonsFail),
};

/**
 * Derived from the reducers, so a list added there is known to the selectors without a second
 * declaration.
 */
type Slices = { [Name in keyof typeof jobReferenceReducers]: ReturnType<(typeof jobReferenceReducers)[Name]> };
/**
 * The reducers have to be registered under this feature name. Otherwise the feature state is
 * undefined, and the selectors below throw when they read a property of it.
 */
const selectSlices = createFeatureSelector<Slices>('people');

/**
 * Gives the whole entry with its error. getReferenceData$ needs this one, because selectJobReasons
 * passes on just the value and would hide a failure.
 */
export const getJobReasonsState = createSelector(selectSlices, state => state.jobReasons);
/** The reasons for a job change. @public */
export const selectJobReasons = createSelector(getJobReasonsState, ({ value }) => value);
export const selectOrgLevels = createSelector(selectSlices, state => state.orgLevels);
export const selectPayScales = createSelector(selectSlices, state => state.payScales);
/**
 * Each call creates a new selector with its own memory, so keep the returned selector if it is
 * used repeatedly. A country without an entry gives null: with only 'US' loaded, 'CA' selects
 * null, which the data service takes as a reason to load.
 */
export const selectJobGroupsByCountryCode = ({ countryCode }: { countryCode: string }) =>
  createSelector(selectSlices, state => state.jobGroups[countryCode] ?? null);
export const selectJobsByCountryCode = ({ countryCode }: { countryCode: string }) =>
  createSelector(selectSlices, state => state.jobsByCountry[countryCode] ?? null);
/**
 * Null also after ResetPayGroups, which drops the entries of all companies at once.
 */
export const selectPayGroupsByCoid = ({ coid }: { coid: string }) =>
  createSelector(selectSlices, state => state.payGroups[coid] ?? null);
export const selectGenericCodes = ({ codeType }: { codeType: string }) =>
  createSelector(selectSlices, state => state.genericCodes[codeType] ?? null);
