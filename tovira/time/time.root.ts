import { importProvidersFrom, makeEnvironmentProviders } from '@angular/core';
import { provideVaqTimeOffLink } from './time-off/vaq/vaq-time-off-link';
import { VelquistEmbeddedAppModule } from './workforce/velquist-embedded-app.module';

/** What runs from the app's start. It is part of the first screen's size, so don't import screens, Apollo or moment. */
export const provideTimeRoot = () =>
  makeEnvironmentProviders([provideVaqTimeOffLink(), importProvidersFrom(VelquistEmbeddedAppModule.forRoot())]);
