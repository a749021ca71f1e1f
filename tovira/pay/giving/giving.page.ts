/*
 * Lays out the giving page as two tabs, the campaigns and the user's own donations, and leaves
 * loading and display to the component in each tab.
 */
import { Component, signal } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { CampaignDashboardComponent } from './campaigns/campaign-dashboard.component';
import { DonationHistoryComponent } from './donations/donation-history.component';

@Component({
  selector: 'pla-giving-page',
  imports: [CampaignDashboardComponent, DonationHistoryComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.giving' | translate" />
    </ion-header>
    <pla-tabs fill idPrefix="giving" [label]="'mobile.home.giving' | translate" [(selectedIndex)]="selectedViewIndex">
      <pla-tab [label]="'mobile.giving.campaigns' | translate">
        <ion-content><pla-campaign-dashboard /></ion-content>
      </pla-tab>
      <pla-tab [label]="'mobile.giving.myDonations' | translate">
        <ion-content><pla-donation-history /></ion-content>
      </pla-tab>
    </pla-tabs>
  `,
})
export class GivingPage {
  /**
   * Bound in both directions, so a tap on a tab writes it back. 0 is the campaigns, 1 the
   * donations.
   */
  protected readonly selectedViewIndex = signal(0);
}
