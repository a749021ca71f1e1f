import { withPayload } from '@frame/contracts';
import { UnconfirmedError } from '@frame/http/explained-error';
import { failed, loaded, loading, notLoaded } from '@frame/state/loadable';
import { combineReducers, createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { uniqueRows } from '@tovira/core/state/paged';
import type { ValidationResponse } from '@tovira/ui/forms/validation-issues';
import { clockStatuses, type PtaClockType } from '../../pta/clock-statuses';
import { selectPtaState } from '../../store/time.selectors';
import type { PtaClockState, PtaClockTransaction } from './pta-time-clock-api';

/** Clocks on if the employee is off and the other way round, unless a type is forced. */
export const PtaClock = createAction('[PTA Time Clock] Clock', (payload?: { forcedClockType: 'ON' | 'OFF' }) => ({
  payload,
}));
export const PtaTransferClock = createAction(
  '[PTA Time Clock] Transfer Clock',
  withPayload<{ clockType: PtaClockType; value?: string }>(),
);
export const SendPtaClockSuccess = createAction(
  '[PTA Time Clock] Send Success',
  withPayload<{ write: Action; clockType: PtaClockType; validationResponse: ValidationResponse }>(),
);
export const SendPtaClockFail = createAction(
  '[PTA Time Clock] Send Fail',
  withPayload<{ write: Action; err: unknown }>(),
);

/** Loads the processed and the pending clocks, and the resulting status. */
export const LoadPtaClockTransactions = createAction('[PTA Time Clock] Load Transactions');
export const LoadPtaClockStatusSuccess = createAction(
  '[PTA Time Clock] Load Status Success',
  withPayload<PtaClockState>(),
);
export const LoadPtaClockStatusFail = createAction(
  '[PTA Time Clock] Load Status Fail',
  withPayload<{ error: unknown }>(),
);
export type PtaClockList = 'processed' | 'pending';
export const LoadPtaClocksSuccess = createAction(
  '[PTA Time Clock] Load Clocks Success',
  withPayload<{ list: PtaClockList; clocks: PtaClockTransaction[] }>(),
);
export const LoadPtaClocksFail = createAction(
  '[PTA Time Clock] Load Clocks Fail',
  withPayload<{ list: PtaClockList; error: unknown }>(),
);

interface Clock extends PtaClockState {
  loadingStatus: boolean;
  statusError: unknown;
  sendingClock: boolean;
  validationResponse: ValidationResponse | null;
}

const timeClock = createReducer<Clock>(
  {
    status: '',
    time: null,
    timeZone: '',
    isLocationEnforced: false,
    loadingStatus: false,
    statusError: null,
    sendingClock: false,
    validationResponse: null,
  },
  on(LoadPtaClockTransactions, state => ({ ...state, loadingStatus: true, statusError: null })),
  on(LoadPtaClockStatusSuccess, (state, { payload }) => ({ ...state, ...payload, loadingStatus: false })),
  on(LoadPtaClockStatusFail, (state, { payload }) => ({
    ...state,
    loadingStatus: false,
    statusError: payload.error,
  })),
  on(PtaTransferClock, state => ({ ...state, sendingClock: true })),
  on(SendPtaClockSuccess, (state, { payload: { clockType, validationResponse } }) => {
    const changesStatus = !validationResponse.hasErrors && (clockType === 'ON' || clockType === 'OFF');
    return { ...state, sendingClock: false, validationResponse, status: changesStatus ? clockType : state.status };
  }),
  // The server may have saved the clock: clear the status until it has reloaded, as the next clock depends on it.
  on(SendPtaClockFail, (state, { payload }) => ({
    ...state,
    sendingClock: false,
    status: payload.err instanceof UnconfirmedError ? '' : state.status,
  })),
);

const clocks = (list: PtaClockList) =>
  createReducer(
    notLoaded<PtaClockTransaction[]>([]),
    on(LoadPtaClockTransactions, state => loading(state)),
    on(LoadPtaClocksSuccess, (state, { payload }) => (payload.list === list ? loaded(payload.clocks) : state)),
    on(LoadPtaClocksFail, (state, { payload }) => (payload.list === list ? failed(state, payload.error) : state)),
    // The server may have saved the clock, so show no list without it.
    on(SendPtaClockFail, (state, { payload }) => (payload.err instanceof UnconfirmedError ? notLoaded([]) : state)),
  );

/** `time.pta.timeClock`. The transaction types and the transfer lists are in the timesheets' tables. */
export const ptaTimeClockReducer = combineReducers({
  timeClock,
  transactions: combineReducers({ processed: clocks('processed'), pending: clocks('pending') }),
});

export const selectPtaClock = createSelector(selectPtaState, state => state.timeClock.timeClock);

/**
 * Both lists merged, newest first. Empty until both have loaded, or clocks would seem to be missing. Keeps the server's
 * order: when the clocks change, the local times of one hour come twice.
 */
export const selectPtaClockActivity = createSelector(
  createSelector(selectPtaState, state => state.timeClock.transactions),
  ({ processed, pending }) => {
    const error = processed.error ?? pending.error;
    // A clock that is processed between the two requests is in both lists.
    const clocks = uniqueRows([...pending.value, ...processed.value], ({ time, type }) => `${type.name} ${time}`);
    const allClockTransactions = (!processed.loaded || !pending.loaded ? [] : clocks).map(({ time, type }) => ({
      time,
      label: clockStatuses.find(status => status.type === type.name)?.label ?? type.locName,
    }));
    return { allClockTransactions, loading: processed.loading || pending.loading, error };
  },
);
