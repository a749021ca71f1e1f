/*
 * Lays out the time-off page as a header with the policy balance above one section of summaries.
 * Requests, balances and transactions are rendered unconditionally, the team's time off only with
 * its feature flag. No inputs are passed down, so the summaries get their data without this view.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { VaqBalanceTransactionsListSummaryComponent } from './vaq-balance-transactions';
import { VaqPolicyBalanceHeaderComponent, VaqTimeOffBalancesListSummaryComponent } from './vaq-balances';
import { VaqTimeOffRequestsListSummaryComponent } from './vaq-requests';
import { VaqEmployeeTeamTimeOffRequestsSummaryComponent } from './vaq-team-time-off';

export { VaqTimeOffContextComponent } from './vaq-toa-context';

/**
 * `display: contents` gives the host no box, so the header and the section take part directly in
 * the parent's layout.
 */
@Component({
  selector: 'vaq-time-off-view',
  imports: [
    PlaSharedModule,
    VaqBalanceTransactionsListSummaryComponent,
    VaqEmployeeTeamTimeOffRequestsSummaryComponent,
    VaqPolicyBalanceHeaderComponent,
    VaqTimeOffBalancesListSummaryComponent,
    VaqTimeOffRequestsListSummaryComponent,
  ],
  template: `
    <pla-display-header><vaq-policy-balance-header /></pla-display-header>
    <pla-section>
      <vaq-time-off-requests-list-summary />
      <vaq-time-off-balances-list-summary />
      <vaq-time-off-balance-transactions-list-summary />
      <vaq-employee-team-time-off-requests-summary *plaRequiredFlags="['EMPLOYEE_TEAM_CALENDAR']" />
    </pla-section>
  `,
  styles: ':host { display: contents; }',
})
export class VaqTimeOffView {}
