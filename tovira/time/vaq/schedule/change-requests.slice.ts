/*
 * Holds the state of schedule change requests in three parts: the list with its approvals, the
 * personas who match a shift, and the shifts to swap. The reducer marks a part as loading on its
 * load action and settles it on the success or failure that follows. Loading the matching personas
 * also drops the shifts to swap, so the personas have to come first. Submitting and deciding have
 * their own actions, of which only a successful decision changes this state.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, on } from '@ngrx/store';
import { VaqCompanySelected } from '../companies/vaq-component-companies.slice';
import { LoadEmployeeScheduleRangeExtras } from './employee-schedule.actions';
import type { ScheduleFailure, ScheduleWrite } from './schedule-payloads';
import { LoadTeamScheduleRangeExtras } from './team-schedule.actions';
import type {
  VaqChangeRequestList,
  VaqDayRange,
  VaqMatchPersona,
  VaqRequestDecision,
  VaqScheduleChangeRequest,
  VaqScheduleChangeRequestType,
  VaqShift,
  VaqShiftMatch,
} from './vaq-schedule-api';

export const LoadRequestApprovals = createAction('[Vaq Change Requests] Load Request Approvals');
export const LoadRequestApprovalsSuccess = createAction(
  '[Vaq Change Requests] Load Request Approvals Success',
  withPayload<VaqChangeRequestList>(),
);
export const LoadRequestApprovalsFailure = createAction(
  '[Vaq Change Requests] Load Request Approvals Failure',
  withPayload<ScheduleFailure>(),
);
export const LoadShiftMatchPersonas = createAction(
  '[Vaq Change Requests] Load Shift Match Personas',
  withPayload<VaqShiftMatch>(),
);
export const LoadShiftMatchPersonasSuccess = createAction(
  '[Vaq Change Requests] Load Shift Match Personas Success',
  withPayload<{ personas: VaqMatchPersona[] }>(),
);
export const LoadShiftMatchPersonasFailure = createAction(
  '[Vaq Change Requests] Load Shift Match Personas Failure',
  withPayload<ScheduleFailure>(),
);
/**
 * Starts from an empty list each time, so the shifts of another persona don't show while these
 * load.
 */
export const LoadEmployeeShiftsToSwap = createAction(
  '[Vaq Change Requests] Load Employee Shifts To Swap',
  withPayload<VaqDayRange & { personaId: string; teamId: string }>(),
);
export const LoadEmployeeShiftsToSwapSuccess = createAction(
  '[Vaq Change Requests] Load Employee Shifts To Swap Success',
  withPayload<{ shifts: VaqShift[] }>(),
);
export const LoadEmployeeShiftsToSwapFailure = createAction(
  '[Vaq Change Requests] Load Employee Shifts To Swap Failure',
  withPayload<ScheduleFailure>(),
);
/**
 * The reducer has no case for the submit actions, so a new request appears in the list only after
 * a reload.
 */
