/*
 * Holds the time clock of one persona: its data, its pages of punches and whether a punch is being
 * sent. Loading the clock also sets the persona, against which the result of a punch is checked
 * before it may enter the list. Choosing a company for 'ta' resets everything but `sending`. The
 * selectors turn this state into what the page needs; sorting works on the copy that the filter
 * returns, so the stored list keeps its order.
 */
import { withPayload } from '@frame/contracts';
import { UnconfirmedError } from '@frame/http/explained-error';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import { noPages, uniqueRows, withPage, type Paged } from '@tovira/core/state/paged';
import { selectVaqState } from '../../store/time.selectors';
import { VaqCompanySelected } from '../../vaq/companies/vaq-component-companies.slice';
import type { VaqNewPunch, VaqPunch, VaqTimeClockData } from './vaq-time-clock-api';

/**
 * Also makes this persona the current one. Loading punches doesn't, so the clock has to be loaded
 * for a new persona before the result of a punch can count as theirs.
 */
export const LoadVaqTimeClock = createAction('[Vaq Time Clock] Load', withPayload<{ personaId: string }>());
export const LoadVaqTimeClockSuccess = createAction('[Vaq Time Clock] Load Success', withPayload<VaqTimeClockData>());
export const LoadVaqTimeClockFail = createAction('[Vaq Time Clock] Load Fail', withPayload<{ error: unknown }>());
/** A page of the punches up to a day. */
export const LoadVaqPunches = createAction(
  '[Vaq Time Clock] Load Punches',
  withPayload<{ personaId: string; date: string; page: number }>(),
);
export const LoadVaqPunchesSuccess = createAction(
  '[Vaq Time Clock] Load Punches Success',
  withPayload<{ punches: VaqPunch[]; page: number; per_page: number }>(),
);
export const LoadVaqPunchesFail = createAction('[Vaq Time Clock] Load Punches Fail', withPayload<{ error: unknown }>());
export const CreateVaqPunch = createAction(
  '[Vaq Time Clock] Create Punch',
  withPayload<{ personaId: string; punch: VaqNewPunch }>(),
);
/**
 * `punch` is null if there is no saved punch to show; the list then stays as it is until it is
 * reloaded.
 */
export const CreateVaqPunchSuccess = createAction(
  '[Vaq Time Clock] Create Punch Success',
  withPayload<{ write: Action; personaId: string; punch: VaqPunch | null }>(),
);
/**
 * `type` tells a transfer, whose form shows the error, from the punches that need a toast.
 */
export const CreateVaqPunchFail = createAction(
  '[Vaq Time Clock] Create Punch Fail',
  withPayload<{ write: Action; personaId: string; type: VaqNewPunch['type']; error: unknown }>(),
);

/** `time.vaq.timeClock` */
interface VaqTimeClockState {
  /** Whose data and punches these are. */
  personaId: string | null;
  data: Loadable<VaqTimeClockData | null>;
  /**
   * `next` is the number of the page to load next, or null after the last one.
   */
  punches: Paged<VaqPunch>;
  /**
   * Set when a punch is created and cleared by its success or failure. It outlasts a change of
   * company, because the request goes on regardless.
   */
  sending: boolean;
}

/**
 * Also what a change of company returns to, apart from `sending`.
 */
const initialState: VaqTimeClockState = {
  personaId: null,
  data: notLoaded(null),
  punches: noPages(),
  sending: false,
};

/**
 * Two rows with the same id are the same punch. This matters when a punch that was added from its
 * own response comes again with a reloaded page.
 */
const idOf = ({ id }: VaqPunch) => id;

/**
 * A reload passes the existing data through `loading`, so the old buttons can stay visible, though
 * disabled, until the answer arrives. After a failure, data and punches are dropped only if the
 * outcome is unconfirmed. For another error the condition spreads `false`, which adds no
 * properties, so both stay.
 */
export const vaqTimeClockReducer = createReducer(
  initialState,
  on(VaqCompanySelected, (state, { payload }) =>
    payload.product === 'ta' ? { ...initialState, sending: state.sending } : state,
  ),
  on(LoadVaqTimeClock, (state, { payload: { personaId } }) => ({ ...state, personaId, data: loading(state.data) })),
  on(LoadVaqTimeClockSuccess, (state, { payload }) => ({ ...state, data: loaded(payload) })),
  on(LoadVaqTimeClockFail, (state, { payload }) => ({ ...state, data: failed(state.data, payload.error) })),
  on(LoadVaqPunches, state => ({ ...state, punches: loading(state.punches) })),
  on(LoadVaqPunchesSuccess, (state, { payload: { punches, page, per_page } }) => {
    // A page with fewer rows than requested is the last. With a size of 20, 20 rows on page 1 make
    // `next` 2, even if nothing follows; the empty page 2 then sets it to null.
    const next = punches.length < per_page ? null : page + 1;
    return { ...state, punches: withPage(state.punches, { rows: punches, next, isFirst: page === 1 }, idOf) };
  }),
  on(LoadVaqPunchesFail, (state, { payload }) => ({ ...state, punches: failed(state.punches, payload.error) })),
  on(CreateVaqPunch, state => ({ ...state, sending: true })),
  on(CreateVaqPunchSuccess, (state, { payload }) => ({
    ...state,
    sending: false,
    // The user may have switched to their other company since.
    punches:
      payload.punch && payload.personaId === state.personaId
        ? { ...state.punches, value: uniqueRows([payload.punch, ...state.punches.value], idOf) }
        : state.punches,
  })),
  // The server may have saved the punch: show no buttons and no list without it until they have reloaded.
  on(CreateVaqPunchFail, (state, { payload }) => ({
    ...state,
    ...(payload.error instanceof UnconfirmedError && { data: notLoaded(null), punches: noPages() }),
    sending: false,
  })),
);

export const selectVaqTimeClockState = createSelector(selectVaqState, ({ timeClock }) => timeClock);
/**
 * Null before the first load and after an unconfirmed punch, so readers must allow for it.
 */
export const selectVaqTimeClockData = createSelector(selectVaqTimeClockState, ({ data }) => data.value);
export const getVaqTimeClockGeofenceEnforcementData = createSelector(selectVaqTimeClockData, data => data?.geofence);
/**
 * Wider than the rule that blocks the page: 'PASSIVE' wants a position as well. No geofence, or
 * another value, needs none.
 */
export const selectVaqPunchNeedsPosition = createSelector(
  getVaqTimeClockGeofenceEnforcementData,
  geofence => geofence?.geofenceEnforcement === 'ACTIVE' || geofence?.geofenceEnforcement === 'PASSIVE',
);
/**
 * Also true before a load has begun, so that an untouched list isn't taken for an empty one. An
 * error ends the waiting.
 */
export const isVaqPunchesLoading = createSelector(
  selectVaqTimeClockState,
  ({ punches }) => punches.loading || (!punches.loaded && !punches.error),
);
export const getVaqPunchesError = createSelector(selectVaqTimeClockState, ({ punches }) => punches.error);
export const hasMoreVaqPunches = createSelector(selectVaqTimeClockState, ({ punches }) => punches.next !== null);

/** The newest first, without the deleted ones. */
export const getVaqSortedFilteredPunches = createSelector(selectVaqTimeClockState, ({ punches }) =>
  punches.value
    .filter(({ deleted }) => !deleted)
    .sort(
      (one, other) =>
        Date.parse(other.timestampUser ?? other.timestamp) - Date.parse(one.timestampUser ?? one.timestamp),
    ),
);
