/*
 * Shows the accounts section of the pay hub, with a heading action that depends on what the facade
 * holds. The body is a retry placeholder, a spinner or the loaded content. The error is tested
 * before the spinner because both cases require that nothing is loaded; in the other order a
 * failed first load would spin without a retry. Loaded content is the summary groups if there are
 * active accounts, and otherwise one of two notes, depending on whether inactive ones exist.
 */
import { Component, computed, inject } from '@angular/core';
import { keepCurrent } from '@frame/state/shown-data';
import { PlaSharedModule, viewAllAction, type AppBarAction } from '@tovira/ui';
import { DirectDepositFormsService } from '../direct-deposit-forms.service';
import { DirectDepositFacade } from '../direct-deposit.facade';
import { DirectDepositGroupsComponent } from './direct-deposit-groups.component';

/** Direct deposit on the pay hub. */
@Component({
  selector: 'pla-direct-deposit-summary-section',
  imports: [DirectDepositGroupsComponent, PlaSharedModule],
  template: `
    <pla-section>
      <pla-section-heading [label]="'mobile.pay.directDeposit.accounts' | translate" [actions]="actions()" />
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
              <p class="pla-note">{{ 'mobile.pay.directDeposit.noDirectDepositAccounts' | translate }}</p>
            }
          </div>
        }
      </div>
    </pla-section>
  `,
})
export class DirectDepositSummarySectionComponent {
  protected readonly deposits = inject(DirectDepositFacade);
  private readonly forms = inject(DirectDepositFormsService);

  /**
   * Recomputed whenever the facade's signals change. It stays empty until loading is done, because
   * only then is it known which action fits.
   */
  protected readonly actions = computed((): AppBarAction[] => {
    if (!this.deposits.loaded()) return [];
    // Once there are accounts, the heading leads to the full list and no longer offers to add one.
    // Adding is then left to the groups below, for a company that has none.
    if (this.deposits.hasDirectDepositAccounts())
      return [viewAllAction(() => this.deposits.viewAll(), 'mobile.pay.directDeposit.viewAll.a11y')];
    return [
      {
        label: { translationKey: 'pellora.Add' },
        accessibleLabel: { translationKey: 'mobile.pay.directDeposit.addAccount' },
        isPrimary: true,
        // No company id is passed, unlike the add button inside a company's group.
        handler: () => this.forms.addAccount(),
      },
    ];
  });

  constructor() {
    // The section and the list page make the same call on the facade, so either can be opened
    // first.
    keepCurrent(this.deposits.load, () => this.deposits.reload());
  }
}
