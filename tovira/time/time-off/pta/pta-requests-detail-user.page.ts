import { Component, computed, inject } from '@angular/core';
import { DialogService } from '@frame/ui/dialog.service';
import { oneAtATime } from '@frame/ui/overlays';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { PtaSharedModule } from '../../pta';
import { PtaRequestPageBase } from './pta-request-page-base';
import { PtaTimeOffElement } from './pta-time-off-api';
import { PtaTimeOffRequestDetailsComponent } from './pta-time-off-request-details.component';
import { CancelPtaTimeOffDays } from './pta-time-off.slice';

/** The employee's own request, whose days can be cancelled. */
@Component({
  selector: 'pta-requests-detail-user-page',
  imports: [PlaSharedModule, PtaSharedModule, PtaTimeOffRequestDetailsComponent],
  template: `
    <pta-error-detection>
      <ion-header>
        <pla-app-bar
          defaultHref="/time-off"
          [pageTitle]="'mobile.menu.timeOffRequest' | translate"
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
              [(checkBoxes)]="checkBoxes" />
            @if (!readOnly()) {
              <div class="pla-buttons">
                <zuv-button [disabled]="!userActivated()" (zuvMenuTrigger)="cancel()">{{
                  'pta.mob_cancel_time_off' | translate
                }}</zuv-button>
              </div>
            }
          }
        </pla-infinite-list>
      </ion-content>
    </pta-error-detection>
  `,
})
export class PtaRequestsDetailUserPage extends PtaRequestPageBase {
  private readonly dialogs = inject(DialogService);

  protected readonly SELECTABLE_STATUS = [this.status.STATUS_TYPES.PENDING, this.status.STATUS_TYPES.APPROVED];
  protected readonly element = PtaTimeOffElement.CANCEL;

  protected readonly userActivated = computed(
    () => this.hasValueSelected() && !this.writing() && !this.state().loading,
  );
  protected readonly actions = computed((): AppBarAction[] =>
    this.readOnly()
      ? []
      : [{ label: { translationKey: 'pta.mob_selectall' }, isPrimary: true, handler: () => this.selectAll() }],
  );

  protected readonly cancel = oneAtATime(async () => {
    const isSure = await this.dialogs.confirm({
      header: 'pta.pto.cancel_days_question',
      confirm: 'pta.mob_cancel_time_off',
      cancel: 'pta.pto.keep_days',
    });
    if (isSure) this.store.dispatch(CancelPtaTimeOffDays({ id: this.id, todIdsToCancel: this.selectedIds() }));
  });
}
