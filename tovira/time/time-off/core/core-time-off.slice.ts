/*
 * Holds the actions, the reducer and the selectors for the plans, the requestable plans, the
 * pending count and the paged lists. A load action marks its part of the state as loading, and a
 * success or fail action settles it. The four lists share one set of actions, whose payload names
 * the list, and each list's reducer ignores the actions of the others. Creating a request changes
 * nothing in this state; its answers carry the original action so that the sender can recognise
 * them.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded } from '@frame/state/loadable';
import { combineReducers, createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { ItemPage } from '../../item-page';
import { selectCoreTimeOffState } from '../../store/time.selectors';
import type {
  CorePtoSummary,
  CoreTimeOffAccrual,
  CoreTimeOffFilter,
  CoreTimeOffPlan,
  CoreTimeOffRequest,
  CoreTimeOffRequestRecord,
} from './core-time-off-api';

export const LoadCorePtoPendingCountSuccess = createAction(
  '[Core:TimeOff Pending Count] Load Core Pto Pending Count Success',
  withPayload<number>(),
);
export const LoadCorePtoPlans = createAction('[Core:TimeOff Plans] Load Core Pto Plans');
export const LoadCorePtoPlansSuccess = createAction(
  '[Core:TimeOff Plans] Load Core Pto Plans Success',
  withPayload<CoreTimeOffPlan[]>(),
);
export const LoadCorePtoPlansFail = createAction(
  '[Core:TimeOff Plans] Load Core Pto Plans Fail',
  withPayload<unknown>(),
);
/**
 * Marks the same plans state as loading as LoadCorePtoPlans does. In the reducer below, that state
 * is filled by LoadCorePtoPlansSuccess, while the success action of the summary itself leaves it
 * unchanged.
 */
export const LoadCorePtoSummary = createAction('[Core:TimeOff Summary] Load', withPayload<{ noCache: boolean }>());
export const LoadCorePtoSummarySuccess = createAction(
  '[Core:TimeOff Summary] Load Success',
  withPayload<CorePtoSummary>(),
);
export const LoadCorePtoSummaryFail = createAction('[Core:TimeOff Summary] Load Fail', withPayload<unknown>());

/** Loads the plans that the user can request time off from. */
export const LoadCoreRequestablePlans = createAction('[Core:TimeOff Request] Load Requestable Plans');
/**
 * Has the same effect on the state as LoadCoreRequestablePlans; the request form dispatches it
 * when it opens, and the other one to load the plans again.
 */
export const InitCoreTimeOffRequest = createAction('[Core:TimeOff Request] Init');
export const LoadCoreRequestablePlansSuccess = createAction(
  '[Core:TimeOff Request] Load Requestable Plans Success',
  withPayload<CoreTimeOffPlan[]>(),
);
export const LoadCoreRequestablePlansFail = createAction(
  '[Core:TimeOff Request] Load Requestable Plans Fail',
  withPayload<unknown>(),
);
/**
 * The action object also identifies the request: it comes back as write in the success or the
 * failure.
 */
export const CreateCoreTimeOffRequest = createAction(
  '[Core:TimeOff Request] Create',
  withPayload<CoreTimeOffRequest>(),
);
/**
 * Several requests can be waiting at once, so write tells which of them this answers.
 */
export const CreateCoreTimeOffRequestSuccess = createAction(
  '[Core:TimeOff Request] Create Success',
  withPayload<{ write: Action }>(),
);
export const CreateCoreTimeOffRequestFail = createAction(
  '[Core:TimeOff Request] Create Fail',
  withPayload<{ write: Action; error: unknown }>(),
);

/**
 * Maps the name of each list to the type of its rows. The keys must match the list keys of the
 * reducer at the end, because selectCoreList looks the state up by this name.
 */
interface CoreListRows {
  requests: CoreTimeOffRequestRecord;
  accruals: CoreTimeOffAccrual;
  /** The hub's lists, which are never filtered. */
  recentRequests: CoreTimeOffRequestRecord;
  recentAccruals: CoreTimeOffAccrual;
}
export type CoreListName = keyof CoreListRows;

/** Loads the first page, with the given filter or the list's current one. */
export const LoadCoreList = createAction(
  '[Core:TimeOff Lists] Load',
  withPayload<{ list: CoreListName; filter?: CoreTimeOffFilter }>(),
);
export const LoadMoreOfCoreList = createAction('[Core:TimeOff Lists] Load More', withPayload<{ list: CoreListName }>());
/**
 * The page is the number of the page that was loaded, starting at 1. The rows are unknown here,
 * since one action serves lists with different row types.
 */
