import { Component, inject } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { CompanyDataService } from '@tovira/core/people';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { map } from 'rxjs';
import { ModelMyPayPermissionService } from '../model-my-pay/model-my-pay-permission.service';
import { PaySharedComponentsModule } from '../shared/pay-shared-components.module';
import { ViewAllComponent } from '../shared/view-all.component';
import * as Select from '../statements/pay-statements.slice';
import type { PayStatement } from '../statements/pay-statements.service';

@Component({
  selector: 'pla-pay-statements-section',
  imports: [PaySharedComponentsModule, PlaSharedModule, ViewAllComponent],
  template: `
    <pla-section>
      <pla-section-heading [label]="'pellora.PayStatements' | translate" [actions]="actions$ | async" />
      @if (loading()) {
        <pla-list-spinner wrapInCard />
      } @else if (statements().length) {
        <pla-generic-pay-card-slider
          [statements]="statements()"
          [showCompany]="hasSeveralCompanies$ | async"
          (payStatementClicked)="goToStatementDetails($event)" />
        <pla-view-all description="mobile.pay.viewAllPayStatements.a11y" (pressed)="viewAll()" />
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
  private readonly modelMyPay: AppBarAction = {
    label: { translationKey: 'pellora.ModelMyPay' },
    daKey: 'model-my-pay-button',
    isPrimary: true,
    handler: () => this.navigation.forward('ModelMyPayDetailPage'),
  };

  protected readonly statements = this.store.selectSignal(Select.getSummaryStatements);
  protected readonly loading = this.store.selectSignal(Select.getSummaryStatementsLoading);
  protected readonly summary = this.store.selectSignal(Select.getPaySummary);
  protected readonly hasSeveralCompanies$ = inject(CompanyDataService).getMyselfMulticompanyStatus();
  protected readonly actions$ = inject(ModelMyPayPermissionService)
    .canViewModelMyPay()
    .pipe(map(isOn => (isOn ? [this.modelMyPay] : [])));

  goToStatementDetails({ coid, payId }: PayStatement): void {
    this.navigation.forward('PayStatementDetailsPage', { params: { coid, id: payId } });
  }

  viewAll(): void {
    this.navigation.forward('PayStatementsPage');
  }
}
