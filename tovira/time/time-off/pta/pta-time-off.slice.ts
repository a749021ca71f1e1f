/*
 * Keeps the time off part of the store: the actions that the effects listen to and answer with,
 * the reducer that applies them, and the selectors that pages read. Requests are stored once in a
 * table, while the two lists hold ids, so loading a single request also updates it wherever a list
 * shows it. Balances are kept by employee, and type balances by type and day. A load action marks
 * its slot as loading, and the matching success or failure action ends that. Cancelling or
 * deciding days puts the request's id in `writing` until the answer or failure takes it out.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { emptyTable, rowsOf, upsert, type Table } from '@tovira/core/state/table';
import type { ValidationResponse } from '@tovira/ui/forms/validation-issues';
import type { PtaPage } from '../../pta/pta-api';
import { toPage } from '../../pta/pta-page';
import { selectPtaState } from '../../store/time.selectors';
import type * as Api from './pta-time-off-api';

/**
 * Fixes the payload's type while leaving the action's type string as the sole argument. Creators
 * made this way take the payload directly and put it under `payload`.
 */
const action = <Payload extends object>(type: string) => createAction(type, withPayload<Payload>());

/** The user's own requests, or those of the team. */
export type PtaRequestListName = 'nonFilteredRequests' | 'teamRequests';
/** Without an `empName`, the signed-in user. */
type OfEmployee = { empName?: string };
type Failure = { error: unknown };
/**
 * The action that started the write travels with its answer, so the effects can still read which
 * days it was about.
 */
type Answer = { write: Action };
type OfRequest = { id: number };
/**
 * Together these two identify a type balance; `typeBalanceKey` makes the key from them.
 */
type TypeOnDay = { type: Api.PtaTimeOffType; start: string };
type BalancesPage = PtaPage<Api.PtaBalance> & Pick<Api.PtaBalancesAnswer, 'canViewYearEnd'>;
/**
 * The request comes wrapped in `timeOffRequestDto`, and the reducer unwraps it.
 */
type OneRequest = { request: { timeOffRequestDto: Api.PtaTimeOffRequest } };

export const LoadPtaTimeOffTypes = createAction('[PTA Time Off] Load Types');
export const LoadPtaTimeOffTypesSuccess = action<{ types: Api.PtaTimeOffType[] }>('[PTA Time Off] Load Types Success');
export const LoadPtaTimeOffTypesFail = action<Failure>('[PTA Time Off] Load Types Fail');
export const PtaTimeOffTypeSelected = action<{ name: string }>('[PTA Time Off] Type Selected');
export const LoadPtaTypeReasons = action<{ typeName: string }>('[PTA Time Off] Load Reasons');
/**
 * `typeName` is repeated here because the reasons are stored inside their type, and the reducer
 * needs to know which one.
 */
export const LoadPtaTypeReasonsSuccess = action<{ typeName: string; reasons: Api.PtaTimeOffReason[] }>(
  '[PTA Time Off] Load Reasons Success',
);
export const LoadPtaTypeReasonsFail = action<Failure>('[PTA Time Off] Load Reasons Fail');

export const LoadPtaTypeBalance = action<TypeOnDay>('[PTA Time Off] Load Type Balance');
/**
 * Null is a valid answer and is stored as loaded, which differs from a balance that hasn't been
 * asked for.
 */
export const LoadPtaTypeBalanceSuccess = action<TypeOnDay & { balance: Api.PtaTypeBalance | null }>(
  '[PTA Time Off] Load Type Balance Success',
);
export const LoadPtaTypeBalanceFail = action<TypeOnDay & Failure>('[PTA Time Off] Load Type Balance Fail');
export const LoadPtaTimeOffBalances = action<OfEmployee>('[PTA Time Off] Load Balances');
/**
 * `parameters` replace the usual index and page size, so one request can bring back as many rows
 * as the caller names.
 */
