/*
 * Bundles the standalone account lists and the summary section: a module importing this one can
 * use them in its templates without importing each itself.
 */
import { NgModule } from '@angular/core';
import {
  ActiveDirectDepositListContainerComponent,
  InactiveDirectDepositListContainerComponent,
} from './lists/account-views';
import { DirectDepositSummarySectionComponent } from './lists/direct-deposit-summary-section.component';

const PARTS = [
  ActiveDirectDepositListContainerComponent,
  InactiveDirectDepositListContainerComponent,
  DirectDepositSummarySectionComponent,
];

@NgModule({ imports: PARTS, exports: PARTS })
export class DirectDepositComponentsModule {}
