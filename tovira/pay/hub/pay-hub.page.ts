/*
 * Lays out the pay hub from sections that read their own data, and shows each group only to users
 * with the matching feature flags. The page itself holds no pay data. Its one task at run time is
 * pull to refresh: it sends a refresh action and keeps the spinner until the action that reports
 * the end comes back.
 */
import { Component, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { TitleService } from '@frame/ui/title.service';
import type { RefresherCustomEvent } from '@ionic/core/components';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { take } from 'rxjs';
import { DirectDepositComponentsModule } from '../direct-deposit/direct-deposit-components.module';
import { PayHubRefreshed, RefreshPayHub } from '../store/pay-hub.actions';
import { ThirdPartyPayModule } from '../third-party-pay/third-party-pay.module';
import { PayComponentsModule } from './pay-components.module';

@Component({
  selector: 'pla-pay-hub-page',
  imports: [
    DirectDepositComponentsModule,
    IonRefresher,
    IonRefresherContent,
    PayComponentsModule,
    PlaSharedModule,
    ThirdPartyPayModule,
  ],
  template: `
    <ion-header><pla-app-bar [pageTitle]="'pellora.Pay' | translate" /></ion-header>
    <ion-content>
      @if (isPullToRefreshEnabled$ | async) {
        <ion-refresher slot="fixed" (ionRefresh)="doRefresh($event)"
          ><ion-refresher-content refreshingSpinner="crescent"
        /></ion-refresher>
      }
      <ng-container *plaRequiredFlags="[corePayDetailsViewFeatureFlag]">
        <pla-pay-summary />
        <pla-next-regular-pay />
        <pla-pay-statements-section />
      </ng-container>
      <pla-direct-deposit-summary-section *plaRequiredFlags="[corePayDirectDepositViewFeatureFlag]" />
      <pla-tax-forms-section *plaHasAnyFlags="[corePayTaxFormsViewFeatureFlag, corePayTaxFormsCreateFeatureFlag]" />
      <pla-third-party-pay-history-section *plaRequiredFlags="[corePayThirdPartyPayViewFeatureFlag]" />
    </ion-content>
  `,
})
export class PayHubPage {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);

  protected readonly corePayDetailsViewFeatureFlag = 'CORE_MYSELF_PAY_DETAILS_VIEW';
  protected readonly corePayDirectDepositViewFeatureFlag = 'CORE_MYSELF_PAY_DIRECT_DEPOSIT_VIEW';
  protected readonly corePayTaxFormsViewFeatureFlag = 'CORE_MYSELF_TAX_FORMS_VIEW';
  /**
   * Either this flag or the one for viewing is enough for the tax forms section, unlike the
   * sections that require their flag.
   */
  protected readonly corePayTaxFormsCreateFeatureFlag = 'CORE_MYSELF_TAX_FORMS_CREATE';
  protected readonly corePayThirdPartyPayViewFeatureFlag = 'CORE_MYSELF_PAY_THIRD_PARTY_PAY_VIEW';
  /**
   * The refresher is in the page only while this emits true, so the gesture is missing until the
   * first answer.
   */
  protected readonly isPullToRefreshEnabled$ = inject(FeatureFlagsService).isOn('PAY_SUMMARY_PULL_REFRESH_ENABLED');

  constructor() {
    inject(TitleService).setTitleByKey('mobile.home.pay');
  }

  /**
   * Has to subscribe before it dispatches: the actions stream doesn't replay, so an end reported
   * right away would be missed and the spinner would stay. Taking just one action ends the
   * subscription, so that a later refresh doesn't complete this target again.
   */
  doRefresh({ target }: RefresherCustomEvent): void {
    this.actions.pipe(ofType(PayHubRefreshed), take(1)).subscribe(() => void target.complete());
    this.store.dispatch(RefreshPayHub());
  }
}
