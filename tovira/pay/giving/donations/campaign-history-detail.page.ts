/*
 * Shows one campaign's donations for one year, and opens the modals to edit or to donate. The
 * route supplies the campaign and year, which select the history in the store and are also sent
 * with the request to load it. The sections below the header just display that history; their
 * events come back here and become actions. While a donation is being changed, the scheduled
 * section is locked through isChanging.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import { injectIsChanging } from '@tovira/core/state/write-queue';
import { PlaSharedModule } from '@tovira/ui';
import type { Donation } from '../giving-api';
import { GivingComponentsModule } from '../giving-components.module';
import { GivingPreferences } from '../giving-preferences';
import { DONATIONS, LoadCampaignHistory, OpenDonateModal, OpenEditDonationModal } from '../giving.actions';
import { selectCampaignHistory } from '../giving.slice';

/**
 * The list counts as loading until a result or an error exists, which covers the time before the
 * first request. Its refreshData event is what calls load(); nothing in the class does.
 */
@Component({
  selector: 'pla-campaign-history-detail-page',
  imports: [GivingComponentsModule, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        defaultHref="/giving"
        [pageTitle]="history().value?.campaign?.name ?? ('mobile.home.giving_campaign_history' | translate)" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblErrorToken="mobile.common.communicationHiccup"
        [wrapInCard]="false"
        [items]="history().value"
        [loading]="history().loading || !(history().loaded || history().error)"
        [error]="history().error"
        (refreshData)="load()">
        @if (history().value; as value) {
          @let donations = value.donations;
          <pla-campaign-history-header
            [campaignDetail]="value.campaign"
            [campaignDonationYearTotal]="donations.yearTotal" />
          @if (donations.donationsHaveEnded) {
            <pla-donations-ended-message />
          }
          <pla-scheduled-donations
            [campaign]="value.campaign"
            [scheduledDonations]="donations.scheduled"
            [donationsHaveEnded]="donations.donationsHaveEnded"
            [canEdit]="canEdit()"
            [isChanging]="isChanging()"
            (edit)="edit($event)"
            (donate)="donate()" />
          <pla-processing-donations [processingDonations]="donations.processing" />
          <pla-processed-donations [processedDonations]="donations.processed" />
          <pla-campaign-details [campaign]="value.campaign" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class CampaignHistoryDetailPage {
  private readonly store = inject(Store);
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  /**
   * Taken from the snapshot, so later changes of the route parameters aren't followed. A missing
   * year becomes 0, as Number(null) does. The selector below reads this object at once, so it has
   * to be initialized first.
   */
  private readonly shown = { campaignId: this.params.get('campaignId') ?? '', year: Number(this.params.get('year')) };

  protected readonly history = this.store.selectSignal(selectCampaignHistory(this.shown));
  /**
   * Starts as false, so the page is read-only until the preference arrives.
   */
  protected readonly canEdit = toSignal(inject(GivingPreferences).canEditGiving(), { initialValue: false });
  /** A changed donation has a new id, so the one on the screen can't be changed again. */
  protected readonly isChanging = injectIsChanging(() => DONATIONS);

  protected load(): void {
    this.store.dispatch(LoadCampaignHistory(this.shown));
  }

  /** Of a recurring donation, all coming deductions may be listed. A change begins with the first, or it would skip some. */
  protected edit({ donationId }: Donation): void {
    // The row comes from this same list, so at least one entry matches. If the entries with its id
    // fall on the 31st and the 15th, the one on the 15th is opened. filter() returns a new array,
    // which keeps the sort from reordering the list in the store.
    const [donation] = (this.history().value?.donations.scheduled ?? [])
      .filter(one => one.donationId === donationId)
      .sort((one, other) => one.donationDate.localeCompare(other.donationDate));
    this.store.dispatch(OpenEditDonationModal({ donation }));
  }

  protected donate(): void {
    this.store.dispatch(OpenDonateModal({ campaignId: this.shown.campaignId }));
  }
}
