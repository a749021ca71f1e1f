/*
 * Offers the buttons below a week and carries out their decisions. `offers` chooses the buttons
 * from the view, the lock, the rights and the days, and `isBusy` disables them together while
 * something is being sent. An approval asks first, waits for its answer and leaves the result in
 * `requestResponse`, which can be read from outside. Submitting opens a form, and an authorization
 * goes through `ShownTimesheet`, with its progress read from the store's pending writes.
 */
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { Store } from '@ngrx/store';
import { dangerToast } from '@tovira/time';
import {
  awaitsAttestation,
  canBeAuthorized,
  hasEntries,
  PtaAttestationState,
  PtaTimesheetElement,
  ptaTimesheetId,
  selectPtaEmployeeTimesheets,
  SubmitPtaTimeApprovals,
  workDayOf,
  type PtaEmployeeTimesheet,
} from '@tovira/time/pta';
import { DecisionButtonComponent, FooterButtonsComponent, FormOpener, isoDay } from '@tovira/ui';
import { injectAttestationRequests, type AttestationOutcome } from '../attestation-requests';
import { injectTimesheetRights, isAuthorization, ShownTimesheet } from '../shown-timesheet';

/** The foot of a week: the employee approves and submits it, their manager authorizes it. */
@Component({
  selector: 'pta-timesheet-decisions',
  imports: [DecisionButtonComponent, FooterButtonsComponent, TranslatePipe],
  template: `
    @if (shown.timesheet(); as timesheet) {
      <pla-footer-buttons>
        @if (offers().approve) {
          <pla-decision-button
            emphasis="mid"
            [disabled]="isBusy()"
            [isSent]="isApproving()"
            (decide)="approveOwnWeek()"
            >{{ 'pta.mob_approve_all' | translate }}</pla-decision-button
          >
        }
        @if (offers().submit) {
          <pla-decision-button [disabled]="isBusy()" (decide)="submitTimesheet()">{{
            'pta.mob_submit' | translate
          }}</pla-decision-button>
        }
        @if (offers().authorize) {
          @for (authorized of [false, true]; track authorized) {
            <pla-decision-button
              [emphasis]="authorized ? 'high' : 'mid'"
              [disabled]="isBusy()"
              [isSent]="authorizing()?.authorized === authorized"
              (decide)="authorizeAll(timesheet, authorized)"
              >{{ (authorized ? 'pta.mob_authorize_all' : 'pta.mob_unauthorize_all') | translate }}</pla-decision-button
            >
          }
        }
      </pla-footer-buttons>
    }
  `,
  styles: ':host { display: contents; }',
})
export class PtaTimesheetDecisionsComponent {
  private readonly dialogs = inject(DialogService);
  private readonly forms = inject(FormOpener);
  private readonly rights = injectTimesheetRights();
  private readonly store = inject(Store);
  private readonly timesheets = this.store.selectSignal(selectPtaEmployeeTimesheets);

  /**
   * Set by hand around the request in `approveOwnWeek`. Authorizations need no such flag, as the
   * store lists them while they are pending.
   */
  protected readonly isApproving = signal(false);
  protected readonly shown = new ShownTimesheet();
  /**
   * Has to stay below `shown`, because field initialisers run in order. It receives the signal
   * itself, not the week of this moment.
   */
  private readonly send = injectAttestationRequests(this.shown.params);
  /** The outcome of an approval. Cleared when another week is shown. */
  readonly requestResponse = linkedSignal({
    source: this.shown.params,
    // Ignores the week and just returns null: a change of the source is what makes it run. Until
    // then, a value set by `approveOwnWeek` stays.
    computation: (): AttestationOutcome | null => null,
  });

