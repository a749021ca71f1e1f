/*
 * Holds the state of the people store and the reducer that changes it. Answers from the gateway
 * arrive as success actions; their records go into `employees`, while team, searches, managers and
 * direct reports refer to them by id. Records and the ids that point to them are written in one
 * step, which the selectors rely on. Load actions mostly just clear an earlier error or set a
 * loading flag, and the requests themselves are made elsewhere. An entry set to undefined counts
 * as absent.
 */
import { failed, loading } from '@frame/state/loadable';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { ByKey } from '../state/by-key';
import { noPages, withPage, type Paged } from '../state/paged';
import { extractIds, isSamePersonById, type EmployeeId } from './employee-id';
import type {
  CompanyRecord,
  EmployeeProfile,
  EmployeeRecord,
  EmployeeSummaryPage,
  EmployeeWithProfile,
} from './employee-records';
import type { TeamAssociation } from './employees-api';
import * as People from './people.actions';

/** A list that loads page by page. The records themselves are stored only once, in `employees`. */
interface PagedEmployeeIds extends Paged<EmployeeId> {
  /**
   * The size of the complete list as the last answer gave it; fewer ids may have loaded so far.
   */
  totalCount: number;
}

export interface EmployeeDataState {
  /**
   * `defaultId` is the key of the user's own entry in `employees` and `profiles`, and is what
   * `myself` is resolved to. `error` is kept here because a failed first load has no id to store
   * it under.
   */
  myself: { defaultId: EmployeeId; homeCompanyId: string; companyIds?: string[]; error: unknown };
  employees: ByKey<EmployeeRecord>;
  profiles: ByKey<EmployeeProfile>;
  /**
   * Kept apart from the records, so a failed reload leaves the record that is already there in
   * place.
   */
  employeeErrors: ByKey<unknown>;
  /** By `eeid`, the person's id in their home company. */
  defaultEmployeeIds: ByKey<EmployeeId>;
  /**
   * No entry means not loaded. An entry with neither manager nor error means that the employee has
   * no manager.
   */
  managers: ByKey<{ managerId: EmployeeId | null; error: unknown }>;
  /** The ids by their position in the complete list. Positions on pages that haven't loaded are empty. */
  directReports: ByKey<{ ids: (EmployeeId | undefined)[]; error: unknown }>;
  team: PagedEmployeeIds;
  teamAssociations: ByKey<TeamAssociation>;
  /**
   * Separate from the associations, so that the last known one survives a failed reload.
   */
  teamAssociationErrors: ByKey<unknown>;
  /**
   * By `instanceId`, so that several search fields can work side by side. An entry exists only
   * while its query isn't empty.
   */
  searches: ByKey<PagedEmployeeIds & { query: string }>;
  /** Errors by `coid`, and under `ALL_COMPANIES`. */
  companies: { byCoid: ByKey<CompanyRecord>; loading: boolean; errors: ByKey<unknown> };
}

/**
 * Shares the keys of `companies.errors` with the `coid`s, so it must differ from each of them.
 */
export const ALL_COMPANIES = 'all';

const noEmployees: PagedEmployeeIds = { ...noPages(), totalCount: 0 };

/**
 * `ClearMyselfInfo` returns to this state too, so data of one user doesn't stay for the next.
 */
const initialState: EmployeeDataState = {
  myself: { defaultId: '', homeCompanyId: '', companyIds: [], error: null },
  employees: {},
  profiles: {},
  employeeErrors: {},
  defaultEmployeeIds: {},
  managers: {},
  directReports: {},
  // Loading from the start: the pages that show the team request it when they open, and it must not look empty before.
  team: loading(noEmployees),
  teamAssociations: {},
  teamAssociationErrors: {},
  searches: {},
  companies: { byCoid: {}, loading: false, errors: {} },
};

type State = EmployeeDataState;

/**
 * If an id occurs twice, the later item wins.
 */
const byId = <Item extends { id: string }>(items: Item[]) => Object.fromEntries(items.map(item => [item.id, item]));

/**
 * A record that arrives again replaces the stored one as a whole; single fields aren't merged.
 */
const withRecords = (state: State, records: EmployeeRecord[]): State => ({
  ...state,
  employees: { ...state.employees, ...byId(records) },
});

/**
 * Stores the record, the profile and the cleared error together, for the user as well as for other
 * employees.
 */
function withProfile(state: State, { employee, profile }: EmployeeWithProfile): State {
  // Someone with several companies has a profile in each. Only the one in the home company may set
  // the default id; the others leave it as it was.
  const isHome = profile.companyId === profile.defaultCompanyId;
  return {
    ...withRecords(state, [employee]),
    profiles: { ...state.profiles, [profile.id]: profile },
    employeeErrors: { ...state.employeeErrors, [profile.id]: undefined },
    defaultEmployeeIds: isHome ? { ...state.defaultEmployeeIds, [profile.eeid]: profile.id } : state.defaultEmployeeIds,
  };
}

