/*
 * Shows the staff in up to three tabs, with the counts of the summary as badges and the employees
 * of the current tab below. The summary comes first: the tabs follow from it, the current tab from
 * them, and an effect then requests that tab's first page. Choosing a tab or reloading only
 * changes what this effect watches, so first pages are requested in one place. Further pages are
 * requested by the infinite list. All data is read from the store, which outlives the page.
 */
import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { ZuvBanner, ZuvTab, ZuvTabBar } from '@bindings/generated/elements';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { NoPermissionComponent } from '@tovira/core/root/no-permission.component';
import { PlaSharedModule } from '@tovira/ui';
import { PtaSharedModule } from '../pta';
import type { PtaStaffStatus } from './pta-my-staff-api';
import {
  PtaMyStaffEmployeeContactComponent,
  PtaMyStaffEmployeeLastClockComponent,
  PtaMyStaffEmployeeScheduleComponent,
} from './pta-my-staff-employee.components';
import * as Staff from './pta-my-staff.slice';

/** Today's attendance of a manager's staff. */
@Component({
  selector: 'pta-my-staff-page',
  imports: [
    NoPermissionComponent,
    PlaSharedModule,
    PtaMyStaffEmployeeContactComponent,
    PtaMyStaffEmployeeLastClockComponent,
    PtaMyStaffEmployeeScheduleComponent,
    PtaSharedModule,
    ZuvBanner,
    ZuvTab,
    ZuvTabBar,
  ],
  template: `
    @if (mayOpen() === false) {
      <pla-no-permission />
    } @else {
      <pta-error-detection>
        <ion-header>
          <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.menu.myStaff' | translate" />
          @if (tabs().length) {
            <zuv-tab-bar
              iconPosition="leading"
              align="center"
              [hasDivider]="true"
              [isStretched]="true"
              (zuvTabSelected)="tabSelected($event.detail.identifier)">
              @for (tab of tabs(); track tab.status) {
                <zuv-tab
                  [hasBadge]="true"
                  [identifier]="tab.status"
                  [label]="tab.label | translate"
                  [badgeValue]="'' + tab.count"
                  [badgeColor]="tab.color"
                  [isActive]="tab.status === currentTab()" />
              }
            </zuv-tab-bar>
          }
        </ion-header>
        <ion-content>
          @if (summary().error && !summary().loaded) {
            <pla-content-area>
              <zuv-banner type="important" [inline]="true">{{
                'mobile.common.error.somethingWentWrong' | translate
              }}</zuv-banner>
              <div class="pla-buttons">
                <zuv-button (zuvMenuTrigger)="reload()">{{ 'mobile.common.tryAgain' | translate }}</zuv-button>
              </div>
            </pla-content-area>
          } @else {
            @let canView = summary().value?.canView;
            @let employees = currentTab() ? list().value : [];
            <pla-infinite-list
              lblEmptyToken="pta.my_staff.nobody"
              [wrapInCard]="false"
              [wrapInList]="false"
              [items]="employees"
              [loading]="!summary().loaded || list().loading"
              [error]="currentTab() && list().error"
              [hasMore]="list().next"
              (loadMore)="loadMore()"
              (refreshData)="reload()">
              @for (employee of employees; track employee.name) {
                <div class="pla-surface pla-divided">
                  <pta-my-staff-employee-contact [employee]="employee" />
                  @if (canView?.lastClock !== false) {
                    <pta-my-staff-employee-last-clock [employeeName]="employee.name" />
                  }
                  @if (canView?.schedule !== false) {
                    <pta-my-staff-employee-schedule [employeeName]="employee.name" />
                  }
                </div>
              }
            </pla-infinite-list>
          }
        </ion-content>
      </pta-error-detection>
    }
  `,
  styles: 'zuv-tab-bar { background: var(--zuv_sys_color_surface_light); }',
})
export class PtaMyStaffPage {
  private readonly store = inject(Store);
  private readonly pageSize = injectPageSize();

  /**
   * Undefined until the flag is known. The template compares with `false`, so that the missing
   * permission isn't shown too early.
   */
  protected readonly mayOpen = toSignal(inject(FeatureFlagsService).isOn('PTA_TEAM_STAFF_VIEW'));
  protected readonly summary = keepCurrent(this.store.selectSignal(Staff.selectAttendanceSummary), () => this.reload());
  protected readonly list = this.store.selectSignal(Staff.selectMyStaffList);
  /**
   * Starts with the status of the list in the store, so that a manager who comes back finds the
   * same tab. On a first visit it is null, and `currentTab` falls back to the first tab.
   */
  private readonly chosenTab = signal<string | null | undefined>(this.list().status);
  /**
   * Empty until there is a summary, which also leaves `currentTab` undefined and holds back the
   * request for a list.
   */
  protected readonly tabs = computed(() => {
    const summary = this.summary().value;
    if (!summary) return [];
    const tabs: { status: PtaStaffStatus; label: string; count: number; color: string }[] = [
      {
        status: 'NotClocked',
        label: 'pta.mob_absent',
        count: summary.absent,
        color: summary.absent ? 'important' : 'secondary',
      },
      { status: 'AtWork', label: 'pta.mob_at_work', count: summary.present, color: 'secondary' },
      { status: 'Scheduled', label: 'pta.mob_scheduled', count: summary.scheduled, color: 'parent' },
    ];
    // Only an explicit `false` hides a tab; if `canView` or its entry is missing, the tab is
    // shown.
    return tabs.filter(({ status }) => summary.canView?.[status] !== false);
  });
  /**
   * The choice counts only while its tab is shown. If AtWork was chosen but may no longer be
   * viewed, the first remaining tab takes its place; without tabs this is undefined.
   */
  protected readonly currentTab = computed(
    () => (this.tabs().find(({ status }) => status === this.chosenTab()) ?? this.tabs().at(0))?.status,
  );

  constructor() {
    /** From an earlier visit: a new one loads each time the page opens. */
    const oldSummary = this.summary();
    // Reloads with each new summary too, so that the list matches the badges.
    effect(() => {
      // Both signals are read before the condition, so that a change of either runs the effect
      // again. Coming back to AtWork, it skips the old summary, then the one marked as loading,
      // and dispatches once when the new one has arrived. The comparison is by identity, which
      // works because the reducer makes a new object for each step.
      const [status, summary] = [this.currentTab(), this.summary()];
      // Untracked, so that signals read during the dispatch don't become triggers of this effect.
      if (status && summary !== oldSummary && !summary.loading)
        untracked(() => this.store.dispatch(Staff.LoadMyStaffEmployees({ status, index: 0, max: this.pageSize })));
    });
  }

  /**
   * Requests nothing itself. Choosing the current tab again leaves `currentTab` as it is, so its
   * list isn't loaded anew.
   */
  protected tabSelected(identifier: string | undefined): void {
    this.chosenTab.set(identifier);
  }

  /**
   * Asks only for the summary; the list follows through the effect in the constructor once the
   * summary has arrived.
   */
  protected reload(): void {
    this.store.dispatch(Staff.LoadAttendanceSummary());
  }

  /**
   * Needs no arguments: the effect for this action takes the status and the next page from the
   * list in the store.
   */
  protected loadMore(): void {
    this.store.dispatch(Staff.LoadMoreMyStaffEmployees());
  }
}
