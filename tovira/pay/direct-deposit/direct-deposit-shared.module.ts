/*
 * Bundles the two edit forms and the summary list. One list serves twice because Angular exports a
 * standalone component only if the module imports it.
 */
import { NgModule } from '@angular/core';
import { DirectDepositEditAmountFormComponent } from './forms/edit-amount-form.component';
import { DirectDepositEditDetailsFormComponent } from './forms/edit-details-form.component';
import { DirectDepositSummaryListComponent } from './forms/summary-list.component';

const PARTS = [
  DirectDepositEditAmountFormComponent,
  DirectDepositEditDetailsFormComponent,
  DirectDepositSummaryListComponent,
];

@NgModule({ imports: PARTS, exports: PARTS })
export class DirectDepositSharedModule {}
