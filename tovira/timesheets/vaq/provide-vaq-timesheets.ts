/*
 * Gathers the providers of the timesheet pages, those of the time library and six classes of
 * effects, in one call.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideVaq } from '@tovira/time/vaq';
import { VaqTaCompanyPreferencesEffects } from './core/vaq-ta-company-preferences.effects';
import { VaqTimesheetLoadingEffects } from './core/vaq-timesheet-loading.effects';
import { VaqTimesheetPagesEffects } from './core/vaq-timesheet-pages.effects';
import { VaqTimesheetWriteEffects } from './core/vaq-timesheet-write.effects';
import { VaqTimesheetEffects } from './core/vaq-timesheet.effects';
import { VaqTeamTimesheetEffects } from './team/vaq-team-timesheet.effects';

/**
 * The result fits only an environment injector, such as that of the application or a route, not
 * the providers of a component. Without the effects, actions such as `vaqApiLoadTeams` would start
 * no request.
 */
export const provideVaqTimesheets = () =>
  makeEnvironmentProviders([
    provideVaq(),
    provideEffects(
      VaqTimesheetPagesEffects,
      VaqTimesheetEffects,
      VaqTimesheetWriteEffects,
      VaqTimesheetLoadingEffects,
      VaqTaCompanyPreferencesEffects,
      VaqTeamTimesheetEffects,
    ),
  ]);
