/*
 * Builds the inside of a campaign card: picture, name, days left and progress. The summary takes
 * one campaign, gives its address to the image and passes the whole object to the progress part.
 * With a goal the progress is a bar with amounts below it; without one it is a single line with
 * the total. Nothing here reacts to clicks, so the surrounding card has to.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import {
  ZuvCardContent,
  ZuvCardSubtitle,
  ZuvCardTitle,
  ZuvLabel,
  ZuvProgressMinimal,
} from '@bindings/generated/elements';
import { isWebAddress } from '@frame/http';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../../shared/pay-money.pipe';
import type { Campaign } from '../giving-api';
import { CampaignDaysLeftPipe } from '../giving-formats';

/** A campaign's picture; a heart where it has none or it fails to load. */
@Component({
  selector: 'pla-campaign-image',
  imports: [PlaSharedModule],
  template: `
    @if (source(); as src) {
      <img alt="" loading="lazy" [src]="src" (error)="source.set(null)" />
    } @else {
      <zuv-icon name="heart" color="currentColor" aria-hidden="true" [customSize]="3" />
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      justify-content: center;
      height: 8rem;
      background: var(--pla-tint);
      color: var(--ion-color-primary);
    }
    img {
      width: 100%;
      height: 100%;
      object-fit: cover;
    }
  `,
})
export class CampaignImageComponent {
  /**
   * Optional: a missing value, null and an address that isWebAddress rejects all end as the heart.
   */
  readonly imageUrl = input<string | null>();

  /**
   * A linked signal can be written and still follows its input. A failed load sets it to null,
   * which swaps the picture for the heart, and the next change of imageUrl computes it afresh. A
   * plain computed could not be set by the error handler.
   */
  protected readonly source = linkedSignal(() => (isWebAddress(this.imageUrl()) ? this.imageUrl() : null));
}

/**
 * Both amounts pass through the async pipe, which gives null until the first value arrives, so the
 * labels can briefly stand without an amount.
 */
@Component({
  selector: 'pla-campaign-progress',
  imports: [PayMoneyPipe, PlaSharedModule, ZuvLabel, ZuvProgressMinimal],
  template: `
    @let pledged = campaign().totalEmployeesPledged | payMoney: campaign() | async;
    @if (hasCampaignGoal()) {
      <zuv-progress-minimal
        aria-hidden="true"
        disableLiveRegion
        [value]="campaignProgressPercent()"
        [description]="'mobile.giving.campaignProgress' | translate" />
      <p>
        @if (showCurrentProgress()) {
          <span class="pla-number">{{ 'mobile.giving.donations' | translate | plaLabelled: pledged }}</span>
        }
        <span class="goal">{{
          'pellora.Goal' | translate | plaLabelled: (campaign().goal | payMoney: campaign() | async)
        }}</span>
      </p>
    } @else {
      <zuv-label class="pla-number">{{ 'mobile.giving.totalDonations' | translate | plaLabelled: pledged }}</zuv-label>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    p {
      display: flex;
      flex-wrap: wrap;
      gap: 0 var(--zuv_ref_spacing_16);
      margin: var(--zuv_ref_spacing_08) 0 0;
      font-size: 0.875rem;
    }
    .goal {
      margin-inline-start: auto;
    }
    /* With large text the words before the amount need a line of their own. */
    .pla-number {
      white-space: normal;
    }
  `,
})
export class CampaignProgressComponent {
  readonly campaign = input.required<Campaign>();
  /**
   * False hides the donated amount beside the goal. It has no effect on a campaign without a goal,
   * where the total is the only thing shown.
   */
  readonly showCurrentProgress = input(true);

  /**
   * Chooses between bar and plain total, and also guards the division below. With 50 pledged
   * towards 200 the bar gets 0.25; a goal of 0 gives 0 instead of dividing by zero.
   */
  protected readonly hasCampaignGoal = computed(() => this.campaign().goal > 0);
  /** A fraction, above 1 once the goal is passed. */
  protected readonly campaignProgressPercent = computed(() =>
    this.hasCampaignGoal() ? this.campaign().totalEmployeesPledged / this.campaign().goal : 0,
  );
}

@Component({
  selector: 'pla-campaign-summary',
  imports: [
    CampaignDaysLeftPipe,
    CampaignImageComponent,
    CampaignProgressComponent,
    ZuvCardContent,
    ZuvCardSubtitle,
    ZuvCardTitle,
  ],
  template: `
    <pla-campaign-image [imageUrl]="campaign().imageUrl" />
    <div class="titles">
      <zuv-card-title>{{ campaign().name }}</zuv-card-title>
      <zuv-card-subtitle>{{ campaign().campaignEndDate | campaignDaysLeft }}</zuv-card-subtitle>
    </div>
    <zuv-card-content><pla-campaign-progress [campaign]="campaign()" /></zuv-card-content>
  `,
  styles: `
    :host {
      display: flow-root;
    }
    .titles {
      margin: var(--zuv_ref_spacing_16) var(--zuv_ref_spacing_16) 0;
    }
    /* The element keeps clicks from its card, all of which is one button here. */
    zuv-card-content {
      max-width: none;
      pointer-events: none;
    }
  `,
})
export class CampaignSummaryComponent {
  /**
   * The progress part needs the whole campaign, since it also passes it to the money pipe with
   * each amount. It keeps its default here, so a card with a goal shows the donated amount too.
   */
  readonly campaign = input.required<Campaign>();
}
