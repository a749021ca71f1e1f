/*
 * Runs the requests of the time clock and keeps its list of punches in step with what was sent.
 * Opening the page or pulling it down becomes one refresh action, which fans out into four loads;
 * each request then settles into a success or failure action for the reducers. Punches and
 * transfers go through a write queue. Their outcome feeds back into the list: it restarts a load
 * that is still running, and a punch that failed or came back without a record asks for a new one.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { exhaustMap, map, mergeMap, startWith, switchMap, take, takeUntil } from 'rxjs';
import { dangerToast, punchFailureKey, successToast } from '../../pages/notices';
import { PtmEmployeeGroupsService } from '../../ptm/ptm-employee-groups.service';
import { ptmTimesheetsOf } from '../../ptm/timesheets/ptm-employee-timesheet.slice';
import * as Page from '../time-clock-page.actions';
import { directionKey } from './ptm-time-clock.pipes';
import * as Clock from './ptm-time-clock.slice';
import { TimeClockApiService, withIds } from './time-clock-api.service';

@Injectable()
export class PtmTimeClockEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(TimeClockApiService);
  private readonly groups = inject(PtmEmployeeGroupsService);
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  /**
   * Read when a request is built, so the request uses the choices and the list of that moment.
   */
  private readonly state = inject(Store).selectSignal(Clock.selectPtmTimeClock);

  readonly refresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(Page.NavigatedToPtmTimeClockPage, Page.TimeClockPullToRefresh),
      map(() => Page.TimeClockRefreshData()),
    ),
  );

  /**
   * The four loads are independent. Each has its own effect and its own part of the state, so one
   * that fails leaves the results of the others alone.
   */
  readonly refreshData$ = createEffect(() =>
    this.actions.pipe(
      ofType(Page.TimeClockRefreshData),
      mergeMap(() => [
        Clock.LoadPtmActiveEmployee(),
        Clock.LoadPtmSetupSummary(),
        Clock.LoadPtmEmployeeSchedule(),
        Clock.LoadPtmRecentActivity(),
      ]),
    ),
  );

  /**
   * Waits for the recent activity alone, so the refresher may stop while the other three loads
   * still run. A failure counts as well, or the refresher would spin on. A second pull replaces
   * the wait of the first, and one completion then ends both.
   */
  readonly refreshComplete$ = createEffect(() =>
    this.actions.pipe(
      ofType(Page.TimeClockPullToRefresh),
      switchMap(() =>
        this.actions.pipe(ofType(Clock.LoadPtmRecentActivitySuccess, Clock.LoadPtmRecentActivityFail), take(1)),
      ),
      map(() => Page.TimeClockRefreshComplete()),
    ),
  );

  readonly loadActiveEmployee$ = this.loadOn(
    Clock.LoadPtmActiveEmployee,
    () => this.api.getActiveEmployee(),
    Clock.LoadPtmActiveEmployeeSuccess,
    Clock.LoadPtmActiveEmployeeFail,
  );

  readonly loadSetupSummary$ = this.loadOn(
    Clock.LoadPtmSetupSummary,
    () => this.api.getSetupSummary(),
    Clock.LoadPtmSetupSummarySuccess,
    Clock.LoadPtmSetupSummaryFail,
  );

  readonly loadSchedule$ = this.loadOn(
    Clock.LoadPtmEmployeeSchedule,
    () => this.api.getEmployeeSchedule(),
    Clock.LoadPtmEmployeeScheduleSuccess,
    Clock.LoadPtmEmployeeScheduleFail,
  );

  /** Reloads after each choice, because it may change the options of linked groups. */
  readonly loadEmployeeGroups$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.LoadPtmEmployeeGroups, Clock.PtmGroupOptionSelected),
      switchMap(() =>
        this.settle(
          this.groups.getEmployeeGroups({ selected: this.shownOptions() }),
          Clock.LoadPtmEmployeeGroupsSuccess,
          Clock.LoadPtmEmployeeGroupsFailure,
        ),
      ),
    ),
  );

  /**
   * Restarts after a punch, also if its response was lost: the list that is still loading may lack it, and users would
   * punch again.
   */
  readonly loadRecentActivity$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.LoadPtmRecentActivity),
      exhaustMap(() =>
        this.actions.pipe(
          ofType(Clock.SendPtmPunchSuccess, Clock.SendPtmPunchFail),
          startWith(null),
          switchMap(() =>
            this.settle(
              this.api.getRecentActivity(),
              entries => Clock.LoadPtmRecentActivitySuccess({ recentActivities: withIds(entries) }),
              error => Clock.LoadPtmRecentActivityFail({ error }),
            ),
          ),
          take(1),
          takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
        ),
      ),
    ),
  );

  /**
   * Serves plain punches and transfers alike, depending on whether the payload holds a transfer.
   * On success, the punch is recorded first, then the toast is shown. Without a returned activity,
   * the toast uses the "processing" key, since the direction is unknown, and the list is loaded.
   * If a load is already running, `exhaustMap` in loadRecentActivity$ ignores that extra request,
   * because the punch's outcome has restarted the running one.
   */
  readonly punch$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.SendPtmPunch),
      this.queueWrites(
        write => {
          const { transfer, madeAt } = write.payload;
          // punchOnce gets the whole loadable, not just its entries.
          return this.settle(
            transfer ? this.api.transfer(transfer, madeAt) : this.api.punchOnce(this.state().recentActivity),
            activity => [
              Clock.SendPtmPunchSuccess({ write, activity }),
              successToast(transfer ? 'mobile.punch.transferred' : directionKey(activity?.direction)),
              // The server needn't return the punch.
              ...(activity ? [] : [Clock.LoadPtmRecentActivity()]),
            ],
            error => Clock.SendPtmPunchFail({ write, isTransfer: !!transfer, error }),
          );
        },
        // The timesheet must not be submitted without it.
        () => ptmTimesheetsOf(this.state().activeEmployee.value?.empId ?? 0),
      ),
    ),
  );

  /**
   * Also reloads the list: if the response was lost, the server may have saved the punch. A transfer's form shows its
   * own error.
   */
  readonly punchFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.SendPtmPunchFail),
      mergeMap(({ payload }) => [
        ...(payload.isTransfer ? [] : [dangerToast(refusalOf(payload.error), punchFailureKey(payload.error))]),
        Clock.LoadPtmRecentActivity(),
      ]),
    ),
  );

  /** What the transfer form shows: the user's choices, and the defaults of the other groups. */
  private shownOptions(): Record<number, number> {
    const { employeeGroups, selectedOptions } = this.state();
    const defaults = employeeGroups.value.map(({ groupId, defaultOptionId }) => [groupId, defaultOptionId]);
    // The choices are spread last, so they win over the defaults. With defaults {1: 10, 2: 20},
    // choosing 21 for group 2 gives {1: 10, 2: 21}.
    const shown = Object.entries({ ...Object.fromEntries(defaults), ...selectedOptions });
    // Null is a choice of "none". Dropping it after the merge leaves the group out; dropping it
    // before would bring the default back. With the defaults {1: 10, 2: 20} and the choice {2:
    // null}, {1: 10} remains.
    return Object.fromEntries(shown.filter(([, optionId]) => optionId !== null)) as Record<number, number>;
  }
}
