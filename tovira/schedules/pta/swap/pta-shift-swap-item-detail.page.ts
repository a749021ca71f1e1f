/*
 * Shows the swap whose id is in the route and leads the user through its review. The constructor
 * clears the stored swap and loads this one; `shiftSwap` lets it through only if its id matches,
 * and the app bar actions depend on that. A review runs in two dialogs: the side-by-side schedules
 * return approve or deny, then `presentConfirmation` opens the decision form. Once that form
 * closes with a result, the inbox is told that the item is done.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { injectPage, injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { InboxItemActionCompleted } from '@tovira/communication';
import {
  LoadShiftSwapById,
  PtaDateHelperApi,
  PtaEmployeeSchedulePageEntered,
  PtaShiftSwapType,
  PtaTimeRangePipe,
  ResetShiftSwapById,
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
import { errorTokenOf, wallClockOf } from '../schedule-entries';
import { PtaScheduleShiftSwapApiService } from './pta-shift-swap.services';
import { PtaShiftSwapDecisionKind } from './pta-swap-decision-kind';

const { Approve, Deny } = PtaShiftSwapDecisionKind;

/**
 * A status that isn't listed gives undefined, which `getStatus` turns into null, so users of
 * either must allow for a missing label.
 */
const STATUSES: Record<string, { label: string; tone: StatusTone } | undefined> = {
  PENDING: { label: 'pta.mob_pending', tone: STATUS_TONES.pending },
  ACCEPTED: { label: 'pta.schedule.shift_swap_inbox_accepted', tone: STATUS_TONES.approved },
  EXCEPTION: { label: 'pta.schedule.shift_swap_inbox_exception', tone: 'warning' },
  REJECTED: { label: 'pta.schedule.shift_swap_inbox_rejected', tone: STATUS_TONES.denied },
};

/**
 * Undefined if the swap has no workflow node. With one, there must be a branch for the kind.
 */
const labelOf = ({ workflowNode }: PtaShiftSwap, kind: PtaShiftSwapDecisionKind) => workflowNode?.branches[kind][1];

/** A swap, opened from the inbox. Users approve or deny it here if it is their turn. */
@Component({
  selector: 'pta-shift-swap-item-detail-page',
  imports: [FooterButtonsComponent, PlaSharedModule, PtaTimeRangePipe],
  templateUrl: './pta-shift-swap-item-detail.page.html',
  styles: '.comments { white-space: pre-line; }',
})
export class PtaShiftSwapItemDetailPage {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly api = inject(PtaScheduleShiftSwapApiService);
  private readonly page = injectPage();
  /**
   * Taken once from the snapshot, so a page instance stays with one swap for its whole life.
   * Without an id in the route, null becomes 0.
   */
  private readonly busObjId = Number(inject(ActivatedRoute).snapshot.paramMap.get('id'));
  private readonly inboxStatus = injectQuery('status');
  private readonly selfHref = injectQuery('selfHref');
  private readonly stored = toSignal(this.api.getShiftSwapById$());

  protected readonly dates = inject(PtaDateHelperApi);
  protected readonly statuses = STATUSES;
  protected readonly violationIcons = { WARNING: 'warning-outline', ERROR: 'clear-empty', APPROVED: 'status-finalize' };
  protected readonly errorTokenOf = errorTokenOf;
  protected readonly loading$ = this.api.getShiftSwapByIdLoading$();
  protected readonly error = toSignal(this.api.getShiftSwapByIdErrors$());
  /** A notification can open another swap on top of this page, but the store only has one. */
  protected readonly shiftSwap = computed(() =>
    Number(this.stored()?.busObjId) === this.busObjId ? this.stored() : null,
  );
  protected readonly actions = computed(() => this.getActions(this.shiftSwap()));
  protected readonly kinds = [Deny, Approve];
  protected readonly labelOf = labelOf;

  constructor() {
    // The reset comes first, because a copy of the same swap from an earlier visit would pass the
    // id check in `shiftSwap` and show an outdated state until the answer arrives.
    this.store.dispatch(ResetShiftSwapById());
    this.load();
  }

  ionViewWillEnter(): void {
    // Loads again only if the store holds a different swap by now. On the first entry nothing may
    // be stored yet, and the load from the constructor is enough.
    if (this.stored() && !this.shiftSwap()) this.load();
  }

  protected load(): void {
    this.store.dispatch(PtaEmployeeSchedulePageEntered());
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

  /**
   * The requester's shift comes first. A give-away has just that one side, since nothing is
   * offered in return.
   */
  protected sidesOf({ type, requester, substitute, myShift, otherShift }: PtaShiftSwap) {
    const offered = { name: requester.fullname, ...myShift };
    return type === PtaShiftSwapType.REQUEST ? [offered, { name: substitute.fullname, ...otherShift }] : [offered];
  }

  private getActions(swap: PtaShiftSwap | null | undefined): AppBarAction[] {
    // Without a matching swap there is nothing to review, so the app bar gets no button.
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
    // False is an answer too and means denied; undefined means that the dialog was closed without
    // one. A plain truth test would lose every denial.
    if (isApproved !== undefined) await this.presentConfirmation(swap, isApproved ? Approve : Deny);
  }

  /** After the decision, returns to the inbox, unless the user has gone elsewhere in the meantime. */
  protected async presentConfirmation(swap: PtaShiftSwap, kind: PtaShiftSwapDecisionKind): Promise<void> {
    // Read before the form opens, because the user can move on while it is open and the query may
    // then differ.
    const [currentInboxStatus, selfHref] = [this.inboxStatus(), this.selfHref()];
    const load = () => import('./pta-swap-decision.component').then(file => file.PtaSwapDecisionComponent);
    // Closing the form without a decision leaves the inbox item as it is.
    if (!(await this.forms.open(load, { swap, kind }))) return;
    // `isShown` has to be evaluated here, after the wait, to notice that the user has left.
    this.store.dispatch(
      InboxItemActionCompleted({
        currentInboxStatus,
        selfHref: selfHref && decodeURIComponent(selfHref),
        shouldStayOnPage: !this.page.isShown(),
      }),
    );
  }
}
