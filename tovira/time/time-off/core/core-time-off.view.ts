/*
 * Lays out the core time-off overview: the plan summary in the header, and below it recent
 * requests, balances and accruals. The balances rely on the plan summary to load their plans, so
 * the two belong together.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { CoreTimeOffPlanSummaryComponent } from './core-time-off-plan-summary.component';
import { CoreTimeOffSummaryModule } from './core-time-off-summaries';

@Component({
  selector: 'core-time-off-view',
  imports: [CoreTimeOffPlanSummaryComponent, CoreTimeOffSummaryModule, PlaSharedModule],
  template: `
    <pla-display-header><core-time-off-plan-summary /></pla-display-header>
    <pla-section>
      <core-time-off-requests-list-summary />
      <core-time-off-balances-list-summary />
      <core-time-off-accruals-list-summary />
    </pla-section>
  `,
  styles: ':host { display: contents; }',
})
export class CoreTimeOffView {}
