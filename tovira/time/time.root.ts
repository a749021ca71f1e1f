import { importProvidersFrom, makeEnvironmentProviders } from '@angular/core';
import { provideVaqTimeOffLink } from './time-off/vaq/vaq-time-off-link';
import { VelquistEmbeddedAppModule } from './workforce/velquist-embedded-app.module';

/** What runs from the app's start. It counts toward the first screen: no screens, Apollo or moment. */
export const provideTimeRoot = () =>
  makeEnvironmentProviders([provideVaqTimeOffLink(), importProvidersFrom(VelquistEmbeddedAppModule.forRoot())]);
