/*
 * Lays out the time-off page: a header, then the summary of the requests above that of the
 * balances. All of it sits inside the error detection component, whose own header is switched off.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { PtaErrorDetectionComponent } from '../../pta/error/pta-error-detection.component';
import { PtaTimeOffBalancesListSummaryComponent } from './pta-time-off-balances';
import { PtaTimeOffDisplayHeaderComponent } from './pta-time-off-display-header.component';
import { PtaTimeOffRequestsListSummaryComponent } from './pta-time-off-lists';

/**
 * With display: contents the host has no box of its own, so its content takes part directly in the
 * layout of the parent.
 */
@Component({
  selector: 'pta-time-off-view',
  imports: [
    PlaSharedModule,
    PtaErrorDetectionComponent,
    PtaTimeOffBalancesListSummaryComponent,
    PtaTimeOffDisplayHeaderComponent,
    PtaTimeOffRequestsListSummaryComponent,
  ],
  template: `
    <pta-error-detection disableHeader>
      <pla-display-header><pta-time-off-display-header /></pla-display-header>
      <pla-section>
        <pta-time-off-requests-list-summary />
        <pta-time-off-balances-list-summary />
      </pla-section>
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaTimeOffView {}