export const LoadCoreListSuccess = createAction(
  '[Core:TimeOff Lists] Load Success',
  withPayload<{ list: CoreListName; page: number; answer: ItemPage<unknown> }>(),
);
export const LoadCoreListFail = createAction(
  '[Core:TimeOff Lists] Load Fail',
  withPayload<{ list: CoreListName; error: unknown }>(),
);

interface CoreListState<Row> extends Paged<Row> {
  filter: CoreTimeOffFilter;
}

/**
 * Builds the reducer of one list. A load with a filter starts from the empty state, so rows of the
 * former filter vanish at once; a load without one keeps the state while the first page is
 * fetched. Even an empty filter object counts as given and clears both rows and filter. A success
 * for page 2 with more to come sets next to 3, and without more to null.
 */
function listReducer<Name extends CoreListName>(name: Name) {
  type State = CoreListState<CoreListRows[Name]>;
  const empty: State = { ...noPages(), filter: {} };
  const reducer = createReducer(
    empty,
    on(LoadCoreList, (state, { payload: { filter } }) => loading(filter ? { ...empty, filter } : state)),
    on(LoadMoreOfCoreList, state => loading(state)),
    on(LoadCoreListSuccess, (state, { payload: { page, answer } }) =>
      withPage(
        state,
        {
          rows: answer.items as State['value'],
          next: answer.hasMore ? page + 1 : null,
          isFirst: page === 1,
        },
        ({ id }) => id,
      ),
    ),
    on(LoadCoreListFail, (state, { payload: { error } }) => failed(state, error)),
  );
  // Every list reducer receives every action, so this check keeps a page of accruals out of the
  // requests. Actions without a payload, such as the one that NgRx sends to initialise the store,
  // return the state as it is, or the empty one at the start.
  return (state = empty, action: { type: string; payload?: { list?: unknown } }): State =>
    action.payload?.list === name ? reducer(state, action) : state;
}

/**
 * The plans start as an empty array but the requestable plans as null, so readers of the latter
 * can tell “not loaded yet” from “none”. A success replaces the whole state of its part, while a
 * failure builds on the state before it.
 */
export const coreTimeOffReducer = combineReducers({
  pendingCount: createReducer(
    0,
    on(LoadCorePtoPendingCountSuccess, (_count, { payload }) => payload),
  ),
  plans: createReducer(
    notLoaded<CoreTimeOffPlan[]>([]),
    on(LoadCorePtoPlans, LoadCorePtoSummary, state => loading(state)),
    on(LoadCorePtoPlansSuccess, (_state, { payload }) => loaded(payload)),
    on(LoadCorePtoPlansFail, LoadCorePtoSummaryFail, (state, { payload }) => failed(state, payload)),
  ),
  requestablePlans: createReducer(
    notLoaded<CoreTimeOffPlan[] | null>(null),
    on(LoadCoreRequestablePlans, InitCoreTimeOffRequest, state => loading(state)),
    on(LoadCoreRequestablePlansSuccess, (_state, { payload }) => loaded<CoreTimeOffPlan[] | null>(payload)),
    on(LoadCoreRequestablePlansFail, (state, { payload }) => failed(state, payload)),
  ),
  requests: listReducer('requests'),
  accruals: listReducer('accruals'),
  recentRequests: listReducer('recentRequests'),
  recentAccruals: listReducer('recentAccruals'),
});

export const selectCorePendingCount = createSelector(selectCoreTimeOffState, ({ pendingCount }) => pendingCount);
export const selectCorePlansState = createSelector(selectCoreTimeOffState, ({ plans }) => plans);
/**
 * An empty array can mean that nothing has loaded yet; the loading and loaded selectors tell the
 * difference.
 */
export const selectCorePlans = createSelector(selectCorePlansState, ({ value }) => value);
export const selectCorePlansLoading = createSelector(selectCorePlansState, plans => plans.loading);

/** Whether the plans have loaded. @public */
export const selectCorePlansLoaded = createSelector(selectCorePlansState, plans => plans.loaded);
/** Why the plans couldn't be loaded. @public */
export const selectCorePlansError = createSelector(selectCorePlansState, ({ error }) => error);
export const selectCoreRequestablePlansState = createSelector(selectCoreTimeOffState, state => state.requestablePlans);
/** Null until they are loaded. */
export const selectCoreRequestablePlans = createSelector(selectCoreRequestablePlansState, ({ value }) => value);
/**
 * Each call creates a new selector with its own memory, so a caller should keep the result instead
 * of calling this on every read. The cast gives the rows the type that belongs to the name.
 */
export const selectCoreList = <Name extends CoreListName>(name: Name) =>
  createSelector(selectCoreTimeOffState, state => state[name] as CoreListState<CoreListRows[Name]>);
