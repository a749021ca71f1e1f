/*
 * Bundles the two summary components so that importers can use both in their templates.
 */
import { NgModule } from '@angular/core';
import { ThirdPartyPaySummaryComponent } from './summary.component';
import { ThirdPartyPaySummaryViewComponent } from './summary-view.component';

const PARTS = [ThirdPartyPaySummaryComponent, ThirdPartyPaySummaryViewComponent];

@NgModule({ imports: PARTS, exports: PARTS })
export class ThirdPartyPaySummaryModule {}
