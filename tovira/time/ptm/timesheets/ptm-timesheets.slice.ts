import { createReducer } from '@ngrx/store';

/** `time.ptm.timesheets` */
export type PtmTimesheetsState = object;

export const ptmTimesheetsReducer = createReducer<PtmTimesheetsState>({});
