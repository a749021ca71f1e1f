/*
 * Shows one employee's work day and starts whatever can be done with it: adding entries, setting
 * an absence, commenting, and approving, rejecting, resolving, replying or authorizing. Signals
 * derived from the day and the user's rights decide which actions appear and which are busy.
 * Adding first waits for pending changes through openForDay, whereas an attestation step captures
 * the day at once and sends what the user saw. Clicks on an entry lead to its own page, with a
 * query that identifies the day and the entry.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { DialogService } from '@frame/ui/dialog.service';
import { PageLoads } from '@tovira/time';
import {
  absenceOf,
  canBeAuthorized,
  COMMENT_MAX_LENGTH,
  PTA_REJECT_COMMENT_MAX_LENGTH,
  PtaCommonModule,
  ptaFieldElement,
  PtaSharedModule,
  PtaTimesheetElement,
  selectPtaEmployeeTimesheets,
  SendPtaAttestReply,
  SetPtaAbsent,
  SubmitPtaTimeApprovals,
  type PtaClockEntry,
  type PtaDetail,
  type PtaDetailType,
  type PtaElapsedTime,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import {
  DecisionButtonComponent,
  FooterButtonsComponent,
  OptionSelectorService,
  PlaSharedModule,
  type AppBarAction,
} from '@tovira/ui';
import { injectAttestationRequests } from '../attestation-requests';
import { primaryAction } from '../bar-action';
import { clockKey, primaryElapsedTimeOf } from '../day-changes.service';
import { injectLookupChooser } from '../forms/lookup-chooser';
import { PtaClockFormComponent } from '../forms/pta-clock-form.component';
import { PtaWorkSummaryCommentsComponent } from '../forms/pta-comment-forms';
import { PtaElapsedTimeFormComponent } from '../forms/pta-elapsed-time-form.component';
import { PtaLtaDetailFormComponent } from '../forms/pta-lta-detail-form.component';
import { PtaTimesheetDetailFormPage } from '../forms/pta-timesheet-detail-form.page';
import { PtaTimesheetsMinutesPipe, PtaTimesheetsRatePipe } from '../pta-timesheets.pipes';
import { isAuthorization } from '../shown-timesheet';
import { attestationSteps, authorizeLabelOf, type AttestationKind } from './day-status';
import { PtaDayStatusComponent } from './pta-day-status.component';
import { WorkDayPage } from './work-day-page';

const permissionKeys = PtaTimesheetElement;

/**
 * The texts of one attestation step. The presence of a comment decides how it runs: with one a
 * form opens, without one a plain confirmation is enough.
 */
interface Step {
  label: string;
  question: string;
  outcomes: [success: string, failure: string];
  /** For a step that needs a comment. */
  comment?: { label: string; maxLength: number };
}

/**
 * Typed by the kind of step, so a new kind doesn't compile until it has its texts here.
 */
const STEPS: Record<AttestationKind, Step> = {
  APPROVE: {
    label: 'pta.mob_approve',
    question: 'pta.timesheets.approve_question',
    outcomes: ['pta.timesheets.approved', 'pta.timesheets.approve_failed'],
  },
  REJECT: {
    label: 'pta.mob_reject',
    question: 'pta.timesheets.reject_question',
    outcomes: ['pta.timesheets.rejected', 'pta.timesheets.reject_failed'],
    comment: { label: 'pta.mob_comment', maxLength: PTA_REJECT_COMMENT_MAX_LENGTH },
  },
  RESOLVED: {
    label: 'pta.timesheets.resolve',
    question: 'pta.timesheets.resolve_question',
    outcomes: ['pta.timesheets.resolved', 'pta.timesheets.resolve_failed'],
  },
  REPLY: {
    label: 'pta.mob_reply',
    question: 'pta.timesheets.reply_question',
    outcomes: ['pta.timesheets.replied', 'pta.timesheets.reply_failed'],
    comment: { label: 'pta.timesheets.message', maxLength: COMMENT_MAX_LENGTH },
  },
};

/** One employee's work day: its status, its entries, and the steps of its attestation. */
@Component({
  selector: 'pta-timesheet-day-page',
  imports: [
    DecisionButtonComponent,
    FooterButtonsComponent,
    PlaSharedModule,
    PtaCommonModule,
    PtaDayStatusComponent,
    PtaSharedModule,
    PtaTimesheetsMinutesPipe,
    PtaTimesheetsRatePipe,
    ZuvBanner,
  ],
  providers: [PageLoads],
  templateUrl: './pta-timesheet-day.page.html',
})
export class PtaTimesheetDayPage extends WorkDayPage {
  private readonly selector = inject(OptionSelectorService);
  private readonly chooser = injectLookupChooser();
  /**
   * Gets a function rather than an id, because the day hasn't necessarily loaded when the page is
   * created.
   */
  private readonly send = injectAttestationRequests(() => this.workSummary()?.id);
  private readonly dialogs = inject(DialogService);
  /**
   * Only steps without a comment set this. It holds the label, which is what the decisions are
   * told apart by.
   */
  private readonly sentStep = signal<string | null>(null);
  private readonly timesheets = this.store.selectSignal(selectPtaEmployeeTimesheets);

