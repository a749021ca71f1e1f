/*
 * Shows the first few campaigns in the store, with a link to the full page when the store holds
 * more. The cards and the count derive from one store signal, and a refresh only dispatches an
 * action whose result comes back through that signal. A state that is neither loaded nor failed
 * counts as loading, so the empty message does not appear before the first answer.
 */
import { Component, computed, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { LoadCampaigns } from '../giving.actions';
import { givingFeature } from '../giving.slice';
import { CampaignCardsComponent } from './campaign-cards.component';

/**
 * With five campaigns in the store, three cards are shown and 5 > 3 brings up the link. With three
 * or fewer the link is left out.
 */
const SHOWN_CAMPAIGNS = 3;

@Component({
  selector: 'pla-campaign-dashboard',
  imports: [CampaignCardsComponent, PlaSharedModule],
  template: `
    <pla-infinite-list
      useEmptyTemplate
      lblErrorToken="mobile.common.communicationHiccup"
      [wrapInCard]="false"
      [items]="campaigns()"
      [loading]="active().loading || !(active().loaded || active().error)"
      [error]="active().error"
      (refreshData)="refreshData()">
      <pla-section-heading
        [label]="'mobile.giving.campaigns' | translate"
        [actions]="campaignSize() > campaigns().length ? actions : []" />
      <pla-campaign-cards [campaigns]="campaigns()" />
      <pla-list-placeholder slot="empty-template" icon="heart" data-automation="empty-campaign-dashboard">
        {{ 'mobile.giving.noActiveCampaigns' | translate }}
      </pla-list-placeholder>
    </pla-infinite-list>
  `,
})
export class CampaignDashboardComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  protected readonly active = this.store.selectSignal(givingFeature.selectCampaigns);
  protected readonly campaigns = computed(() => this.active().value.slice(0, SHOWN_CAMPAIGNS));
  /**
   * Counts the campaigns held in the store before the cut, not a total reported from elsewhere.
   */
  protected readonly campaignSize = computed(() => this.active().value.length);

  protected readonly actions = [viewAllAction(() => this.goToCampaignsPage())];

  protected refreshData(): void {
    this.store.dispatch(LoadCampaigns({ page: 1 }));
  }

  protected goToCampaignsPage(): void {
    this.navigation.forward('CampaignsPage', { params: {} });
  }
}
