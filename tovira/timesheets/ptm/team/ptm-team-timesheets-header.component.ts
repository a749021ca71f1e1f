/*
 * Keeps the day in the page's query and the day in the store's team filters in step, and draws the
 * app bar and the period toolbar from the store. A move writes to the query only; the effect then
 * finds that it differs from the filters and dispatches it, and the toolbar shows the period that
 * the store selects. Nothing is synchronised until there is a pay cycle, the settings have a
 * current date and the page is shown.
 */
import { Component, effect, inject, input, untracked } from '@angular/core';
import { injectPage, injectQuery } from '@frame/navigation';
import { IonButton } from '@ionic/angular/ion-button';
import { Store, createSelector } from '@ngrx/store';
import {
  getPtmSelectedPayCycle,
  getPtmSelectedPayCycleDateRange,
  getPtmTeamFilters,
  getPtmTeamTimesheetManagerSettingsApprovalList,
  getPtmTimesheetManagerSettings,
  SetPayCycleFilter,
} from '@tovira/time/ptm';
import { PlaSharedModule, dayAfter } from '@tovira/ui';
import { injectFilterDialog } from './filter-dialog';

const selectTeamSize = createSelector(getPtmTeamTimesheetManagerSettingsApprovalList, team => team?.length);

/** The pay cycle and the period of the team's list, and the button for its filters. */
@Component({
  selector: 'ptm-team-timesheets-header',
  imports: [IonButton, PlaSharedModule],
  template: `
    @let payCycle = selectedPayCycle$ | async;
    <pla-app-bar [defaultHref]="defaultHref()" [pageTitle]="'mobile.time.teamTimesheets' | translate">
      @if (payCycle) {
        <p>{{ payCycle.name }}</p>
      }
      @if (teamSummaryCount$ | async) {
        <ion-button slot="end" [attr.aria-label]="'mobile.filter.filters' | translate" (click)="showFilterDialog()">
          <zuv-icon slot="icon-only" name="filter" color="currentColor" />
        </ion-button>
      }
    </pla-app-bar>
    @if (payCycle && (selectedPayCycleDateRange$ | async); as period) {
      <pla-date-range-toolbar
        [dateRange]="period"
        (moveBack)="move(period.start, -1)"
        (moveForward)="move(period.end, 1)" />
    }
  `,
})
export class PtmTeamTimesheetsHeaderComponent {
  private readonly store = inject(Store);

  readonly defaultHref = input('/team');

  protected readonly selectedPayCycle$ = this.store.select(getPtmSelectedPayCycle);
  protected readonly selectedPayCycleDateRange$ = this.store.select(getPtmSelectedPayCycleDateRange);
  /** Counts the whole team: if the filters match nobody, the button to change them must stay. */
  protected readonly teamSummaryCount$ = this.store.select(selectTeamSize);
  protected readonly showFilterDialog = injectFilterDialog();

  private readonly settings = this.store.selectSignal(getPtmTimesheetManagerSettings);
  private readonly filters = this.store.selectSignal(getPtmTeamFilters);
  /** A day of the period that the manager has moved to. */
  private readonly day = injectQuery('payCycleDate');

  constructor() {
    const page = injectPage();
    effect(() => {
      // All three are read before the return below, so the effect runs again when one of them
      // arrives later, such as settings that load after the query is known.
      const [day, { payCycle, currentDate }, usual] = [this.day(), this.filters(), this.settings().value?.currentDate];
      if (!payCycle || !usual || !page.isShown()) return;
      untracked(() => {
        // With a day in the query, the query wins. Without one, filters on the 18th while the
        // settings say the 4th put the 18th into the query; the next run finds both equal and does
        // nothing.
        if (!day && currentDate !== usual) this.day.set(currentDate);
        else if (day && day !== currentDate) this.store.dispatch(SetPayCycleFilter({ payCycle, currentDate: day }));
      });
    });
  }

  /**
   * Lands just outside the period shown: for the 4th to the 17th, back asks for the 3rd and
   * forward for the 18th.
   */
  protected move(from: string, days: number): void {
    this.day.set(dayAfter(from, days));
  }
}