export const ReloadPtaTimeOffBalances = action<OfEmployee & { parameters: { index: number; max: number } }>(
  '[PTA Time Off] Reload Balances',
);
export const LoadMorePtaTimeOffBalances = action<OfEmployee>('[PTA Time Off] Load More Balances');
/**
 * Repeats `empName` so that the page is stored under the employee it was loaded for, even if
 * another one has been asked for since.
 */
export const LoadPtaTimeOffBalancesSuccess = action<OfEmployee & { page: BalancesPage }>(
  '[PTA Time Off] Load Balances Success',
);
export const LoadPtaTimeOffBalancesFail = action<OfEmployee & Failure>('[PTA Time Off] Load Balances Fail');

export const LoadPtaTimeOffRequests = action<{ list: PtaRequestListName; index: number }>(
  '[PTA Time Off] Load Requests',
);
export const LoadPtaTimeOffRequestsSuccess = action<{ list: PtaRequestListName; page: PtaPage<Api.PtaRequestEntry> }>(
  '[PTA Time Off] Load Requests Success',
);
export const LoadPtaTimeOffRequestsFail = action<{ list: PtaRequestListName } & Failure>(
  '[PTA Time Off] Load Requests Fail',
);

/** Opens a request on its page. Unlike a reload, this doesn't update the inbox. */
export const OpenPtaTimeOffRequest = action<{ id: number }>('[PTA Time Off] Open Request');
export const OpenPtaTimeOffRequestSuccess = action<OneRequest>('[PTA Time Off] Open Request Success');
export const ReloadPtaTimeOffRequest = action<{ source: 'Component'; id: number } & OfEmployee>(
  '[PTA Time Off] Reload Request',
);
/**
 * Handled by the reducer exactly like `OpenPtaTimeOffRequestSuccess`; the separate type lets other
 * listeners tell a reload from an opening.
 */
export const LoadPtaTimeOffRequestSuccess = action<OneRequest>('[PTA Time Off] Load Request Success');
export const LoadPtaTimeOffRequestFail = action<OfRequest & Failure>('[PTA Time Off] Load Request Fail');

/**
 * The reducer has no case for creating. The new request reaches the store when the user's own list
 * is loaded again after success.
 */
export const CreatePtaTimeOffRequest = action<Api.PtaNewTimeOffRequest>('[PTA Time Off] Create Request');
export const CreatePtaTimeOffRequestSuccess = action<Answer>('[PTA Time Off] Create Request Success');
/** The server's messages say why. */
export const CreatePtaTimeOffRequestRefused = action<Answer & { error: ValidationResponse }>(
  '[PTA Time Off] Create Request Refused',
);
export const CreatePtaTimeOffRequestFail = action<Answer & Failure>('[PTA Time Off] Create Request Fail');
export const CancelPtaTimeOffDays = action<OfRequest & Api.PtaCancelRequest>('[PTA Time Off] Cancel Days');
/**
 * Says that the server answered, not that it agreed: `response` may hold errors. Either way the
 * request's id leaves `writing`.
 */
export const PtaTimeOffCancelResponse = action<Answer & OfRequest & { response: ValidationResponse }>(
  '[PTA Time Off] Cancel Response',
);
export const DecidePtaTimeOffDays = action<OfRequest & { approveRequest: Api.PtaApproveRequest }>(
  '[PTA Time Off] Decide Days',
);
/**
 * Carries `approveRequest` along because the toast depends on whether days were approved or
 * denied.
 */
export const PtaTimeOffDecisionResponse = action<
  Answer & OfRequest & { response: ValidationResponse; approveRequest: Api.PtaApproveRequest }
>('[PTA Time Off] Decision Response');
/** A cancellation or a decision failed, or its response was lost. */
export const PtaTimeOffWriteFail = action<Answer & OfRequest & Failure>('[PTA Time Off] Write Fail');

/**
 * The table of types plus two separate loading states, one for the types and one for reasons. The
 * reasons' state is shared by all types, so it doesn't say which type is being loaded.
 */
