/*
 * Shows all campaigns on a page of their own, in a list that loads further pages on demand. The
 * list reads its items, loading state and next page from one store signal, and both of its methods
 * only dispatch a load for a page number. As on the dashboard, a state that is neither loaded nor
 * failed counts as loading.
 */
import { Component, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { LoadCampaigns } from '../giving.actions';
import { givingFeature } from '../giving.slice';
import { CampaignCardsComponent } from './campaign-cards.component';

@Component({
  selector: 'pla-campaigns-list',
  imports: [CampaignCardsComponent, PlaSharedModule],
  template: `
    <pla-infinite-list
      emptyIcon="heart"
      lblEmptyToken="mobile.giving.noCampaigns"
      lblErrorToken="mobile.common.communicationHiccup"
      [wrapInCard]="false"
      [spinnerWrapInCard]="false"
      [items]="campaigns().value"
      [loading]="campaigns().loading || !(campaigns().loaded || campaigns().error)"
      [error]="campaigns().error"
      [hasMore]="campaigns().next"
      (loadMore)="loadMoreCampaigns()"
      (refreshData)="refreshData()">
      <pla-campaign-cards [campaigns]="campaigns().value" />
    </pla-infinite-list>
  `,
})
export class CampaignsListComponent {
  private readonly store = inject(Store);

  /**
   * The dashboard selects the same state, so what is loaded here also changes the campaigns and
   * the count there.
   */
  protected readonly campaigns = this.store.selectSignal(givingFeature.selectCampaigns);

  protected loadMoreCampaigns(): void {
    // The value of next serves both as the hasMore flag and as the page to ask for. The assertion
    // relies on the list asking for more only while next is set.
    this.store.dispatch(LoadCampaigns({ page: this.campaigns().next! }));
  }

  protected refreshData(): void {
    // Asks for the first page again, whatever number of pages has been loaded.
    this.store.dispatch(LoadCampaigns({ page: 1 }));
  }
}

@Component({
  selector: 'pla-campaigns-page',
  imports: [CampaignsListComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/giving" [pageTitle]="'mobile.home.giving_campaigns' | translate" />
    </ion-header>
    <ion-content><pla-campaigns-list /></ion-content>
  `,
})
export class CampaignsPage {}
