/*
 * Keeps the state of offline punches: the person, the punches that still wait for upload, and how
 * the modal, the save and the uploads stand. Components and effects dispatch the actions, the
 * reducer folds them into one flat state, and selectors read it back. Both outcomes of a save
 * carry the action they answer as `write`, so that a form can tell its own outcome from that of
 * another form. The count of failed uploads sets the delay before the next try.
 */
import { withPayload } from '@frame/contracts';
import { createAction, createReducer, createSelector, on, type Action } from '@ngrx/store';
import type { PzrOfflinePerson } from '../library/records';

export interface UnsyncedPunch {
  /** Milliseconds since 1970. */
  punchTime: number;
  transfer?: string;
}

/**
 * No reducer case handles this action. It asks the effects to open the modal, and `isModalOpen`
 * changes once the component reports that it has been created.
 */
export const PresentOfflinePunchModal = createAction('[Offline Punch] Present Modal');
export const OfflinePunchModalOpened = createAction('[Offline Punch] Modal Opened');
export const OfflinePunchModalDismissed = createAction('[Offline Punch] Modal Dismissed');
/**
 * The reducer spreads this payload over the state, so its key must stay equal to the name of the
 * state field.
 */
export const OfflinePersonLoaded = createAction(
  '[Offline Punch] Person Loaded',
  withPayload<{ person: PzrOfflinePerson | null }>(),
);
/**
 * The payload is the whole list and replaces the stored one.
 */
export const UnsyncedPunchesLoaded = createAction(
  '[Offline Punch] Unsynced Punches Loaded',
  withPayload<{ punches: UnsyncedPunch[] }>(),
);
export const CreateOfflinePunch = createAction(
  '[Offline Punch] Create Punch',
  withPayload<{ cancelDeduct: boolean; transfer: string | null }>(),
);
export const CreateOfflinePunchSuccess = createAction(
  '[Offline Punch] Create Punch Success',
  withPayload<{ write: Action }>(),
);
export const CreateOfflinePunchFail = createAction(
  '[Offline Punch] Create Punch Fail',
  withPayload<{ write: Action }>(),
);
export const UploadOfflinePunchesSuccess = createAction('[Offline Punch] Upload Success');
export const UploadOfflinePunchesFail = createAction('[Offline Punch] Upload Fail');

interface OfflinePunchState {
  person: PzrOfflinePerson | null;
  /** Null if there are none. */
  unsyncedPunches: UnsyncedPunch[] | null;
  isModalOpen: boolean;
  isCreating: boolean;
  /**
   * Cleared when a modal opens or a new punch starts, so that a fresh form doesn't show an old
   * error.
   */
  createFailed: boolean;
  /** How many uploads in a row have failed. */
  failedUploads: number;
}

const initialState: OfflinePunchState = {
  person: null,
  unsyncedPunches: null,
  isModalOpen: false,
  isCreating: false,
  createFailed: false,
  failedUploads: 0,
};

/**
 * The name is the key that `selectState` reads, so the two must change together. Otherwise the
 * selectors would fall back to the initial state.
 */
export const offlinePunchFeature = {
  name: 'pzrOfflinePunch',
  reducer: createReducer(
    initialState,
    on(OfflinePunchModalOpened, state => ({ ...state, isModalOpen: true, createFailed: false })),
    on(OfflinePunchModalDismissed, state => ({ ...state, isModalOpen: false })),
    on(OfflinePersonLoaded, (state, { payload }) => ({ ...state, ...payload })),
    on(UnsyncedPunchesLoaded, (state, { payload: { punches } }) => ({
      ...state,
      unsyncedPunches: punches.length ? punches : null,
    })),
    on(CreateOfflinePunch, state => ({ ...state, isCreating: true, createFailed: false })),
    on(CreateOfflinePunchSuccess, state => ({ ...state, isCreating: false })),
    on(CreateOfflinePunchFail, state => ({ ...state, isCreating: false, createFailed: true })),
    on(UploadOfflinePunchesSuccess, state => ({ ...state, failedUploads: 0 })),
    on(UploadOfflinePunchesFail, state => ({ ...state, failedUploads: state.failedUploads + 1 })),
  ),
};

/** The slice only exists on a phone with the plug-in. */
const selectState = (state: object) =>
  (state as { pzrOfflinePunch?: OfflinePunchState }).pzrOfflinePunch ?? initialState;

export const selectOfflinePerson = createSelector(selectState, ({ person }) => person);
export const selectUnsyncedPunches = createSelector(selectState, ({ unsyncedPunches }) => unsyncedPunches);
export const selectIsOfflinePunchModalOpen = createSelector(selectState, ({ isModalOpen }) => isModalOpen);
export const selectCreatePunchIsLoading = createSelector(selectState, ({ isCreating }) => isCreating);
export const selectCreatePunchError = createSelector(selectState, ({ createFailed }) => createFailed);
export const selectFailedUploads = createSelector(selectState, ({ failedUploads }) => failedUploads);
/**
 * Without a person, or without the flag, the answer is false and not undefined.
 */
export const selectCanPunchOffline = createSelector(
  selectOfflinePerson,
  person => person?.offlineData.canPunchOffline === true,
);
export const selectLastUserPunch = createSelector(
  selectOfflinePerson,
  person => person?.offlineData.lastUserPunch?.localTimeFormatted ?? null,
);