interface Types extends Table<Api.PtaTimeOffType> {
  loading: boolean;
  loaded: boolean;
  error: unknown;
  reasonsLoading: boolean;
  reasonsError: unknown;
}

/**
 * Describes the load and not the request, which lives in `requests` and stays readable while it is
 * loaded again.
 */
type OpenRequest = { loading: boolean; error: unknown };
type Balances = Paged<Api.PtaBalance> & Pick<BalancesPage, 'canViewYearEnd'>;

/** `time.pta.timeOff` */
interface PtaTimeOffState extends Record<PtaRequestListName, Paged<number>> {
  /** The lists hold their ids. */
  requests: Table<Api.PtaRequestEntry, number>;
  /** The state of loading a single request, by its id. */
  openRequests: ByKey<OpenRequest>;
  types: Types;
  /**
   * Holds the name and not the type itself, so the choice survives a new load of the types.
   * `selectPtaSelectedType` looks it up.
   */
  selectedTypeName: string | null;
  /** By `empName`; the user's own are under the empty string. */
  balances: ByKey<Balances>;
  /** By type and day. */
  typeBalances: Record<string, Loadable<Api.PtaTypeBalance | null> | undefined>;
  /** The requests whose cancellation or decision hasn't been answered yet. */
  writing: readonly number[];
}

/**
 * Also the state after a successful load: the reducer returns to it, which clears both the loading
 * flag and an earlier error.
 */
const notOpened: OpenRequest = { loading: false, error: null };
/**
 * One shared object, so the selector gives the same reference for an employee without balances and
 * doesn't cause needless updates.
 */
const noBalances: Balances = { ...noPages(), canViewYearEnd: false };
const noTypeBalance = notLoaded<Api.PtaTypeBalance | null>(null);

const initialState: PtaTimeOffState = {
  nonFilteredRequests: noPages(),
  teamRequests: noPages(),
  requests: emptyTable(),
  openRequests: {},
  types: { ...emptyTable(), loading: false, loaded: false, error: null, reasonsLoading: false, reasonsError: null },
  selectedTypeName: null,
  balances: {},
  typeBalances: {},
  writing: [],
};

/**
 * A type named `Sick` with start `d1` gives `Sick|d1`. Whoever reads `selectPtaTypeBalances` has
 * to build the key in the same way.
 */
export const typeBalanceKey = ({ type, start }: TypeOnDay) => `${type.name}|${start}`;
const idOf = ({ id }: Api.PtaRequestEntry) => id;

type State = PtaTimeOffState;
/**
 * Merges `change` over the stored types, so fields it doesn't mention, such as the reasons' flags
 * when the types load, keep their values.
 */
const withTypes = (state: State, change: Partial<Types>): State => ({ ...state, types: { ...state.types, ...change } });

/**
 * The default turns a missing `empName` into the empty string, the key for the user's own
 * balances. `change` starts from `noBalances` if nothing is stored for that key.
 */
function withBalances(state: State, { empName = '' }: OfEmployee, change: (old: Balances) => Balances): State {
  return { ...state, balances: withEntry(state.balances, empName, noBalances, change) };
}

/**
 * Replaces the entry as a whole instead of merging, so callers pass both `loading` and `error`.
 * The numeric id becomes a string to serve as key.
 */
const withOpenRequest = (state: State, id: number, now: OpenRequest): State => ({
  ...state,
  openRequests: withEntry(state.openRequests, String(id), notOpened, () => now),
});

/**
 * `change` gets the old balance, or `noTypeBalance` on the first load, so loading and failing can
 * build on what is there while success ignores it.
 */
function withTypeBalance(
  state: State,
  of: TypeOnDay,
  change: (old: typeof noTypeBalance) => typeof noTypeBalance,
): State {
  const key = typeBalanceKey(of);
  return { ...state, typeBalances: { ...state.typeBalances, [key]: change(state.typeBalances[key] ?? noTypeBalance) } };
}

/**
 * A fresh list of types is put into an empty table and not merged into the old one, so types that
 * the server no longer sends disappear. Requests are merged instead, because both lists and the
 * single loads share one table, and emptying it for one list would take rows from the other.
 */
