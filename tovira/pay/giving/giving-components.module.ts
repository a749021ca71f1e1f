/*
 * Bundles standalone components, so that importing this one module makes each of them available in
 * a template.
 */
import { NgModule } from '@angular/core';
import { CampaignDetailsComponent } from './campaigns/campaign-details.component';
import { CampaignProgressComponent } from './campaigns/campaign-summary.component';
import {
  CampaignHistoryHeaderComponent,
  DonationsEndedMessageComponent,
  ProcessedDonationsComponent,
  ProcessingDonationsComponent,
  ScheduledDonationsComponent,
} from './donations/campaign-sections';

/**
 * Used for both imports and exports: a module can re-export a standalone component only if it also
 * imports it. A component added here gets both.
 */
const components = [
  CampaignDetailsComponent,
  CampaignHistoryHeaderComponent,
  CampaignProgressComponent,
  DonationsEndedMessageComponent,
  ProcessedDonationsComponent,
  ProcessingDonationsComponent,
  ScheduledDonationsComponent,
];

/** The sections about one campaign, which its history page and the forms share. */
@NgModule({ imports: components, exports: components })
export class GivingComponentsModule {}
