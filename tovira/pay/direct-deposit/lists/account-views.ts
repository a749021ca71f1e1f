/*
 * Shows the active and the inactive accounts through two containers that share one card. The card
 * puts pending changes on top, then a spinner until the facade reports loaded, then either the
 * grouped accounts or the content its container projects. Each container chooses the view, the
 * matching flag and the placeholder for an empty result. These classes only read the facade and
 * start no load themselves.
 */
import { Component, inject, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { DirectDepositFormsService } from '../direct-deposit-forms.service';
import { DirectDepositFacade } from '../direct-deposit.facade';
import { DirectDepositGroupsComponent } from './direct-deposit-groups.component';

/** Changes that wait for approval, and the accounts of one kind. Without any it shows its content. */
@Component({
  selector: 'pla-accounts-card',
  imports: [DirectDepositGroupsComponent, PlaSharedModule],
  template: `
    <pla-content-area>
      <div class="pla-surface">
        <pla-pending-items-list-item
          [pendingItems]="deposits.pendingChanges$ | async"
          (pendingItemsClicked)="deposits.viewPendingChanges()" />
        @if (!deposits.loaded()) {
          <pla-list-spinner />
        } @else if (hasAccounts()) {
          <pla-direct-deposit-groups [view]="view()" />
        } @else {
          <ng-content />
        }
      </div>
    </pla-content-area>
  `,
})
class AccountsCardComponent {
  /**
   * The pending changes row stands outside the loaded() check, so it is rendered while the
   * accounts are still loading.
   */
  protected readonly deposits = inject(DirectDepositFacade);

  /**
   * Passed on to the groups, which choose their accounts and texts by it.
   */
  readonly view = input.required<'active' | 'inactive'>();
  /**
   * Must belong to the same kind as view, since the card does not compare the two. False shows the
   * projected content, but only after loaded() turns true.
   */
  readonly hasAccounts = input.required<boolean>();
}

/**
 * The placeholder brings its own add button because the list page shows one only while there are
 * active accounts.
 */
@Component({
  selector: 'pla-active-direct-deposit-list-container',
  imports: [AccountsCardComponent, PlaSharedModule],
  template: `
    <pla-accounts-card view="active" [hasAccounts]="deposits.hasActiveDirectDepositAccounts()">
      <pla-list-placeholder icon="bank">
        <h2>{{ 'mobile.pay.directDeposit.noAccountsSetUp' | translate }}</h2>
        <p>{{ 'mobile.pay.directDeposit.noAccountsSetUpDetailMessage' | translate }}</p>
        <div class="pla-buttons">
          <zuv-button (zuvMenuTrigger)="forms.addAccount()">{{
            'mobile.pay.directDeposit.addAccount' | translate
          }}</zuv-button>
        </div>
      </pla-list-placeholder>
    </pla-accounts-card>
  `,
})
export class ActiveDirectDepositListContainerComponent {
  protected readonly deposits = inject(DirectDepositFacade);
  /**
   * Adding starts without a company id here, as the placeholder belongs to no single company.
   */
  protected readonly forms = inject(DirectDepositFormsService);
}

@Component({
  selector: 'pla-inactive-direct-deposit-list-container',
  imports: [AccountsCardComponent, PlaSharedModule],
  template: `
    <pla-accounts-card view="inactive" [hasAccounts]="deposits.hasInactiveDirectDepositAccounts()">
      <pla-list-placeholder icon="bank">{{
        'mobile.pay.directDeposit.noInactiveDirectDepositAccounts' | translate
      }}</pla-list-placeholder>
    </pla-accounts-card>
  `,
})
export class InactiveDirectDepositListContainerComponent {
  protected readonly deposits = inject(DirectDepositFacade);
}
