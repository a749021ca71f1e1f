import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxItemActionCompleted } from '@tovira/communication';
import { successToast } from '@tovira/time';
import {
  hasIssues,
  LoadShiftSwapById,
  PostShiftSwapDecisionSuccess,
  PtaDateHelperApi,
  PtaEmployeeSchedulePageEntered,
  PtaShiftSwapType,
  PtaTimeRangePipe,
  ResetShiftSwapById,
  validationToast,
  type PtaShiftSwap,
} from '@tovira/time/pta';
import {
  FooterButtonsComponent,
  FormOpener,
  PlaSharedModule,
  STATUS_TONES,
  type AppBarAction,
  type StatusTone,
} from '@tovira/ui';
import { filter } from 'rxjs';
import { errorTokenOf, wallClockOf } from '../schedule-entries';
import { PtaScheduleShiftSwapApiService } from './pta-shift-swap.services';
import { PtaShiftSwapDecisionKind } from './pta-swap-decision-kind';

const { Approve, Deny } = PtaShiftSwapDecisionKind;

const STATUSES: Record<string, { label: string; tone: StatusTone } | undefined> = {
  PENDING: { label: 'pta.mob_pending', tone: STATUS_TONES.pending },
  ACCEPTED: { label: 'pta.schedule.shift_swap_inbox_accepted', tone: STATUS_TONES.approved },
  EXCEPTION: { label: 'pta.schedule.shift_swap_inbox_exception', tone: 'warning' },
  REJECTED: { label: 'pta.schedule.shift_swap_inbox_rejected', tone: STATUS_TONES.denied },
};

const labelOf = ({ workflowNode }: PtaShiftSwap, kind: PtaShiftSwapDecisionKind) => workflowNode?.branches[kind][1];

/** A swap, opened from the inbox. Users approve or deny it here if it is their turn. */
@Component({
  selector: 'pta-shift-swap-item-detail-page',
  imports: [FooterButtonsComponent, PlaSharedModule, PtaTimeRangePipe],
  templateUrl: './pta-shift-swap-item-detail.page.html',
})
export class PtaShiftSwapItemDetailPage {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly api = inject(PtaScheduleShiftSwapApiService);
  private readonly route = inject(ActivatedRoute);
  private readonly busObjId = Number(this.route.snapshot.paramMap.get('id'));
  private readonly stored = toSignal(this.api.getShiftSwapById$());

  protected readonly dates = inject(PtaDateHelperApi);
  protected readonly statuses = STATUSES;
  protected readonly violationIcons = { WARNING: 'warning-outline', ERROR: 'clear-empty', APPROVED: 'status-finalize' };
  protected readonly errorTokenOf = errorTokenOf;
  protected readonly loading$ = this.api.getShiftSwapByIdLoading$();
  protected readonly error = toSignal(this.api.getShiftSwapByIdErrors$());
  /** A notification can open another swap on top of this page, but the store only has one. */
  protected readonly shiftSwap = computed(() => (this.stored()?.busObjId === this.busObjId ? this.stored() : null));
  protected readonly actions = computed(() => this.getActions(this.shiftSwap()));
  protected readonly kinds = [Deny, Approve];
  protected readonly labelOf = labelOf;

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

  private getActions(swap: PtaShiftSwap | null | undefined): AppBarAction[] {
    if (!swap) return [];
    const label = { translationKey: 'pta.schedule.shift_swap_inbox_review' };
    return [{ label, isPrimary: true, handler: () => this.onReview(swap) }];
  }

  private async onReview(swap: PtaShiftSwap): Promise<void> {
    const { myShift, requester, substitute } = swap;
    const load = () =>
      import('./pta-shift-swap-side-by-side.component').then(file => file.PtaShiftSwapSideBySideComponent);
    const isApproved = await this.forms.open(load, {
      shiftSwapReview: swap,
      start: wallClockOf(myShift.startTime),
      end: wallClockOf(myShift.endTime),
      coworker: { empId: substitute.id, empName: substitute.name, fullName: substitute.fullname },
      requestingEmpName: requester.name,
      rejectText: labelOf(swap, Deny),
      approveText: labelOf(swap, Approve),
    });
    if (isApproved !== undefined) this.presentConfirmation(swap, isApproved ? Approve : Deny);
  }

  protected presentConfirmation(swap: PtaShiftSwap, kind: PtaShiftSwapDecisionKind): void {
    const load = () => import('./pta-swap-decision.component').then(file => file.PtaSwapDecisionComponent);
    void this.forms.open(load, { swap, kind });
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
