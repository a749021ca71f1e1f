import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { InboxItemActionCompleted } from '@tovira/communication';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { filter } from 'rxjs';
import { successToast } from '../../pages/notices';
import { PtaSharedModule } from '../../pta';
import { hasIssues, validationToast } from '../../pta/validation-toast';
import { PtaRequestPageBase } from './pta-request-page-base';
import { PtaTimeOffElement } from './pta-time-off-api';
import { PtaTimeOffBalancesModalComponent } from './pta-time-off-balances';
import { PtaTimeOffRequestDetailsComponent } from './pta-time-off-request-details.component';
import * as Pta from './pta-time-off.slice';

type Decision = 'Approve' | 'Deny';

const action = (translationKey: string, isPrimary: boolean, handler: () => unknown): AppBarAction => ({
  label: { translationKey },
  isPrimary,
  handler,
});

/** A request of the team, which the manager decides day by day. The inbox opens it too. */
@Component({
  selector: 'pta-requests-detail-manager-page',
  imports: [PlaSharedModule, PtaSharedModule, PtaTimeOffRequestDetailsComponent],
  template: `
    <pta-error-detection>
      <ion-header>
        <!-- On a phone the three actions leave no room for a title. -->
        <pla-app-bar
          defaultHref="/team-time-off"
          [pageTitle]="readOnly() ? ('pta.pto.request' | translate) : ''"
          [actions]="actions()" />
      </ion-header>
      <ion-content>
        <pla-infinite-list
          lblErrorToken="pta.pto.error_requests_load"
          [wrapInCard]="false"
          [wrapInList]="false"
          [items]="request()"
          [loading]="state().loading"
          [error]="state().error"
          (refreshData)="load()">
          @if (request(); as shown) {
            <pta-time-off-request-details
              [request]="shown"
              [readOnly]="readOnly()"
              [selectableStatus]="SELECTABLE_STATUS"
              [(checkBoxes)]="checkBoxes">
              <zuv-list-item tabindex="-1">
                <pta-employee-avatar slot="left" size="s" [empName]="empName()" />
                <p class="zuv-line-primary"><pta-employee-full-name [empName]="empName()" /></p>
              </zuv-list-item>
            </pta-time-off-request-details>
          }
        </pla-infinite-list>
      </ion-content>
    </pta-error-detection>
  `,
})
export class PtaRequestsDetailManagerPage extends PtaRequestPageBase {
  private readonly modals = inject(ModalController);
  /** What the manager wrote to a decision that has failed, for the next try. */
  private unsentComments = '';

  protected readonly SELECTABLE_STATUS = [this.status.STATUS_TYPES.PENDING, this.status.STATUS_TYPES.CANCEL_PENDING];
  protected readonly element = PtaTimeOffElement.DECIDE;
  protected readonly empName = computed(() => this.request()?.employee.name);

  private readonly approve = oneAtATime(() => this.presentConfirmation('Approve'));
  private readonly deny = oneAtATime(() => this.presentConfirmation('Deny'));
  private readonly viewBalances = oneAtATime(async () => {
    const empName = this.empName();
    if (!empName) return;
    const modal = await this.modals.create({
      component: PtaTimeOffBalancesModalComponent,
      componentProps: { empName },
      htmlAttributes: { 'aria-label': this.translation.instant('pta.mob_balance_plural') },
    });
    await modal.present();
  });

  protected readonly actions = computed(() => [
    action('pta.mob_balance_plural', true, this.viewBalances),
    ...(this.readOnly()
      ? []
      : [
          action('pta.mob_approve', true, this.approve),
          action('pta.mob_deny', true, this.deny),
          action('pta.mob_selectall', false, () => this.selectAll()),
        ]),
  ]);

  constructor() {
    super();
    this.setupResponseHandlers(inject(Actions));
  }

  private async presentConfirmation(decision: Decision): Promise<void> {
    if (this.writing() || this.state().loading) return;
    const text = (key: string) => this.translation.instant(key);
    const alert = await this.alerts.create(
      this.hasValueSelected()
        ? {
            header: text(decision === 'Approve' ? 'pta.pto.approve_days_question' : 'pta.pto.deny_days_question'),
            inputs: [
              {
                name: 'comments',
                type: 'text',
                value: this.unsentComments,
                placeholder: text('pta.pto.comment_optional'),
                attributes: { 'aria-label': text('pta.pto.comment_optional') },
              },
            ],
            buttons: [
              { text: text('pta.mob_cancel'), role: 'cancel' },
              { text: text('pta.mob_ok'), handler: (data: { comments: string }) => this.handleConfirm(data, decision) },
            ],
          }
        : { message: text('pta.pto.request_no_day'), buttons: [text('pta.mob_ok')] },
    );
    await alert.present();
  }

  private handleConfirm({ comments }: { comments: string }, decision: Decision): void {
    const ids = this.selectedIds();
    this.unsentComments = comments;
    const approveRequest = {
      todIdsToApprove: decision === 'Approve' ? ids : [],
      todIdsToDeny: decision === 'Deny' ? ids : [],
      comments,
    };
    this.store.dispatch(Pta.DecidePtaTimeOffDays({ id: this.id, approveRequest }));
  }

  private setupResponseHandlers(actions: Actions): void {
    actions
      .pipe(
        ofType(Pta.PtaTimeOffDecisionResponse),
        filter(({ payload }) => payload.id === this.id),
        takeUntilDestroyed(),
      )
      .subscribe(({ payload: { response, approveRequest } }) => {
        if (hasIssues(response)) return this.store.dispatch(validationToast(response));
        this.unsentComments = '';
        if (approveRequest.todIdsToApprove.length) this.store.dispatch(successToast('pta.pto.days_approved'));
        else if (approveRequest.todIdsToDeny.length) this.store.dispatch(successToast('pta.pto.days_denied'));
        this.store.dispatch(Pta.ReloadPtaTimeOffRequest({ source: 'Component', empName: this.empName(), id: this.id }));
      });

    const selfHref = this.route.queryParamMap.get('selfHref');
    actions
      .pipe(
        ofType(Pta.LoadPtaTimeOffRequestSuccess),
        filter(({ payload }) => payload.request.timeOffRequestDto.id === this.id),
        takeUntilDestroyed(),
      )
      .subscribe(({ payload }) =>
        this.store.dispatch(
          InboxItemActionCompleted({
            currentInboxStatus: this.route.queryParamMap.get('status'),
            selfHref: selfHref && decodeURIComponent(selfHref),
            shouldStayOnPage: this.status.isPending(payload.request.timeOffRequestDto),
          }),
        ),
      );
  }
}
