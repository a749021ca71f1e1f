/*
 * Offers three standalone components and a pipe as one module. A single list serves as imports and
 * exports, so the two can't differ.
 */
import { NgModule } from '@angular/core';
import { GenericPayCardSliderComponent } from './generic-pay-card-slider.component';
import { PayInsightsListComponent } from './pay-insights-list.component';
import { PayMoneyPipe } from './pay-money.pipe';
import { PayPdfToolbarComponent } from './pay-pdf-toolbar.component';

const PARTS = [GenericPayCardSliderComponent, PayInsightsListComponent, PayMoneyPipe, PayPdfToolbarComponent];

@NgModule({ imports: PARTS, exports: PARTS })
export class PaySharedComponentsModule {}
