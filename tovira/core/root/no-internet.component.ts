import { Component } from '@angular/core';
import { ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';

/** Stands above the page, which keeps all that the user has typed. */
@Component({
  selector: 'pla-no-internet',
  host: { role: 'status' },
  imports: [TranslatePipe, ZuvIcon],
  template: `
    <zuv-icon name="warning" isDark aria-hidden="true" />
    <span>{{ 'mobile.common.communicationHiccup' | translate }}</span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: calc(8px + env(safe-area-inset-top)) 16px 8px;
      background: var(--ion-color-dark);
      color: var(--ion-color-dark-contrast);
      font-size: 0.875rem;
    }
  `,
})
export class NoInternetComponent {}
