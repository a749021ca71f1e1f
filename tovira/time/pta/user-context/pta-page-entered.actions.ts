/*
 * Defines one action for each page and the table that says which form's permissions that page
 * needs. The effects of the user context take both from the table: its keys are the actions they
 * listen to, and its values are the forms they load.
 */
import { createAction } from '@ngrx/store';
import { PtaFormName } from '../pta-api';

// A page dispatches its action each time it is entered; the user, the locale and its form's permissions then load.
export const PtaEmployeeTimesheetsPageEntered = createAction('[PTA Employee Timesheets Page] Entered');
export const PtaTeamTimesheetsPageEntered = createAction('[PTA Team Timesheets Page] Entered');
export const PtaTimesheetDayPageEntered = createAction('[PTA Timesheet Day Page] Entered');
export const PtaEmployeeSchedulePageEntered = createAction('[PTA Employee Schedule Page] Entered');
export const PtaTeamSchedulePageEntered = createAction('[PTA Team Schedule Page] Entered');
export const PtaTimeClockPageEntered = createAction('[PTA Time Clock Page] Entered');
export const PtaTimeOffPageEntered = createAction('[PTA Time Off Page] Entered');

/**
 * An action that isn't a key here starts no load at all, so a new page needs its entry. Pages may
 * share a form: the three timesheet pages use TIMESHEET, so permissions loaded for one also serve
 * the others.
 */
export const ptaPagesToAccessibleElementForms: Readonly<Record<string, PtaFormName>> = {
  [PtaEmployeeTimesheetsPageEntered.type]: PtaFormName.TIMESHEET,
  [PtaTeamTimesheetsPageEntered.type]: PtaFormName.TIMESHEET,
  [PtaTimesheetDayPageEntered.type]: PtaFormName.TIMESHEET,
  [PtaEmployeeSchedulePageEntered.type]: PtaFormName.SCHEDULE,
  [PtaTeamSchedulePageEntered.type]: PtaFormName.SCHEDULE,
  [PtaTimeClockPageEntered.type]: PtaFormName.HOME_CLOCKS,
  [PtaTimeOffPageEntered.type]: PtaFormName.TIME_OFF_CALENDAR,
};
