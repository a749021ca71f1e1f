import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideTimeStore } from '../store/provide-time-store';
import { PtmSettingsEffects } from './settings/ptm-settings.effects';

/** What every area with screens of ptm needs. */
export const providePtm = () => makeEnvironmentProviders([provideTimeStore(), provideEffects(PtmSettingsEffects)]);
