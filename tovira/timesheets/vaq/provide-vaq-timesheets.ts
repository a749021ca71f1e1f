import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideVaq } from '@tovira/time/vaq';
import { VaqTaCompanyPreferencesEffects, VaqTimesheetLoadingEffects } from './core/vaq-timesheet-loading.effects';
import { VaqTimesheetPagesEffects } from './core/vaq-timesheet-pages.effects';
import { VaqTimesheetEffects } from './core/vaq-timesheet.effects';
import { VaqTeamTimesheetEffects } from './team/vaq-team-timesheet.effects';

export const provideVaqTimesheets = () =>
  makeEnvironmentProviders([
    provideVaq(),
    provideEffects(
      VaqTimesheetPagesEffects,
      VaqTimesheetEffects,
      VaqTimesheetLoadingEffects,
      VaqTaCompanyPreferencesEffects,
      VaqTeamTimesheetEffects,
    ),
  ]);
