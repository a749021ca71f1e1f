import { Component } from '@angular/core';
import { TranslatePipe } from '@frame/language';

/** Shown above the page, which keeps everything that the user has typed. */
@Component({
  selector: 'pla-no-internet',
  host: { role: 'status' },
  imports: [TranslatePipe],
  template: `
    <!-- Inline, because an icon can't be loaded without a network. -->
    <svg viewBox="0 -960 960 960" aria-hidden="true">
      <path
        d="M92-120q-9 0-15.5-4T66-135q-4-7-4.5-14.5T66-165l388-670q5-8 11.5-11.5T480-850q8 0 14.5 3.5T506-835l388 670q5 8 4.5 15.5T894-135q-4 7-10.5 11t-15.5 4H92Zm413.5-125.5Q514-254 514-267t-8.5-21.5Q497-297 484-297t-21.5 8.5Q454-280 454-267t8.5 21.5Q471-237 484-237t21.5-8.5Zm0-111Q514-365 514-378v-164q0-13-8.5-21.5T484-572q-13 0-21.5 8.5T454-542v164q0 13 8.5 21.5T484-348q13 0 21.5-8.5Z" />
    </svg>
    <span>{{ 'mobile.common.communicationHiccup' | translate }}</span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      padding: calc(var(--zuv_ref_spacing_08) + env(safe-area-inset-top)) var(--pla-gap) var(--zuv_ref_spacing_08);
      background: var(--ion-color-dark);
      color: var(--ion-color-dark-contrast);
      font-size: 0.875rem;
    }

    svg {
      flex: none;
      width: 1rem;
      fill: currentColor;
    }
  `,
})
export class NoInternetComponent {}
