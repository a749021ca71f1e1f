/*
 * Lists the timesheets of a team for one pay period, and lets a manager open one or approve the
 * ready ones together. The rows come from the store; from them `ready` is derived, and from that
 * the banner with its count. Approving fixes the hours on the screen, asks, and dispatches an
 * action; the loading that follows happens in effects and comes back through the same signals. A
 * press on a row leads to the employee's own page, and the totals open the charts.
 */
import { Component, computed, inject } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import { makeUniqueId, selectMyEeid } from '@tovira/core/people';
import {
  LoadVaqComponentCompanies,
  selectCurrentTaPersonaId,
  vaqApiApproveTeamTimesheets,
  vaqApiLoadTeams,
  vaqNameOf,
  VaqPersonAvatarComponent,
  type VaqTeamRow,
} from '@tovira/time/vaq';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { VaqIssueIconComponent } from '../core/issue-icon.component';
import { STATUS_TEXTS } from '../core/status-texts';
import { seenHoursOfTeam } from '../core/totals';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';
import * as Select from '../core/vaq-timesheet.selectors';
import { VaqTeamTotalsComponent } from './vaq-team-totals.component';

/** A team's pay period: its totals, and a row for each employee. */
@Component({
  selector: 'vaq-team-timesheets',
  imports: [PlaSharedModule, VaqIssueIconComponent, VaqPersonAvatarComponent, VaqTeamTotalsComponent, ZuvBanner],
  template: `
    <pla-infinite-list
      lblEmptyToken="vaq.ta.page.employee.timesheet.summary.noDataAvailable"
      lblErrorToken="vaq.ta.page.manager.team.error.load"
      [wrapInCard]="false"
      [spinnerWrapInCard]="false"
      [items]="rows()"
      [loading]="loading()"
      [error]="error()"
      (refreshData)="reload()">
      @if (bannerData(); as text) {
        <zuv-banner inline wrapping [type]="bannerType">
          {{ text | translate: { count: ready().length } }}
          <zuv-button slot="right" emphasis="low" (zuvMenuTrigger)="bannerAction()">{{
            bannerActionLabel | translate
          }}</zuv-button>
        </zuv-banner>
      }
      @if (rows().length) {
        <pla-section-heading
          [label]="'vaq.ta.page.employee.timesheet.summary' | translate"
          [actions]="analyticsActions" />
        <!-- Keyboard and screen reader users have the button in the heading. -->
        <vaq-team-totals class="pla-surface" [items]="timesheetSummaries()" (click)="viewAnalytics()" />
        <pla-section-heading [label]="'vaq.ta.page.manager.team.employees' | translate" />
        <div class="pla-surface pla-divided" role="list">
          @for (row of rows(); track row.persona.id) {
            <zuv-list-item *plaInSteps="getEmployeeName(row)" (zuvListItemClicked)="openEmployeeTimesheet(row)">
              <vaq-person-avatar slot="left" aria-hidden="true" [employee]="row.persona.employee" />
              <p class="zuv-line-primary">{{ getEmployeeName(row) }}</p>
              <p class="zuv-line-tertiary">
                {{ getTotalHour(row) }}, {{ statusTexts[row.status]?.key ?? row.status | translate }}
              </p>
              @if (row.exceptionTotal > 0) {
                <vaq-issue-icon slot="right" [error]="false" />
              }
              @if (row.errorTotal > 0) {
                <vaq-issue-icon slot="right" [error]="true" />
              }
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </div>
      }
    </pla-infinite-list>
  `,
  styleUrl: '../core/banners.css',
})
export class VaqTeamTimesheetsComponent {
  private readonly store = inject(Store);
  private readonly nav = inject(NavigationDataService);
  private readonly texts = inject(VaqEntryTextsService);
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);
  /**
   * This and `ownEeid` identify the user's own row, which must stay out of the approval.
   */
  private readonly ownPersonaId = this.store.selectSignal(selectCurrentTaPersonaId);
  private readonly ownEeid = this.store.selectSignal(selectMyEeid);
  private readonly currentTeamTimesheet = this.store.selectSignal(Select.selectTeamTimesheet);
  /**
   * While this is true the rows are emptied, which also empties `ready` and removes the banner, so
   * rows that no longer fit the selection cannot be approved.
   */
  private readonly isOutdated = this.store.selectSignal(Select.selectIsTeamTimesheetOutdated);

  protected readonly statusTexts = STATUS_TEXTS;
  protected readonly loading = this.store.selectSignal(Select.selectTeamLoading);
  protected readonly error = this.store.selectSignal(Select.selectTeamError);
  /** Keeps the rows while the same period reloads, so that managers who come back keep their place. */
  protected readonly rows = computed(() =>
    this.isOutdated() ? [] : (this.currentTeamTimesheet()?.bucketSummary.employeeTimesheetSummaryRows ?? []),
  );
  /**
   * Undefined until a timesheet is there; the totals appear only together with rows.
   */
  protected readonly timesheetSummaries = computed(() => this.currentTeamTimesheet()?.bucketSummary.buckets);
  /** What managers can approve together: submitted timesheets without errors or exceptions, but not their own. */
  protected readonly ready = computed(() =>
    this.rows().filter(row => !this.isOwn(row) && row.status === 'SUBMITTED' && !row.errorTotal && !row.exceptionTotal),
  );
  /**
   * The template shows the banner only for a text, so null hides it, for example when the only
   * submitted row has an exception.
   */
  protected readonly bannerData = computed(() =>
    this.ready().length ? 'vaq.ta.page.manager.team.readyToApprove' : null,
  );
  protected readonly bannerType = 'info';
  protected readonly bannerActionLabel = 'vaq.ta.controls.form.action.approve';
  protected readonly analyticsActions = [
    {
      label: { translationKey: 'vaq.ta.page.employee.timesheet.analytics' },
      isPrimary: true,
      // An arrow function, so that `this` is still the component when the heading calls it.
      handler: () => this.viewAnalytics(),
    },
  ];

  /**
   * Requests no timesheet itself: once the teams have arrived, the effects choose a team and load
   * its timesheet. Starting from the teams also recovers from an error that occurred before any
   * team was known.
   */
  protected reload(): void {
    this.store.dispatch(LoadVaqComponentCompanies({ sourceProduct: 'ta' }));
    this.store.dispatch(vaqApiLoadTeams());
  }

  protected getEmployeeName({ persona }: VaqTeamRow): string {
    return vaqNameOf(persona.employee);
  }

  protected getTotalHour({ totalMinutes }: VaqTeamRow): string {
    return this.texts.duration(totalMinutes);
  }

  /**
   * The charts are imported when the opener calls this function, so the list does not need their
   * code to start.
   */
  protected viewAnalytics(): void {
    void this.forms.open(() =>
      import('../period/vaq-timesheet-analytics').then(file => file.VaqTimesheetChartsComponent),
    );
  }

  protected openEmployeeTimesheet({ persona }: VaqTeamRow): void {
    // The employee may be missing from a row, and the next page needs both ids, so a press on such
    // a row does nothing.
    const { eeId, coId, preferredFirstName, firstName, lastName } = persona.employee ?? {};
    if (!eeId || !coId) return;
    // Rows exist only if there is a timesheet, so a press on one implies that it is set.
    const { startDate, endDate, bucketSummary } = this.currentTeamTimesheet()!;
    // Looks for a second row of the same person in the same company. If personas 11 and 12 share
    // an `eeId` and a `coId`, the employee id alone would not tell which job is meant, so
    // `personaId` goes along. The same `eeId` in another company is no match.
    const hasOtherJob = bucketSummary.employeeTimesheetSummaryRows.some(
      ({ persona: { id, employee } }) => id !== persona.id && employee?.eeId === eeId && employee.coId === coId,
    );
    // The dates open the same period for the employee. An empty preferred name falls back to the
    // first name, which `??` would not do.
    this.nav.forward('EmployeeTimesheetsPage', {
      queryParams: {
        plaEmployeeId: makeUniqueId(eeId, coId),
        ...(hasOtherJob && { personaId: persona.id }),
        firstName: preferredFirstName || firstName,
        lastName,
        startDate,
        endDate,
      },
    });
  }

  /** Approves the timesheets that are `ready`. */
  protected async bannerAction(): Promise<void> {
    // Read before the dialog opens, together with `seen`. A reload during the question could bring
    // another period or other rows, and the approval must cover what the manager was looking at.
    const { startDate } = this.currentTeamTimesheet()!;
    // Its keys are the ids of the personas to approve, and its values the hours against which the
    // effect checks the server's. The question takes its count from it too, so the number
    // confirmed is the number sent.
    const seen = seenHoursOfTeam(this.ready());
    const question = { header: 'vaq.ta.page.manager.team.confirmApproval', confirm: this.bannerActionLabel };
    // Declining leaves the store unchanged. Otherwise the write and the reload after it are up to
    // the effects.
    if (await this.dialogs.confirm(question, { count: Object.keys(seen).length }))
      this.store.dispatch(vaqApiApproveTeamTimesheets({ startDate, seen }));
  }

  /** Their persona may still be loading, and they may have several jobs. The server may leave out the `eeId`. */
  private isOwn({ persona }: VaqTeamRow): boolean {
    // One match is enough: the persona covers a row without an `eeId`, and the `eeId` covers the
    // user's other jobs and the time before the persona is known. If both `eeId`s are undefined
    // they match as well, which keeps the row out of the joint approval.
    return persona.id === this.ownPersonaId() || persona.employee?.eeId === this.ownEeid();
  }
}
