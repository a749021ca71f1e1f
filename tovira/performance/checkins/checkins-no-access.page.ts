import { Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { PerformanceNoAccessComponent } from '../core/no-access.component';

@Component({
  imports: [PerformanceNoAccessComponent, TranslatePipe],
  template: `<pla-performance-no-access [pageTitle]="'mobile.perf.checkins.featureName' | translate" />`,
})
export class CheckinsNoAccessPage {}
