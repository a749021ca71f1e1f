/*
 * Holds a single flag that `PtaErrorDetected` raises and only `ResetPta` lowers; while it is true,
 * `PtaErrorDetectionComponent` shows the error in place of the page.
 */
import { createAction, createReducer, createSelector, on } from '@ngrx/store';
import { selectPtaState } from '../../store/time.selectors';

/** The user couldn't be loaded. */
export const PtaErrorDetected = createAction('[PTA] Error Detected');
export const ResetPta = createAction('[PTA] Reset');

export const ptaErrorReducer = createReducer(
  { ptaErrorDetected: false },
  on(PtaErrorDetected, () => ({ ptaErrorDetected: true })),
  on(ResetPta, () => ({ ptaErrorDetected: false })),
);

export const selectPtaErrorDetected = createSelector(selectPtaState, ({ error }) => error.ptaErrorDetected);
