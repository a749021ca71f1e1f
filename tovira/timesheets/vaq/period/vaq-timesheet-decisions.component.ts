/*
 * Draws the buttons at the foot of a pay period and turns a press into a store action. Signals
 * from the store say which decisions apply, and two feature flags narrow that down for managers.
 * Submitting and changing the status follow the same path: read the timesheet and period, build
 * the action with the hours seen, ask in a dialog where needed, then dispatch. Rejecting opens a
 * form instead and dispatches nothing here. While a change is in the store, `sent` tells which
 * button it belongs to and `isBusy` disables the buttons.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TranslatePipe, TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import { selectVaqShownTimesheet, vaqApiSetTimesheetStatus, vaqApiSubmitTimesheet } from '@tovira/time/vaq';
import { DecisionButtonComponent, FooterButtonsComponent, FormOpener, PlaDatePipe, isoDay } from '@tovira/ui';
import { OpenPeriodComponent } from '../../open-period.component';
import { injectIsBusy } from '../core/is-busy';
import { seenHoursOf } from '../core/totals';
import * as Select from '../core/vaq-timesheet.selectors';

/** The foot of a pay period: the employee submits it, their manager approves or rejects it. */
@Component({
  selector: 'vaq-timesheet-decisions',
  imports: [DecisionButtonComponent, FooterButtonsComponent, OpenPeriodComponent, TranslatePipe],
  template: `
    @if (isShown()) {
      <pla-footer-buttons>
        @if (offers().reject) {
          <pla-decision-button emphasis="mid" [disabled]="isBusy()" (decide)="openRejectModal()">{{
            'vaq.ta.domain.timesheet.action.reject' | translate
          }}</pla-decision-button>
        }
        @if (showUnapproveButton()) {
          <pla-decision-button
            emphasis="mid"
            [disabled]="isBusy()"
            [isSent]="sent() === 'NOT_SUBMITTED'"
            (decide)="changeTimesheetStatus('NOT_SUBMITTED')"
            >{{ 'vaq.ta.domain.timesheet.action.unapprove' | translate }}</pla-decision-button
          >
        }
        @if (offers().approve) {
          @if (endsLater()) {
            <timesheet-open-period [end]="endDate()" />
          }
          <pla-decision-button
            [emphasis]="endsLater() ? 'mid' : 'high'"
            [disabled]="isBusy()"
            [isSent]="sent() === 'APPROVED'"
            (decide)="changeTimesheetStatus('APPROVED')"
            >{{ 'vaq.ta.controls.form.action.approve' | translate }}</pla-decision-button
          >
        }
        @if (offers().submit) {
          <pla-decision-button
            [emphasis]="endsLater() ? 'mid' : 'high'"
            [disabled]="isBusy()"
            [isSent]="sent() === 'SUBMITTED'"
            (decide)="submitTimesheet()"
            >{{ 'vaq.ta.domain.timesheet.action.submit' | translate }}</pla-decision-button
          >
        }
      </pla-footer-buttons>
    }
  `,
  styles: ':host { display: contents; }',
})
export class VaqTimesheetDecisionsComponent {
  private readonly store = inject(Store);
  private readonly dialogs = inject(DialogService);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly timesheet = this.store.selectSignal(selectVaqShownTimesheet);
  private readonly period = this.store.selectSignal(Select.selectTimesheet);
  private readonly days = this.store.selectSignal(Select.selectVaqCurrentEmployeeTimesheetAggregateDays);
  /**
   * Undefined as long as the flag has not emitted, which counts as "no": the buttons that depend
   * on it stay hidden until then.
   */
  private readonly mayApprove = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_TIMESHEET_APPROVAL_VIEW'));
  private readonly mayUnapprove = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_TIMESHEET_UNAPPROVE'));
  private readonly allowed = this.store.selectSignal(Select.selectAllowedActions);
  private readonly unapproveApplies = this.store.selectSignal(Select.selectUnapproveApplies);
  private readonly configGroup = this.store.selectSignal(Select.selectConfigGroup);
  private readonly isManagerLoggedIn = this.store.selectSignal(Select.selectIsManager);
  private readonly status = this.store.selectSignal(Select.selectStatus);
  private readonly errors = this.store.selectSignal(Select.selectTimesheetLoadingErrors);

