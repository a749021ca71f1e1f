/*
 * Lets a manager approve or deny the ticked days of a team request and reports the result to the
 * inbox. The base class loads the request and keeps the ticks; a footer button fixes the ticked
 * ids, asks for confirmation with an optional comment, and then one write is dispatched for those
 * ids. Before that dispatch, a listener is set up that waits for the outcome of this write and
 * then for a reload of the request. The reloaded statuses help decide whether the page stays open.
 */
import { Component, computed, inject } from '@angular/core';
import { isOutcomeOf } from '@frame/contracts';
import { injectPage, injectQuery } from '@frame/navigation';
import { oneAtATime } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { InboxItemActionCompleted } from '@tovira/communication';
import { FooterButtonsComponent, FormOpener, PlaSharedModule, TextAlertService, type AppBarAction } from '@tovira/ui';
import { filter, switchMap, take, tap } from 'rxjs';
import { CheckingChangeComponent } from '../../pages/checking-change.component';
import { PtaSharedModule, selectPtaEmployeeLookups } from '../../pta';
import { PtaRequestPageBase } from './pta-request-page-base';
import { PtaTimeOffElement } from './pta-time-off-api';
import { PtaTimeOffRequestDetailsComponent } from './pta-time-off-request-details.component';
import * as Pta from './pta-time-off.slice';

/**
 * Keyed by the decision, then by the ticked days: "cancellation" if they all await a cancellation,
 * otherwise "days".
 */
const QUESTIONS = {
  Approve: { days: 'pta.pto.approve_days_question', cancellation: 'pta.pto.approve_cancellation_question' },
  Deny: { days: 'pta.pto.deny_days_question', cancellation: 'pta.pto.deny_cancellation_question' },
};
type Decision = keyof typeof QUESTIONS;

/** A request of the team, which the manager decides day by day. The inbox opens it too. */
@Component({
  selector: 'pta-requests-detail-manager-page',
  imports: [
    CheckingChangeComponent,
    FooterButtonsComponent,
    PlaSharedModule,
    PtaSharedModule,
    PtaTimeOffRequestDetailsComponent,
  ],
  template: `
    <pta-error-detection>
      <ion-header>
        <pla-app-bar
          defaultHref="/team-time-off"
          [pageTitle]="'pta.pto.request' | translate"
          [subtitle]="fullName()"
          [actions]="actions">
          @if (empName()) {
            <pta-employee-avatar aria-hidden="true" size="s" [empName]="empName()" />
          }
        </pla-app-bar>
      </ion-header>
      <ion-content>
        <pla-infinite-list
          lblErrorToken="pta.pto.error_requests_load"
          [wrapInCard]="false"
          [wrapInList]="false"
          [items]="request()"
          [state]="state()"
          (refreshData)="load()">
          @if (request(); as shown) {
            <pta-time-off-request-details
              [request]="shown"
              [readOnly]="readOnly()"
              [selectableStatus]="SELECTABLE_STATUS"
              [(checkBoxes)]="checkBoxes" />
          }
        </pla-infinite-list>
      </ion-content>
      @if (writing()) {
        <pla-checking-change />
      }
      @if (request() && !readOnly()) {
        <pla-footer-buttons>
          <zuv-button expand emphasis="mid" [disabled]="isBusy()" (zuvMenuTrigger)="deny()">{{
            'pta.mob_deny' | translate
          }}</zuv-button>
          <zuv-button expand [disabled]="isBusy()" (zuvMenuTrigger)="approve()">{{
            'pta.mob_approve' | translate
          }}</zuv-button>
        </pla-footer-buttons>
      }
    </pta-error-detection>
  `,
})
export class PtaRequestsDetailManagerPage extends PtaRequestPageBase {
  private readonly alerts = inject(TextAlertService);
  private readonly forms = inject(FormOpener);
  private readonly actions$ = inject(Actions);
  private readonly page = injectPage();
  /** Only if the page was opened from the inbox. */
  private readonly selfHref = injectQuery('selfHref');
  private readonly inboxStatus = injectQuery('status');
  /** The comment on a decision that failed to save, kept for the next try of the same decision. */
  private readonly unsentComments: Partial<Record<Decision, string>> = {};

  /**
   * The manager can tick just the days that are still open. The base constructor runs before this
   * field is set, which works because the base reads it inside lazy signals.
   */
  protected readonly SELECTABLE_STATUS = [this.status.STATUS_TYPES.PENDING, this.status.STATUS_TYPES.CANCEL_PENDING];
  protected readonly element = PtaTimeOffElement.DECIDE;
  protected readonly empName = computed(() => this.request()?.employee?.name);

