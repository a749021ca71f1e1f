/*
 * Shows a card with a message, one button and a sign-in note. The `hasBenefits` input picks the
 * label, which is also inserted into the message, and a press hands `bqInitiationUrl` to the
 * service that opens the system browser.
 */
import { Component, inject, input } from '@angular/core';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { PlaSharedModule } from '@tovira/ui';

/** The banner that leads into the enrollment flow, which opens in the phone's browser. */
@Component({
  selector: 'pla-benefits-quorin',
  imports: [PlaSharedModule],
  template: `
    @let buttonName = (hasBenefits() ? 'mobile.benefits.update' : 'mobile.benefits.enroll') | translate;
    <div class="pla-surface">
      <p class="pla-padded">{{ 'mobile.benefits.update.message' | translate: { buttonName } }}</p>
      <div class="pla-buttons">
        <zuv-button emphasis="mid" (zuvMenuTrigger)="openUrl.openInSystemBrowser(bqInitiationUrl())">{{
          buttonName
        }}</zuv-button>
      </div>
      <p class="pla-note">{{ 'mobile.benefits.signin' | translate }}</p>
    </div>
  `,
  styles: `
    p {
      margin-top: 0;
    }
    .pla-padded {
      margin-bottom: 0;
    }
    .pla-buttons {
      margin-block: 0 var(--zuv_ref_spacing_08);
    }
    .pla-note {
      text-align: center;
    }
  `,
})
export class BenefitsQuorinComponent {
  protected readonly openUrl = inject(OpenUrlWindowService);

  /**
   * Until the parent says otherwise, the button offers to enroll rather than to update.
   */
  readonly hasBenefits = input(false);
  /**
   * Passed on unchecked, so the parent must supply a web address; `BenefitsPage` renders the
   * banner only when it has one.
   */
  readonly bqInitiationUrl = input.required<string>();
}
