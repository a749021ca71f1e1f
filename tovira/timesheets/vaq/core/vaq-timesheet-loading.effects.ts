import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { extractIds } from '@tovira/core/people';
import * as Vaq from '@tovira/time';
import { EMPTY, filter, map, merge, mergeMap, of, skip, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { isoDay } from '@tovira/ui/formats/local-days';
import { injectRequest } from './request';
import { VaqTaCompanyPreferencesService, VaqTaShiftService } from './vaq-ta.services';
import { selectOpenedEmployeeId, selectPersonaId } from './vaq-timesheet.selectors';
import { VaqTimesheetService } from './vaq-timesheet.services';

/** Loads the period that is asked for, and the lists that its screens need. */
@Injectable()
export class VaqTimesheetLoadingEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly timesheets = inject(VaqTimesheetService);
  private readonly personas = inject(Vaq.VaqPersonaService);
  private readonly laborMetrics = inject(Vaq.VaqLaborMetricService);
  private readonly shifts = inject(VaqTaShiftService);
  private readonly request = injectRequest();
  private readonly state = this.store.selectSignal(Vaq.selectVaqTimesheetsState);
  private readonly ownPersonaId$ = this.store.select(Vaq.selectCurrentTaPersonaId).pipe(filter(Boolean));
  /** An answer that comes after this would stand under somebody else's name. */
  private readonly personChanged$ = this.store.select(selectPersonaId).pipe(skip(1));
  private readonly opened$ = this.actions.pipe(
    ofType(Vaq.navigatedToVaqEmployeeTimesheets, Vaq.navigatedToVaqEmployeeTimesheetDay),
  );
  private readonly employeeChanged$ = this.store.select(selectOpenedEmployeeId).pipe(skip(1));
  private readonly signedOut$ = this.actions.pipe(ofType(AuthActions.Logout));

  /** The choice of another company asks for this too, also while a team member's timesheet is open. */
  readonly loadOwnPeriod$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqLoadDateRange),
      filter(() => !this.state().openedEmployee),
      switchMap(({ payload: { date } }) => this.ownPeriod(date).pipe(take(1))),
    ),
  );

  /** A day, or a period that the address names. */
  readonly loadNamedPeriod$ = createEffect(() =>
    this.opened$.pipe(
      switchMap(({ type, payload }): Observable<Action> => {
        const { plaEmployeeId, startDate, endDate, currentDate } = payload.queryParams as Record<
          string,
          string | undefined
        >;
        const isDayPage = type === Vaq.navigatedToVaqEmployeeTimesheetDay.type;
        const date = isDayPage ? currentDate : startDate || endDate;
        if (!date || (isDayPage && this.holds(date))) return EMPTY;
        if (!plaEmployeeId) return this.ownPeriod(date);
        const { eeid, coid } = extractIds(plaEmployeeId);
        return of(Vaq.vaqLoadPersonaIdOfEmployeeAsManager({ eeid, coid, date }));
      }),
    ),
  );

  readonly loadPeriodOfEmployee$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqLoadPersonaIdOfEmployeeAsManager),
      switchMap(({ payload: { eeid, coid, date = isoDay() } }) =>
        this.request(
          this.personas.getEmployeePersona(eeid, coid),
          ({ id }) => Vaq.vaqApiLoadEmployeeTimesheet({ date, personaId: id }),
          Vaq.vaqApiLoadEmployeeTimesheetFailure,
          'Unable to load the persona of the employee',
        ).pipe(takeUntil(this.employeeChanged$)),
      ),
    ),
  );

  readonly loadTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadEmployeeTimesheet, Vaq.vaqApiReloadEmployeeTimesheet),
      switchMap(({ payload }) =>
        this.request(
          this.timesheets.getTimesheet('date' in payload ? payload.date : payload.startDate, payload.personaId),
          timesheet => Vaq.vaqApiLoadEmployeeTimesheetSuccess({ timesheet }),
          Vaq.vaqApiLoadEmployeeTimesheetFailure,
          'Unable to load the timesheet',
        ).pipe(takeUntil(this.personChanged$)),
      ),
    ),
  );

  /** An opening asks for the configuration before the persona is known, or not at all. */
  readonly loadWhatIsMissing$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadEmployeeTimesheetSuccess),
      mergeMap(({ payload: { timesheet } }) => {
        const { configGroupDate, laborMetricData, issueTypes, resolutionTypes, openedEmployee } = this.state();
        const hasConfig = timesheet.days.some(({ date }) => date === configGroupDate);
        return [
          ...(hasConfig ? [] : [Vaq.vaqApiLoadTimesheetConfigGroup({ date: timesheet.startDate })]),
          ...(laborMetricData ? [] : [Vaq.vaqApiLoadLaborMetricChoices({ personaId: timesheet.persona.id })]),
          ...(issueTypes.loaded ? [] : [Vaq.vaqApiLoadIssueTypes()]),
          ...(resolutionTypes || !openedEmployee ? [] : [Vaq.vaqApiLoadResolutionTypes()]),
        ];
      }),
    ),
  );

  readonly loadLaborMetricChoices$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadLaborMetricChoices),
      switchMap(({ payload }) =>
        this.request(
          this.laborMetrics.getLaborMetrics(payload.personaId),
          Vaq.vaqApiLoadLaborMetricChoicesSuccess,
          Vaq.vaqApiLoadLaborMetricChoicesFailure,
          'Unable to load the labor metric choices',
        ).pipe(takeUntil(this.personChanged$)),
      ),
    ),
  );

  readonly loadAllLaborMetrics$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadAllLaborMetrics),
      switchMap(() =>
        this.request(
          this.laborMetrics.getAllLaborMetrics(),
          laborMetrics => Vaq.vaqApiLoadAllLaborMetricsSuccess({ laborMetrics }),
          Vaq.vaqApiLoadAllLaborMetricsFailure,
          'Unable to load the labor metrics',
        ),
      ),
    ),
  );

  readonly loadIssueTypes$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadIssueTypes),
      switchMap(() =>
        this.request(
          this.timesheets.getIssueTypes(),
          issueTypes => Vaq.vaqApiLoadIssueTypesSuccess({ issueTypes }),
          Vaq.vaqApiLoadIssueTypesFailure,
          'Unable to load the issue types',
        ),
      ),
    ),
  );

  readonly loadResolutionTypes$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadResolutionTypes),
      switchMap(() =>
        this.request(
          this.timesheets.getResolutionTypes(),
          resolutionTypes => Vaq.vaqApiLoadResolutionTypesSuccess({ resolutionTypes }),
          Vaq.vaqApiLoadResolutionTypesFailure,
          'Unable to load the resolution types',
        ),
      ),
    ),
  );

  readonly loadShifts$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqApiLoadShifts),
      switchMap(() =>
        this.request(
          this.shifts.getAllShifts(),
          shifts => Vaq.vaqApiLoadShiftsSuccess({ shifts }),
          Vaq.vaqApiLoadShiftsFailure,
          'Unable to load the shifts',
        ),
      ),
    ),
  );

  /** One load for each persona that the user chooses. */
  private ownPeriod(date: string) {
    return this.ownPersonaId$.pipe(
      map(personaId => Vaq.vaqApiLoadEmployeeTimesheet({ date, personaId })),
      takeUntil(merge(this.employeeChanged$, this.signedOut$)),
    );
  }

  /** Whether the day is loaded, or on its way. */
  private holds(day: string): boolean {
    const { timesheet, dateRangeLoading, requestedDate } = this.state();
    if (dateRangeLoading) return requestedDate === day;
    return !timesheet.error && !!timesheet.value?.days.some(({ date }) => date === day);
  }
}

