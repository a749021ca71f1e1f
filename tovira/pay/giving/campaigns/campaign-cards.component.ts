/*
 * Lays out campaigns as a grid of cards, each of which dispatches an action to open the donate
 * form. The card is given the role of a button, so the template also handles Enter and Space.
 * Space has its default prevented first, as it would otherwise scroll the page.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvCard } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import type { Campaign } from '../giving-api';
import { OpenDonateModal } from '../giving.actions';
import { CampaignSummaryComponent } from './campaign-summary.component';

/** Campaigns as cards that open the donate form. */
@Component({
  selector: 'pla-campaign-cards',
  imports: [CampaignSummaryComponent, ZuvCard],
  template: `
    @for (campaign of campaigns(); track campaign.campaignId) {
      <zuv-card
        role="button"
        tabindex="0"
        [attr.data-automation]="'list-item-' + $index"
        (click)="openDonateModal(campaign)"
        (keydown.enter)="openDonateModal(campaign)"
        (keydown.space)="$event.preventDefault(); openDonateModal(campaign)">
        <pla-campaign-summary [campaign]="campaign" />
      </zuv-card>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(18rem, 100%), 1fr));
      gap: var(--pla-gap);
      margin: var(--pla-gap);
    }
    zuv-card {
      margin: 0;
      overflow: hidden;
      cursor: pointer;
    }
  `,
})
export class CampaignCardsComponent {
  private readonly store = inject(Store);

  /**
   * Cards are tracked by campaignId, so an id must not occur twice in the array.
   */
  readonly campaigns = input.required<Campaign[]>();

  /**
   * Only the id goes into the action, not the campaign object the card was drawn from.
   */
  protected openDonateModal({ campaignId }: Campaign): void {
    this.store.dispatch(OpenDonateModal({ campaignId }));
  }
}
