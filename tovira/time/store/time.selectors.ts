import { createFeatureSelector, createSelector } from '@ngrx/store';
// A type import avoids a cycle: the slices import this file, and the reducer imports the slices.
import type { TimeState } from './time.reducer';

export const selectTimeState = createFeatureSelector<TimeState>('time');
export const selectCoreTimeOffState = createSelector(selectTimeState, ({ core }) => core.timeOff);
export const selectPtaState = createSelector(selectTimeState, ({ pta }) => pta);
export const selectPtmState = createSelector(selectTimeState, ({ ptm }) => ptm);
export const selectVaqState = createSelector(selectTimeState, ({ vaq }) => vaq);
/** Undefined while the page "Time off" is loaded in advance, before the store has this feature. */
export const selectTimeSharedState = createSelector(selectTimeState, (time: TimeState | undefined) => time?.shared);
export const selectPtaTimesheetsState = createSelector(selectPtaState, ({ timesheets }) => timesheets);
