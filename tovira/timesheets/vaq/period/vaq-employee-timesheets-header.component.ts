import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import {
  vaqApiLoadTimesheetChanges,
  vaqApiSetTimesheetStatus,
  vaqApiSubmitTimesheet,
  VaqCompanyRowComponent,
  vaqEmployeeTimesheetsNextDates,
  vaqEmployeeTimesheetsPreviousDates,
} from '@tovira/time/vaq';
import { FormOpener, PlaSharedModule, initialsOf, type AppBarAction } from '@tovira/ui';
import { injectEmployeeName } from '../core/employee-name';
import { injectMayEdit } from '../core/may-edit';
import { STATUS_TEXTS } from '../core/status-texts';
import { VaqHelperService } from '../core/vaq-helper.service';
import * as Select from '../core/vaq-timesheet.selectors';

/**
 * The employee, the period, its status and the actions. Reads the store and not the page's first address, because Ionic
 * reuses the page for the next employee.
 */
@Component({
  selector: 'vaq-employee-timesheets-header',
  imports: [PlaSharedModule, VaqCompanyRowComponent],
  template: `
    <pla-app-bar
      [defaultHref]="isManagerLoggedIn() ? '/team-timesheets' : '/home'"
      [pageTitle]="employeeName() ?? ('mobile.home.timesheets' | translate)"
      [actions]="actions()">
      @if (timesheetEmployee(); as employee) {
        <pla-person-avatar aria-hidden="true" size="s" [employee]="employee" />
      }
    </pla-app-bar>
    @if (!isManagerLoggedIn()) {
      <vaq-company-row product="ta" />
    }
    @if (period(); as period) {
      <pla-date-range-toolbar
        [dateRange]="period"
        [disablePreviousArrow]="dateRangeLoading() || !previous()"
        [disableNextArrow]="dateRangeLoading() || !next()"
        (moveBack)="previousDates()"
        (moveForward)="nextDates()" />
    }
    @if (!errors() && status(); as status) {
      <div class="status">
        <div>
          <span role="status"
            ><pla-status [tone]="statusTexts[status]?.tone ?? 'neutral'">{{
              statusTexts[status]?.key ?? status | translate
            }}</pla-status></span
          >
          @if (offers().reject) {
            <zuv-button emphasis="mid" noMinWidth [disabled]="isBusy()" (zuvMenuTrigger)="openRejectModal()">{{
              'vaq.ta.domain.timesheet.action.reject' | translate
            }}</zuv-button>
          }
          @if (offers().approve) {
            <zuv-button noMinWidth [disabled]="isBusy()" (zuvMenuTrigger)="changeTimesheetStatus('APPROVED')">{{
              'vaq.ta.controls.form.action.approve' | translate
            }}</zuv-button>
          }
          @if (showUnapproveButton()) {
            <zuv-button
              emphasis="mid"
              [disabled]="isBusy()"
              (zuvMenuTrigger)="changeTimesheetStatus('NOT_SUBMITTED')"
              >{{ 'vaq.ta.domain.timesheet.action.unapprove' | translate }}</zuv-button
            >
          }
          @if (offers().submit) {
            <zuv-button [disabled]="isBusy()" (zuvMenuTrigger)="submitTimesheet()">{{
              'vaq.ta.domain.timesheet.action.submit' | translate
            }}</zuv-button>
          }
        </div>
      </div>
    }
  `,
  styles: `
    .status {
      background: var(--zuv_sys_color_surface_light);
    }
    .status div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);
      box-sizing: border-box;
      max-width: var(--pla-column);
      min-height: 3.75rem;
      margin-inline: auto;
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
    }
    .status span {
      flex: 1 0 auto;
    }
  `,
})
export class VaqEmployeeTimesheetsHeaderComponent {
  private readonly store = inject(Store);
  private readonly dialogs = inject(DialogService);
  private readonly vaqHelperService = inject(VaqHelperService);
  private readonly forms = inject(FormOpener);
  private readonly mayEdit = injectMayEdit();
  private readonly mayApprove = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_TIMESHEET_APPROVAL_VIEW'));
  private readonly mayUnapprove = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_TIMESHEET_UNAPPROVE'));
  private readonly employeeId = this.store.selectSignal(Select.selectOpenedEmployeeId);
  private readonly allowed = this.store.selectSignal(Select.selectAllowedActions);
  private readonly unapproveApplies = this.store.selectSignal(Select.selectUnapproveApplies);
  private readonly hasUnapprovePermission = this.store.selectSignal(Select.selectHasUnapprovePermission);
  private readonly configGroup = this.store.selectSignal(Select.selectConfigGroup);
  private readonly durationTimeFormatDisplayOption = this.store.selectSignal(Select.selectDurationOption);

