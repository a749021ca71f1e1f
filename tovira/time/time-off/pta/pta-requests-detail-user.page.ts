/*
 * Lets employees cancel days of their own request. The base class loads the request and works out
 * which days can be ticked and whether the user may act at all; this page adds a button that asks
 * for confirmation and dispatches the ticked ids. The result comes back through the store's
 * signals, and while the write runs, the page shows the checking notice and disables the button.
 */
import { Component } from '@angular/core';
import { oneAtATime } from '@frame/ui/overlays';
import { FooterButtonsComponent, PlaSharedModule } from '@tovira/ui';
import { CheckingChangeComponent } from '../../pages/checking-change.component';
import { PtaSharedModule } from '../../pta';
import { PtaRequestPageBase } from './pta-request-page-base';
import { PtaTimeOffElement } from './pta-time-off-api';
import { PtaTimeOffRequestDetailsComponent } from './pta-time-off-request-details.component';
import { CancelPtaTimeOffDays } from './pta-time-off.slice';

/** The employee's own request, whose days can be cancelled. */
@Component({
  selector: 'pta-requests-detail-user-page',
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
        <pla-app-bar defaultHref="/time-off" [pageTitle]="'mobile.menu.timeOffRequest' | translate" />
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
          <zuv-button expand emphasis="mid" [disabled]="isBusy()" (zuvMenuTrigger)="cancel()">{{
            'pta.mob_cancel_time_off' | translate
          }}</zuv-button>
        </pla-footer-buttons>
      }
    </pta-error-detection>
  `,
})
export class PtaRequestsDetailUserPage extends PtaRequestPageBase {
  /**
   * Of three days that are PENDING, APPROVED and DENIED, the first two can be ticked. A request
   * with just DENIED or CANCELLED days has none to tick, so it is read-only and the button
   * disappears.
   */
  protected readonly SELECTABLE_STATUS = [this.status.STATUS_TYPES.PENDING, this.status.STATUS_TYPES.APPROVED];
  protected readonly element = PtaTimeOffElement.CANCEL;

  protected readonly cancel = oneAtATime(async () => {
    const todIdsToCancel = this.chosenDays();
    // Undefined while the page is busy or without a ticked day, and then no question is asked.
    if (!todIdsToCancel) return;
    const isSure = await this.dialogs.confirm({
      header: 'pta.pto.cancel_days_question',
      confirm: 'pta.mob_cancel_time_off',
      cancel: 'pta.pto.keep_days',
    });
    if (isSure) this.store.dispatch(CancelPtaTimeOffDays({ id: this.id, todIdsToCancel }));
  });
}