  protected readonly isBusy = computed(() => this.isApproving() || this.shown.isBusy());
  /** The authorization of this week that is being sent. */
  protected readonly authorizing = computed(() => {
    // Pending writes may belong to another employee or week, so the ids are compared. If the one
    // found has `authorized: false`, only the button for unauthorizing shows as sent; if none is
    // found, neither does.
    const params = this.shown.params();
    return this.timesheets()
      .pendingWrites.filter(isAuthorization)
      .map(({ payload }) => payload)
      .find(payload => params && ptaTimesheetId(payload) === ptaTimesheetId(params));
  });
  /**
   * The view separates the roles: a manager can get only `authorize`, an employee only the other
   * two. Approving depends on days that await it and not on the lock.
   */
  protected readonly offers = computed(() => {
    const days = this.shown.timesheet()?.workSummaries ?? [];
    const [isManager, isOpen] = [this.shown.isTeamView(), !this.shown.isLocked()];
    return {
      approve: !isManager && days.some(awaitsAttestation) && this.rights.mayAct(PtaTimesheetElement.attest),
      // Whoever may see "Submit" may use it, unlike the other buttons. The server has the last word.
      submit: !isManager && isOpen && this.rights.maySee(PtaTimesheetElement.submit),
      authorize: isManager && isOpen && this.rights.mayAct(PtaTimesheetElement.authorize),
    };
  });

  /**
   * `isApproving` becomes true only after the confirmation, so it doesn't cover the time in which
   * the question is open. `oneAtATime` wraps the whole run, question included.
   */
  protected readonly approveOwnWeek = oneAtATime(async () => {
    const question = {
      header: 'pta.mob_approve_all',
      message: 'pta.timesheets.approve_all_question',
      confirm: 'pta.mob_approve_all',
    };
    const days = this.shown.timesheet()?.workSummaries.filter(awaitsAttestation) ?? [];
    // An approval refers to the id of the attestation, not of the day, and carries the existing
    // comment along. The `!` relies on `awaitsAttestation` letting through only days that have an
    // attestation.
    const timeApprovals = days.map(({ timeAttestation }) => ({
      id: timeAttestation!.id,
      state: PtaAttestationState.APPROVE,
      comment: timeAttestation!.comment ?? null,
    }));
    // Prepared before the question, so that the days and `seen` are those from the moment of the
    // tap.
    const write = SubmitPtaTimeApprovals({ attestApprovals: { timeApprovals }, seen: this.shown.seen(days) });
    if (!(await this.dialogs.confirm(question))) return;
    // Comes after the confirmation, so that a cancelled question leaves the buttons and the
    // earlier outcome as they were.
    this.isApproving.set(true);
    this.requestResponse.set(null);
    const outcome = await this.send(write, [
      'pta.timesheet.timesheet_approved',
      'pta.timesheet.timesheet_approve_failed',
    ]);
    // Without an outcome this becomes null, the same as before any approval.
    this.requestResponse.set(outcome ?? null);
    this.isApproving.set(false);
  });

  protected submitTimesheet(): void {
    const load = () => import('../forms/pta-comment-forms').then(file => file.PtaTimesheetSubmitCommentComponent);
    // The `!` relies on the template, which draws the button only while there is a timesheet.
    void this.forms.open(load, { week: this.shown.params()! });
  }

  /**
   * Picks the days in two steps: first those that make sense to authorize, then those that can be.
   * If `isoDay()` is 2031-03-05, authorizing keeps an empty 4 March but drops an empty 5 or 6
   * March; with entries, those two stay. Unauthorizing keeps all days in the first step.
   */
  protected authorizeAll({ workSummaries }: PtaEmployeeTimesheet, authorized: boolean): void {
    if (this.isBusy()) return;
    // Once authorized, a day is locked, and the employee couldn't enter their time any more.
    const days = workSummaries.filter(day => !authorized || workDayOf(day) < isoDay() || hasEntries(day));
    const ready = days.filter(canBeAuthorized);
    // Tells `authorize` that there are days with exceptions among those considered. Read-only days
    // don't count towards this.
    const leavesOut = days.some(({ readOnly, exceptions }) => !readOnly && exceptions?.length);
    // The server would accept an empty list, and the manager would read "Time authorized".
    if (ready.length) this.shown.authorize(ready, authorized, leavesOut);
    else {
      // Days that remain here were all refused by `canBeAuthorized`, so the message asks for
      // corrections. No days at all means that the first step dropped them, as with a future week
      // without entries.
      const reason = days.length ? 'pta.timesheets.correct_days_first' : 'pta.timesheets.nothing_to_authorize';
      this.store.dispatch(dangerToast(null, reason));
    }
  }
}
