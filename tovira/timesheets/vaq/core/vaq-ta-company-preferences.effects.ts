import { Injectable, inject } from '@angular/core';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  navigatedToVaqEmployeeTimesheetDay,
  navigatedToVaqEmployeeTimesheets,
  navigatedToVaqTeamTimesheets,
  selectVaqTimesheetsState,
  vaqLoadTaCompanyPreferences,
  vaqLoadTaCompanyPreferencesFailure,
  vaqLoadTaCompanyPreferencesSuccess,
} from '@tovira/time/vaq';
import { filter, map, switchMap } from 'rxjs';
import { VaqTaCompanyPreferencesService } from './vaq-ta.services';

@Injectable()
export class VaqTaCompanyPreferencesEffects {
  private readonly actions = inject(Actions);
  private readonly vaqTaCompanyPreferencesService = inject(VaqTaCompanyPreferencesService);
  private readonly settle = injectSettle();
  private readonly state = inject(Store).selectSignal(selectVaqTimesheetsState);

  /** The day page is entered again for every day, but only needs these if the app was started there. */
  readonly loadCompanyPreferencesOnNavigation$ = createEffect(() =>
    this.actions.pipe(
      ofType(navigatedToVaqEmployeeTimesheets, navigatedToVaqTeamTimesheets, navigatedToVaqEmployeeTimesheetDay),
      filter(({ type }) => type !== navigatedToVaqEmployeeTimesheetDay.type || !this.state().companyPreferences.loaded),
      map(() => vaqLoadTaCompanyPreferences()),
    ),
  );

  readonly loadCompanyPreferences$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqLoadTaCompanyPreferences),
      switchMap(() =>
        this.settle(
          this.vaqTaCompanyPreferencesService.getCompanyPreferences(),
          companyPreferences => vaqLoadTaCompanyPreferencesSuccess({ companyPreferences }),
          error => vaqLoadTaCompanyPreferencesFailure({ error }),
          '[VAQ TA company-preferences:loadCompanyPreferences$]: Unable to load TA company preferences',
        ),
      ),
    ),
  );
}
