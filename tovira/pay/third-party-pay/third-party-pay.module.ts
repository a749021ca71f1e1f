/*
 * Gathers the components that the third-party pay pages use in their templates. It exports the
 * summary module as well, so importing this one is enough for the summaries too.
 */
import { NgModule } from '@angular/core';
import { ThirdPartyPayDetailsContentComponent } from './details-content.component';
import { ThirdPartyPayHistoryListComponent } from './history-list.component';
import { ThirdPartyPayHistorySectionComponent } from './history-section.component';
import { ThirdPartyPaySummaryModule } from './third-party-pay-summary.module';

const PARTS = [
  ThirdPartyPayDetailsContentComponent,
  ThirdPartyPayHistoryListComponent,
  ThirdPartyPayHistorySectionComponent,
  ThirdPartyPaySummaryModule,
];

@NgModule({ imports: PARTS, exports: PARTS })
export class ThirdPartyPayModule {}
