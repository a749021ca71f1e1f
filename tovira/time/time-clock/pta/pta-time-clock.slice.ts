import { createReducer } from '@ngrx/store';

/** `time.pta.timeClock` */
export interface PtaTimeClockState {
  timeClock: { status: string; sendingClock: boolean };
  transactions: object;
}

export const ptaTimeClockReducer = createReducer<PtaTimeClockState>({
  timeClock: { status: '', sendingClock: false },
  transactions: {},
});
