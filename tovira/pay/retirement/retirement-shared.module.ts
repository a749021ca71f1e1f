/*
 * Bundles the four display components of the retirement pages, so that the hub and the detail page
 * import one module instead of each part. The one list serves as both imports and exports:
 * exporting is what makes the components usable in the importing pages' templates.
 */
import { NgModule } from '@angular/core';
import { RetirementContributionsComponent } from './contributions.component';
import { RetirementPlanInfoComponent } from './plan-info.component';
import { RetirementPlanSummaryComponent } from './plan-summary.component';
import { RetirementSummaryHeaderComponent } from './summary-header.component';

const PARTS = [
  RetirementContributionsComponent,
  RetirementPlanInfoComponent,
  RetirementPlanSummaryComponent,
  RetirementSummaryHeaderComponent,
];

@NgModule({ imports: PARTS, exports: PARTS })
export class RetirementSharedModule {}
