import { provideTimesheetLink } from './timesheet-link';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const provideTimesheetsRoot = () => provideTimesheetLink();
