import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage, type AppRouterState, type PageArrival } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { ROUTER_NAVIGATED, type RouterNavigatedAction } from '@ngrx/router-store';
import { Store, type Action } from '@ngrx/store';
import { TIME_PRODUCT_FLAGS } from '@tovira/core/root/time-products';
import {
  areSameVaqTeamFilters,
  isOpenedVaqEmployee,
  navigatedToVaqEmployeeTimesheetDay,
  navigatedToVaqEmployeeTimesheets,
  navigatedToVaqTeamTimesheets,
  selectVaqTimesheetsState,
  vaqApiLoadEmployeeTimesheet,
  vaqEmployeeTimesheetsRefresh,
  vaqTeamFiltersForAddress,
  vaqTeamFiltersIn,
} from '@tovira/time/vaq';
import { isDay, isoDay } from '@tovira/ui/formats/local-days';
import { combineLatest, filter, map, switchMap, take, takeUntil, tap } from 'rxjs';

const withQuery = (arrival: PageArrival, query: object | null) => ({
  ...arrival,
  queryParams: { ...arrival.queryParams, ...query },
});

/** Dispatches the actions for opened timesheet pages, and keeps the shown period in the page's address. */
@Injectable()
export class VaqTimesheetPagesEffects {
  private readonly actions = inject(Actions);
  private readonly flags = inject(FeatureFlagsService);
  private readonly state = inject(Store).selectSignal(selectVaqTimesheetsState);
  private readonly navigated$ = this.actions.pipe(ofType<RouterNavigatedAction<AppRouterState>>(ROUTER_NAVIGATED));
  private currentPages: unknown[] = [];
  private previousPages: unknown[] = [];
  private lastOpening?: Action;
  /** The period that the address of an employee's timesheet named last. */
  private periodInAddress?: string;

  readonly notePage$ = createEffect(
    () =>
      this.navigated$.pipe(
        tap(({ payload }) => {
          this.previousPages = this.currentPages;
          this.currentPages = payload.routerState.componentTree.map(({ component }) => component);
        }),
      ),
    { dispatch: false },
  );

  /** Back from a day leads to its period, even if the user has moved to another one meanwhile. */
  readonly employeeTimesheets$ = createEffect(() =>
    this.arrivalsAt('EmployeeTimesheetsPage').pipe(
      map(arrival => {
        const { startDate, endDate } = this.state().currentFilters;
        const { startDate: linked } = arrival.queryParams;
        // The menu's link has no period, and other links have their own.
        const isBack =
          this.previousPages.includes('VaqTimesheetDayPage') &&
          isOpenedVaqEmployee(this.state(), arrival.queryParams) &&
          !!linked &&
          linked === this.periodInAddress;
        this.periodInAddress = linked;
        return withQuery(arrival, isBack ? { startDate, endDate } : null);
      }),
      filter(arrival => !this.isOnScreen(arrival)),
      map(arrival => (this.lastOpening = navigatedToVaqEmployeeTimesheets(arrival))),
    ),
  );

  readonly timesheetDay$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('VaqTimesheetDayPage'),
      map(arrival => withQuery(arrival, isDay(arrival.queryParams['currentDate']) ? null : { currentDate: isoDay() })),
      map(arrival => (this.lastOpening = navigatedToVaqEmployeeTimesheetDay(arrival))),
    ),
  );

  readonly teamTimesheets$ = createEffect(() =>
    this.arrivalsAt('TeamTimesheetsPage').pipe(
      filter(arrival => !this.isTeamOnScreen(arrival)),
      map(arrival => navigatedToVaqTeamTimesheets(arrival)),
    ),
  );

  /** If the persona isn't known yet, starts again as if the page had just opened. */
  readonly refresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(vaqEmployeeTimesheetsRefresh),
      map(() => {
        const { requestedDate: date, currentFilters } = this.state();
        const { personaId } = currentFilters;
        return date && personaId
          ? vaqApiLoadEmployeeTimesheet({ date, personaId })
          : this.lastOpening && { ...this.lastOpening };
      }),
      filter(Boolean),
    ),
  );

  /** After the arrows have loaded another period, the page writes it into its address. */
  private isOnScreen({ queryParams }: PageArrival): boolean {
    const { timesheet, dateRangeLoading } = this.state();
    return (
      this.previousPages.includes('EmployeeTimesheetsPage') &&
      !dateRangeLoading &&
      !timesheet.error &&
      !!timesheet.value &&
      isOpenedVaqEmployee(this.state(), queryParams) &&
      queryParams['startDate'] === timesheet.value.startDate
    );
  }

  private isTeamOnScreen({ queryParams }: PageArrival): boolean {
    const { teamFilters, teamTimesheet } = this.state();
    return (
      this.previousPages.includes('TeamTimesheetsPage') &&
      teamTimesheet.loaded &&
      areSameVaqTeamFilters(vaqTeamFiltersIn(queryParams), vaqTeamFiltersForAddress(teamFilters))
    );
  }

  /** On pages that several products share, pta takes precedence. The flags may load after the page has opened. */
  private arrivalsAt(page: 'EmployeeTimesheetsPage' | 'TeamTimesheetsPage') {
    const { VAQ, PTA } = TIME_PRODUCT_FLAGS[page];
    return this.actions.pipe(
      navigatedToPage(page),
      switchMap(arrival =>
        combineLatest([this.flags.hasAny(VAQ), this.flags.hasAny(PTA)]).pipe(
          filter(([hasVaq, hasPta]) => hasVaq && !hasPta),
          take(1),
          map(() => arrival),
          takeUntil(this.navigated$.pipe(filter(({ payload }) => payload.event.id !== arrival.navigationId))),
        ),
      ),
    );
  }
}