  /**
   * A loading error or a missing status hides the whole footer, so no decision is offered on a
   * timesheet that did not load.
   */
  protected readonly isShown = computed(() => !this.errors() && !!this.status());
  private readonly change = this.store.selectSignal(Select.selectStatusChange);
  /** The status that is being set with one of these buttons. */
  protected readonly sent = computed(() => {
    // Tells the two actions apart by the shape of their payload, not by their type. A submission
    // carries `days`, so it gives 'SUBMITTED'; a payload of `{ timesheet, status: 'APPROVED', seen
    // }` gives 'APPROVED'. Any other payload gives null, and no button is marked as sent.
    const payload = this.change()?.payload;
    if (!payload) return null;
    return 'days' in payload ? 'SUBMITTED' : 'status' in payload ? payload.status : null;
  });
  protected readonly isBusy = injectIsBusy();
  /**
   * Submitting depends only on the allowed actions, while approving and rejecting also need the
   * approval flag. With all three allowed but the flag off, only the submit button remains.
   */
  protected readonly offers = computed(() => {
    const { submit, approve, reject } = this.allowed();
    return { submit, approve: approve && this.mayApprove(), reject: reject && this.mayApprove() };
  });
  /**
   * Needs all three: the user is a manager, the timesheet is in a state to which it applies, and
   * the flag is on. It is separate from `offers` because another flag governs it.
   */
  protected readonly showUnapproveButton = computed(
    () => this.isManagerLoggedIn() && this.unapproveApplies() && this.mayUnapprove(),
  );

  protected readonly endDate = computed(() => this.period()?.endDate ?? '');
  /**
   * Compares the days as strings, which gives the order of the calendar for ISO days. On the 14th,
   * a period that ends on the 15th ends later, but one that ends on the 14th does not. The result
   * lowers the emphasis of the buttons and decides on the warnings below.
   */
  protected readonly endsLater = computed(() => this.endDate() > isoDay());

  /** Always asks, also without a text of the company: only a manager can unlock a submitted timesheet. */
  protected readonly submitTimesheet = oneAtATime(async () => {
    // Both are read before the dialog opens, and without either of them nothing is asked or sent.
    const [timesheet, period] = [this.timesheet(), this.period()];
    if (!timesheet || !period) return;
    // Optional. Without it the dialog has no message, and its button says "submit" instead of
    // "agree".
    const attestation = this.configGroup()?.attestationText;
    const date = this.dates.transform(this.endDate(), 'MMMM d');
    const question = {
      header: 'vaq.ta.page.manager.timesheet.confirm.submitPayPeriod',
      about: this.endsLater()
        ? this.translation.instant('vaq.ta.page.manager.timesheet.confirm.periodEndsLater', { date })
        : undefined,
      message: attestation,
      confirm: attestation ? 'vaq.ta.page.manager.timesheet.confirm.agree' : 'vaq.ta.domain.timesheet.action.submit',
    };
    // What the user confirms is what they see now.
    const submission = vaqApiSubmitTimesheet({ timesheet, days: this.days() ?? [], seen: seenHoursOf(period) });
    // The action was built before this wait, so days or hours that reload while the dialog is open
    // do not slip into it. Declining dispatches nothing.
    if (await this.dialogs.confirm(question)) this.store.dispatch(submission);
  });

  protected async changeTimesheetStatus(status: 'APPROVED' | 'NOT_SUBMITTED'): Promise<void> {
    const [timesheet, period] = [this.timesheet(), this.period()];
    // The disabled buttons already prevent a second change, but this also covers a call that
    // arrives before they are drawn again.
    if (!timesheet || !period || this.isBusy()) return;
    // Built before the dialog for the same reason as a submission: the hours sent along are those
    // on the screen at the press.
    const change = vaqApiSetTimesheetStatus({ timesheet, status, seen: seenHoursOf(period) });
    // Only an approval that cannot be taken back here needs a question: the period is still
    // running and the user may not unapprove. With the unapprove flag on, the same early approval
    // is sent at once, and so is 'NOT_SUBMITTED' in any case.
    const isFinal = status === 'APPROVED' && this.endsLater() && !this.mayUnapprove();
    const question = {
      header: 'vaq.ta.controls.form.action.approve',
      message: 'vaq.ta.page.manager.timesheet.confirm.approveEarly',
      confirm: 'vaq.ta.controls.form.action.approve',
    };
    const date = this.dates.transform(this.endDate(), 'MMMM d');
    // The left side is checked first, so the dialog does not open unless the approval is final.
    if (!isFinal || (await this.dialogs.confirm(question, { date }))) this.store.dispatch(change);
  }

  /**
   * Passes a function, so the import of the form does not start until the opener calls it.
   */
  protected openRejectModal(): void {
    void this.forms.open(() => import('../forms/vaq-period-forms').then(file => file.VaqRejectFormComponent));
  }
}
