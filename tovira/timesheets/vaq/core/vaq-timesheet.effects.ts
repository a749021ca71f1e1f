/*
 * Turns the navigation and paging actions of an employee's timesheet into load actions. Opening it
 * without a start or end date goes one of two ways: without a `plaEmployeeId` the user's own
 * period is loaded, with one the employee's persona id is requested first. Moves by day or by
 * period read the store's filters when their action arrives, and load a timesheet for the persona
 * found there.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { NavigationDataService } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type ActionCreator } from '@ngrx/store';
import { extractIds } from '@tovira/core/people';
import {
  navigatedToVaqEmployeeTimesheets,
  vaqApiLoadEmployeeTimesheet,
  vaqApiLoadTimesheetConfigGroup,
  vaqEmployeeTimesheetsLoadNextDay,
  vaqEmployeeTimesheetsLoadPreviousDay,
  vaqEmployeeTimesheetsNextDates,
  vaqEmployeeTimesheetsOpenedForSelf,
  vaqEmployeeTimesheetsPreviousDates,
  vaqLoadDateRange,
  vaqLoadPersonaIdOfEmployeeAsManager,
} from '@tovira/time/vaq';
import { dayAfter, isoDay } from '@tovira/ui/formats/local-days';
import { filter, map, mergeMap, switchMap, takeUntil } from 'rxjs';
import { TimesheetsClockService } from './vaq-helper.service';
import * as Select from './vaq-timesheet.selectors';

type Query = Record<string, string | undefined>;

/** Opens an employee's timesheet, and moves through its days and periods. */
@Injectable()
export class VaqTimesheetEffects {
  private readonly actions$ = inject(Actions);
  private readonly store = inject(Store);
  private readonly nav = inject(NavigationDataService);
  private readonly timesheetsClockService = inject(TimesheetsClockService);
  private readonly filters = this.store.selectSignal(Select.selectVaqEmployeeTimesheetsCurrentFilters);
  /**
   * A query that names either date starts neither of the two opening effects. The `!!query` test
   * comes first because reading a key of a missing query would throw.
   */
  private readonly openedWithoutPeriod$ = this.actions$.pipe(
    ofType(navigatedToVaqEmployeeTimesheets),
    map(({ payload }) => payload.queryParams as Query),
    filter(query => !!query && !query['startDate'] && !query['endDate']),
  );

  /**
   * Waits for a truthy company id before it dispatches. `takeUntil` sits on the inner stream, so a
   * logout ends that wait but not the effect, which still serves the next opening.
   */
  readonly loadDateRange$ = createEffect(() =>
    this.openedWithoutPeriod$.pipe(
      filter(query => !query['plaEmployeeId']),
      switchMap(() =>
        this.timesheetsClockService
          .getCurrentTaCoid()
          .pipe(filter(Boolean), takeUntil(this.actions$.pipe(ofType(AuthActions.Logout)))),
      ),
      mergeMap(() => [
        vaqLoadDateRange({ date: isoDay() }),
        vaqApiLoadTimesheetConfigGroup({ date: isoDay() }),
        vaqEmployeeTimesheetsOpenedForSelf(),
      ]),
    ),
  );

  /**
   * An empty `plaEmployeeId` counts as missing here as well as above, so an opening never starts
   * both effects.
   */
  readonly loadPersonaIdOfEmployeeAsManager$ = createEffect(() =>
    this.openedWithoutPeriod$.pipe(
      map(query => query['plaEmployeeId']),
      filter(Boolean),
      map(id => vaqLoadPersonaIdOfEmployeeAsManager(extractIds(id))),
    ),
  );

  readonly vaqEmployeeTimesheetsLoadPreviousDay$ = createEffect(() =>
    this.moveDay(vaqEmployeeTimesheetsLoadPreviousDay, -1),
  );
  readonly vaqEmployeeTimesheetsLoadNextDay$ = createEffect(() => this.moveDay(vaqEmployeeTimesheetsLoadNextDay, 1));

  readonly vaqEmployeeTimesheetsPreviousDates$ = createEffect(() =>
    this.movePeriod(
      vaqEmployeeTimesheetsPreviousDates,
      this.store.selectSignal(Select.selectVaqEmployeePreviousTimesheetEndDate),
    ),
  );
  readonly vaqEmployeeTimesheetsNextDates$ = createEffect(() =>
    this.movePeriod(
      vaqEmployeeTimesheetsNextDates,
      this.store.selectSignal(Select.selectVaqEmployeeNextTimesheetStartDate),
    ),
  );

  private moveDay(trigger: ActionCreator, days: number) {
    return this.actions$.pipe(
      ofType(trigger),
      mergeMap(() => {
        const { personaId, startDate = '', endDate = '', currentDate } = this.filters();
        // 'all' has no day before or after it, and the empty list dispatches nothing.
        if (currentDate === 'all') return [];
        const date = dayAfter(currentDate, days);
        // Comes before the range check, because the address must follow the day even if no load is
        // needed.
        this.nav.replaceQueryParams({ currentDate: date });
        // ISO days compare correctly as text. In a period from the 4th to the 10th, a step on from
        // the 10th gives the 11th, which is past the end, so it is loaded. Without a period
        // `endDate` is '', no day is in range, and the load goes ahead.
        const isLoaded = date >= startDate && date <= endDate;
        return isLoaded || !personaId ? [] : [vaqApiLoadEmployeeTimesheet({ date, personaId })];
      }),
    );
  }

  /**
   * Leaves the query parameters alone, unlike `moveDay`. Without a target date or a persona id,
   * nothing is dispatched.
   */
  private movePeriod(trigger: ActionCreator, target: () => string | undefined) {
    return this.actions$.pipe(
      ofType(trigger),
      mergeMap(() => {
        const [date, { personaId }] = [target(), this.filters()];
        return date && personaId ? [vaqApiLoadEmployeeTimesheet({ date, personaId })] : [];
      }),
    );
  }
}