  protected readonly absenceOf = absenceOf;
  protected readonly maySeePremiumRate = computed(() => this.rights.maySee(ptaFieldElement('Premiums', 'rate')));
  protected readonly mayChangeLta = computed(() => this.mayChange(permissionKeys.lta));
  /**
   * Without the right to change it, an existing comment can still be opened for reading.
   */
  protected readonly isCommentClickable = computed(
    () => this.mayChange(permissionKeys.comments) || !!this.workSummary()?.comments,
  );

  protected readonly decisions = computed(() => {
    const day = this.workSummary();
    return day ? this.getAppBarActions(day) : [];
  });
  /** The label of the decision that is being sent. */
  protected readonly sent = computed(() => {
    const day = this.workSummary();
    const isAuthorizing = this.timesheets().pendingWrites.some(
      write => isAuthorization(write) && !!day && write.payload.workSummaryIds.includes(day.id),
    );
    return this.sentStep() ?? (day && isAuthorizing ? authorizeLabelOf(day) : null);
  });

  /**
   * Each list holds the buttons of one section and is empty where adding isn't possible.
   */
  protected readonly addActions = computed(() => {
    // Work details and premiums can be added only to a day with daily data; clocks and elapsed
    // times don't depend on it.
    const isDaily = !!this.workSummary()?.daily;
    // Returns a list of one button or none, so that results can be spread together. The name is
    // both the accessible label and the key for the busy state. It must differ between buttons:
    // three of them share the label "pta.mob_add" and would otherwise all look busy at once.
    const add = (
      isOffered: boolean,
      element: string,
      label: string,
      name: string,
      open: (day: PtaWorkSummary) => unknown,
    ) =>
      isOffered && this.mayChange(element)
        ? [
            {
              ...primaryAction(label, () => this.openForDay(open, name)),
              accessibleLabel: { translationKey: name },
              isBusy: this.waitingAction() === name,
            },
          ]
        : [];
    return {
      clocks: add(true, permissionKeys.clocksAdd, 'pta.mob_add', 'pta.mob_add_clock', day => this.addClock(day)),
      elapsedTimes: add(true, permissionKeys.elapsedTimesAdd, 'pta.mob_add', 'pta.mob_add_elapsed_times', day =>
        this.addElapsedTime(day),
      ),
      workDetails: [
        ...add(isDaily, permissionKeys.ltaDetailsAdd, 'pta.timesheets.add_lta', 'pta.timesheets.add_lta', day =>
          this.addLtaDetail(day),
        ),
        ...add(isDaily, permissionKeys.workDetailsAdd, 'pta.timesheets.add_work', 'pta.timesheets.add_work', day =>
          this.addDetail('WorkDetails', day),
        ),
      ],
      premiums: add(isDaily, permissionKeys.workPremiumsAdd, 'pta.mob_add', 'pta.mob_add_premiums', day =>
        this.addDetail('Premiums', day),
      ),
    };
  });

  protected clickedComment(workSummary: PtaWorkSummary): void {
    if (!this.isCommentClickable()) return;
    // Decided at the click, so the form keeps this mode even if the day becomes read-only while it
    // is open.
    const readOnly = !this.mayChange(permissionKeys.comments);
    void this.forms.open(
      async () => PtaWorkSummaryCommentsComponent,
      () => ({ workSummary: this.workSummary() ?? workSummary, readOnly }),
    );
  }

  protected clickedLta(workSummary: PtaWorkSummary): void {
    // The option "None" is offered only if there is an absence to remove.
    const selected = absenceOf(workSummary)?.name;
    const choice = this.chooser({
      entryType: 'AbsentLta',
      entryField: 'TimeCode',
      workSummary,
      selected,
      extra: selected ? { value: '', label: { translationKey: 'pellora.None' } } : undefined,
      // The option "None" has an empty value, which is sent as null; a chosen code is sent by its
      // name.
      onChoice: code =>
        this.store.dispatch(SetPtaAbsent({ workSummaryId: workSummary.id, timecodeName: code || null })),
    });
    this.selector.show(choice);
  }

  /**
   * Clocks have no id, so the key made of their contents goes into the query, where the clock page
   * compares it with the same function.
   */
  protected gotoClock(clock: PtaClockEntry): void {
    this.navigation.forward('PtaClockDetailPage', this.queryWith({ clock: clockKey(clock) }));
  }

  protected gotoElapsedTime({ ovrId }: PtaElapsedTime): void {
    this.navigation.forward('PtaElapsedTimePage', this.queryWith({ ovrId }));
  }

  /**
   * Sends the position only for an entry without an id, just as the detail page looks it up: an id
   * of 57 gives id=57, no id at position 2 gives index=2. The index must therefore be the position
   * in the day's full list.
   */
  protected gotoDetail(entryType: 'WorkDetails' | 'Premiums', { id }: PtaDetail, index: number): void {
    this.navigation.forward('PtaWorkDetailPage', this.queryWith({ entryType, ...(id == null ? { index } : { id }) }));
  }

