import { provideTimesheetLink } from './timesheet-link';

/** What runs from the app's start. It is part of the first screen's size, so don't import screens, Apollo or moment. */
export const provideTimesheetsRoot = () => provideTimesheetLink();
