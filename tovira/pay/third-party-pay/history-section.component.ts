/*
 * Shows the user's most recent third-party payments as a slider of cards, read from the store
 * under one fixed request. Statements take precedence in the template: the error, the empty note
 * and the spinner appear only while there are none to show. A tap on a card opens that payment,
 * and the heading's action opens the history of a single company.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import { CompanyDataService, MyselfDataService } from '@tovira/core/people';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { PaySharedComponentsModule } from '../shared/pay-shared-components.module';
import { ThirdPartyPayFeatureFlagsService } from './third-party-pay-feature-flags.service';
import { showingYearOnly, type ThirdPartyPayStatement } from './third-party-pay-records';
import { getThirdPartyPay, LoadThirdPartyPay } from './third-party-pay.slice';

/**
 * Selecting and loading must use equal requests, because the store files each answer under the
 * contents of its request.
 */
const RECENT = { kind: 'recent' } as const;

/** Third-party pay on the pay hub. */
@Component({
  selector: 'pla-third-party-pay-history-section',
  imports: [PaySharedComponentsModule, PlaSharedModule],
  template: `
    <pla-section>
      <pla-section-heading
        [label]="'mobile.pay.thirdPartyPayHistory' | translate"
        [actions]="statements().length ? actions : []" />
      @if (statements().length) {
        <pla-generic-pay-card-slider
          [statements]="statements()"
          [showCompany]="hasSeveralCompanies$ | async"
          (payStatementClicked)="goToStatementDetails($event)" />
      } @else {
        <div class="pla-surface">
          @if (recent().error) {
            <pla-list-placeholder showRetry (retry)="reload()">{{
              'mobile.error.landingErrorMessage' | translate
            }}</pla-list-placeholder>
          } @else if (recent().loaded) {
            <p class="pla-note">{{ 'mobile.pay.noThirdPartyPayHistory' | translate }}</p>
          } @else {
            <pla-list-spinner />
          }
        </div>
      }
    </pla-section>
  `,
})
export class ThirdPartyPayHistorySectionComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  /**
   * Undefined until the flag service first emits, so taps on cards do nothing before then.
   */
  private readonly canViewDetailFlag = toSignal(inject(ThirdPartyPayFeatureFlagsService).getCanViewThirdPartyDetail());
  private readonly homeCompany = toSignal(inject(CompanyDataService).getMyHomeCompany());

  protected readonly hasSeveralCompanies$ = inject(MyselfDataService).getMulticompanyStatus();
  protected readonly recent = keepCurrent(this.store.selectSignal(getThirdPartyPay(RECENT)), () => this.reload());
  /**
   * An unknown net pay becomes null here, so the slider never receives the negative placeholder:
   * -10 from Vantrel turns into null, while -10 from another system stays. The statement is copied
   * because the original belongs to the store.
   */
  protected readonly statements = computed(() =>
    (this.recent().value ?? []).map(statement =>
      showingYearOnly(statement) ? { ...statement, netPay: null } : statement,
    ),
  );
  protected readonly actions = [viewAllAction(() => this.viewAll(), 'mobile.pay.viewAllThirdPartyPays.a11y')];

  goToStatementDetails({ coid, payId }: ThirdPartyPayStatement): void {
    if (this.canViewDetailFlag())
      this.navigation.forward('ThirdPartyPayDetailsPage', { params: { coId: coid, payId } });
  }

  /**
   * Prefers the home company if one of the shown statements is from it, else takes the company of
   * the newest statement, as the service sorts newest first. With statements from C2 and C1, home
   * company C1 gives C1, and home company C3 gives C2. The action is offered only when there are
   * statements, so a first id exists.
   */
  viewAll(): void {
    const companyIds = this.statements().map(({ coid }) => coid);
    const coId = companyIds.find(id => id === this.homeCompany()?.id) ?? companyIds[0];
    this.navigation.forward('ThirdPartyPayHubPage', { params: { coId } });
  }

  protected reload(): void {
    this.store.dispatch(LoadThirdPartyPay({ request: RECENT }));
  }
}
