import { createFeatureSelector, createSelector } from '@ngrx/store';
// A type import avoids a cycle: the slices import this file, and the reducer imports the slices.
import type { TimeState } from './time.reducer';

export const selectTimeState = createFeatureSelector<TimeState>('time');
export const selectCoreTimeOffState = createSelector(selectTimeState, ({ core }) => core.timeOff);
export const selectPtaState = createSelector(selectTimeState, ({ pta }) => pta);
export const selectPtmState = createSelector(selectTimeState, ({ ptm }) => ptm);
export const selectVaqState = createSelector(selectTimeState, ({ vaq }) => vaq);
export const selectTimeSharedState = createSelector(selectTimeState, ({ shared }) => shared);
export const selectPtaTimesheetsState = createSelector(selectPtaState, ({ timesheets }) => timesheets);
