import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideTimeStore } from '../store/provide-time-store';
import { VaqComponentCompaniesEffects } from './companies/vaq-component-companies.effects';
import { VaqPersonasEffects } from './personas/vaq-personas.effects';

/** What every area with screens of vaq needs. */
export const provideVaq = () =>
  makeEnvironmentProviders([provideTimeStore(), provideEffects(VaqComponentCompaniesEffects, VaqPersonasEffects)]);
