import { makeEnvironmentProviders } from '@angular/core';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const provideTimesheetsRoot = () => makeEnvironmentProviders([]);
