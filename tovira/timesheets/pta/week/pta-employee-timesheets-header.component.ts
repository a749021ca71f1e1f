/*
 * Draws the bars above an employee's week and lets a manager pick the days to authorize or
 * unauthorize. The week, the team view and the lock come from `ShownTimesheet`, which also sends
 * the choice. The selector hands back only ids, and these are matched with the days of the
 * timesheet again before anything is sent. The outcome of an approval is produced elsewhere and
 * comes in as an input, for the banner.
 */
import { Component, computed, inject, input } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import {
  canBeAuthorized,
  PtaSharedModule,
  PtaTimesheetElement,
  workDayOf,
  type PtaEmployeeTimesheet,
} from '@tovira/time/pta';
import { OptionSelectorService, PlaDatePipe, PlaSharedModule, SelectorMode, type AppBarAction } from '@tovira/ui';
import type { AttestationOutcome } from '../attestation-requests';
import { PtaMinToHoursPipe } from '../pta-timesheets.pipes';
import { ShownTimesheet, injectTimesheetRights } from '../shown-timesheet';

/** Whose timesheet it is, the arrows to the other weeks, and what came of an approval. */
@Component({
  selector: 'pta-employee-timesheets-header',
  imports: [PlaSharedModule, PtaSharedModule, ZuvBanner],
  template: `
    @let params = shown.params();
    <pla-app-bar
      [defaultHref]="shown.isTeamView() ? '/team-timesheets' : '/home'"
      [pageTitle]="'mobile.home.timesheets' | translate"
      [subtitle]="shown.employeeName()"
      [actions]="appBarActions()">
      @if (shown.isTeamView()) {
        <pta-employee-avatar aria-hidden="true" size="s" [empName]="params?.empName" />
      }
    </pla-app-bar>
    <pla-date-range-toolbar [dateRange]="params" (moveBack)="shown.moveBy(-7)" (moveForward)="shown.moveBy(7)" />
    <div role="status">
      @if (requestResponse(); as response) {
        <zuv-banner noMaxWidth wrapping [type]="response.failed ? 'warning' : 'success'">{{
          response.text
        }}</zuv-banner>
      }
    </div>
  `,
})
export class PtaEmployeeTimesheetsHeaderComponent {
  private readonly selector = inject(OptionSelectorService);
  /**
   * The pipes are injected as services, because the selector's labels are built in code and not in
   * a template. Each therefore needs a provider, not just an import.
   */
  private readonly dates = inject(PlaDatePipe);
  private readonly hours = inject(PtaMinToHoursPipe);
  private readonly rights = injectTimesheetRights();

  /** The outcome of an approval. */
  readonly requestResponse = input<AttestationOutcome | null>();

  protected readonly shown = new ShownTimesheet();
  protected readonly appBarActions = computed((): AppBarAction[] => {
    const timesheet = this.shown.timesheet();
    // Choosing days takes three things at once: the team view, a week that isn't locked, and the
    // right to act. An employee who looks at their own week gets no action.
    const mayChooseDays =
      this.shown.isTeamView() && !this.shown.isLocked() && this.rights.mayAct(PtaTimesheetElement.authorize);
    if (!timesheet || !mayChooseDays) return [];
    return [
      {
        icon: 'checkmark-circle-sharp',
        description: { translationKey: 'pta.timesheets.choose_days' },
        isPrimary: true,
        // Holds on to the timesheet for which the action was made; when the timesheet changes, the
        // computed signal makes a new action with the new one.
        handler: () => this.chooseDays(timesheet),
      },
    ];
  });

  private chooseDays({ workSummaries }: PtaEmployeeTimesheet): void {
    // Finds the days by id among those the selector was opened with. They keep the order of the
    // week, not that of the selection: with days 3, 4 and 5, the ids [5, 3] give day 3 and then
    // day 5.
    const authorize = (ids: number[], authorized: boolean) =>
      this.shown.authorize(
        workSummaries.filter(({ id }) => ids.includes(id)),
        authorized,
      );
    // Lists the whole week: days that can't be authorized are read-only instead of missing.
    // Exceptions take precedence in the help text, so a day that is authorized and has exceptions
    // reads 'pta.timesheets.errors_warnings'.
    this.selector.show({
      mode: SelectorMode.MULTI_SELECT,
      title: { translationKey: 'pta.timesheets.choose_days' },
      subtitle: this.shown.employeeName(),
      options: workSummaries.map(day => ({
        value: day.id,
        label: { value: this.dates.transform(workDayOf(day), 'materialDate') },
        subLabel: { value: this.hours.transform(day.wrkMins) },
        helpText: {
          translationKey: day.exceptions
            ? 'pta.timesheets.errors_warnings'
            : day.authorized
              ? 'pta.mob_authorize'
              : 'pta.mob_unauthorized',
        },
        readonly: !canBeAuthorized(day),
      })),
      actions: [
        {
          label: { translationKey: 'pta.timesheets.authorize' },
          isPrimary: true,
          // Both actions work on the same selection and differ only in this flag.
          handler: (ids: number[]) => authorize(ids, true),
        },
        {
          label: { translationKey: 'pta.timesheets.unauthorize' },
          handler: (ids: number[]) => authorize(ids, false),
        },
      ],
    });
  }
}