export const SubmitScheduleChangeRequest = createAction(
  '[Vaq Change Requests] Submit Schedule Change Request',
  withPayload<{ requestBody: VaqScheduleChangeRequest; requestType: VaqScheduleChangeRequestType }>(),
);
export const SubmitScheduleChangeRequestSuccess = createAction(
  '[Vaq Change Requests] Submit Schedule Change Request Success',
  withPayload<ScheduleWrite>(),
);
export const SubmitScheduleChangeRequestFailure = createAction(
  '[Vaq Change Requests] Submit Schedule Change Request Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);
/**
 * The reducer uses only `requestId` of this: once the decision succeeds, the approval goes away
 * whether or not a manager made it.
 */
export const DecideScheduleChangeRequest = createAction(
  '[Vaq Change Requests] Decide Schedule Change Request',
  withPayload<VaqRequestDecision & { requestId: string; byManager: boolean }>(),
);
export const DecideScheduleChangeRequestSuccess = createAction(
  '[Vaq Change Requests] Decide Schedule Change Request Success',
  withPayload<ScheduleWrite>(),
);
export const DecideScheduleChangeRequestFailure = createAction(
  '[Vaq Change Requests] Decide Schedule Change Request Failure',
  withPayload<ScheduleWrite & ScheduleFailure>(),
);

interface VaqChangeRequestsState {
  list: Loadable<VaqChangeRequestList>;
  shiftMatchPersonas: Loadable<VaqMatchPersona[]>;
  employeeShiftsToSwap: Loadable<VaqShift[]>;
}

/**
 * Both the initial state and what a change of the schedule company returns to. The lists are empty
 * rather than absent, so `approvals` can be filtered before anything has loaded.
 */
const nothingLoaded: VaqChangeRequestsState = {
  list: notLoaded({ requests: [], approvals: [] }),
  shiftMatchPersonas: notLoaded([]),
  employeeShiftsToSwap: notLoaded([]),
};

/**
 * The range actions of the employee and team schedules put the list into loading too, so
 * `LoadRequestApprovalsSuccess` or `LoadRequestApprovalsFailure` has to follow them as well.
 * Selecting a company for another product returns the same state object, so nothing changes for
 * selectors.
 */
export const vaqChangeRequestsReducer = createReducer<VaqChangeRequestsState>(
  nothingLoaded,
  // Each company has its own requests.
  on(VaqCompanySelected, (state, { payload }) => (payload.product === 'sched' ? nothingLoaded : state)),
  on(LoadRequestApprovals, LoadEmployeeScheduleRangeExtras, LoadTeamScheduleRangeExtras, state => ({
    ...state,
    list: loading(state.list),
  })),
  on(LoadRequestApprovalsSuccess, (state, { payload }) => ({ ...state, list: loaded(payload) })),
  on(LoadRequestApprovalsFailure, (state, { payload }) => ({ ...state, list: failed(state.list, payload.error) })),
  // Until the list has reloaded, it doesn't ask for the same decision again.
  on(DecideScheduleChangeRequestSuccess, (state, { payload }) => {
    // `write` has to be the `DecideScheduleChangeRequest` action that succeeded, as its payload
    // names the request. The cast has no effect at run time.
    const { requestId } = (payload.write as ReturnType<typeof DecideScheduleChangeRequest>).payload;
    // With approvals for requests 1 and 2, a decision on 1 leaves 2. An id that isn't in the list
    // removes nothing.
    const approvals = state.list.value.approvals.filter(({ request }) => request.id !== requestId);
    // Replaces only the approvals: `requests` and the loading state stay as they are, so a reload
    // that is under way still counts as one.
    return { ...state, list: { ...state.list, value: { ...state.list.value, approvals } } };
  }),
  // Cleared first, or the form would offer the co-workers for the previous shift.
  on(LoadShiftMatchPersonas, state => ({
    ...state,
    shiftMatchPersonas: loading(notLoaded([])),
    employeeShiftsToSwap: notLoaded([]),
  })),
  on(LoadShiftMatchPersonasSuccess, (state, { payload }) => ({
    ...state,
    shiftMatchPersonas: loaded(payload.personas),
  })),
  on(LoadShiftMatchPersonasFailure, (state, { payload }) => ({
    ...state,
    shiftMatchPersonas: failed(state.shiftMatchPersonas, payload.error),
  })),
  on(LoadEmployeeShiftsToSwap, state => ({ ...state, employeeShiftsToSwap: loading(notLoaded([])) })),
  on(LoadEmployeeShiftsToSwapSuccess, (state, { payload }) => ({
    ...state,
    employeeShiftsToSwap: loaded(payload.shifts),
  })),
  on(LoadEmployeeShiftsToSwapFailure, (state, { payload }) => ({
    ...state,
    employeeShiftsToSwap: failed(state.employeeShiftsToSwap, payload.error),
  })),
);