  /**
   * Runs one attestation step from question to result. The day and its attestation are read once
   * at the start, so an update during the dialog or form doesn't change what is answered.
   */
  private async takeStep(kind: AttestationKind): Promise<void> {
    const day = this.workSummary();
    const attestation = day?.timeAttestation;
    if (!attestation) return;
    const { label, question, outcomes, comment } = STEPS[kind];
    // The figures are taken before the user is asked, so an approval carries those that were on
    // the page. A rejection goes without them.
    const seen = kind === 'REJECT' ? undefined : this.seen(day);
    // A reply is sent as a message about the attestation; the other kinds are sent as its new
    // state, with the message as comment.
    const answer = async (message: string) => {
      const outcome = await this.send(
        kind === 'REPLY'
          ? SendPtaAttestReply({ sendWorkmailDto: { attestationId: attestation.id, message } })
          : SubmitPtaTimeApprovals({
              attestApprovals: { timeApprovals: [{ id: attestation.id, state: kind, comment: message }] },
              seen,
            }),
        outcomes,
      );
      // A form shows a failure itself.
      if (outcome && !(comment && outcome.failed)) this.store.dispatch(outcome.toast);
      // The comment form needs the outcome, since it shows a failure in place of the toast.
      return outcome;
    };
    if (comment) {
      const load = () => import('../forms/pta-comment-forms').then(file => file.PtaAttestationCommentComponent);
      await this.forms.open(load, {
        label,
        question,
        commentLabel: comment.label,
        maxLength: comment.maxLength,
        answer,
      });
    } else if (await this.dialogs.confirm({ header: label, message: question, confirm: label })) {
      // Marks the decision as being sent only after the confirmation, so cancelling leaves no
      // trace.
      this.sentStep.set(label);
      // Resolving sends the attestation's present comment along again, and approving sends an
      // empty one.
      await answer(kind === 'RESOLVED' ? (attestation.comment ?? '') : '');
      // The mark stays until the day has settled, not just until the request has been answered, so
      // the old decisions don't look ready again too early.
      await this.shown.settled();
      this.sentStep.set(null);
    }
  }

  /**
   * Managers with the permission can authorize a day that isn't locked and has no errors or warnings. After a rejection,
   * that is already one of the attestation's steps.
   */
  private getAppBarActions(day: PtaWorkSummary): AppBarAction[] {
    const isTeamView = this.shown.isTeamView();
    const mayAuthorize = isTeamView && this.rights.mayAct(permissionKeys.authorize);
    // Knows about the permission to authorize too, because authorizing can be one of the steps it
    // returns.
    const steps = attestationSteps(this.rights.mayAct(permissionKeys.attest), isTeamView, day, mayAuthorize);
    // A fallback for days without any attestation step, so authorizing never stands beside approve
    // or reject by this route.
    if (!steps.length && mayAuthorize && canBeAuthorized(day)) steps.push(['AUTHORIZE', authorizeLabelOf(day)]);
    // Authorizing switches the present state: an unauthorized day is sent as true, an authorized
    // one as false. Every other step goes through takeStep.
    return steps.map(([step, label]) =>
      primaryAction(label, () =>
        step === 'AUTHORIZE'
          ? this.shown.authorize([day], !day.authorized, false, this.seen(day))
          : this.takeStep(step),
      ),
    );
  }

  /**
   * The rate counts as seen only if the user may see it; otherwise just the minutes are included.
   */
  private seen(day: PtaWorkSummary) {
    return this.shown.seen([day], this.maySeePremiumRate() ? ['minutes', 'rate'] : ['minutes']);
  }

  private addClock(workSummary: PtaWorkSummary) {
    return this.forms.open(async () => PtaClockFormComponent, { workSummary });
  }

  private addElapsedTime(workSummary: PtaWorkSummary) {
    // Only a new elapsed time gets the day's primary one; the form for changing an entry is opened
    // without it.
    const primaryElapsedTime = primaryElapsedTimeOf(workSummary);
    return this.forms.open(async () => PtaElapsedTimeFormComponent, { workSummary, primaryElapsedTime });
  }

  private addLtaDetail(workSummary: PtaWorkSummary) {
    return this.forms.open(async () => PtaLtaDetailFormComponent, {
      mode: 'WorkDetails',
      workSummary,
    });
  }

  /**
   * The same form serves for changing a detail. Here it gets no detail, only the kind to add.
   */
  private addDetail(mode: PtaDetailType, workSummary: PtaWorkSummary) {
    return this.forms.open(async () => PtaTimesheetDetailFormPage, { mode, workSummary });
  }

  /**
   * False until the day has loaded, so nothing that changes it is offered before its read-only
   * flag is known.
   */
  private mayChange(element: string): boolean {
    const day = this.workSummary();
    return !!day && !day.readOnly && this.rights.mayAct(element);
  }

  /**
   * The day's query lets the next page find the same day. The entry's values come last and win if
   * a name occurs in both.
   */
  private queryWith(entry: object) {
    return { queryParams: { ...this.dayQuery(), ...entry } };
  }
}
