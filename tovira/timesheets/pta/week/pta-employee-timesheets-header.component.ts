import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import type { ActivatedRoute } from '@angular/router';
import { ZuvBanner } from '@bindings/generated/elements';
import { NavigationDataService } from '@frame/navigation';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import {
  AuthorizePtaWorkSummaries,
  awaitsAttestation,
  canBeAuthorized,
  PtaAttestationState,
  PtaSharedModule,
  PtaTimesheetElement,
  SubmitPtaTimeApprovals,
  workDayOf,
  type PtaEmployeeTimesheet,
} from '@tovira/time/pta';
import {
  FormOpener,
  OptionSelectorService,
  PlaDatePipe,
  PlaSharedModule,
  SelectorMode,
  addDays,
  isoDay,
  type AppBarAction,
} from '@tovira/ui';
import { injectAttestationRequests, type AttestationOutcome } from '../attestation-requests';
import { menuAction, primaryAction } from '../bar-action';
import { PtaMinToHoursPipe } from '../pta-timesheets.pipes';
import { ShownTimesheet, injectTimesheetRights, weekFrom } from '../shown-timesheet';

const lockedAllWeek = ({ workSummaries }: PtaEmployeeTimesheet) => workSummaries.every(({ readOnly }) => readOnly);
/** Only counts attestations that the employee hasn't answered yet. */
const hasTimeAttestation = ({ workSummaries }: PtaEmployeeTimesheet) => workSummaries.some(awaitsAttestation);

/** The employee, their week, and the actions for all of its days. */
@Component({
  selector: 'pta-employee-timesheets-header',
  imports: [PlaSharedModule, PtaSharedModule, ZuvBanner],
  template: `
    @let params = shown.params();
    <pla-app-bar [defaultHref]="shown.isTeamView() ? '/team-timesheets' : '/home'" [actions]="appBarActions()">
      @if (shown.isTeamView()) {
        <pta-employee-avatar aria-hidden="true" size="s" [empName]="params?.empName" />
      }
      <ion-title role="heading" aria-level="1">
        @if (shown.isTeamView()) {
          <pta-employee-full-name [empName]="params?.empName" />
        } @else {
          {{ 'mobile.home.timesheets' | translate }}
        }
      </ion-title>
      @if (shown.isTeamView()) {
        <p>{{ 'mobile.home.timesheets' | translate }}</p>
      }
    </pla-app-bar>
    <pla-date-range-toolbar [dateRange]="params" (moveBack)="moveBy(-7)" (moveForward)="moveBy(7)" />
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
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  private readonly selector = inject(OptionSelectorService);
  private readonly dates = inject(PlaDatePipe);
  private readonly hours = inject(PtaMinToHoursPipe);
  private readonly rights = injectTimesheetRights();
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);
  private readonly send = injectAttestationRequests();

  readonly activatedRoute = input<ActivatedRoute>();

  private readonly submitted = signal(false);
  protected readonly shown = new ShownTimesheet(this.activatedRoute);
  /** Cleared when another week is shown. */
  protected readonly requestResponse = linkedSignal({
    source: this.shown.params,
    computation: (): AttestationOutcome | null => null,
  });

  protected readonly appBarActions = computed(() => {
    const timesheet = this.shown.timesheet();
    if (!timesheet) return [];
    if (!this.shown.isTeamView()) return this.getMySelfAppBarActions(timesheet);
    return this.rights.mayAct(PtaTimesheetElement.authorize) ? this.getAppBarActions(timesheet) : [];
  });

  protected moveBy(days: number): void {
    const params = this.shown.params();
    if (params) this.navigation.replaceQueryParams({ ...params, ...weekFrom(isoDay(addDays(params.startDate, days))) });
  }

  private async approveAll(): Promise<void> {
    const question = {
      header: 'pta.mob_approve_all',
      message: 'pta.timesheets.approve_all_question',
      confirm: 'pta.mob_approve',
    };
    if (await this.dialogs.confirm(question)) await this.postTimeAttest();
  }

  private async postTimeAttest(): Promise<void> {
    const timeApprovals = (this.shown.timesheet()?.workSummaries ?? [])
      .filter(awaitsAttestation)
      .map(({ timeAttestation }) => ({
        id: timeAttestation!.id,
        state: PtaAttestationState.APPROVE,
        comment: timeAttestation!.comment,
      }));
    this.submitted.set(true);
    this.requestResponse.set(null);
    const outcome = await this.send(SubmitPtaTimeApprovals({ attestApprovals: { timeApprovals } }), [
      'pta.timesheet.timesheet_approved',
      'pta.timesheet.timesheet_approve_failed',
    ]);
    this.requestResponse.set(outcome ?? null);
    this.submitted.set(false);
  }

  private getMySelfAppBarActions(timesheet: PtaEmployeeTimesheet): AppBarAction[] {
    const isOpen = !lockedAllWeek(timesheet) && !timesheet.workSummaries.some(({ submitted }) => submitted);
    const maySubmit = isOpen && this.rights.maySee(PtaTimesheetElement.submit);
    const mayApprove =
      hasTimeAttestation(timesheet) && !this.submitted() && this.rights.mayAct(PtaTimesheetElement.attest);
    return [
      ...(maySubmit ? [primaryAction('pta.mob_submit', () => this.submitTimesheet(timesheet))] : []),
      ...(mayApprove ? [menuAction('pta.mob_approve_all', () => this.approveAll())] : []),
    ];
  }

  private getAppBarActions(timesheet: PtaEmployeeTimesheet): AppBarAction[] {
    if (lockedAllWeek(timesheet)) return [];
    return [
      {
        icon: 'checkmark-circle-sharp',
        description: { translationKey: 'pta.timesheets.choose_days' },
        isPrimary: true,
        handler: () => this.chooseDays(timesheet),
      },
      menuAction('pta.mob_authorize_all', () => this.authorizeAllWorkSummaries(true)),
      menuAction('pta.mob_unauthorize_all', () => this.authorizeAllWorkSummaries(false)),
    ];
  }

  private submitTimesheet({ empName, startDate, endDate, workSummaries }: PtaEmployeeTimesheet): void {
    const load = () => import('../forms/pta-comment-forms').then(file => file.PtaTimesheetSubmitCommentComponent);
    void this.forms.open(load, {
      empName,
      dateRange: { start: startDate, end: endDate },
      workSummaryIds: workSummaries.filter(({ daily }) => !daily).map(({ id }) => id),
    });
  }

  private chooseDays({ workSummaries }: PtaEmployeeTimesheet): void {
    this.selector.show({
      mode: SelectorMode.MULTI_SELECT,
      title: { translationKey: 'pta.timesheets.choose_days' },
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
          handler: (ids: number[]) => this.authorize(ids, true),
        },
        {
          label: { translationKey: 'pta.timesheets.unauthorize' },
          handler: (ids: number[]) => this.authorize(ids, false),
        },
      ],
    });
  }

  private authorizeAllWorkSummaries(authorized: boolean): void {
    const days = this.shown.timesheet()?.workSummaries ?? [];
    this.authorize(
      days.filter(canBeAuthorized).map(({ id }) => id),
      authorized,
    );
  }

  private authorize(workSummaryIds: number[], authorized: boolean): void {
    const params = this.shown.params();
    if (params) this.store.dispatch(AuthorizePtaWorkSummaries({ ...params, workSummaryIds, authorized }));
  }
}
