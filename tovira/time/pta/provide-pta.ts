/*
 * Gives an area's environment the time store and the effects of pta, which react to actions only
 * once they are registered.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideTimeStore } from '../store/provide-time-store';
import { PtaEmployeesEffects } from './employees/pta-employees.effects';
import { PtaInboxDetailEffects } from './employees/pta-inbox-detail.effects';
import { PtaTimesheetsEffects } from './timesheets/pta-timesheets.effects';
import { PtaUserContextEffects } from './user-context/pta-user-context.effects';

/**
 * `PtaInboxDetailEffects` relies on `PtaEmployeesEffects`: it adds a lookup, and the other
 * requests that employee's identity.
 */
export const ptaSharedEffects = [PtaEmployeesEffects, PtaUserContextEffects, PtaInboxDetailEffects];

/** What every area with screens of pta needs. */
export const providePta = () =>
  makeEnvironmentProviders([
    provideTimeStore(),
    provideEffects(ptaSharedEffects),
    provideEffects(PtaTimesheetsEffects),
  ]);
