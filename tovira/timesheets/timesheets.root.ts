import { makeEnvironmentProviders } from '@angular/core';
import { providePtmTimesheetLink } from './ptm/ptm-timesheet-link';
import { provideVaqTimesheetLink } from './vaq/vaq-timesheet-link';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const provideTimesheetsRoot = () =>
  makeEnvironmentProviders([providePtmTimesheetLink(), provideVaqTimesheetLink()]);
