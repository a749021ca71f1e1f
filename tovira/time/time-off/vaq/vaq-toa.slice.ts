/*
 * Keeps the time off state of vaq: whose page is open, policies, balances, paged lists, time
 * codes, teams and the requests of a manager's teams. Load actions mark their part as loading, and
 * the success or fail action that follows fills it or sets its error. What belongs to a persona
 * lies in maps by persona id, so a late response lands under the persona it was asked for. Small
 * helpers update one entry of such a map and create it if it isn't there yet, so no action has to
 * prepare a persona first.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createReducer, on } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { loadingFor, noPages, withPage, type Paged } from '@tovira/core/state/paged';
import { emptyTable, upsert, type Table } from '@tovira/core/state/table';
import { VaqCompanySelected } from '../../vaq/companies/vaq-component-companies.slice';
import type { VaqTeam } from '../../vaq/vaq-api';
import type * as Api from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';

/**
 * The balances of one persona, with the filter that was set for them.
 */
interface VaqBalanceEntry {
  loading: boolean;
  error: unknown;
  filter?: { policyIds?: string[] };
  /**
   * The key in `asOfDate` of the list to show. Both are set together on success, so the key has
   * its list.
   */
  currentDateLoaded?: string;
  /**
   * Holds the list of one date at a time, since a successful load replaces the whole record.
   */
  asOfDate: Record<string, Api.VaqPersonaBalance[] | undefined>;
}

/** `time.vaq.toa` */
interface VaqToaState {
  /** Whose time off the opened page shows. */
  shows: 'myself' | 'employee' | 'team' | null;
  /** Set if the persona of the employee whom the manager opened failed to load. */
  personaError: unknown;
  /**
   * `personaId` tells whose policies these are, as there is one table and not one per persona.
   * `loaded` stays true during a new load for the same persona, so the policies remain usable
   * meanwhile.
   */
  policies: Table<Api.VaqPolicy> & { personaId?: string; loaded: boolean; error: unknown };
  balances: ByKey<VaqBalanceEntry>;
  requests: ByKey<Paged<Api.VaqRequest>>;
  teamTimeOff: ByKey<Paged<Api.VaqTeamTimeOff>>;
  transactions: ByKey<Paged<Api.VaqBalanceTransaction>>;
  /**
   * Apart from the lists, so that a filter can be set before anything is loaded and survives a
   * failed load.
   */
  transactionsFilters: ByKey<Api.VaqTransactionsFilter>;
  /** The codes for a request or a manual balance change. */
  timeCodes: Loadable<Api.VaqPolicyTimeCodes[] | null>;
  teams: Loadable<VaqTeam[]>;
  /**
   * The filter lies beside the pages, so whoever resets the pages has to carry it over.
   */
  teamRequests: Paged<Api.VaqRequest> & { pendingCount?: number; filter: Api.VaqTeamRequestsFilter };
}

/**
 * Also the source for resets: parts of it are put back when the persona, company or filter
 * changes.
 */
const initialState: VaqToaState = {
  shows: null,
  personaError: null,
  policies: { ...emptyTable(), loaded: false, error: null },
  balances: {},
  requests: {},
  teamTimeOff: {},
  transactions: {},
  transactionsFilters: {},
  timeCodes: notLoaded(null),
  teams: notLoaded([]),
  teamRequests: { ...noPages(), filter: { sortBy: 'START_DATE' } },
};

/**
 * The lists by persona that have the same shape, so that one pair of helpers can update them.
 */
type ListName = 'requests' | 'teamTimeOff' | 'transactions';

/** Not all of them have an id. */
type Row = object & { id?: string };
type List = Paged<Row>;

/**
 * Starts from an empty list if the persona has none. The cast is needed because the row types
 * differ by list, and `change` may rely only on what `Row` has.
 */
function withList(state: VaqToaState, name: ListName, personaId: string, change: (list: List) => List): VaqToaState {
  return { ...state, [name]: withEntry(state[name] as ByKey<List>, personaId, noPages(), change) };
}