export const ptaTimeOffReducer = createReducer(
  initialState,
  on(LoadPtaTimeOffTypes, state => withTypes(state, { loading: true, error: null })),
  on(LoadPtaTimeOffTypesSuccess, (state, { payload }) =>
    withTypes(state, {
      ...upsert(emptyTable<Api.PtaTimeOffType>(), payload.types, ({ name }) => name),
      loading: false,
      loaded: true,
    }),
  ),
  on(LoadPtaTimeOffTypesFail, (state, { payload }) => withTypes(state, { loading: false, error: payload.error })),
  on(PtaTimeOffTypeSelected, (state, { payload }) => ({ ...state, selectedTypeName: payload.name })),
  on(LoadPtaTypeReasons, state => withTypes(state, { reasonsLoading: true, reasonsError: null })),
  on(LoadPtaTypeReasonsSuccess, (state, { payload: { typeName, reasons } }) => {
    // The type may be missing from the table when its reasons arrive. Then `type && ...` stores
    // undefined under the name, and `selectPtaTypeByName` returns null for it, instead of a type
    // that has nothing but reasons.
    const type = state.types.entities[typeName];
    return withTypes(state, {
      entities: { ...state.types.entities, [typeName]: type && { ...type, reasons } },
      reasonsLoading: false,
    });
  }),
  on(LoadPtaTypeReasonsFail, (state, { payload }) =>
    withTypes(state, { reasonsLoading: false, reasonsError: payload.error }),
  ),

  on(LoadPtaTypeBalance, (state, { payload }) => withTypeBalance(state, payload, loading)),
  on(LoadPtaTypeBalanceSuccess, (state, { payload }) => withTypeBalance(state, payload, () => loaded(payload.balance))),
  on(LoadPtaTypeBalanceFail, (state, { payload }) =>
    withTypeBalance(state, payload, old => failed(old, payload.error)),
  ),
  on(LoadPtaTimeOffBalances, ReloadPtaTimeOffBalances, LoadMorePtaTimeOffBalances, (state, { payload }) =>
    withBalances(state, payload, loading),
  ),
  on(LoadPtaTimeOffBalancesSuccess, (state, { payload }) =>
    withBalances(state, payload, old => {
      // Put on the state before the page is added, so the flag follows the page loaded last. Rows
      // are identified by their `name`.
      const { canViewYearEnd } = payload.page;
      return withPage({ ...old, canViewYearEnd }, toPage(payload.page), ({ name }) => name);
    }),
  ),
  on(LoadPtaTimeOffBalancesFail, (state, { payload }) =>
    withBalances(state, payload, old => failed(old, payload.error)),
  ),

  on(LoadPtaTimeOffRequests, (state, { payload: { list } }) => ({ ...state, [list]: loading(state[list]) })),
  on(LoadPtaTimeOffRequestsSuccess, (state, { payload: { list, page } }) => ({
    ...state,
    requests: upsert(state.requests, page.entities, idOf),
    [list]: withPage(state[list], { ...toPage(page), rows: page.entities.map(idOf) }, id => id),
  })),
  on(LoadPtaTimeOffRequestsFail, (state, { payload: { list, error } }) => ({
    ...state,
    [list]: failed(state[list], error),
  })),
  on(OpenPtaTimeOffRequest, ReloadPtaTimeOffRequest, (state, { payload }) =>
    withOpenRequest(state, payload.id, { loading: true, error: null }),
  ),
  on(OpenPtaTimeOffRequestSuccess, LoadPtaTimeOffRequestSuccess, (state, { payload }) => {
    // The answer has no entry around the request, so one is built with the request's own id, in
    // the shape that the lists' pages deliver.
    const value = payload.request.timeOffRequestDto;
    const requests = upsert(state.requests, [{ id: value.id, value }], idOf);
    // Works on the state that already holds the new request, so the data and the end of loading
    // appear in a single step. The entry cleared is the one for the id in the answer.
    return withOpenRequest({ ...state, requests }, value.id, notOpened);
  }),
  on(LoadPtaTimeOffRequestFail, (state, { payload: { id, error } }) =>
    withOpenRequest(state, id, { loading: false, error }),
  ),

  on(CancelPtaTimeOffDays, DecidePtaTimeOffDays, (state, { payload }) => ({
    ...state,
    writing: [...state.writing, payload.id],
  })),
  on(PtaTimeOffCancelResponse, PtaTimeOffDecisionResponse, PtaTimeOffWriteFail, (state, { payload }) => ({
    ...state,
    writing: state.writing.filter(id => id !== payload.id),
  })),
);

