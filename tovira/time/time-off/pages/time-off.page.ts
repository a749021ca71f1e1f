import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PageLoads } from '../../pages/page-loads';
import { CoreTimeOffPlanSummaryComponent } from '../core/core-time-off-plan-summary.component';
import { CoreTimeOffSummaryModule } from '../core/core-time-off-summaries';
import { PtmTimeOffPlanSummaryComponent } from '../ptm/ptm-time-off-plan-summary.component';
import {
  PtmTimeOffBalancesListSummaryComponent,
  PtmTimeOffRequestsListSummaryComponent,
} from '../ptm/ptm-time-off-summaries';
import { TimeOffPageBase } from './time-off-page-base';
import { TimeProductHeaderComponent } from './time-product-header.component';

/** The hub: the balance, the way to a request, and the latest of each list. */
@Component({
  selector: 'pla-time-off-page',
  imports: [
    CoreTimeOffPlanSummaryComponent,
    CoreTimeOffSummaryModule,
    PlaSharedModule,
    PtmTimeOffBalancesListSummaryComponent,
    PtmTimeOffPlanSummaryComponent,
    PtmTimeOffRequestsListSummaryComponent,
    TimeProductHeaderComponent,
  ],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.timeOff' | translate" [employeeId]="employeeId()" />
      @if (!employeeId()) {
        <pla-time-product-header />
      }
    </ion-header>
    <ion-content>
      <pla-hub (doRefresh)="loads.refresh($event)">
        @if (showsCore()) {
          <pla-display-header><core-time-off-plan-summary /></pla-display-header>
          <pla-section>
            <core-time-off-requests-list-summary />
            <core-time-off-balances-list-summary />
            <core-time-off-accruals-list-summary />
          </pla-section>
        }

        @if (product() === 'PTM') {
          <pla-display-header><ptm-time-off-plan-summary /></pla-display-header>
          <pla-section>
            <ptm-time-off-requests-list-summary />
            <ptm-time-off-balances-list-summary *plaRequiredFlags="['PTM_MYSELF_TIME_OFF_VIEW']" />
          </pla-section>
        }
      </pla-hub>
    </ion-content>
  `,
})
export class TimeOffPage extends TimeOffPageBase {}
