import { Component, inject } from '@angular/core';
import { keepCurrent } from '@frame/state/shown-data';
import { PlaSharedModule } from '@tovira/ui';
import { ViewAllComponent } from '../../shared/view-all.component';
import { DirectDepositFormsService } from '../direct-deposit-forms.service';
import { DirectDepositFacade } from '../direct-deposit.facade';
import { DirectDepositGroupsComponent } from './direct-deposit-groups.component';

/** Direct deposit on the pay hub. */
@Component({
  selector: 'pla-direct-deposit-summary-section',
  imports: [DirectDepositGroupsComponent, PlaSharedModule, ViewAllComponent],
  template: `
    <pla-section>
      <pla-section-heading [label]="'mobile.pay.directDeposit.accounts' | translate" />
      <div class="pla-surface">
        @if (deposits.error() && !deposits.loaded()) {
          <pla-list-placeholder showRetry (retry)="deposits.reload()">{{
            'mobile.common.error.somethingWentWrong' | translate
          }}</pla-list-placeholder>
        } @else if (!deposits.loaded()) {
          <pla-list-spinner />
        } @else {
          <pla-pending-items-list-item
            [pendingItems]="deposits.pendingChanges$ | async"
            (pendingItemsClicked)="deposits.viewPendingChanges()" />
          <div class="pla-divided">
            @if (deposits.hasActiveDirectDepositAccounts()) {
              <pla-direct-deposit-groups view="summary" />
            } @else if (deposits.hasInactiveDirectDepositAccounts()) {
              <p class="pla-note">{{ 'mobile.pay.directDeposit.noActiveDirectDepositAccounts' | translate }}</p>
            } @else {
              <div>
                <p class="pla-note">{{ 'mobile.pay.directDeposit.noDirectDepositAccounts' | translate }}</p>
                <div *plaRequiredFlags="deposits.addFlags" class="pla-buttons">
                  <zuv-button
                    emphasis="mid"
                    [attr.aria-label]="'mobile.pay.directDeposit.addAccount' | translate"
                    (zuvMenuTrigger)="forms.addAccount()"
                    >{{ 'pellora.Add' | translate }}</zuv-button
                  >
                </div>
              </div>
            }
            @if (deposits.hasDirectDepositAccounts()) {
              <pla-view-all description="mobile.pay.directDeposit.viewAll.a11y" (pressed)="deposits.viewAll()" />
            }
          </div>
        }
      </div>
    </pla-section>
  `,
})
export class DirectDepositSummarySectionComponent {
  protected readonly deposits = inject(DirectDepositFacade);
  protected readonly forms = inject(DirectDepositFormsService);

  constructor() {
    keepCurrent(this.deposits.load, () => this.deposits.reload());
  }
}
