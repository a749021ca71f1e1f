/*
 * Lays out the ptm part of the time off hub: the plan in the header, then the requests and, with
 * the flag for viewing one's own ptm time off, the balances. It passes no data on, so the children
 * get their own. The host generates no box, so header and section take part in the parent's layout
 * directly.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PtmTimeOffPlanSummaryComponent } from './ptm-time-off-plan-summary.component';
import {
  PtmTimeOffBalancesListSummaryComponent,
  PtmTimeOffRequestsListSummaryComponent,
} from './ptm-time-off-summaries';

@Component({
  selector: 'ptm-time-off-view',
  imports: [
    PlaSharedModule,
    PtmTimeOffBalancesListSummaryComponent,
    PtmTimeOffPlanSummaryComponent,
    PtmTimeOffRequestsListSummaryComponent,
  ],
  template: `
    <pla-display-header><ptm-time-off-plan-summary /></pla-display-header>
    <pla-section>
      <ptm-time-off-requests-list-summary />
      <ptm-time-off-balances-list-summary *plaRequiredFlags="['PTM_MYSELF_TIME_OFF_VIEW']" />
    </pla-section>
  `,
  styles: ':host { display: contents; }',
})
export class PtmTimeOffView {}
