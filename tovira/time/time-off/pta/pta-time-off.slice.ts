import { createReducer } from '@ngrx/store';

/** `time.pta.timeOff` */
export type PtaTimeOffState = object;

export const ptaTimeOffReducer = createReducer<PtaTimeOffState>({});
