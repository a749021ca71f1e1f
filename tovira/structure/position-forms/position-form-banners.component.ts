import { Component, ElementRef, afterRenderEffect, computed, inject, input, output } from '@angular/core';
import type { NotificationStatus } from '../core';
import { ErrorBannerComponent, notificationMessageOf } from '../shared';

/** That something could not be loaded, and the structure's notice, above a form. */
@Component({
  selector: 'bs-pa-position-form-banners',
  imports: [ErrorBannerComponent],
  template: `
    @if (hasError()) {
      <bs-pa-error-banner (refreshClickEvent)="refreshClickEvent.emit()" />
    }
    <bs-pa-error-banner [message]="notice()" [isNotificationBanner]="notificationStatus()?.showNotification" />
  `,
  styles: ':host { display: block; }',
})
export class PositionFormBannersComponent {
  readonly hasError = input(false);
  readonly isDraft = input(false);
  readonly notificationStatus = input<NotificationStatus>();
  readonly refreshClickEvent = output();

  protected readonly notice = computed(() => notificationMessageOf(this.isDraft()));

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The save button is at the other end of the page.
    afterRenderEffect(() => {
      if (this.hasError()) host.scrollIntoView?.({ block: 'center' });
    });
  }
}
