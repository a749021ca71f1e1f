/*
 * Joins the schedule lists and the shift swaps into one reducer and passes on the exports of both.
 */
import { combineReducers } from '@ngrx/store';
import { scheduleListsReducer, type PtaScheduleListsState } from './pta-schedule-lists.slice';
import { shiftSwapReducer, type PtaShiftSwapState } from './pta-shift-swap.slice';

export * from './pta-schedule-lists.slice';
export * from './pta-scheduling-api';
export * from './pta-shift-swap.slice';

/** `time.pta.scheduling` */
interface PtaSchedulingState {
  /**
   * The selectors of the two slices read these fields by name.
   */
  lists: PtaScheduleListsState;
  shiftSwapSchedules: PtaShiftSwapState;
}

export const ptaSchedulingReducer = combineReducers<PtaSchedulingState>({
  lists: scheduleListsReducer,
  shiftSwapSchedules: shiftSwapReducer,
});