  protected readonly statusTexts = STATUS_TEXTS;
  protected readonly isManagerLoggedIn = this.store.selectSignal(Select.selectIsManager);
  protected readonly employeeName = injectEmployeeName();
  protected readonly timesheetEmployee = computed(() => {
    const [id, initials] = [this.employeeId(), initialsOf(this.employeeName())];
    return id && initials ? { id, initials } : null;
  });
  protected readonly status = this.store.selectSignal(Select.selectStatus);
  protected readonly errors = this.store.selectSignal(Select.selectTimesheetLoadingErrors);
  protected readonly period = this.store.selectSignal(Select.selectPeriod);
  protected readonly previous = this.store.selectSignal(Select.selectVaqEmployeePreviousTimesheetEndDate);
  protected readonly next = this.store.selectSignal(Select.selectVaqEmployeeNextTimesheetStartDate);
  protected readonly dateRangeLoading = this.store.selectSignal(Select.selectDateRangeLoading);
  protected readonly isBusy = this.store.selectSignal(Select.selectIsBusy);

  protected readonly offers = computed(() => {
    const decides = this.isManagerLoggedIn() && this.mayApprove();
    return {
      submit: !this.isManagerLoggedIn() && this.allowed().includes('SUBMIT'),
      approve: decides && this.allowed().includes('APPROVE'),
      reject: decides && this.allowed().includes('REJECT'),
    };
  });
  protected readonly showUnapproveButton = computed(
    () => this.isManagerLoggedIn() && this.unapproveApplies() && this.hasUnapprovePermission() && this.mayUnapprove(),
  );
  protected readonly actions = computed((): AppBarAction[] => {
    if (!this.period()) return [];
    const copy = {
      label: { translationKey: 'vaq.ta.domain.timesheet.action.copyFrom' },
      handler: () => this.displayCopyFromModal(),
    };
    const changes = {
      label: { translationKey: 'vaq.ta.domain.timesheet.action.viewChanges' },
      handler: () => this.displayViewChangesModal(),
    };
    return this.mayEdit() && this.allowed().includes('COPY') ? [copy, changes] : [changes];
  });

  protected readonly submitTimesheet = oneAtATime(async () => {
    const attestation = this.configGroup()?.attestationText;
    const question = {
      header: 'vaq.ta.page.manager.timesheet.confirm.submitPayPeriod',
      message: attestation,
      confirm: 'vaq.ta.page.manager.timesheet.confirm.agree',
    };
    if ((!attestation || (await this.dialogs.confirm(question))) && !this.isBusy())
      this.store.dispatch(vaqApiSubmitTimesheet());
  });

  protected previousDates(): void {
    this.store.dispatch(vaqEmployeeTimesheetsPreviousDates());
  }

  protected nextDates(): void {
    this.store.dispatch(vaqEmployeeTimesheetsNextDates());
  }

  protected changeTimesheetStatus(status: 'APPROVED' | 'NOT_SUBMITTED'): void {
    if (!this.isBusy()) this.store.dispatch(vaqApiSetTimesheetStatus({ status }));
  }

  protected openRejectModal(): void {
    void this.forms.open(() => import('../forms/vaq-period-forms').then(file => file.VaqRejectFormComponent));
  }

  private displayCopyFromModal(): void {
    void this.forms.open(() => import('../forms/vaq-period-forms').then(file => file.VaqCopyFromFormComponent));
  }

  private displayViewChangesModal(): void {
    const period = this.period();
    if (!period) return;
    this.store.dispatch(vaqApiLoadTimesheetChanges({ ...period, isManager: this.isManagerLoggedIn() }));
    this.vaqHelperService.VaqApiLoadAllLaborMetrics();
    void this.forms.open(
      () => import('./vaq-timesheet-changes.component').then(file => file.VaqTimesheetChangesComponent),
      { ...period, durationTimeFormatDisplayOption: this.durationTimeFormatDisplayOption() },
    );
  }
}
