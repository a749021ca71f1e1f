/*
 * Defines the NgRx actions of the time clock page; none has a payload, so a dispatch says only
 * that something happened.
 */
import { createAction } from '@ngrx/store';

export const TimeClockPageInit = createAction('[Time Clock Page] Init');
export const TimeClockPullToRefresh = createAction('[Time Clock Page - User] Pull to Refresh');
export const TimeClockRefreshComplete = createAction('[Time Clock Page] Refresh Complete');
export const NavigatedToPtmTimeClockPage = createAction('[Router] Navigated to PTM Time Clock Page');
export const TimeClockRefreshData = createAction('[Time Clock Page] Refresh Data');
