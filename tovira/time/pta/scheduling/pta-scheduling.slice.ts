import { createReducer } from '@ngrx/store';

/** `time.pta.scheduling` */
export interface PtaSchedulingState {
  shiftSwapSchedules: object;
}

export const ptaSchedulingReducer = createReducer<PtaSchedulingState>({ shiftSwapSchedules: {} });