/**
 * Adds a page that has arrived. Rows are matched by id, so one that moved to the next page between
 * two loads isn't added twice.
 */
function withListPage(
  state: VaqToaState,
  name: ListName,
  { personaId, page, per_page }: Toa.Page & { personaId: string },
  items: Row[],
) {
  // A page with fewer rows than asked for is the last. With 2 per page, 2 rows on page 1 give 2 as
  // the next page, and 1 row on page 3 gives null. If the last page is exactly full, one more load
  // follows and brings no rows.
  const next = items.length < per_page ? null : page + 1;
  return withList(state, name, personaId, list =>
    withPage(list, { rows: items, next, isFirst: page === 1 }, ({ id }) => id),
  );
}

/**
 * The order matters: defaults first, then the stored entry, then the changes. A filter set before
 * the first load thus creates an entry that isn't loading, and a load keeps the filter.
 */
function withBalances(state: VaqToaState, personaId: string, changes: Partial<VaqBalanceEntry>): VaqToaState {
  const entry = { loading: false, error: null, asOfDate: {}, ...state.balances[personaId], ...changes };
  return { ...state, balances: { ...state.balances, [personaId]: entry } };
}

/**
 * Leaves the earlier balances in place, so they can still be shown during a new load.
 */
const STARTED = { loading: true, error: null };
const stopped = (error: unknown) => ({ loading: false, error });

/**
 * Policies are kept on a new load for the same persona and emptied for another. Time codes start
 * from empty on each load, because those of other dates or of another employee don't apply. A new
 * filter for team requests drops their pages, as rows found with the old filter could be wrong
 * under the new one. Selecting another toa company also drops the team ids from that filter, but
 * keeps the sort order. Transactions pass their filter on when they start loading, so that rows of
 * different filters don't mix.
 */
