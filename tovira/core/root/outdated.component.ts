/*
 * Shows a message with a retry button while `ShownData` reports outdated data and the store
 * doesn't report the app as offline. The host with its `status` role stays in the document even
 * when the message is absent, so that screen readers announce the text once it appears inside.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@frame/language';
import { ShownData } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { getIsOffline } from '../state/app.reducer';

/** Says above a page that its old data has stayed because a reload failed. Without a network, another message does. */
@Component({
  selector: 'pla-outdated',
  host: { role: 'status' },
  imports: [TranslatePipe],
  template: `
    @if (data.isOutdated() && !isOffline()) {
      <div>
        <span>{{ 'mobile.common.outdated' | translate }}</span>
        <button type="button" (click)="data.reload()">{{ 'mobile.common.tryAgain' | translate }}</button>
      </div>
    }
  `,
  styles: `
    div {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--pla-gap);
      padding: env(safe-area-inset-top) var(--pla-gap) 0;
      background: var(--ion-color-dark);
      color: var(--ion-color-dark-contrast);
      font-size: 0.875rem;
    }

    button {
      min-height: 44px;
      padding: 0;
      background: none;
      color: inherit;
      font: inherit;
      font-weight: 600;
      text-decoration: underline;
    }
  `,
})
export class OutdatedComponent {
  /**
   * The button reloads through the same instance that the condition reads.
   */
  protected readonly data = inject(ShownData);
  /**
   * As a signal, it hides the message when the network is lost, even if the data stays outdated.
   */
  protected readonly isOffline = inject(Store).selectSignal(getIsOffline);
}
