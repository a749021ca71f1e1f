/*
 * Derives what the availability screens read from the availability part of the schedule state. Two
 * private selectors narrow the state to that part and to its loaded entries, and the exported ones
 * pick single values from them. The list is the one result that joins two sources: the entries and
 * the filter for expired ones.
 */
import { createSelector } from '@ngrx/store';
import { isoDay } from '@tovira/ui/formats/local-days';
import { selectVaqScheduleState } from '../core/schedule.selectors';

const selectAvailabilityState = createSelector(selectVaqScheduleState, ({ availability }) => availability);
const selectAvailabilities = createSelector(selectAvailabilityState, ({ availabilities }) => availabilities.entities);

/**
 * Without loaded entries this passes the missing value on instead of an empty map.
 */
export const getSchedAvailabilityMap = createSelector(
  selectAvailabilities,
  list => list && new Map(list.map(entry => [entry.id, entry])),
);
export const getSchedAvailabilityConfiguration = createSelector(
  selectAvailabilityState,
  ({ configuration }) => configuration.config,
);
export const selectAvailabilityConfigurationError = createSelector(
  selectAvailabilityState,
  ({ configuration }) => configuration.error,
);
export const selectAvailabilitiesLoading = createSelector(
  selectAvailabilityState,
  ({ availabilities }) => availabilities.loading,
);
export const selectAvailabilitiesError = createSelector(
  selectAvailabilityState,
  ({ availabilities }) => availabilities.error,
);
export const selectAvailabilityFilters = createSelector(
  selectAvailabilityState,
  ({ currentFilters }) => currentFilters,
);
export const selectAvailabilityShowExpired = createSelector(
  selectAvailabilityFilters,
  ({ showExpired }) => showExpired,
);

/** A date without a time lasts until the end of the day. */
const hasPassed = (validTo: string) => (validTo.includes('T') ? Date.parse(validTo) < Date.now() : validTo < isoDay());

/**
 * An entry without an end stays. If today is 2024-05-10, one valid to 2024-05-10 stays and one
 * valid to 2024-05-09 goes.
 */
export const selectAvailabilityList = createSelector(
  selectAvailabilities,
  selectAvailabilityShowExpired,
  (list, showExpired) => (showExpired ? list : list?.filter(({ validTo }) => !validTo || !hasPassed(validTo))),
);
