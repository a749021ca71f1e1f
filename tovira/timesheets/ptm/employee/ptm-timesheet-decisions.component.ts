import { Component, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import {
  ApprovePtmTimesheets,
  getPtmIsTeamMemberTimesheet,
  getPtmTimesheetBusy,
  getPtmTimesheetLoad,
  OpenPtmTimesheet,
  PtmTimesheetStatus,
  SubmitPtmTimesheet,
  type PtmTimesheet,
} from '@tovira/time/ptm';
import { FooterButtonsComponent, FormOpener, PlaSharedModule, isoDay } from '@tovira/ui';

const { OPEN, SUBMITTED, APPROVED } = PtmTimesheetStatus;

/** The foot of a pay period: the employee submits it, their manager approves it, either may open it again. */
@Component({
  selector: 'ptm-timesheet-decisions',
  imports: [FooterButtonsComponent, PlaSharedModule],
  template: `
    @if (timesheet(); as timesheet) {
      <pla-footer-buttons>
        @if (allowed().open) {
          <zuv-button expand emphasis="mid" [disabled]="isBusy()" (zuvMenuTrigger)="openTimesheet(timesheet)">
            {{ 'mobile.ptm.timesheet.open' | translate }}
          </zuv-button>
        }
        @if (allowed().submit) {
          <zuv-button
            expand
            [disabled]="isBusy()"
            (zuvMenuTrigger)="timesheet.attestationDetail ? verifyTimesheet() : submitTimesheet(timesheet)">
            {{ 'mobile.time.submit' | translate }}
          </zuv-button>
        }
        @if (allowed().approve) {
          <zuv-button expand [disabled]="isBusy()" (zuvMenuTrigger)="approveTimesheet(timesheet)">
            {{ 'mobile.time.teamTimeOff.approve' | translate }}
          </zuv-button>
        }
      </pla-footer-buttons>
    }
  `,
  styles: ':host { display: contents; }',
})
export class PtmTimesheetDecisionsComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly load = this.store.selectSignal(getPtmTimesheetLoad);
  private readonly isTeamMember = this.store.selectSignal(getPtmIsTeamMemberTimesheet);

  protected readonly timesheet = computed(() => this.load().value);
  protected readonly isBusy = this.store.selectSignal(getPtmTimesheetBusy);
  protected readonly allowed = computed(() => {
    const { statusId, start = '' } = this.timesheet() ?? {};
    const [isManager, hasBegun] = [this.isTeamMember(), start <= isoDay()];
    return {
      submit: !isManager && statusId === OPEN && hasBegun,
      approve: isManager && statusId !== APPROVED && hasBegun,
      open: statusId === SUBMITTED || (isManager && statusId === APPROVED),
    };
  });

  protected verifyTimesheet(): void {
    void this.forms.open(() =>
      import('./ptm-verify-timesheet-form.component').then(file => file.PtmVerifyTimesheetFormComponent),
    );
  }

  protected submitTimesheet({ empId, start }: PtmTimesheet): void {
    if (!this.isBusy()) this.store.dispatch(SubmitPtmTimesheet({ empId, date: start }));
  }

  protected approveTimesheet({ empId, start }: PtmTimesheet): void {
    if (this.isBusy()) return;
    this.store.dispatch(ApprovePtmTimesheets({ timesheets: [{ empId, date: start }], approvalStatusId: APPROVED }));
  }

  protected openTimesheet({ empId, start }: PtmTimesheet): void {
    if (!this.isBusy()) this.store.dispatch(OpenPtmTimesheet({ empId, date: start }));
  }
}
