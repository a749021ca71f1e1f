/*
 * Renders the title bar and the week toolbar for both the employee's and the manager's page. It
 * reads the week and the view from the store, but its controls write only to the `date` and `view`
 * parameters of the address. The page's body watches those parameters and dispatches the matching
 * actions, and the changed store then updates this header. Without such a body beside it, the
 * arrows would change the address but not the week shown.
 */
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { injectChooseOne } from '@tovira/time';
import {
  selectCanViewCoWorkers,
  selectPtaScheduleRange,
  selectPtaScheduleView,
  type PtaScheduleView,
} from '@tovira/time/pta';
import { PlaSharedModule, dayAfter } from '@tovira/ui';
import { PtaDateRangeToolbarComponent } from './week/pta-date-range-toolbar.component';

/**
 * The `Record` type makes the compiler demand a title for each view. The titles serve both the
 * heading and the options of the selector.
 */
const VIEW_TITLES: Record<PtaScheduleView, string> = {
  myself: 'pta.mob_my_schedule',
  coWorkers: 'pta.schedule.coworkers_schedules',
};

/** The title, with which employees switch to their co-workers' schedules, and the week with its arrows. */
@Component({
  selector: 'pta-schedule-header',
  imports: [PlaSharedModule, PtaDateRangeToolbarComponent],
  template: `
    <pla-app-bar defaultHref="/home">
      <ion-title role="heading" aria-level="1">
        @if (managerView()) {
          <span>{{ 'mobile.menu.teamSchedule' | translate }}</span>
        } @else if (canViewCoWorkers()) {
          <button type="button" aria-haspopup="dialog" (click)="showScheduleViewSelector()">
            {{ title() | translate }}
            <zuv-icon name="menu-caret-down" color="currentColor" />
          </button>
        } @else {
          <span>{{ title() | translate }}</span>
        }
      </ion-title>
      <ng-content />
    </pla-app-bar>
    @if (managerView() || view() === 'coWorkers') {
      <pla-date-range-toolbar [dateRange]="dateRange()" (moveBack)="goBack()" (moveForward)="goForward()" />
    } @else {
      <pta-date-range-toolbar [dateRange]="dateRange()" (moveBack)="goBack()" (moveForward)="goForward()" />
    }
  `,
  styles: `
    button {
      display: inline-flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_04);
      min-height: var(--zuv_sys_size_touch);
      padding: 0;
      outline-offset: -2px;
      background: none;
      color: inherit;
      font: inherit;
    }
  `,
})
export class PtaScheduleHeaderComponent {
  private readonly store = inject(Store);
  private readonly chooseOne = injectChooseOne();
  private readonly chosenDay = injectQuery('date');
  private readonly chosenView = injectQuery('view');
  /**
   * Both signals are created up front, because `managerView` has not been set yet when the fields
   * are initialised. `dateRange` picks one of them later.
   */
  private readonly ranges = {
    employee: this.store.selectSignal(selectPtaScheduleRange('employee')),
    manager: this.store.selectSignal(selectPtaScheduleRange('manager')),
  };

  /**
   * With `booleanAttribute`, the bare attribute in `<pta-schedule-header managerView />` counts as
   * true.
   */
  readonly managerView = input(false, { transform: booleanAttribute });

  private readonly page = computed(() => (this.managerView() ? 'manager' : 'employee'));
  protected readonly view = this.store.selectSignal(selectPtaScheduleView);
  protected readonly canViewCoWorkers = this.store.selectSignal(selectCanViewCoWorkers);
  protected readonly title = computed(() => VIEW_TITLES[this.view()]);
  protected readonly dateRange = computed(() => this.ranges[this.page()]());

  protected showScheduleViewSelector(): void {
    const views: PtaScheduleView[] = ['myself', 'coWorkers'];
    // The current view is passed along with the options, and the callback puts the chosen one into
    // the address. The store changes only when the page's body reacts to that.
    this.chooseOne(
      'pta.schedule.choose_view',
      views.map(value => ({ value, label: { translationKey: VIEW_TITLES[value] } })),
      this.view(),
      view => this.chosenView.set(view),
    );
  }

  protected goBack(): void {
    this.move(-7);
  }

  protected goForward(): void {
    this.move(7);
  }

  private move(days: number): void {
    // Counts from the start of the week shown, not from the day in the address, so that each step
    // lands on the first day of a week. From the week of 2031-10-26 to 2031-11-01, forward gives
    // 2031-11-02 and back gives 2031-10-19.
    this.chosenDay.set(dayAfter(this.dateRange().startDate, days));
  }
}