const selectTimeOff = createSelector(selectPtaState, ({ timeOff }): PtaTimeOffState => timeOff);
/**
 * Selecting just the entities keeps the selectors built on it from recomputing when other parts
 * change, such as `writing` or the balances.
 */
const selectRequests = createSelector(selectTimeOff, ({ requests }) => requests.entities);

/** The list with the requests themselves as `items` instead of their ids. */
export const selectPtaRequestList = (list: PtaRequestListName) =>
  createSelector(
    createSelector(selectTimeOff, state => state[list]),
    selectRequests,
    (state, requests) => ({
      ...state,
      items: state.value.flatMap(id => requests[id] ?? []),
    }),
  );
/**
 * Null until the request has come in through a list or a load of its own. Each call makes a new
 * selector with its own memory, so keep the result where it is read repeatedly.
 */
export const selectPtaRequestById = ({ id }: { id: number }) => createSelector(selectRequests, all => all[id] ?? null);
/**
 * A request that was never opened gets the shared `notOpened`, which looks the same as one that
 * finished loading. Ask `selectPtaRequestById` whether the data is there.
 */
export const selectPtaOpenRequestState = ({ id }: OfRequest) =>
  createSelector(selectTimeOff, ({ openRequests }) => openRequests[id] ?? notOpened);
/** Whether a cancellation or a decision of this request is being sent. */
export const selectPtaTimeOffWriting = ({ id }: OfRequest) =>
  createSelector(selectTimeOff, ({ writing }) => writing.includes(id));

export const selectPtaTypesState = createSelector(selectTimeOff, ({ types }) => types);
export const selectPtaTimeOffTypes = createSelector(selectPtaTypesState, types => rowsOf(types));
/**
 * Turns both an unknown name and an undefined entry into null.
 */
const selectPtaTypeByName = ({ name }: { name: string }) =>
  createSelector(selectPtaTypesState, ({ entities }) => entities[name] ?? null);
/**
 * Null means that the type is unknown or has no reasons yet; an empty array means that they were
 * loaded and there are none.
 */
const selectPtaTypeReasons = (of: { name: string }) =>
  createSelector(selectPtaTypeByName(of), type => type?.reasons ?? null);
/**
 * Null while the reasons are missing, and also when `reasonName` is null or matches none of them.
 */
export const selectPtaTypeReason = ({ typeName, reasonName }: { typeName: string; reasonName: string | null }) =>
  createSelector(
    selectPtaTypeReasons({ name: typeName }),
    reasons => reasons?.find(({ name }) => name === reasonName) ?? null,
  );
/** The first type until the user chooses one. */
export const selectPtaSelectedType = createSelector(
  selectPtaTimeOffTypes,
  selectTimeOff,
  (types, { selectedTypeName }) => types.find(({ name }) => name === selectedTypeName) ?? types.at(0),
);

export const selectPtaTypeBalances = createSelector(selectTimeOff, ({ typeBalances }) => typeBalances);
/**
 * A missing `empName` reads the user's own balances, with the same default that `withBalances`
 * uses for storing them. The two have to agree, or pages would be stored under one key and looked
 * up under another.
 */
export const selectPtaBalances = ({ empName = '' }: OfEmployee) =>
  createSelector(selectTimeOff, ({ balances }) => balances[empName] ?? noBalances);
