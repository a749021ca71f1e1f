/*
 * Holds the rules for change requests as plain functions, and the selectors that apply them to the
 * store. Server names become one of three types, a team's settings decide which types may be
 * requested, and a request's stage decides whose turn it is. Approvals are reduced to the steps
 * that still matter before components see them. The functions get what they need as arguments, so
 * they can be called without a store.
 */
import { createSelector } from '@ngrx/store';
import {
  selectCurrentSchedPersonaId,
  VaqScheduleChangeRequestStage as Stage,
  VaqScheduleChangeRequestStatus as Status,
  VaqScheduleChangeRequestType as Type,
  type VaqChangeRequestRecord,
  type VaqRequestApproval,
  type VaqScheduleTeamConfig,
  type VaqTeamManagership,
} from '@tovira/time/vaq';
import { STATUS_TONES, type StatusTone } from '@tovira/ui';
import { hasBegun } from '../core/schedule-dates';
import { selectVaqScheduleState } from '../core/schedule.selectors';

export const REQUEST_TYPE_KEYS: Record<Type, string> = {
  GIVE_TO_UNASSIGNED: 'vaq.sched.page.request.scheduleChange.giveawayToUnassigned',
  FILL_IN: 'vaq.sched.page.request.scheduleChange.fillIn',
  SWAP: 'vaq.sched.page.request.scheduleChange.swap',
};

/**
 * Typed as a `Record` over the enum, so a new status doesn't compile until it has a text and a
 * tone here.
 */
export const REQUEST_STATUSES: Record<Status, { key: string; tone: StatusTone }> = {
  PENDING: { key: 'pellora.Pending', tone: STATUS_TONES.pending },
  APPROVED: { key: 'pellora.Approved', tone: STATUS_TONES.approved },
  DENIED: { key: 'pellora.Denied', tone: STATUS_TONES.denied },
  CANCELLED: { key: 'pellora.Cancelled', tone: STATUS_TONES.cancelled },
};

/**
 * Anything but the two known names, including null and undefined, counts as a fill-in.
 */
export function toScheduleChangeRequestType(name?: string | null): Type {
  if (name === 'UNASSIGNED_SHIFT') return Type.GIVE_TO_UNASSIGNED;
  return name === 'SHIFT_SWAP' ? Type.SWAP : Type.FILL_IN;
}

/** In the order in which users can choose them. A shift may be given away before its schedule is posted. */
export function allowedRequestTypes(config: VaqScheduleTeamConfig | null | undefined, isPosted: boolean): Type[] {
  // Without a config the list is empty. With both settings on and an existing schedule, an
  // unposted team gets only GIVE_TO_UNASSIGNED, a posted one all three.
  return [
    ...(config?.employeeGiveawayShiftToUnassignedEnabled ? [Type.GIVE_TO_UNASSIGNED] : []),
    ...(config?.scheduleExists && isPosted && config.shiftSwappingEnabled ? [Type.FILL_IN, Type.SWAP] : []),
  ];
}

/**
 * Keeps the newest step of each request, and older ones that are pending. Sorts the given list in place: pass a copy of
 * the store's.
 */
export function latestRequestApprovals(approvals?: VaqRequestApproval[] | null): VaqRequestApproval[] | undefined {
  if (!approvals?.length) return undefined;
  // The filter compares each step with its predecessor in `approvals` itself, so it relies on
  // `sort` having reordered that very array. Sorting a copy here would compare with the unsorted
  // neighbours.
  return approvals
    .sort(
      (one, other) =>
        String(one.request.id).localeCompare(String(other.request.id)) ||
        Date.parse(other.timestamp) - Date.parse(one.timestamp),
    )
    .filter(
      ({ request, status }, index) => status === Status.PENDING || request.id !== approvals[index - 1]?.request.id,
    );
}

/** A request without a submitter is the user's own. */
export const isSubmittedBy = ({ submitter }: VaqChangeRequestRecord, personaId: string | undefined): boolean =>
  !submitter || submitter.id === personaId;

/** Whether it is the user's turn to decide. */
export function waitsFor(
  request: VaqChangeRequestRecord,
  personaId: string | undefined,
  managerships: readonly VaqTeamManagership[],
): boolean {
  if (request.status !== Status.PENDING) return false;
  // If the request names no team, each managership is compared with its own team, so having one at
  // all is enough.
  if (request.stage === Stage.MANAGER)
    return managerships.some(({ scheduleTeam }) => scheduleTeam.id === (request.scheduleTeam ?? scheduleTeam).id);
  // Any stage other than MANAGER and RECEIVER waits for the submitter. A request without a
  // receiver waits for nobody at the RECEIVER stage.
  return request.stage === Stage.RECEIVER
    ? !!request.receiver && request.receiver.id === personaId
    : isSubmittedBy(request, personaId);
}

const selectRequestsState = createSelector(selectVaqScheduleState, ({ requests }) => requests);
export const selectChangeRequestList = createSelector(selectRequestsState, ({ list }) => list);
export const selectChangeRequests = createSelector(selectChangeRequestList, ({ value }) => value.requests);
/**
 * The copy keeps the in-place sort away from the state, which must not be mutated. An empty list
 * comes back as undefined and is turned into an array, so readers can iterate without a check.
 */
export const selectRequestApprovals = createSelector(
  selectChangeRequestList,
  ({ value }) => latestRequestApprovals([...value.approvals]) ?? [],
);
export const selectRequestApprovalsLoading = createSelector(selectChangeRequestList, ({ loading }) => loading);

/** The user's own requests, by id. */
export const selectShiftRequests = createSelector(
  selectChangeRequests,
  selectCurrentSchedPersonaId,
  (requests, personaId) =>
    Object.fromEntries(
      requests.filter(request => isSubmittedBy(request, personaId)).map(request => [request.id, request]),
    ),
);
export const selectShiftMatchPersonas = createSelector(
  selectRequestsState,
  ({ shiftMatchPersonas }) => shiftMatchPersonas,
);
/** The server may also list those of the week that are over. */
export const selectEmployeeShiftsToSwap = createSelector(selectRequestsState, ({ employeeShiftsToSwap }) => ({
  ...employeeShiftsToSwap,
  value: employeeShiftsToSwap.value.filter(shift => !hasBegun(shift)),
}));