  private readonly lookups = this.store.selectSignal(selectPtaEmployeeLookups);
  protected readonly fullName = computed(() => this.lookups()[this.empName() ?? '']?.fullname);

  protected readonly approve = oneAtATime(() => this.presentConfirmation('Approve'));
  protected readonly deny = oneAtATime(() => this.presentConfirmation('Deny'));

  protected readonly actions: AppBarAction[] = [
    { label: { translationKey: 'pta.mob_balance_plural' }, handler: () => this.viewBalances() },
  ];

  private viewBalances(): void {
    // Passed on as a function, so the modal's code is loaded when the opener calls it and not with
    // this page.
    const load = () =>
      import('./pta-time-off-balances-modal.component').then(file => file.PtaTimeOffBalancesModalComponent);
    void this.forms.open(load, { empName: this.empName() });
  }

  private async presentConfirmation(decision: Decision): Promise<void> {
    const ids = this.chosenDays();
    if (!ids) return;
    // Days left unticked don't count. With day 1 PENDING and day 2 CANCEL_PENDING, ticking just
    // day 2 asks about the cancellation, while ticking both asks about days.
    const areCancelled = this.selectableDays().every(
      ({ id, status }) => !ids.includes(id) || status === 'CANCEL_PENDING',
    );
    const text = (key: string) => this.translation.instant(key);
    const alert = await this.alerts.create({
      header: text(QUESTIONS[decision][areCancelled ? 'cancellation' : 'days']),
      inputs: [
        {
          name: 'comments',
          type: 'text',
          value: this.unsentComments[decision] ?? '',
          placeholder: text('pta.pto.comment_optional'),
          attributes: { 'aria-label': text('pta.pto.comment_optional') },
        },
      ],
      buttons: [
        { text: text('pta.mob_cancel'), role: 'cancel' },
        { text: text('pta.mob_ok'), handler: (data: { comments: string }) => this.handleConfirm(data, decision, ids) },
      ],
    });
    await alert.present();
  }

  private handleConfirm({ comments }: { comments: string }, decision: Decision, ids: number[]): void {
    // Kept before the outcome is known, so that a failed save can offer the text again. Approve
    // and deny have entries of their own, so a comment meant for a denial doesn't turn up in an
    // approval.
    this.unsentComments[decision] = comments;
    const approveRequest = {
      todIdsToApprove: decision === 'Approve' ? ids : [],
      todIdsToDeny: decision === 'Deny' ? ids : [],
      comments,
    };
    const write = Pta.DecidePtaTimeOffDays({ id: this.id, approveRequest });
    // Has to come before the dispatch: the actions stream doesn't replay, so an outcome that
    // arrives at once would be missed.
    this.reportWhenDecided(write, decision);
    this.store.dispatch(write);
  }

  /** Goes on after the page has been left, because the inbox lists the request, too. */
  private reportWhenDecided(write: Action, decision: Decision): void {
    // The first outcome of this write ends the wait. If it is a failure or has errors, the stream
    // completes, the comment is kept and the inbox hears nothing. After a good answer, the next
    // load result for this request counts, whether it succeeded or not: a failure carries the id
    // itself, a success the request.
    this.actions$
      .pipe(
        ofType(Pta.PtaTimeOffDecisionResponse, Pta.PtaTimeOffWriteFail),
        filter(outcome => isOutcomeOf(write, outcome)),
        take(1),
        filter(({ payload }) => 'response' in payload && !payload.response.hasErrors),
        tap(() => delete this.unsentComments[decision]),
        switchMap(() => this.actions$.pipe(ofType(Pta.LoadPtaTimeOffRequestSuccess, Pta.LoadPtaTimeOffRequestFail))),
        filter(({ payload }) => this.id === ('id' in payload ? payload.id : payload.request.timeOffRequestDto.id)),
        take(1),
      )
      .subscribe(({ payload }) => {
        // After a failed reload the statuses are unknown, so the request counts as pending. It
        // does too if one of two days is still PENDING; with one APPROVED and one DENIED it is
        // decided.
        const isPending = 'id' in payload || this.status.isPending(payload.request.timeOffRequestDto);
        // Checked before decoding, because decodeURIComponent would turn undefined into the text
        // "undefined".
        const selfHref = this.selfHref();
        this.store.dispatch(
          InboxItemActionCompleted({
            currentInboxStatus: this.inboxStatus(),
            selfHref: selfHref && decodeURIComponent(selfHref),
            shouldStayOnPage: isPending || !this.page.isShown(),
          }),
        );
      });
  }
}