/**
 * Pages count from 1. After page 2, `next` is 3 if there is more, otherwise null, which stops
 * further loading. Page 1 is marked as the first, since it starts the list anew.
 */
const withEmployees = <List extends PagedEmployeeIds>(list: List, answer: EmployeeSummaryPage): List => {
  const { employees, page, totalCount, hasMore } = answer;
  const rows = employees.map(({ id }) => id);
  return {
    ...list,
    ...withPage(list, { rows, next: hasMore ? page + 1 : null, isFirst: page === 1 }, id => id),
    totalCount,
  };
};

function withSearch(
  state: State,
  instanceId: string,
  change: (search: NonNullable<State['searches'][string]>) => State['searches'][string],
): State {
  // An answer may come in after its search has ended. Without an entry there is nothing to update,
  // so the search isn't brought back to life.
  const search = state.searches[instanceId];
  return search ? { ...state, searches: { ...state.searches, [instanceId]: change(search) } } : state;
}

/**
 * Changes each stored record of the person, as the same picture belongs to their ids in all
 * companies. Null takes the picture away.
 */
function withPhotoUrl(state: State, personId: EmployeeId, photoUrl: string | null): State {
  const records = Object.values(state.employees).filter(record => !!record);
  return withRecords(
    state,
    records.filter(({ id }) => isSamePersonById(id, personId)).map(record => ({ ...record, photoUrl })),
  );
}

const withCompanies = (state: State, change: Partial<State['companies']>): State => ({
  ...state,
  companies: { ...state.companies, ...change },
});

/**
 * Touches only the error under `key`; those of other companies stay. The load actions pass
 * undefined and true to clear the error and start loading, while failures leave `loading` at its
 * default, which ends it.
 */
const withCompanyError = (state: State, key: string, error: unknown, loading = false): State =>
  withCompanies(state, { loading, errors: { ...state.companies.errors, [key]: error } });