export const vaqToaReducer = createReducer(
  initialState,
  on(Toa.VaqTimeOffPageOpened, (state, { payload }) => ({
    ...state,
    personaError: null,
    shows: payload.employee ? 'employee' : 'myself',
  })),
  on(Toa.VaqTeamTimeOffPageOpened, state => ({ ...state, personaError: null, shows: 'team' })),
  on(Toa.LoadVaqEmployeePersonaFail, (state, { payload }) => ({ ...state, personaError: payload.error })),

  on(Toa.LoadVaqPolicies, (state, { payload: { personaId } }) => ({
    ...state,
    policies:
      state.policies.personaId === personaId
        ? { ...state.policies, error: null }
        : { ...initialState.policies, personaId },
  })),
  on(Toa.LoadVaqPoliciesSuccess, (state, { payload }) => ({
    ...state,
    policies: upsert(
      { ...initialState.policies, personaId: state.policies.personaId, loaded: true },
      payload.policies,
      ({ id }) => id,
    ),
  })),
  on(Toa.LoadVaqPoliciesFail, (state, { payload: { error } }) => ({
    ...state,
    policies: { ...state.policies, error },
  })),

  on(Toa.LoadVaqPersonaBalances, (state, { payload }) => withBalances(state, payload.personaId, STARTED)),
  on(Toa.LoadVaqPersonaBalancesSuccess, (state, { payload: { personaId, asOfDate, balances } }) =>
    withBalances(state, personaId, {
      ...stopped(null),
      currentDateLoaded: asOfDate,
      asOfDate: { [asOfDate]: balances },
    }),
  ),
  on(Toa.LoadVaqPersonaBalancesFail, (state, { payload }) =>
    withBalances(state, payload.personaId, stopped(payload.error)),
  ),
  on(Toa.SetVaqBalancesFilter, (state, { payload: { personaId, filter } }) =>
    withBalances(state, personaId, { filter }),
  ),

  on(Toa.LoadVaqRequests, (state, { payload }) => withList(state, 'requests', payload.personaId, loading)),
  on(Toa.LoadVaqRequestsSuccess, (state, { payload }) => withListPage(state, 'requests', payload, payload.items)),
  on(Toa.LoadVaqRequestsFail, (state, { payload }) =>
    withList(state, 'requests', payload.personaId, list => failed(list, payload.error)),
  ),

  on(Toa.LoadVaqTeamTimeOff, (state, { payload }) => withList(state, 'teamTimeOff', payload.personaId, loading)),
  on(Toa.LoadVaqTeamTimeOffSuccess, (state, { payload }) => withListPage(state, 'teamTimeOff', payload, payload.items)),
  on(Toa.LoadVaqTeamTimeOffFail, (state, { payload }) =>
    withList(state, 'teamTimeOff', payload.personaId, list => failed(list, payload.error)),
  ),

  on(Toa.SetVaqBalanceTransactionsFilter, (state, { payload: { personaId, filter } }) => ({
    ...state,
    transactionsFilters: { ...state.transactionsFilters, [personaId]: filter },
  })),
  on(Toa.LoadVaqBalanceTransactions, (state, { payload }) =>
    withList(state, 'transactions', payload.personaId, list => loadingFor(list, payload.filter)),
  ),
  on(Toa.LoadVaqBalanceTransactionsSuccess, (state, { payload }) =>
    withListPage(state, 'transactions', payload, payload.balanceTransactions),
  ),
  on(Toa.LoadVaqBalanceTransactionsFail, (state, { payload }) =>
    withList(state, 'transactions', payload.personaId, list => failed(list, payload.error)),
  ),

  on(Toa.LoadVaqTimeCodes, Toa.LoadVaqEmployeeTimeCodes, state => ({
    ...state,
    timeCodes: loading(initialState.timeCodes),
  })),
  on(Toa.LoadVaqTimeCodesSuccess, (state, { payload }) => ({
    ...state,
    timeCodes: loaded(payload.timeCodesByPolicyId),
  })),
  on(Toa.LoadVaqTimeCodesFail, (state, { payload }) => ({
    ...state,
    timeCodes: failed(state.timeCodes, payload.error),
  })),

  on(Toa.LoadVaqTeams, state => ({ ...state, teams: loading(state.teams) })),
  on(Toa.LoadVaqTeamsSuccess, (state, { payload }) => ({ ...state, teams: loaded(payload.teams) })),
  on(Toa.LoadVaqTeamsFail, (state, { payload }) => ({ ...state, teams: failed(state.teams, payload.error) })),
  on(Toa.ClearVaqTeams, state => ({ ...state, teams: initialState.teams })),

  // Another company has other teams.
  on(VaqCompanySelected, (state, { payload }) =>
    payload.product === 'toa'
      ? {
          ...state,
          teams: initialState.teams,
          teamRequests: { ...initialState.teamRequests, filter: { sortBy: state.teamRequests.filter.sortBy } },
        }
      : state,
  ),
  on(Toa.SetVaqTeamRequestsFilter, (state, { payload }) => ({
    ...state,
    teamRequests: { ...initialState.teamRequests, filter: { ...state.teamRequests.filter, ...payload.filter } },
  })),
  on(Toa.LoadVaqTeamRequests, state => ({ ...state, teamRequests: loading(state.teamRequests) })),
  on(Toa.LoadVaqTeamRequestsSuccess, (state, { payload: { page, per_page, requests, pendingCount } }) => ({
    ...state,
    teamRequests: withPage(
      { ...state.teamRequests, pendingCount },
      { rows: requests, next: requests.length < per_page ? null : page + 1, isFirst: page === 1 },
      ({ id }) => id,
    ),
  })),
  on(Toa.LoadVaqTeamRequestsFail, (state, { payload }) => ({
    ...state,
    teamRequests: failed(state.teamRequests, payload.error),
  })),
);

/** `time.vaq.companyDisplayPreferences` */
export const vaqCompanyDisplayPreferencesReducer = createReducer<Api.VaqDisplayPreferences>(
  {},
  on(Toa.LoadVaqCompanyDisplayPreferencesSuccess, (_, { payload }) => payload.displayPreferences),
);
