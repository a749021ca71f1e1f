import { Component, ElementRef, afterRenderEffect, computed, inject, input, output } from '@angular/core';
import type { NotificationStatus } from '../core';
import { ErrorBannerComponent, notificationMessageOf } from '../shared';

/** The banners above a position form: the structure's notice, and an error if something couldn't be loaded. */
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
    // The save button is at the bottom of the page, far from this banner.
    afterRenderEffect(() => {
      if (this.hasError()) host.scrollIntoView?.({ block: 'center' });
    });
  }
}
