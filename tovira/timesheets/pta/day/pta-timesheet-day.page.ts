import { Component, computed, inject, signal, viewChild, viewChildren } from '@angular/core';
import { ZuvBanner, ZuvSnackbar } from '@bindings/generated/elements';
import * as Pta from '@tovira/time';
import { PageLoads, PtaCommonModule, PtaSharedModule } from '@tovira/time';
import { OptionSelectorService, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { injectAttestationRequests } from '../attestation-requests';
import { primaryAction } from '../bar-action';
import { injectLookupChooser } from '../forms/lookup-chooser';
import { PtaClockFormComponent } from '../forms/pta-clock-form.component';
import { PtaWorkSummaryCommentsComponent } from '../forms/pta-comment-forms';
import { PtaElapsedTimeFormComponent, primaryElapsedTimeOf } from '../forms/pta-elapsed-time-form.component';
import { PtaLtaDetailFormComponent } from '../forms/pta-lta-detail-form.component';
import { DETAIL_TITLES, PtaTimesheetDetailFormPage } from '../forms/pta-timesheet-detail-form.page';
import { PtaConfirmDialogComponent } from '../pta-confirm-dialog.component';
import { PtaTimesheetsMinutesPipe, PtaTimesheetsRatePipe } from '../pta-timesheets.pipes';
import { attestationSteps, authorizeLabelOf, type AttestationKind } from './day-status';
import { PtaDayStatusComponent } from './pta-day-status.component';
import { WorkDayPage } from './work-day-page';

const permissionKeys = Pta.PtaTimesheetElement;

interface Dialog {
  kind: AttestationKind;
  label: string;
  question: string;
  outcomes: [success: string, failure: string];
  commentLabel?: string;
  maxLength?: number;
}

const DIALOGS: Dialog[] = [
  {
    kind: 'APPROVE',
    label: 'pta.mob_approve',
    question: 'pta.timesheets.approve_question',
    outcomes: ['pta.timesheets.approved', 'pta.timesheets.approve_failed'],
  },
  {
    kind: 'REJECT',
    label: 'pta.mob_reject',
    question: 'pta.timesheets.reject_question',
    outcomes: ['pta.timesheets.rejected', 'pta.timesheets.reject_failed'],
    commentLabel: 'pta.mob_comment',
    maxLength: Pta.PTA_REJECT_COMMENT_MAX_LENGTH,
  },
  {
    kind: 'RESOLVED',
    label: 'pta.timesheets.resolve',
    question: 'pta.timesheets.resolve_question',
    outcomes: ['pta.timesheets.resolved', 'pta.timesheets.resolve_failed'],
  },
  {
    kind: 'REPLY',
    label: 'pta.mob_reply',
    question: 'pta.timesheets.reply_question',
    outcomes: ['pta.timesheets.replied', 'pta.timesheets.reply_failed'],
    commentLabel: 'pta.timesheets.message',
    maxLength: Pta.COMMENT_MAX_LENGTH,
  },
];

/** One employee's work day: its status, its entries, and the steps of its attestation. */
@Component({
  selector: 'pta-timesheet-day-page',
  imports: [
    PlaSharedModule,
    PtaCommonModule,
    PtaConfirmDialogComponent,
    PtaDayStatusComponent,
    PtaSharedModule,
    PtaTimesheetsMinutesPipe,
    PtaTimesheetsRatePipe,
    ZuvBanner,
    ZuvSnackbar,
  ],
  providers: [PageLoads],
  templateUrl: './pta-timesheet-day.page.html',
})
export class PtaTimesheetDayPage extends WorkDayPage {
  private readonly selector = inject(OptionSelectorService);
  private readonly chooser = injectLookupChooser();
  private readonly send = injectAttestationRequests();
  private readonly dialogViews = viewChildren(PtaConfirmDialogComponent);
  /** What the user wrote to a step that has failed, for the next try. */
  private readonly unsentComments = new Map<AttestationKind, string>();
  private readonly snackbar = viewChild.required(ZuvSnackbar);
  private readonly isSending = signal(false);

  protected readonly dialogs = DIALOGS;
  protected readonly maySeePremiumRate = computed(() => this.rights.maySee(Pta.ptaFieldElement('Premiums', 'rate')));
  protected readonly mayChangeLta = computed(() => this.mayChange(permissionKeys.lta));
  protected readonly isCommentClickable = computed(
    () => this.mayChange(permissionKeys.comments) || !!this.workSummary()?.comments,
  );

  protected readonly appBarActions = computed(() => {
    const day = this.workSummary();
    return day && !this.isSending() ? this.getAppBarActions(day) : [];
  });

  protected readonly addActions = computed(() => {
    const isDaily = !!this.workSummary()?.daily;
    const add = (
      isOffered: boolean,
      element: string,
      label: string,
      name: string,
      open: (day: Pta.PtaWorkSummary) => unknown,
    ) =>
      isOffered && this.mayChange(element)
        ? [{ ...primaryAction(label, () => this.withDay(open)), accessibleLabel: { translationKey: name } }]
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

  protected clickedComment({ id, comments }: Pta.PtaWorkSummary): void {
    if (!this.isCommentClickable()) return;
    const readOnly = !this.mayChange(permissionKeys.comments);
    void this.openForm(PtaWorkSummaryCommentsComponent, 'pta.mob_comment', {
      workSummaryId: id,
      comment: comments,
      readOnly,
    });
  }

  protected clickedLta(workSummary: Pta.PtaWorkSummary): void {
    const selected = workSummary.absentTimeCode?.name;
    const choice = this.chooser({
      entryType: 'AbsentLta',
      entryField: 'TimeCode',
      workSummary,
      selected,
      extra: selected ? { value: '', label: { translationKey: 'pellora.None' } } : undefined,
      onChoice: code =>
        this.store.dispatch(Pta.SetPtaAbsent({ workSummaryId: workSummary.id, timecodeName: code || null })),
    });
    this.selector.show(choice, true);
  }

  protected gotoClock({ id, index }: Pta.PtaClockEntry): void {
    this.navigation.forward('PtaClockDetailPage', this.queryWith({ clock: id ?? index }));
  }

  protected gotoElapsedTime({ ovrId }: Pta.PtaElapsedTime): void {
    this.navigation.forward('PtaElapsedTimePage', this.queryWith({ ovrId }));
  }

  protected gotoDetail(entryType: 'WorkDetails' | 'Premiums', { id }: Pta.PtaDetail): void {
    this.navigation.forward('PtaWorkDetailPage', this.queryWith({ entryType, id }));
  }

  protected confirmed({ kind, outcomes }: Dialog, typed: string): void {
    const attestation = this.workSummary()?.timeAttestation;
    if (!attestation) return;
    const { id } = attestation;
    const comment = kind === 'RESOLVED' ? (attestation.comment ?? '') : typed;
    const request =
      kind === 'REPLY'
        ? Pta.SendPtaAttestReply({ sendWorkmailDto: { attestationId: id, message: typed } })
        : Pta.SubmitPtaTimeApprovals({ attestApprovals: { timeApprovals: [{ id, state: kind, comment }] } });
    this.isSending.set(true);
    this.unsentComments.set(kind, typed);
    this.send(request, outcomes, ({ text, failed }) => {
      if (!failed) this.unsentComments.delete(kind);
      void this.onRequestSuccessChange(text);
    });
  }

  private async onRequestSuccessChange(message: string): Promise<void> {
    this.shown.reload();
    this.snackbar().messages = [message];
    void this.snackbar().open();
    await this.shown.settled();
    this.isSending.set(false);
  }

  /** A manager can authorize every day; beside a rejection that is one of the attestation's steps. */
  private getAppBarActions(day: Pta.PtaWorkSummary): AppBarAction[] {
    const isTeamView = this.shown.isTeamView();
    const mayAuthorize = isTeamView && this.rights.mayAct(permissionKeys.authorize);
    const steps = attestationSteps(this.rights.mayAct(permissionKeys.attest), isTeamView, day, mayAuthorize);
    if (!steps.length && mayAuthorize && Pta.canBeAuthorized(day)) steps.push(['AUTHORIZE', authorizeLabelOf(day)]);
    return steps.map(([step, label]) =>
      primaryAction(label, () => (step === 'AUTHORIZE' ? this.authorize(day) : this.handleSubmit(step))),
    );
  }

  private handleSubmit(kind: AttestationKind): void {
    this.dialogViews()[DIALOGS.findIndex(dialog => dialog.kind === kind)].present(this.unsentComments.get(kind));
  }

  private authorize({ id, authorized }: Pta.PtaWorkSummary): void {
    const params = this.shown.params();
    if (params)
      this.store.dispatch(Pta.AuthorizePtaWorkSummaries({ ...params, workSummaryIds: [id], authorized: !authorized }));
  }

  private addClock(workSummary: Pta.PtaWorkSummary) {
    return this.openForm(PtaClockFormComponent, 'pta.mob_add_clock', { workSummary });
  }

  private addElapsedTime(workSummary: Pta.PtaWorkSummary) {
    const primaryElapsedTime = primaryElapsedTimeOf(workSummary);
    return this.openForm(PtaElapsedTimeFormComponent, 'pta.mob_add_elapsed_times', { workSummary, primaryElapsedTime });
  }

  private addLtaDetail(workSummary: Pta.PtaWorkSummary) {
    return this.openForm(PtaLtaDetailFormComponent, 'pta.timesheets.long_term_absence', {
      mode: 'WorkDetails',
      workSummary,
    });
  }

  private addDetail(mode: Pta.PtaDetailType, workSummary: Pta.PtaWorkSummary) {
    return this.openForm(PtaTimesheetDetailFormPage, DETAIL_TITLES[mode].add, { mode, workSummary });
  }

  private mayChange(element: string): boolean {
    return this.workSummary()?.readOnly === false && this.rights.mayAct(element);
  }

  private queryWith(entry: object) {
    return { queryParams: { ...this.shown.params(), workDate: this.workDay(), ...entry } };
  }
}
