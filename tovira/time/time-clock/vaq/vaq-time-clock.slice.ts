import { createReducer, createSelector } from '@ngrx/store';
import { selectVaqState } from '../../store/time.selectors';

/** `time.vaq.timeClock` */
export type VaqTimeClockState = object;

export const vaqTimeClockReducer = createReducer<VaqTimeClockState>({});

export const selectVaqTimeClockState = createSelector(selectVaqState, ({ timeClock }) => timeClock);
