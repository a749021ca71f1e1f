/*
 * Shows a campaign's description, tax note and last deduction date, each only where it is set. If
 * all three are missing, the heading goes too and nothing is rendered. The description is HTML, so
 * it passes through the sanitizing pipe with the shared configuration before it is bound as
 * markup.
 */
import { Component, computed, input } from '@angular/core';
import { PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';
import type { Campaign } from '../giving-api';
import { DEDUCTION_END_FORMAT, SANITIZE_CONFIG } from '../giving-formats';

@Component({
  selector: 'pla-campaign-details',
  imports: [PlaSharedModule, SanitizeHtmlPipe],
  template: `
    @if (hasDetails()) {
      <pla-section-heading [label]="'mobile.giving.campaignDetails' | translate" />
      <div class="pla-surface pla-divided">
        @if (campaign().description) {
          <div
            class="pla-padded description"
            [innerHTML]="campaign().description | plaSanitizeHtml: sanitizeConfig"></div>
        }
        @if (campaign().isTaxDeductible) {
          <p class="pla-padded">
            <zuv-icon name="checkmark" aria-hidden="true" />{{ 'mobile.giving.isTaxDeductible' | translate }}
          </p>
        }
        @if (campaign().deductionEndDate; as end) {
          <pla-detail [label]="'mobile.giving.lastDeductionDate' | translate">{{
            end | plaDate: endFormat
          }}</pla-detail>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    /* The description brings styles of its own, which must not draw over the app. */
    .description {
      contain: paint;
      overflow-wrap: anywhere;
    }
    p {
      display: flex;
      gap: var(--zuv_ref_spacing_08);
      align-items: center;
      margin: 0;
    }
  `,
})
export class CampaignDetailsComponent {
  readonly campaign = input.required<Campaign>();

  /**
   * Has to test the same fields as the blocks in the template. A field added there alone would
   * stay hidden for a campaign that has nothing else to show.
   */
  protected readonly hasDetails = computed(() => {
    const { description, isTaxDeductible, deductionEndDate } = this.campaign();
    // An empty description, false and null all count as missing. A campaign with nothing but an
    // end date still gives true.
    return !!(description || isTaxDeductible || deductionEndDate);
  });
  /**
   * The template can reach members of the class but not imported constants, hence this field and
   * the next.
   */
  protected readonly sanitizeConfig = SANITIZE_CONFIG;
  protected readonly endFormat = DEDUCTION_END_FORMAT;
}
