/*
 * Derives from the `toa` part of the vaq state what the time off pages show, mostly for the
 * selected persona. Lists and balances lie in maps by persona id, so selecting another persona
 * switches the results at once, and they are undefined while no persona is selected or nothing is
 * stored for it. Balances pass through a chain: the persona's entry, the list of its loaded date,
 * that list without request-only policies, and then what the policy filter leaves.
 */
import { createSelector } from '@ngrx/store';
import { selectVaqState } from '../../store/time.selectors';
import { selectVaqComponentCompaniesState } from '../../vaq/companies/vaq-component-companies.slice';
import {
  selectSelectedVaqPersonaId as selectPersonaId,
  selectVaqContextError,
  selectVaqPersonaMissing,
} from '../../vaq/personas/vaq-personas.slice';
import { VaqRequestSort, type VaqTransactionsFilter } from './vaq-toa-api';

/**
 * One shared object, so that selectors that fall back to it return the same reference and what
 * depends on them isn't computed again.
 */
const NO_FILTER: VaqTransactionsFilter = {};

const selectVaqToaState = createSelector(selectVaqState, state => state.toa);
export const selectVaqToaContextError = createSelector(
  selectVaqContextError,
  selectVaqToaState,
  selectVaqPersonaMissing('toa'),
  selectVaqComponentCompaniesState,
  (error, { personaError, shows }, missing, { companies }) => {
    // Managers may have no time off of their own in vaq.
    const isMissing = shows === 'myself' || (shows === 'team' && !companies?.toa.length);
    // A missing persona counts on one's own page, and on the team page only if there are no toa
    // companies. For an employee's page it is ignored, and a context or persona error goes before
    // it.
    return error ?? personaError ?? (isMissing ? missing : null);
  },
);
export const selectVaqDurationDisplayOption = createSelector(
  selectVaqState,
  state => state.companyDisplayPreferences?.displayPreferences?.durationDisplayOption ?? false,
);

export const selectVaqBalanceEntry = createSelector(selectVaqToaState, selectPersonaId, (toa, id) =>
  id ? toa.balances[id] : undefined,
);
/**
 * Undefined until a first load succeeds, since only success sets `currentDateLoaded`.
 */
export const selectVaqCurrentBalances = createSelector(selectVaqBalanceEntry, entry =>
  entry?.currentDateLoaded ? entry.asOfDate[entry.currentDateLoaded] : undefined,
);
/** Without the policies that are only for requests. */
export const selectVaqShownBalances = createSelector(selectVaqCurrentBalances, balances =>
  balances?.filter(({ policy }) => policy.visibilityType !== 'REQUEST_ONLY'),
);
/**
 * Also false before the first load has started, so false alone doesn't mean that there are
 * balances.
 */
export const selectVaqBalancesLoading = createSelector(selectVaqBalanceEntry, entry => !!entry?.loading);
export const selectVaqBalancesError = createSelector(selectVaqBalanceEntry, entry => entry?.error);
export const selectVaqBalancesFilter = createSelector(selectVaqBalanceEntry, entry => entry?.filter);
/**
 * An empty list of policies counts as no filter: `[]` shows all balances, `['7']` only those of
 * policy 7.
 */
const selectIsVaqBalancesFilterActive = createSelector(selectVaqBalancesFilter, filter => !!filter?.policyIds?.length);
/**
 * Gives an empty list while nothing is loaded, so callers need the loading and error selectors to
 * tell that from having no balances.
 */
export const selectVaqFilteredBalances = createSelector(
  selectVaqShownBalances,
  selectVaqBalancesFilter,
  selectIsVaqBalancesFilterActive,
  (balances, filter, isActive) =>
    (balances ?? []).filter(({ policy }) => !isActive || filter?.policyIds?.includes(policy.id)),
);

const selectVaqPolicyEntities = createSelector(selectVaqToaState, toa => toa.policies.entities);
const selectVaqPolicies = createSelector(selectVaqPolicyEntities, entities =>
  Object.values(entities).filter(policy => !!policy),
);
export const selectVaqPoliciesError = createSelector(selectVaqToaState, toa => toa.policies.error);
/**
 * Undefined while they are loading. Includes policies of unknown kinds, since the server refuses a request if it can't be
 * made.
 */
export const selectVaqRequestablePolicies = createSelector(
  selectVaqToaState,
  selectVaqPolicies,
  ({ policies: { loaded, error } }, policies) =>
    loaded || error ? policies.filter(({ visibilityType }) => visibilityType !== 'BALANCE_ONLY') : undefined,
);

export const selectVaqTimeCodes = createSelector(selectVaqToaState, toa => toa.timeCodes);
export const selectVaqTeams = createSelector(selectVaqToaState, toa => toa.teams);

export const selectVaqRequests = createSelector(selectVaqToaState, selectPersonaId, (toa, id) =>
  id ? toa.requests[id] : undefined,
);
export const selectVaqTeamTimeOff = createSelector(selectVaqToaState, selectPersonaId, (toa, id) =>
  id ? toa.teamTimeOff[id] : undefined,
);
export const selectVaqTransactions = createSelector(selectVaqToaState, selectPersonaId, (toa, id) =>
  id ? toa.transactions[id] : undefined,
);
export const selectVaqTransactionsOf = (personaId: string) =>
  createSelector(selectVaqToaState, toa => toa.transactions[personaId]);
/**
 * Makes a new selector with its own cache per call, so keep the result instead of calling this for
 * each read.
 */
export const selectVaqTransactionsFilterOf = (personaId: string) =>
  createSelector(selectVaqToaState, toa => toa.transactionsFilters[personaId] ?? NO_FILTER);
export const selectVaqTransactionsFilter = createSelector(
  selectVaqToaState,
  selectPersonaId,
  (toa, id) => (id && toa.transactionsFilters[id]) || NO_FILTER,
);

export const selectVaqTeamRequestsState = createSelector(selectVaqToaState, toa => toa.teamRequests);
export const selectVaqTeamRequestsFilter = createSelector(selectVaqTeamRequestsState, state => state.filter);
export const selectVaqTeamRequestsSortField = createSelector(
  selectVaqTeamRequestsFilter,
  ({ sortBy }) => VaqRequestSort[sortBy] ?? VaqRequestSort.START_DATE,
);
/**
 * Filters the pages after they are loaded, so fewer rows can remain than a page has.
 */
export const selectVaqOtherPersonasRequests = createSelector(
  selectVaqTeamRequestsState,
  selectPersonaId,
  ({ value }, personaId) => value.filter(({ persona }) => persona.id !== personaId),
);