@Injectable()
export class VaqTaCompanyPreferencesEffects {
  private readonly actions = inject(Actions);
  private readonly vaqTaCompanyPreferencesService = inject(VaqTaCompanyPreferencesService);
  private readonly request = injectRequest();
  private readonly state = inject(Store).selectSignal(Vaq.selectVaqTimesheetsState);

  /** The day page is entered anew with every day, and needs them only when the app has started there. */
  readonly loadCompanyPreferencesOnNavigation$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        Vaq.navigatedToVaqEmployeeTimesheets,
        Vaq.navigatedToVaqTeamTimesheets,
        Vaq.navigatedToVaqEmployeeTimesheetDay,
      ),
      filter(
        ({ type }) => type !== Vaq.navigatedToVaqEmployeeTimesheetDay.type || !this.state().companyPreferences.loaded,
      ),
      map(() => Vaq.vaqLoadTaCompanyPreferences()),
    ),
  );

  readonly loadCompanyPreferences$ = createEffect(() =>
    this.actions.pipe(
      ofType(Vaq.vaqLoadTaCompanyPreferences),
      switchMap(() =>
        this.request(
          this.vaqTaCompanyPreferencesService.getCompanyPreferences(),
          companyPreferences => Vaq.vaqLoadTaCompanyPreferencesSuccess({ companyPreferences }),
          Vaq.vaqLoadTaCompanyPreferencesFailure,
          '[VAQ TA company-preferences:loadCompanyPreferences$]: Unable to load TA company preferences',
        ),
      ),
    ),
  );
}