const reducer = createReducer(
  initialState,
  on(People.LoadMyself, People.PostLoginLoadMyself, state => ({ ...state, myself: { ...state.myself, error: null } })),
  on(People.LoadMyselfSuccess, (state, { payload }) => {
    const { id, defaultCompanyId, companies } = payload.profile;
    // Set in the same step as the profile, so that once `defaultId` is known, the record and the
    // profile can be found under it.
    const myself = { defaultId: id, homeCompanyId: defaultCompanyId, companyIds: companies, error: null };
    return { ...withProfile(state, payload), myself };
  }),
  on(People.LoadMyselfFail, (state, { payload: error }) => ({ ...state, myself: { ...state.myself, error } })),
  on(People.ClearMyselfInfo, () => initialState),

  on(People.EmployeeApiLoadEmployee, (state, { payload: { id } }) => ({
    ...state,
    employeeErrors: { ...state.employeeErrors, [id]: undefined },
  })),
  on(People.EmployeeApiLoadEmployeeSuccess, (state, { payload }) => withProfile(state, payload)),
  on(People.EmployeeApiLoadEmployeeFail, (state, { payload: { id, error } }) => ({
    ...state,
    employeeErrors: { ...state.employeeErrors, [id]: error },
  })),

  on(People.EmployeeApiLoadManager, (state, { payload: { id } }) => {
    const manager = state.managers[id];
    // Without an earlier error the state stays the same object, so a reload keeps the known
    // manager and selectors don't run again.
    if (!manager?.error) return state;
    // A manager known from before the failure is kept. Otherwise the entry goes away, so that it
    // counts as not loaded and `getLoadedManager` waits for the new answer instead of seeing the
    // old one.
    const kept = manager.managerId ? { ...manager, error: null } : undefined;
    return { ...state, managers: { ...state.managers, [id]: kept } };
  }),
  on(People.EmployeeApiLoadManagerSuccess, (state, { payload: { id, response } }) => ({
    ...withRecords(state, response.employees),
    managers: { ...state.managers, [id]: { managerId: response.employees[0]?.id ?? null, error: null } },
  })),
  on(People.EmployeeApiLoadManagerFail, (state, { payload: { id, error } }) => ({
    ...state,
    managers: { ...state.managers, [id]: { managerId: state.managers[id]?.managerId ?? null, error } },
  })),

  on(People.EmployeeApiLoadDirectReport, (state, { payload: { id } }) => {
    const reports = state.directReports[id];
    if (!reports?.error) return state;
    // As with managers: loaded reports stay during a retry, while an entry with nothing but an
    // error is removed, so that the list reads as null again.
    const kept = reports.ids.length ? { ...reports, error: null } : undefined;
    return { ...state, directReports: { ...state.directReports, [id]: kept } };
  }),
  on(People.EmployeeApiLoadDirectReportSuccess, (state, { payload: { id, response } }) => {
    const { employees, page, limit, totalCount } = response;
    // Someone who moved from position 5 to 21 would otherwise appear twice once the page with 21
    // arrives. Their old position becomes a gap until its page loads again.
    const arrived = new Set(employees.map(employee => employee.id));
    // If the team has changed, remove employees from their former positions.
    const ids = (state.directReports[id]?.ids ?? [])
      .slice(0, totalCount)
      .map(known => (known && arrived.has(known) ? undefined : known));
    // With 20 per page, index 3 of page 2 goes to (2 - 1) * 20 + 3 = 23. Pages may therefore
    // arrive in any order. `ids` is a copy by now, so the stored array isn't changed.
    employees.forEach((employee, index) => (ids[(page - 1) * limit + index] = employee.id));
    // The list is spread because writing past its end leaves holes, which array methods skip.
    // Spreading turns them into real undefined entries.
    return {
      ...withRecords(state, employees),
      directReports: { ...state.directReports, [id]: { ids: [...ids], error: null } },
    };
  }),
  on(People.EmployeeApiLoadDirectReportFail, (state, { payload: { id, error } }) => ({
    ...state,
    directReports: { ...state.directReports, [id]: { ids: state.directReports[id]?.ids ?? [], error } },
  })),

  on(People.ReportingLinesOutdated, state => ({ ...state, managers: {}, directReports: {} })),

  on(People.NavigatedToPersonHub, People.LoadManagerRelation, (state, { payload: { id } }) => ({
    ...state,
    teamAssociationErrors: { ...state.teamAssociationErrors, [id]: undefined },
  })),
  on(People.LoadManagerRelationSuccess, (state, { payload: { id, association } }) => ({
    ...state,
    teamAssociations: { ...state.teamAssociations, [id]: association },
  })),
  on(People.LoadManagerRelationFail, (state, { payload: { id, error } }) => ({
    ...state,
    teamAssociationErrors: { ...state.teamAssociationErrors, [id]: error },
  })),

  on(People.EmployeePhotosCached, (state, { payload }) =>
    payload.cachedPhotos.reduce((next, { id, photoUrl }) => withPhotoUrl(next, id, photoUrl), state),
  ),
  on(People.EmployeePhotoRemoved, (state, { payload: { id } }) => withPhotoUrl(state, id, null)),

  on(People.TeamRefresh, state => ({ ...state, team: loading(state.team) })),
  on(People.TeamLoadMore, state => (state.team.next ? { ...state, team: loading(state.team) } : state)),
  on(People.TeamLoadSuccess, (state, { payload }) => ({
    ...withRecords(state, payload.employees),
    team: withEmployees(state.team, payload),
  })),
  on(People.TeamLoadFail, (state, { payload: error }) => ({ ...state, team: failed(state.team, error) })),

  on(People.SearchPeople, (state, { payload: { instanceId, query } }) => {
    // Drops the former search of this instance with its results, so that ids found for the old
    // query don't mix with the new ones.
    const { [instanceId]: _ended, ...others } = state.searches;
    // An empty query ends the search. Any other counts as loading at once, even while the effect
    // still waits for the debounce time.
    return { ...state, searches: query ? { ...others, [instanceId]: loading({ ...noEmployees, query }) } : others };
  }),
  on(People.SearchPeopleLoadMore, (state, { payload: { instanceId } }) =>
    withSearch(state, instanceId, search => (search.next ? loading(search) : search)),
  ),
  on(People.SearchPeopleSuccess, (state, { payload: { instanceId, response } }) =>
    withSearch(withRecords(state, response.employees), instanceId, search => withEmployees(search, response)),
  ),
  on(People.SearchPeopleFail, (state, { payload: { instanceId, error } }) =>
    withSearch(state, instanceId, search => failed(search, error)),
  ),

  on(People.LoadCompanies, state => withCompanyError(state, ALL_COMPANIES, undefined, true)),
  on(People.LoadCompany, (state, { payload: { id } }) => withCompanyError(state, extractIds(id).coid, undefined, true)),
  on(People.LoadCompaniesSuccess, People.LoadCompanySuccess, (state, { payload }) =>
    withCompanies(state, { loading: false, byCoid: { ...state.companies.byCoid, ...byId([payload].flat()) } }),
  ),
  on(People.LoadCompaniesFail, (state, { payload }) => withCompanyError(state, ALL_COMPANIES, payload)),
  on(People.LoadCompanyFail, (state, { payload: { id, error } }) =>
    withCompanyError(state, extractIds(id).coid, error),
  ),
);

/** The people store: the signed-in user, their companies and team, and the records of other employees. */
export const employeeDataFeature = createFeature({ name: 'employeeData', reducer });
