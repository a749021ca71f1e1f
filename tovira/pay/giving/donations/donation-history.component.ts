/*
 * Shows the user's donations of one year below a year selector and leads on to the history of a
 * campaign. The year in the page's address decides what is shown: choosing a year writes the
 * address, currentYear derives from it, and year lets the store's donations through if they belong
 * to that year. The component requests nothing when it opens: the effects load the year on
 * navigation, and load() serves the list's refresh event.
 */
import { Component, computed, inject } from '@angular/core';
import { NavigationDataService, injectQuery } from '@frame/navigation';
import { notLoaded } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { LoadDonationYear } from '../giving.actions';
import { givingFeature, selectDonationYears } from '../giving.slice';
import { DonationYearTotalComponent, DonationYtdSummaryComponent, DonationsListComponent } from './donation-lists';

@Component({
  selector: 'pla-donation-history',
  imports: [DonationYearTotalComponent, DonationYtdSummaryComponent, DonationsListComponent, PlaSharedModule],
  template: `
    @if (donationYears().length) {
      <div class="pla-buttons">
        <pla-year-selector
          [years]="donationYears()"
          [selectedYear]="currentYear()"
          (yearSelected)="yearChanged($event)" />
      </div>
    }
    <pla-infinite-list
      emptyIcon="heart"
      lblErrorToken="mobile.common.communicationHiccup"
      [lblEmptyToken]="donationYears().length ? 'mobile.giving.noProcessedDonations' : 'mobile.giving.noDonationsMade'"
      [wrapInCard]="false"
      [items]="donations()"
      [loading]="year().loading || !(year().loaded || year().error)"
      [error]="year().error"
      (refreshData)="load()">
      @if (donations(); as donations) {
        <div class="pla-surface pla-columns">
          <pla-donation-year-total [donationYearTotals]="totals()" [selectedYear]="currentYear()" />
        </div>
        @if (donations.scheduled.length) {
          <pla-donations-list
            [header]="'mobile.giving.scheduled' | translate"
            [donations]="donations.scheduled"
            (donationClicked)="openCampaignHistory($event)" />
        }
        @if (donations.processing.length) {
          <pla-donations-list
            [header]="'mobile.giving.processing' | translate"
            [donations]="donations.processing"
            (donationClicked)="openCampaignHistory($event)" />
        }
        @if (donations.summary.campaigns.length) {
          <pla-donation-ytd-summary
            [donationYtdSummary]="donations.summary"
            (summarySelected)="openCampaignHistory($event)" />
        }
      }
    </pla-infinite-list>
  `,
})
export class DonationHistoryComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  private readonly yearInAddress = injectQuery('year');
  private readonly loadedYear = this.store.selectSignal(givingFeature.selectShownYear);
  private readonly loadedDonations = this.store.selectSignal(givingFeature.selectYearDonations);

  protected readonly donationYears = this.store.selectSignal(selectDonationYears);
  protected readonly totals = this.store.selectSignal(givingFeature.selectYearTotals);
  /**
   * A missing year or one that isn't a number falls back to this year: "2023" gives 2023, while
   * "abc" gives NaN, which is falsy. The effect for the giving page has the same fallback. The two
   * must agree, or year would wait for donations that were not requested.
   */
  protected readonly currentYear = computed(() => Number(this.yearInAddress()) || new Date().getFullYear());
  /**
   * After a change of year, the store may still hold the donations of the previous one. An
   * unloaded state then takes their place, which the template shows as loading because it is
   * neither loaded nor failed.
   */
  protected readonly year = computed(() =>
    this.loadedYear() === this.currentYear() ? this.loadedDonations() : notLoaded(null),
  );
  /** Null for a year without any. */
  protected readonly donations = computed(() => {
    // If all three lists are empty, the result is null, so that the template's outer condition
    // also leaves out the year total.
    const { value } = this.year();
    return value?.scheduled.length || value?.processing.length || value?.summary.campaigns.length ? value : null;
  });

  /** The new address loads the year. */
  protected yearChanged(year: number): void {
    this.yearInAddress.set(String(year));
  }

  protected load(): void {
    this.store.dispatch(LoadDonationYear({ year: this.currentYear() }));
  }

  /**
   * Takes anything with a campaignId, because both single donations and campaign totals lead here.
   * The year goes along since the history page loads a campaign's donations by year.
   */
  protected openCampaignHistory({ campaignId }: { campaignId: string }): void {
    this.navigation.forward('CampaignHistoryDetailPage', { params: { campaignId, year: this.currentYear() } });
  }
}
