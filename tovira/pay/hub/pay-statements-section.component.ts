/*
 * Shows the recent pay statements on the hub as a row of cards, or else a spinner or a note. The
 * statements, the loading state and the summary are read from the store, and this component starts
 * no load. Clicks lead to the details of one statement, to the full list or to the pay model.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { CompanyDataService } from '@tovira/core/people';
import { PlaSharedModule, viewAllAction, type AppBarAction } from '@tovira/ui';
import { ModelMyPayPermissionService } from '../model-my-pay/model-my-pay-permission.service';
import { PaySharedComponentsModule } from '../shared/pay-shared-components.module';
import * as Select from '../statements/pay-statements.slice';
import type { PayStatement } from '../statements/pay-statements.service';

@Component({
  selector: 'pla-pay-statements-section',
  imports: [PaySharedComponentsModule, PlaSharedModule],
  template: `
    <pla-section>
      <pla-section-heading [label]="'pellora.PayStatements' | translate" [actions]="actions()" />
      @if (loading()) {
        <pla-list-spinner wrapInCard />
      } @else if (statements().length) {
        <pla-generic-pay-card-slider
          [statements]="statements()"
          [showCompany]="hasSeveralCompanies$ | async"
          (payStatementClicked)="goToStatementDetails($event)" />
      } @else {
        <div class="pla-surface">
          <p class="pla-note">
            {{ (summary().loaded ? 'mobile.pay.summary.noPayHistory' : 'mobile.pay.statementsDidntLoad') | translate }}
          </p>
        </div>
      }
    </pla-section>
  `,
})
export class PayStatementsSectionComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  /**
   * One fixed object, added to the heading by the actions signal below once the permission is
   * known.
   */
  private readonly modelMyPay: AppBarAction = {
    label: { translationKey: 'pellora.ModelMyPay' },
    daKey: 'model-my-pay-button',
    isPrimary: true,
    handler: () => this.navigation.forward('ModelMyPayDetailPage'),
  };

  protected readonly statements = this.store.selectSignal(Select.getSummaryStatements);
  protected readonly loading = this.store.selectSignal(Select.getSummaryStatementsLoading);
  /**
   * Used only when there are no statements: if the summary has loaded, there is no pay history
   * yet, otherwise the statements didn't load.
   */
  protected readonly summary = this.store.selectSignal(Select.getPaySummary);
  protected readonly hasSeveralCompanies$ = inject(CompanyDataService).getMyselfMulticompanyStatus();
  /**
   * Undefined until the permission answers, which counts as no. The button then appears later
   * instead of vanishing again.
   */
  private readonly canViewModelMyPay = toSignal(inject(ModelMyPayPermissionService).canViewModelMyPay());
  /**
   * With the permission and at least one statement, both actions are there, the pay model first.
   * Without statements there is nothing more to view, so that link is left out.
   */
  protected readonly actions = computed(() => [
    ...(this.canViewModelMyPay() ? [this.modelMyPay] : []),
    ...(this.statements().length ? [viewAllAction(() => this.viewAll(), 'mobile.pay.viewAllPayStatements.a11y')] : []),
  ]);

  /**
   * The payId travels under the name id, next to the coid, so the details page has to read it by
   * that name.
   */
  goToStatementDetails({ coid, payId }: PayStatement): void {
    this.navigation.forward('PayStatementDetailsPage', { params: { coid, id: payId } });
  }

  viewAll(): void {
    this.navigation.forward('PayStatementsPage');
  }
}
