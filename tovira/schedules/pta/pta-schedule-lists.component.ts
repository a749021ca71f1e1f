/*
 * Keeps the employee's page in step with the address and shows one of two lists. The day and the
 * view from the address are dispatched as choices. The range and the view that the store derives
 * from them then trigger the load, and the results reach the template through selectors. Loading
 * therefore depends on the store, not directly on the address, and `loads` lets the same load be
 * repeated.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { injectToday, loadWithPage } from '@tovira/time';
import {
  LoadMorePtaGroupSchedules,
  LoadPtaCalendarLink,
  LoadPtaGroupSchedules,
  LoadPtaWeekSchedule,
  PtaEmployeeSchedulePageEntered,
  PtaFormName,
  PtaScheduleElement,
  PtaScheduleViewChosen,
  PtaScheduleWeekChosen,
  selectPtaCalendarLink,
  selectPtaGroupSchedules,
  selectPtaPermission,
  selectPtaScheduleRange,
  selectPtaScheduleView,
  selectPtaWeekSchedule,
} from '@tovira/time/pta';
import { map } from 'rxjs';
import { errorTokenOf } from './schedule-entries';
import { PtaMyScheduleListComponent } from './week/pta-my-schedule-list.component';
import { PtaTeamScheduleListComponent } from './week/pta-team-schedule-list.component';

/** The body of the employee's page: their own week or that of their co-workers. */
@Component({
  selector: 'pta-schedule-lists',
  imports: [PtaMyScheduleListComponent, PtaTeamScheduleListComponent],
  template: `
    @if (view() === 'coWorkers') {
      <pta-team-schedule-list
        [isCoWorkerView]="true"
        [schedules]="coWorkers().value"
        [loading]="coWorkers().loading"
        [hasMore]="coWorkers().next !== null"
        [error]="coWorkers().error"
        [errorToken]="coWorkerErrorToken()"
        (loadMore)="loadMoreCoWorkers()"
        (reload)="reload()" />
    } @else {
      <pta-my-schedule-list
        [schedule$]="weekSchedule$"
        [hasMore$]="empScheduleHasMore$"
        [error$]="empScheduleError$"
        [loading]="week().loading"
        [errorToken]="empErrorToken()"
        (reload)="reload()" />
    }
  `,
})
export class PtaScheduleListsComponent {
  private readonly store = inject(Store);
  private readonly range = this.store.selectSignal(selectPtaScheduleRange('employee'));
  private readonly week$ = this.store.select(selectPtaWeekSchedule);
  private readonly mayShare = this.store.selectSignal(
    selectPtaPermission(PtaFormName.SCHEDULE, PtaScheduleElement.SHARE, 'IS_ACT'),
  );
  private readonly calendarLink = this.store.selectSignal(selectPtaCalendarLink);
  /**
   * The number has no meaning of its own. Raising it reruns the effects that read it, even if the
   * range and the view have stayed the same.
   */
  private readonly loads = signal(0);
  private readonly chosenDay = injectQuery('date');
  private readonly today = injectToday();
  private readonly chosenView = injectQuery('view');

  protected readonly view = this.store.selectSignal(selectPtaScheduleView);
  protected readonly week = this.store.selectSignal(selectPtaWeekSchedule);
  /**
   * The user's own list takes its days, `hasMore$` and `error$` as observables, unlike the
   * co-workers' list, which gets plain values. All three come from the same part of the store as
   * `week`.
   */
  protected readonly weekSchedule$ = this.week$.pipe(map(({ value }) => value));
  protected readonly empScheduleHasMore$ = this.week$.pipe(map(({ next }) => next !== null));
  protected readonly empScheduleError$ = this.week$.pipe(map(({ error }) => error));
  protected readonly empErrorToken = computed(() => errorTokenOf(this.week().error));
  protected readonly coWorkers = this.store.selectSignal(selectPtaGroupSchedules('coWorkers'));
  protected readonly coWorkerErrorToken = computed(() => errorTokenOf(this.coWorkers().error));

  constructor() {
    effect(() => {
      // Without a day in the address, today's week is shown. `today` is tracked only in that case,
      // so a new day does not move a week that was chosen explicitly.
      const day = this.chosenDay() ?? this.today();
      // Dispatching can run reducers and selectors synchronously. `untracked` keeps signals read
      // along the way from becoming dependencies of this effect, which could make it run in
      // circles.
      untracked(() => this.store.dispatch(PtaScheduleWeekChosen({ page: 'employee', day })));
    });
    effect(() => {
      // A missing or unknown value in the address counts as `myself`.
      const view = this.chosenView() === 'coWorkers' ? 'coWorkers' : 'myself';
      untracked(() => this.store.dispatch(PtaScheduleViewChosen({ view })));
    });
    loadWithPage(() => this.reload());

    effect(() => {
      this.loads();
      // The view and the range are read outside `untracked` on purpose, so that a change of either
      // loads again. The view is the store's, which may differ from the one in the address, for
      // instance if the user lacks the right to see co-workers.
      const load =
        this.view() === 'coWorkers'
          ? LoadPtaGroupSchedules({ group: 'coWorkers', query: this.range() })
          : LoadPtaWeekSchedule(this.range());
      untracked(() => this.store.dispatch(load));
    });
    effect(() => {
      this.loads();
      // Asks for the link only if the user may share and there is none yet. When it arrives, the
      // effect runs once more and dispatches nothing. If it is still missing, the next `reload()`
      // asks again, because `loads` is read above.
      if (this.mayShare() && !this.calendarLink()) untracked(() => this.store.dispatch(LoadPtaCalendarLink()));
    });
  }

  protected reload(): void {
    // The entry action comes before the load: raising `loads` only schedules the effects, which
    // run after this method has returned.
    this.store.dispatch(PtaEmployeeSchedulePageEntered());
    this.loads.update(count => count + 1);
  }

  protected loadMoreCoWorkers(): void {
    // The group is enough, because `loadGroup$` takes the query and the next index from the store.
    this.store.dispatch(LoadMorePtaGroupSchedules({ group: 'coWorkers' }));
  }
}
