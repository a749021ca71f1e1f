import { Component, computed, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxItemActionCompleted } from '@tovira/communication';
import {
  LoadShiftSwapById,
  PostShiftSwapDecision,
  PostShiftSwapDecisionSuccess,
  PtaDateHelperApi,
  PtaEmployeeSchedulePageEntered,
  PtaShiftSwapType,
  PtaTimeRangePipe,
  ResetShiftSwapById,
  hasIssues,
  successToast,
  validationToast,
  type PtaShiftSwap,
  type PtaShiftSwapDecision,
} from '@tovira/time';
import { PlaSharedModule, STATUS_TONES, type AppBarAction, type StatusTone } from '@tovira/ui';
import { filter } from 'rxjs';
import { errorTokenOf, forRequest, wallClockOf } from '../schedule-entries';
import { PtaShiftSwapMode, PtaShiftSwapSideBySideComponent } from './pta-shift-swap-side-by-side.component';
import { PtaScheduleShiftSwapApiService } from './pta-shift-swap.services';

/** Positions among the workflow's branches. */
export const PtaShiftSwapDecisionKind = { Deny: 0, Approve: 1 } as const;
export type PtaShiftSwapDecisionKind = (typeof PtaShiftSwapDecisionKind)[keyof typeof PtaShiftSwapDecisionKind];
const { Approve, Deny } = PtaShiftSwapDecisionKind;

const STATUSES: Record<string, { label: string; tone: StatusTone } | undefined> = {
  PENDING: { label: 'pta.mob_pending', tone: STATUS_TONES.pending },
  ACCEPTED: { label: 'pta.schedule.shift_swap_inbox_accepted', tone: STATUS_TONES.approved },
  EXCEPTION: { label: 'pta.schedule.shift_swap_inbox_exception', tone: 'warning' },
  REJECTED: { label: 'pta.schedule.shift_swap_inbox_rejected', tone: STATUS_TONES.denied },
};

const labelOf = ({ workflowNode }: PtaShiftSwap, kind: PtaShiftSwapDecisionKind) => workflowNode?.branches[kind][1];
const toRequestTime = (time: string | number) => forRequest(wallClockOf(time));

