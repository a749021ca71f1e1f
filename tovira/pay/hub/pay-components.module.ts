/*
 * Bundles the sections of the pay hub so that a page gets them with one import; the shared list
 * keeps imports and exports the same.
 */
import { NgModule } from '@angular/core';
import { NextRegularPayComponent } from './next-regular-pay.component';
import { PayStatementsSectionComponent } from './pay-statements-section.component';
import { PaySummaryComponent } from './pay-summary.component';
import { TaxFormsSectionComponent } from './tax-forms-section.component';

const PARTS = [NextRegularPayComponent, PayStatementsSectionComponent, PaySummaryComponent, TaxFormsSectionComponent];

@NgModule({ imports: PARTS, exports: PARTS })
export class PayComponentsModule {}
