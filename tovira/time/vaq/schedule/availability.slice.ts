/*
 * Holds the availabilities, their configuration and the current filters in the store. The two
 * loaded parts each have their own success and failure actions, so one may fail while the other is
 * still usable. Saving has its own actions too, but the reducer handles none of them: the list
 * changes only when a load succeeds or the state is reset, so a saved availability shows up after
 * the next load.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, on } from '@ngrx/store';
import type { ScheduleFailure, ScheduleWrite } from './schedule-payloads';
import type { VaqAvailability, VaqAvailabilityConfiguration, VaqAvailabilityRequest } from './vaq-schedule-api';

/** Also loads the configuration. */
export const LoadAvailabilities = createAction('[Vaq Availability] Load Availabilities');
export const LoadAvailabilitiesSuccess = createAction(
  '[Vaq Availability] Load Availabilities Success',
  withPayload<{ availabilities: VaqAvailability[] }>(),
);
export const LoadAvailabilitiesFailure = createAction(
  '[Vaq Availability] Load Availabilities Failure',
  withPayload<ScheduleFailure>(),
);
export const LoadAvailabilityConfigurationSuccess = createAction(
  '[Vaq Availability] Load Availability Configuration Success',
  withPayload<{ config: VaqAvailabilityConfiguration }>(),
);
export const LoadAvailabilityConfigurationFailure = createAction(
  '[Vaq Availability] Load Availability Configuration Failure',
  withPayload<ScheduleFailure>(),
);
export const ResetAvailabilities = createAction('[Vaq Availability] Reset Availabilities');
/**
 * The payload replaces the filters as a whole, so one without `showExpired` leaves it undefined
 * rather than at its former value.
 */
export const SetAvailabilityFilters = createAction(
  '[Vaq Availability] Set Availability Filters',
  withPayload<{ showExpired?: boolean }>(),
);
export const CreateAvailability = createAction(
  '[Vaq Availability] Create Availability',
  withPayload<{ availabilityRequest: VaqAvailabilityRequest }>(),
);
export const UpdateAvailability = createAction(
  '[Vaq Availability] Update Availability',
  /** `shown` has the values with which the form opened. */
  withPayload<{ id: string; availabilityRequest: VaqAvailabilityRequest; shown?: VaqAvailability }>(),
);
export const SaveAvailabilitySuccess = createAction(
  '[Vaq Availability] Save Availability Success',
  withPayload<ScheduleWrite>(),
);
export const SaveAvailabilityFailure = createAction(
  '[Vaq Availability] Save Availability Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);

interface VaqAvailabilityState {
  /**
   * `entities` is absent until a load succeeds, which tells a list that hasn't loaded from an
   * empty one. A reload or a failure keeps the former ones.
   */
  availabilities: { entities?: VaqAvailability[]; loading: boolean; error: unknown };
  /**
   * Has no loading flag. A new load clears the error but keeps the former `config`.
   */
  configuration: { config?: VaqAvailabilityConfiguration; error: unknown };
  currentFilters: { showExpired?: boolean };
}

/**
 * Spread over the state, this replaces both parts whole, which drops `entities` and `config`
 * because they have no key here. The filters aren't part of it, so a reset keeps them: if expired
 * ones were shown, they still are.
 */
const nothingLoaded = { availabilities: { loading: false, error: null }, configuration: { error: null } };

export const vaqAvailabilityReducer = createReducer<VaqAvailabilityState>(
  { ...nothingLoaded, currentFilters: { showExpired: false } },
  on(ResetAvailabilities, state => ({ ...state, ...nothingLoaded })),
  on(LoadAvailabilities, state => ({
    ...state,
    availabilities: { ...state.availabilities, loading: true, error: null },
    configuration: { ...state.configuration, error: null },
  })),
  on(LoadAvailabilitiesSuccess, (state, { payload }) => ({
    ...state,
    availabilities: { entities: payload.availabilities, loading: false, error: null },
  })),
  on(LoadAvailabilitiesFailure, (state, { payload: { error } }) => ({
    ...state,
    availabilities: { ...state.availabilities, loading: false, error },
  })),
  on(LoadAvailabilityConfigurationSuccess, (state, { payload: { config } }) => ({
    ...state,
    configuration: { config, error: null },
  })),
  on(LoadAvailabilityConfigurationFailure, (state, { payload: { error } }) => ({
    ...state,
    configuration: { ...state.configuration, error },
  })),
  on(SetAvailabilityFilters, (state, { payload }) => ({ ...state, currentFilters: payload })),
);
