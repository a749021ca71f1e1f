/*
 * Offers the decisions on a pay period that its status and the user's role allow, and dispatches
 * them as actions. The store's timesheet, its status and its dates determine the buttons, while
 * the pending write shows which decision is under way. A submission goes one of two ways: through
 * the attestation form if the timesheet has attestation details, otherwise straight from here.
 * Submissions and approvals carry the figures that were on the page, so that they can be compared
 * with the latest ones.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import { injectRememberTitle } from '@tovira/core/state/write-queue';
import {
  ApprovePtmTimesheets,
  getPtmIsTeamMemberTimesheet,
  getPtmPendingWrite,
  getPtmTimesheetBusy,
  getPtmTimesheetLoad,
  OpenPtmTimesheet,
  PtmTimesheetStatus,
  SubmitPtmTimesheet,
  type PtmTimesheet,
} from '@tovira/time/ptm';
import { DecisionButtonComponent, FooterButtonsComponent, FormOpener, PlaDatePipe, isoDay } from '@tovira/ui';
import { OpenPeriodComponent } from '../../open-period.component';
import { injectPtmTimesheetTitle } from '../wanted-timesheet';
import { seenHoursOf, seenPayOf } from './timesheet-totals';

const { OPEN, SUBMITTED, APPROVED } = PtmTimesheetStatus;

/**
 * Keyed by action type. Other pending writes, such as a saved entry, find nothing here, so that no
 * button is marked as sent.
 */
const DECISIONS: Record<string, 'open' | 'submit' | 'approve' | undefined> = {
  [OpenPtmTimesheet.type]: 'open',
  [SubmitPtmTimesheet.type]: 'submit',
  [ApprovePtmTimesheets.type]: 'approve',
};

/** The foot of a pay period: the employee submits it, their manager approves it, either may open it again. */
@Component({
  selector: 'ptm-timesheet-decisions',
  imports: [DecisionButtonComponent, FooterButtonsComponent, OpenPeriodComponent, TranslatePipe],
  template: `
    @if (timesheet(); as timesheet) {
      <pla-footer-buttons>
        @if (allowed().open) {
          <pla-decision-button
            emphasis="mid"
            [disabled]="isBusy()"
            [isSent]="sent() === 'open'"
            (decide)="openTimesheet(timesheet)"
            >{{ 'mobile.ptm.timesheet.open' | translate }}</pla-decision-button
          >
        }
        @if (allowed().submit) {
          <pla-decision-button
            [emphasis]="endsLater() ? 'mid' : 'high'"
            [disabled]="isBusy()"
            [isSent]="sent() === 'submit'"
            (decide)="timesheet.attestationDetail ? verifyTimesheet() : submitTimesheet(timesheet)"
            >{{ 'mobile.time.submit' | translate }}</pla-decision-button
          >
        }
        @if (allowed().approve) {
          @if (endsLater()) {
            <timesheet-open-period [end]="timesheet.end" />
          }
          <pla-decision-button
            [emphasis]="endsLater() ? 'mid' : 'high'"
            [disabled]="isBusy()"
            [isSent]="sent() === 'approve'"
            (decide)="approveTimesheet(timesheet)"
            >{{ 'mobile.time.teamTimeOff.approve' | translate }}</pla-decision-button
          >
        }
      </pla-footer-buttons>
    }
  `,
  styles: ':host { display: contents; }',
})
export class PtmTimesheetDecisionsComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);
  private readonly dates = inject(PlaDatePipe);
  private readonly title = injectPtmTimesheetTitle();
  private readonly rememberTitle = injectRememberTitle();
  private readonly load = this.store.selectSignal(getPtmTimesheetLoad);
  private readonly isTeamMember = this.store.selectSignal(getPtmIsTeamMemberTimesheet);

  /**
   * While this has no value, the template shows no buttons at all.
   */
  protected readonly timesheet = computed(() => this.load().value);
  protected readonly isBusy = this.store.selectSignal(getPtmTimesheetBusy);
  private readonly pendingWrite = this.store.selectSignal(getPtmPendingWrite);
  /** The decision that is being sent. */
  protected readonly sent = computed(() => DECISIONS[this.pendingWrite()?.type ?? '']);
  /**
   * A submitted timesheet gives its manager both approve and open, but its employee only open.
   * Once it is approved, the manager can still open it and the employee has no button left.
   */
  protected readonly allowed = computed(() => {
    // Without a timesheet, start is '' and sorts before any day, so approve would come out true
    // for a manager. The template therefore reads these flags only inside its check for a
    // timesheet.
    const { statusId, start = '' } = this.timesheet() ?? {};
    // ISO days sort as text in the order of time. A period that begins today has begun.
    const [isManager, hasBegun] = [this.isTeamMember(), start <= isoDay()];
    return {
      submit: !isManager && statusId === OPEN && hasBegun,
      approve: isManager && statusId !== APPROVED && hasBegun,
      open: statusId === SUBMITTED || (isManager && statusId === APPROVED),
    };
  });

  /**
   * False on the last day of the period itself, and also without a timesheet. It lowers the
   * emphasis of submit and approve and decides whether a submission is confirmed first.
   */
  protected readonly endsLater = computed(() => (this.timesheet()?.end ?? '') > isoDay());

  /**
   * Opens the form without viewOnly, which keeps its default of false, so the employee can answer
   * and submit there.
   */
  protected verifyTimesheet(): void {
    void this.forms.open(() =>
      import('./ptm-verify-timesheet-form.component').then(file => file.PtmVerifyTimesheetFormComponent),
    );
  }

  protected async submitTimesheet(timesheet: PtmTimesheet): Promise<void> {
    // Repeats the button's own condition, because the button is disabled only at the next
    // rendering and a second tap can come before that.
    if (this.isBusy()) return;
    const { empId, start } = timesheet;
    // Built from the timesheet that the button was pressed on. If the store gets newer hours while
    // the question is open, seen still holds those that the employee saw.
    const submission = SubmitPtmTimesheet({ empId, date: start, seen: seenHoursOf(timesheet) });
    const question = {
      header: 'mobile.time.submit',
      message: 'mobile.ptm.timesheets.periodEndsLater',
      confirm: 'mobile.time.submit',
    };
    const date = this.dates.transform(timesheet.end, 'MMMM d');
    // The order matters: for a period that ends today or earlier the first condition is enough and
    // no dialog opens. If the user declines, nothing is dispatched.
    if (!this.endsLater() || (await this.dialogs.confirm(question, { date }))) this.store.dispatch(submission);
  }

  /**
   * Asks no question for a period that ends later. The template shows timesheet-open-period above
   * the button instead.
   */
  protected approveTimesheet(timesheet: PtmTimesheet): void {
    if (this.isBusy()) return;
    const { empId, start: date } = timesheet;
    // The action takes a list of timesheets, so the figures are keyed by employee. They include
    // the allowances, which a submission leaves out.
    const approval = ApprovePtmTimesheets({
      timesheets: [{ empId, date }],
      approvalStatusId: APPROVED,
      seen: { [empId]: seenPayOf(timesheet) },
    });
    // The write queue of PtmEmployeeTimesheetEffects gets the title for submitting and opening but
    // doesn't take approvals, so this action brings its own in headerOf.
    this.store.dispatch({ ...approval, headerOf: this.rememberTitle(this.title) });
  }

  protected openTimesheet({ empId, start }: PtmTimesheet): void {
    if (!this.isBusy()) this.store.dispatch(OpenPtmTimesheet({ empId, date: start }));
  }
}
