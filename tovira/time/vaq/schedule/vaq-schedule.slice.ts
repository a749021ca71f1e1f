import { createReducer } from '@ngrx/store';

/** `time.vaq.schedule` */
export interface VaqScheduleState {
  availability: { currentFilters: { showExpired: boolean } };
}

export const vaqScheduleReducer = createReducer<VaqScheduleState>({
  availability: { currentFilters: { showExpired: false } },
});
