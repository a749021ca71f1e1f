/*
 * Loads the company preferences for the timesheets when a team's list or an employee's timesheet
 * is opened. Two effects only decide when to load and dispatch the same action, with or without a
 * person. The third one makes the request and reports success or failure. It also remembers the
 * person, which the effect for employees checks to avoid loading twice.
 */
import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  navigatedToVaqTeamTimesheets,
  selectVaqTimesheetsState,
  VaqCompanySelected,
  vaqApiLoadEmployeeTimesheet,
  vaqLoadTaCompanyPreferences,
  vaqLoadTaCompanyPreferencesFailure,
  vaqLoadTaCompanyPreferencesSuccess,
} from '@tovira/time/vaq';
import { filter, map, switchMap, tap } from 'rxjs';
import { VaqTaCompanyPreferencesService } from './vaq-ta.services';

@Injectable()
export class VaqTaCompanyPreferencesEffects {
  private readonly actions = inject(Actions);
  private readonly vaqTaCompanyPreferencesService = inject(VaqTaCompanyPreferencesService);
  private readonly settle = injectSettle();
  private readonly state = inject(Store).selectSignal(selectVaqTimesheetsState);

  /**
   * The person of the latest request, or undefined after one for the team, so that opening an
   * employee from the team loads again.
   */
  private personaId?: string;

  /**
   * An action that names a product counts only if that is the one for timesheets. Actions without
   * a product always pass.
   */
  readonly loadForTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(navigatedToVaqTeamTimesheets, VaqCompanySelected),
      filter(action => !('product' in action.payload) || action.payload.product === 'ta'),
      map(() => vaqLoadTaCompanyPreferences()),
    ),
  );

  /** Once for each person: the next one may work for another company. */
  readonly loadForPersona$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadEmployeeTimesheet),
      filter(({ payload }) => payload.personaId !== this.personaId || !this.state().companyPreferences.loaded),
      map(({ payload: { personaId } }) => vaqLoadTaCompanyPreferences({ personaId })),
    ),
  );

  /**
   * The person is stored before the request starts, so opening the same timesheet again is
   * compared with the latest request. A newer request cancels the one under way, so a late answer
   * for the previous person can't replace the current preferences.
   */
  readonly loadCompanyPreferences$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqLoadTaCompanyPreferences),
      tap(({ payload }) => (this.personaId = payload?.personaId)),
      switchMap(({ payload }) =>
        this.settle(
          this.vaqTaCompanyPreferencesService.getCompanyPreferences(payload?.personaId),
          companyPreferences => vaqLoadTaCompanyPreferencesSuccess({ companyPreferences }),
          error => vaqLoadTaCompanyPreferencesFailure({ error }),
          '[VAQ TA company-preferences:loadCompanyPreferences$]: Unable to load TA company preferences',
        ),
      ),
    ),
  );
}