/** A swap, as the inbox opens it. The one whose turn it is approves or denies it. */
@Component({
  selector: 'pta-shift-swap-item-detail-page',
  imports: [PlaSharedModule, PtaShiftSwapSideBySideComponent, PtaTimeRangePipe],
  templateUrl: './pta-shift-swap-item-detail.page.html',
})
export class PtaShiftSwapItemDetailPage {
  private readonly store = inject(Store);
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);
  private readonly api = inject(PtaScheduleShiftSwapApiService);
  private readonly route = inject(ActivatedRoute);
  private readonly busObjId = Number(this.route.snapshot.paramMap.get('id'));
  private readonly sideBySide = viewChild.required(PtaShiftSwapSideBySideComponent);
  private readonly stored = toSignal(this.api.getShiftSwapById$());
  private isAsking = false;
  /** If the decision fails, they are there for the next try. */
  private readonly typedComments: Partial<Record<PtaShiftSwapDecisionKind, string>> = {};

  protected readonly dates = inject(PtaDateHelperApi);
  protected readonly statuses = STATUSES;
  protected readonly violationIcons = { WARNING: 'warning-outline', ERROR: 'clear-empty', APPROVED: 'status-finalize' };
  protected readonly errorTokenOf = errorTokenOf;
  protected readonly loading$ = this.api.getShiftSwapByIdLoading$();
  protected readonly error = toSignal(this.api.getShiftSwapByIdErrors$());
  /** A notification can open another swap on top of this page, and the store holds only one. */
  protected readonly shiftSwap = computed(() => (this.stored()?.busObjId === this.busObjId ? this.stored() : null));
  protected readonly actions = computed(() => this.getActions(this.shiftSwap()));

  constructor() {
    this.load();
    this.setupResponseHandlers(inject(Actions));
  }

  ionViewWillEnter(): void {
    if (this.stored() && !this.shiftSwap()) this.load();
  }

  protected load(): void {
    this.store.dispatch(PtaEmployeeSchedulePageEntered());
    this.store.dispatch(ResetShiftSwapById());
    this.store.dispatch(LoadShiftSwapById({ busObjId: this.busObjId }));
  }

  protected getStatus(status: string): string | null {
    const label = STATUSES[status]?.label;
    return label ? this.translation.instant(label) : null;
  }

  protected getRequestType({ type }: PtaShiftSwap): string {
    return this.translation.instant(
      type === PtaShiftSwapType.REQUEST ? 'pta.schedule.shift_swap' : 'pta.schedule.shift_give_away',
    );
  }

  protected sidesOf({ type, requester, substitute, myShift, otherShift }: PtaShiftSwap) {
    const offered = { name: requester.fullname, ...myShift };
    return type === PtaShiftSwapType.REQUEST ? [offered, { name: substitute.fullname, ...otherShift }] : [offered];
  }

  protected onApproveReject(approve: boolean): void {
    const swap = this.shiftSwap();
    if (swap) void this.presentConfirmation(swap, approve ? Approve : Deny);
  }

  private getActions(swap: PtaShiftSwap | null | undefined): AppBarAction[] {
    if (!swap) return [];
    const action = (translationKey: string, handler: () => unknown) => ({
      label: { translationKey },
      isPrimary: true,
      handler,
    });
    const decisions = swap.workflowNode ? [Deny, Approve] : [];
    return [
      action('pta.schedule.shift_swap_inbox_review', () => this.onReview(swap)),
      ...decisions.map(kind => action(labelOf(swap, kind)!, () => this.presentConfirmation(swap, kind))),
    ];
  }

  private onReview(swap: PtaShiftSwap): Promise<void> {
    const { myShift, requester, substitute } = swap;
    const view = this.sideBySide();
    view.shiftSwapReview = swap;
    view.mode = PtaShiftSwapMode.review;
    view.start = wallClockOf(myShift.startTime);
    view.end = wallClockOf(myShift.endTime);
    view.coworker = { empId: substitute.id, empName: substitute.name, fullName: substitute.fullname };
    view.receivingEmpName = substitute.name;
    view.requestingEmpName = requester.name;
    view.rejectText = labelOf(swap, Deny);
    view.approveText = labelOf(swap, Approve);
    return view.openModal();
  }

  private async presentConfirmation(swap: PtaShiftSwap, kind: PtaShiftSwapDecisionKind): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    const label = labelOf(swap, kind)!;
    const placeholder = this.translation.instant('pta.pto.comment_optional');
    const input = {
      name: 'comments',
      value: this.typedComments[kind],
      placeholder,
      attributes: { 'aria-label': placeholder },
    };
    try {
      const alert = await this.alerts.create({
        header: `${label}?`,
        subHeader: `${swap.requester.fullname} - ${this.getRequestType(swap)}`,
        inputs: [{ ...input, type: 'text' }],
        buttons: [
          { text: this.translation.instant('pta.mob_cancel'), role: 'cancel' },
          { text: label, handler: (values: { comments?: string }) => this.handleConfirm(values, kind, swap) },
        ],
      });
      await alert.present();
    } finally {
      this.isAsking = false;
    }
  }

  private handleConfirm({ comments }: { comments?: string }, kind: PtaShiftSwapDecisionKind, swap: PtaShiftSwap): void {
    this.typedComments[kind] = comments;
    const { busObjId, type, myShift, otherShift } = swap;
    const { nodeId, branches } = swap.workflowNode!;
    const decisionRequest: PtaShiftSwapDecision = {
      busobjId: busObjId,
      nodeId,
      branch: branches[kind][0],
      comments: comments || null,
      dateAffected: toRequestTime(myShift.affectedDate),
      startTime: toRequestTime(myShift.startTime),
      ...(type === PtaShiftSwapType.REQUEST && {
        substituteDateAffected: toRequestTime(Number(otherShift.affectedDate)),
        substituteStartTime: toRequestTime(otherShift.startTime),
      }),
    };
    this.store.dispatch(PostShiftSwapDecision({ decisionRequest }));
  }

  private setupResponseHandlers(actions: Actions): void {
    actions
      .pipe(
        ofType(PostShiftSwapDecisionSuccess),
        filter(({ payload }) => payload.busObjId === this.busObjId),
        takeUntilDestroyed(),
      )
      .subscribe(({ payload: { response } }) => {
        const query = this.route.snapshot.queryParamMap;
        const selfHref = query.get('selfHref');
        this.store.dispatch(
          hasIssues(response) ? validationToast(response) : successToast('pta.schedule.shift_swap_action_applied'),
        );
        this.store.dispatch(
          InboxItemActionCompleted({
            currentInboxStatus: query.get('status'),
            selfHref: selfHref && decodeURIComponent(selfHref),
            shouldStayOnPage: false,
          }),
        );
      });
  }
}
