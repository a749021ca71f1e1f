/*
 * Combines the providers of `provideVaq` with the effects of the schedules, so that an application
 * or a route can add both with one call.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { provideEffects } from '@ngrx/effects';
import { provideVaq } from '@tovira/time/vaq';
import { VaqAvailabilityEffects } from './availability/availability.effects';
import { VaqScheduleEffects } from './core/schedule.effects';
import { VaqEmployeeScheduleEffects } from './employee/employee-schedule.effects';
import { VaqTeamScheduleChangeEffects } from './manager/team-schedule-changes.effects';
import { VaqTeamScheduleLoadEffects } from './manager/team-schedule-loads.effects';
import { VaqTeamScheduleEffects } from './manager/team-schedule.effects';
import { VaqChangeRequestEffects } from './requests/change-requests.effects';

/**
 * Effects run only once their class is registered, so a new effects class has to be added to this
 * list. The result fits an environment injector, not the `providers` of a component.
 */
export const provideVaqSchedules = () =>
  makeEnvironmentProviders([
    provideVaq(),
    provideEffects(
      VaqScheduleEffects,
      VaqEmployeeScheduleEffects,
      VaqChangeRequestEffects,
      VaqAvailabilityEffects,
      VaqTeamScheduleEffects,
      VaqTeamScheduleChangeEffects,
      VaqTeamScheduleLoadEffects,
    ),
  ]);
