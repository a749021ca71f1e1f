/*
 * Places the shared no-access notice under the feedback title; the feedback hub leads here when
 * the permission is missing.
 */
import { Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { PerformanceNoAccessComponent } from '../../core';

@Component({
  selector: 'pla-feedback-about-me-no-access',
  imports: [PerformanceNoAccessComponent, TranslatePipe],
  template: `<pla-performance-no-access [pageTitle]="'mobile.perf.feedback' | translate" />`,
})
export class FeedbackAboutMeNoAccessPage {}
