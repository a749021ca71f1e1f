import { createReducer } from '@ngrx/store';

/** `time.vaq.timesheets` */
export interface VaqTimesheetsState {
  currentFilters: { currentDate: string };
}

export const vaqTimesheetsReducer = createReducer<VaqTimesheetsState>({ currentFilters: { currentDate: 'all' } });
