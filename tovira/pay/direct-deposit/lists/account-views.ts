import { Component, inject } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { DirectDepositFacade } from '../direct-deposit.facade';
import { DirectDepositGroupsComponent } from './direct-deposit-groups.component';

@Component({
  selector: 'pla-active-direct-deposit-list-container',
  imports: [DirectDepositGroupsComponent, PlaSharedModule],
  template: `
    <pla-content-area>
      <div class="pla-surface">
        <pla-pending-items-list-item
          [pendingItems]="deposits.pendingChanges$ | async"
          (pendingItemsClicked)="deposits.viewPendingChanges()" />
        @if (!deposits.loaded()) {
          <pla-list-spinner />
        } @else if (deposits.hasActiveDirectDepositAccounts()) {
          <pla-direct-deposit-groups view="active" />
        } @else {
          <pla-list-placeholder icon="bank">
            <h2>{{ 'mobile.pay.directDeposit.noAccountsSetUp' | translate }}</h2>
            <p>{{ 'mobile.pay.directDeposit.noAccountsSetUpDetailMessage' | translate }}</p>
            <div *plaRequiredFlags="deposits.addFlags" class="pla-buttons">
              <zuv-button (zuvMenuTrigger)="deposits.addAccount()">{{
                'mobile.pay.directDeposit.addAccount' | translate
              }}</zuv-button>
            </div>
          </pla-list-placeholder>
        }
      </div>
    </pla-content-area>
  `,
})
export class ActiveDirectDepositListContainerComponent {
  protected readonly deposits = inject(DirectDepositFacade);
}

@Component({
  selector: 'pla-inactive-direct-deposit-list-container',
  imports: [DirectDepositGroupsComponent, PlaSharedModule],
  template: `
    <pla-content-area>
      <div class="pla-surface">
        <pla-pending-items-list-item
          [pendingItems]="deposits.pendingChanges$ | async"
          (pendingItemsClicked)="deposits.viewPendingChanges()" />
        @if (!deposits.loaded()) {
          <pla-list-spinner />
        } @else if (deposits.hasInactiveDirectDepositAccounts()) {
          <pla-direct-deposit-groups view="inactive" />
        } @else {
          <pla-list-placeholder icon="bank">{{
            'mobile.pay.directDeposit.noInactiveDirectDepositAccounts' | translate
          }}</pla-list-placeholder>
        }
      </div>
    </pla-content-area>
  `,
})
export class InactiveDirectDepositListContainerComponent {
  protected readonly deposits = inject(DirectDepositFacade);
}
