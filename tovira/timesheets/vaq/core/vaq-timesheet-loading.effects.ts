/*
 * Turns navigation and load actions into API requests, and their results into success or failure
 * actions for the store. An opened page leads to a date, then to a persona, and only then to the
 * timesheet request; the user's own persona comes from the store, an employee's from a lookup. The
 * arrival of a timesheet in turn triggers the loading of related data that the state still lacks.
 * Current state is read through signals at the moment an action is handled, and streams of
 * persona, employee and sign-out changes end work that has become outdated.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { extractIds } from '@tovira/core/people';
import {
  navigatedToVaqEmployeeTimesheetDay,
  navigatedToVaqEmployeeTimesheets,
  selectCurrentTaPersonaId,
  selectVaqTimesheetsState,
  vaqApiLoadAllLaborMetrics,
  vaqApiLoadAllLaborMetricsFailure,
  vaqApiLoadAllLaborMetricsSuccess,
  vaqApiLoadEmployeeTimesheet,
  vaqApiLoadEmployeeTimesheetFailure,
  vaqApiLoadEmployeeTimesheetSuccess,
  vaqApiLoadIssueTypes,
  vaqApiLoadIssueTypesFailure,
  vaqApiLoadIssueTypesSuccess,
  vaqApiLoadLaborMetricChoices,
  vaqApiLoadLaborMetricChoicesFailure,
  vaqApiLoadLaborMetricChoicesSuccess,
  vaqApiLoadResolutionTypes,
  vaqApiLoadResolutionTypesFailure,
  vaqApiLoadResolutionTypesSuccess,
  vaqApiLoadShifts,
  vaqApiLoadShiftsFailure,
  vaqApiLoadShiftsSuccess,
  vaqApiLoadTimesheetChanges,
  vaqApiLoadTimesheetChangesFailure,
  vaqApiLoadTimesheetChangesSuccess,
  vaqApiLoadTimesheetConfigGroup,
  vaqApiLoadTimesheetConfigGroupFailure,
  vaqApiLoadTimesheetConfigGroupSuccess,
  vaqApiReloadEmployeeTimesheet,
  VaqEmployeePersonaLoaded,
  VaqLaborMetricService,
  vaqLoadDateRange,
  vaqLoadPersonaIdOfEmployeeAsManager,
  VaqPersonaService,
} from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { EMPTY, filter, map, merge, mergeMap, of, skip, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { VaqTaShiftService } from './vaq-ta.services';
import {
  selectOpenedEmployeeId,
  selectPersonaId,
  selectVaqEmployeeTimesheetsCurrentFilters,
} from './vaq-timesheet.selectors';
import { VaqTimesheetConfigGroupService, VaqTimesheetEditService, VaqTimesheetService } from './vaq-timesheet.services';

/** Loads the requested period, and what its screens need beside it. */
@Injectable()
export class VaqTimesheetLoadingEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly timesheets = inject(VaqTimesheetService);
  private readonly edits = inject(VaqTimesheetEditService);
  private readonly configGroups = inject(VaqTimesheetConfigGroupService);
  private readonly personas = inject(VaqPersonaService);
  private readonly laborMetrics = inject(VaqLaborMetricService);
  private readonly shifts = inject(VaqTaShiftService);
  private readonly settle = injectSettle();
  /**
   * Must stand above the effects that use it: class fields are initialized from top to bottom, and
   * loadOn is called right in the initializers of the loaders below.
   */
  private readonly loadOn = injectLoadOn();
  private readonly state = this.store.selectSignal(selectVaqTimesheetsState);
  private readonly filters = this.store.selectSignal(selectVaqEmployeeTimesheetsCurrentFilters);
  /**
   * Holds back an empty id, so a period requested before the persona is known waits here and loads
   * once the id arrives.
   */
  private readonly ownPersonaId$ = this.store.select(selectCurrentTaPersonaId).pipe(filter(Boolean));
  /** A response that comes after this would be shown under somebody else's name. */
  private readonly personChanged$ = this.store.select(selectPersonaId).pipe(skip(1));
  private readonly opened$ = this.actions.pipe(
    ofType(navigatedToVaqEmployeeTimesheets, navigatedToVaqEmployeeTimesheetDay),
  );
  /**
   * The store emits its current value on subscription, so skip(1) leaves only later changes. As
   * takeUntil subscribes when the work starts, a change is measured against the employee who was
   * open at that moment.
   */
  private readonly employeeChanged$ = this.store.select(selectOpenedEmployeeId).pipe(skip(1));
  /**
   * Ends a waiting ownPeriod. Otherwise a persona selected after the next sign-in could still load
   * the date that was requested before it.
   */
  private readonly signedOut$ = this.actions.pipe(ofType(AuthActions.Logout));

  /** Choosing another company also dispatches this, even if a team member's timesheet is open. */
  readonly loadOwnPeriod$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqLoadDateRange),
      filter(() => !this.state().openedEmployee),
      switchMap(({ payload: { date } }) => this.ownPeriod(date).pipe(take(1))),
    ),
  );

  /** Loads the day or the period in the address. */
  readonly loadNamedPeriod$ = createEffect(() =>
    this.opened$.pipe(
      switchMap(({ type, payload }): Observable<Action> => {
        const { plaEmployeeId, startDate, endDate, currentDate } = payload.queryParams as Record<
          string,
          string | undefined
        >;
        const isDayPage = type === navigatedToVaqEmployeeTimesheetDay.type;
        // The day page goes by currentDate alone. The period page prefers startDate and falls back
        // to endDate, also when startDate is an empty string, because of the || operator.
        const date = isDayPage ? currentDate : startDate || endDate;
        // Without a date there is nothing to request. A day that is already held needs no request
        // either, so moving between days of one loaded period stays local.
        if (!date || (isDayPage && this.holds(date))) return EMPTY;
        // No employee in the address means the user's own timesheet, whose persona id is taken
        // from the store instead of being looked up.
        if (!plaEmployeeId) return this.ownPeriod(date);
        const { eeid, coid } = extractIds(plaEmployeeId);
        // The timesheet can't be requested yet, because the address has only the employee and
        // company ids. loadPeriodOfEmployee$ handles this action, finds the persona and passes the
        // date on.
        return of(vaqLoadPersonaIdOfEmployeeAsManager({ eeid, coid, date }));
      }),
    ),
  );

  /**
   * Looks up the persona first, since the timesheet is requested by persona id. Without a date in
   * the action, today is used, worked out anew for each action. A newer action drops the running
   * lookup, and so does opening another employee. If the lookup fails, that is reported as a
   * failure of the timesheet itself.
   */
  readonly loadPeriodOfEmployee$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqLoadPersonaIdOfEmployeeAsManager),
      switchMap(({ payload: { eeid, coid, date = isoDay() } }) =>
        this.settle(
          this.personas.getEmployeePersona(eeid, coid),
          persona => {
            // A persona id that the state already has for the opened employee wins over the one
            // just looked up. The same id goes into both actions, so the stored persona and the
            // requested timesheet agree.
            const id = this.state().openedEmployee?.personaId ?? persona.id;
            return [
              VaqEmployeePersonaLoaded({ persona: { ...persona, id } }),
              vaqApiLoadEmployeeTimesheet({ date, personaId: id }),
            ];
          },
          error => vaqApiLoadEmployeeTimesheetFailure({ error }),
          'Unable to load the persona of the employee',
        ).pipe(takeUntil(this.employeeChanged$)),
      ),
    ),
  );

  /**
   * A first load names a date, a reload names the start of its period, hence the check for 'date'
   * in the payload. Both share one switchMap, so the latest request replaces an earlier one and an
   * older response can't overwrite a newer one.
   */
  readonly loadTimesheet$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadEmployeeTimesheet, vaqApiReloadEmployeeTimesheet),
      switchMap(({ payload }) =>
        this.settle(
          this.timesheets.getTimesheet('date' in payload ? payload.date : payload.startDate, payload.personaId),
          timesheet => vaqApiLoadEmployeeTimesheetSuccess({ timesheet }),
          error => vaqApiLoadEmployeeTimesheetFailure({ error }),
          'Unable to load the timesheet',
        ).pipe(takeUntil(this.personChanged$)),
      ),
    ),
  );

  /** Loads what opening the timesheet didn't load, or requested too early, before the persona was known. */
  readonly loadWhatIsMissing$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadEmployeeTimesheetSuccess),
      mergeMap(({ payload: { timesheet } }) => {
        // Effects see an action after the reducers have handled it, so this state already includes
        // the timesheet that has just arrived.
        const { requestedDate, configGroupDate, openedEmployee } = this.state();
        const { laborMetricData, issueTypes, resolutionTypes } = this.state();
        const personaId = timesheet.persona?.id ?? this.state().currentFilters.personaId;
        const isInPeriod = (day: string | null) => timesheet.days.some(({ date }) => date === day);
        // After a change of jobs, another group applies than at the beginning of the period.
        const date = [isoDay(), requestedDate].find(isInPeriod) ?? timesheet.startDate;
        // Each spread adds one action or none. The config group is requested again only if the
        // date of the held one lies outside this period; a null date never matches a day. For a
        // period from the 1st to the 14th, with today the 20th and the 8th requested, the group of
        // the 8th is loaded. Resolution types are requested only while an employee is open.
        return [
          ...(isInPeriod(configGroupDate) ? [] : [vaqApiLoadTimesheetConfigGroup({ date })]),
          ...(laborMetricData || !personaId ? [] : [vaqApiLoadLaborMetricChoices({ personaId })]),
          ...(issueTypes.loaded ? [] : [vaqApiLoadIssueTypes()]),
          ...(resolutionTypes || !openedEmployee ? [] : [vaqApiLoadResolutionTypes()]),
        ];
      }),
    ),
  );

  readonly loadTimesheetChanges$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadTimesheetChanges),
      switchMap(({ payload: { startDate, endDate, isManager } }) => {
        const { personaId } = this.filters();
        // Applies to the user's own history too, although that request doesn't send the id.
        // Returning EMPTY means that neither a success nor a failure action follows.
        if (!personaId) return EMPTY;
        return this.settle(
          isManager
            ? this.edits.getTimesheetHistoryForPersona(startDate, endDate, personaId)
            : this.edits.getMyTimesheetHistory(startDate, endDate),
          history => vaqApiLoadTimesheetChangesSuccess({ history }),
          error => vaqApiLoadTimesheetChangesFailure({ error }),
          'Unable to load timesheet history for the current user',
        ).pipe(takeUntil(this.personChanged$));
      }),
    ),
  );

  readonly loadConfigGroup$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadTimesheetConfigGroup),
      switchMap(({ payload }) => {
        // The action carries only the date; the persona is the one in the filters when the action
        // is handled. Without one, nothing is requested, and loadWhatIsMissing$ asks again when a
        // timesheet has arrived.
        const { personaId } = this.filters();
        if (!personaId) return EMPTY;
        return this.settle(
          this.configGroups.getTimesheetConfigGroupForPersona(payload.date, personaId),
          timesheetConfigGroup => vaqApiLoadTimesheetConfigGroupSuccess({ timesheetConfigGroup }),
          error => vaqApiLoadTimesheetConfigGroupFailure({ error }),
          'Unable to load the timesheet config group for the current user',
        ).pipe(takeUntil(this.personChanged$));
      }),
    ),
  );

  /**
   * The success creator is passed as it is, so the response object itself becomes the payload
   * argument. The other loaders wrap their response under a name.
   */
  readonly loadLaborMetricChoices$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqApiLoadLaborMetricChoices),
      switchMap(({ payload }) =>
        this.settle(
          this.laborMetrics.getLaborMetrics(payload.personaId),
          vaqApiLoadLaborMetricChoicesSuccess,
          error => vaqApiLoadLaborMetricChoicesFailure({ error }),
          'Unable to load the labor metric choices',
        ).pipe(takeUntil(this.personChanged$)),
      ),
    ),
  );

  /**
   * Takes the persona from the action, unlike the three loaders below, which take it from the
   * filters.
   */
  readonly loadAllLaborMetrics$ = this.loadOn(
    vaqApiLoadAllLaborMetrics,
    ({ payload }) => this.laborMetrics.getAllLaborMetrics(payload.personaId),
    laborMetrics => vaqApiLoadAllLaborMetricsSuccess({ laborMetrics }),
    error => vaqApiLoadAllLaborMetricsFailure({ error }),
    'Unable to load the labor metrics',
  );

  /**
   * The filters are read inside the arrow function, when a request is made, not when the field is
   * initialized. Read earlier, the id would stay that of the first moment.
   */
  readonly loadIssueTypes$ = this.loadOn(
    vaqApiLoadIssueTypes,
    () => this.timesheets.getIssueTypes(this.filters().personaId),
    issueTypes => vaqApiLoadIssueTypesSuccess({ issueTypes }),
    error => vaqApiLoadIssueTypesFailure({ error }),
    'Unable to load the issue types',
  );

  readonly loadResolutionTypes$ = this.loadOn(
    vaqApiLoadResolutionTypes,
    () => this.timesheets.getResolutionTypes(this.filters().personaId),
    resolutionTypes => vaqApiLoadResolutionTypesSuccess({ resolutionTypes }),
    error => vaqApiLoadResolutionTypesFailure({ error }),
    'Unable to load the resolution types',
  );

  readonly loadShifts$ = this.loadOn(
    vaqApiLoadShifts,
    () => this.shifts.getAllShifts(this.filters().personaId),
    shifts => vaqApiLoadShiftsSuccess({ shifts }),
    error => vaqApiLoadShiftsFailure({ error }),
    'Unable to load the shifts',
  );

  /** Loads once for each persona that the user selects. */
  private ownPeriod(date: string) {
    // The stream stays open after its first action. loadOwnPeriod$ cuts it with take(1), while
    // loadNamedPeriod$ leaves it running, so selecting another persona later loads the same date
    // for that one. Opening an employee or signing out ends it.
    return this.ownPersonaId$.pipe(
      map(personaId => vaqApiLoadEmployeeTimesheet({ date, personaId })),
      takeUntil(merge(this.employeeChanged$, this.signedOut$)),
    );
  }

  /** Whether the day is loaded or loading. */
  private holds(day: string): boolean {
    const { timesheet, dateRangeLoading, requestedDate } = this.state();
    // While a load is running, the state may still have the previous timesheet, so only the
    // requested date counts. If the 8th is loading, the 8th is held but the 9th isn't, even if
    // both are in the same period.
    if (dateRangeLoading) return requestedDate === day;
    // After a failed load nothing counts as held, so opening the day requests it again.
    return !timesheet.error && !!timesheet.value?.days.some(({ date }) => date === day);
  }
}
