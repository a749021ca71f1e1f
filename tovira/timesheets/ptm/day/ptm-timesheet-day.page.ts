/*
 * Shows the day that is opened in the store and lets the user step to the days beside it. The
 * timesheet and the opened date come from the store; together they give the day that the child
 * component renders. Stepping doesn't change the store here but sets the date in the query of the
 * address.
 */
import { Component, computed, inject } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { LoadingPage, PageLoads } from '@tovira/time';
import { getPtmIsTeamMemberTimesheet, getPtmTimesheetLoad, getPtmTimesheetOpening } from '@tovira/time/ptm';
import { PlaSharedModule, dayAfter } from '@tovira/ui';
import { showWantedTimesheet } from '../wanted-timesheet';
import { PtmTimesheetDayComponent, timesheetDayOf } from './ptm-timesheet-day.component';

@Component({
  selector: 'ptm-timesheet-day-page',
  imports: [PlaSharedModule, PtmTimesheetDayComponent],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="periodHref()"
        [pageTitle]="'ptm.ta.domain.dataImport.type.timesheetDay' | translate"
        [subtitle]="isTeamMember() ? load().value?.employeeName : null" />
      <pla-date-range-toolbar [date]="opening()?.currentDay" (moveBack)="move(-1)" (moveForward)="move(1)" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        [wrapInCard]="false"
        [lblEmptyToken]="wanted.emptyToken()"
        [items]="day()"
        [loading]="wanted.isLoading()"
        [error]="load().error"
        (refreshData)="wanted.reload()">
        @if (day(); as day) {
          <ptm-timesheet-day [day]="day" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class PtmTimesheetDayPage extends LoadingPage {
  private readonly store = inject(Store);
  protected readonly isTeamMember = this.store.selectSignal(getPtmIsTeamMemberTimesheet);

  private readonly currentDate = injectQuery('currentDate');

  protected readonly wanted = showWantedTimesheet();
  protected readonly opening = this.store.selectSignal(getPtmTimesheetOpening);
  protected readonly load = this.store.selectSignal(getPtmTimesheetLoad);
  /**
   * This is undefined until the timesheet has loaded, and also if it has no day with the opened
   * date. The template then renders no day.
   */
  protected readonly day = computed(() => {
    const timesheet = this.load().value;
    const day = timesheet?.days.find(({ date }) => date === this.opening()?.currentDay);
    return timesheet && day && timesheetDayOf(timesheet, day, this.isTeamMember());
  });
  /**
   * The employee is added only if the opening names one:
   * /employee-timesheets?currentDate=2020-03-02&empId=7, or the same address without its last
   * parameter.
   */
  protected readonly periodHref = computed(() => {
    const { empId, currentDay } = this.opening() ?? {};
    return `/employee-timesheets?currentDate=${currentDay}${empId ? `&empId=${empId}` : ''}`;
  });

  /**
   * Counts from the opened day, so -1 gives the day before it. Until something is opened there is
   * no day to count from, and the call does nothing.
   */
  protected move(days: number): void {
    const opening = this.opening();
    if (opening) this.currentDate.set(dayAfter(opening.currentDay, days));
  }
}
