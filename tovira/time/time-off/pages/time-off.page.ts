import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PageLoads } from '../../pages/page-loads';
import { PtaErrorDetectionComponent } from '../../pta/error/pta-error-detection.component';
import { CoreTimeOffPlanSummaryComponent } from '../core/core-time-off-plan-summary.component';
import { CoreTimeOffSummaryModule } from '../core/core-time-off-summaries';
import { PtaTimeOffBalancesListSummaryComponent } from '../pta/pta-time-off-balances';
import { PtaTimeOffDisplayHeaderComponent } from '../pta/pta-time-off-display-header.component';
import { PtaTimeOffRequestsListSummaryComponent } from '../pta/pta-time-off-lists';
import { PtmTimeOffPlanSummaryComponent } from '../ptm/ptm-time-off-plan-summary.component';
import {
  PtmTimeOffBalancesListSummaryComponent,
  PtmTimeOffRequestsListSummaryComponent,
} from '../ptm/ptm-time-off-summaries';
import { TimeOffPageBase } from './time-off-page-base';
import { TimeProductHeaderComponent } from './time-product-header.component';
import { VaqBalanceTransactionsListSummaryComponent } from '../vaq/vaq-balance-transactions';
import { VaqPolicyBalanceHeaderComponent, VaqTimeOffBalancesListSummaryComponent } from '../vaq/vaq-balances';
import { VaqTimeOffRequestsListSummaryComponent } from '../vaq/vaq-requests';
import { VaqEmployeeTeamTimeOffRequestsSummaryComponent } from '../vaq/vaq-team-time-off';
import { VaqTimeOffContextComponent } from '../vaq/vaq-toa-context';

/** The hub: the balance, the way to a request, and the latest of each list. */
@Component({
  selector: 'pla-time-off-page',
  imports: [
    CoreTimeOffPlanSummaryComponent,
    CoreTimeOffSummaryModule,
    PlaSharedModule,
    PtaErrorDetectionComponent,
    PtaTimeOffBalancesListSummaryComponent,
    PtaTimeOffDisplayHeaderComponent,
    PtaTimeOffRequestsListSummaryComponent,
    PtmTimeOffBalancesListSummaryComponent,
    PtmTimeOffPlanSummaryComponent,
    PtmTimeOffRequestsListSummaryComponent,
    TimeProductHeaderComponent,
    VaqBalanceTransactionsListSummaryComponent,
    VaqEmployeeTeamTimeOffRequestsSummaryComponent,
    VaqPolicyBalanceHeaderComponent,
    VaqTimeOffBalancesListSummaryComponent,
    VaqTimeOffContextComponent,
    VaqTimeOffRequestsListSummaryComponent,
  ],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.timeOff' | translate" [employeeId]="employeeId()" />
      @if (!employeeId()) {
        <pla-time-product-header />
      }
      @if (showsVaq()) {
        <vaq-time-off-context />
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

        @if (showsVaq()) {
          <pla-display-header><vaq-policy-balance-header /></pla-display-header>
          <pla-section>
            <vaq-time-off-requests-list-summary />
            <vaq-time-off-balances-list-summary />
            <vaq-time-off-balance-transactions-list-summary />
            <vaq-employee-team-time-off-requests-summary *plaRequiredFlags="['EMPLOYEE_TEAM_CALENDAR']" />
          </pla-section>
        }

        @if (product() === 'PTA') {
          <pta-error-detection disableHeader>
            <pla-display-header><pta-time-off-display-header /></pla-display-header>
            <pla-section>
              <pta-time-off-requests-list-summary />
              <pta-time-off-balances-list-summary />
            </pla-section>
          </pta-error-detection>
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
