import { Component, computed, effect, inject, untracked, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { NavigationDataService } from '@frame/navigation';
import { DialogService, type Question } from '@frame/ui/dialog.service';
import { Store, type Action } from '@ngrx/store';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { ActivateDirectDeposit, DeleteDirectDeposit, InactivateDirectDeposit } from '../direct-deposit.actions';
import { DirectDepositFacade } from '../direct-deposit.facade';
import { AllocationTypePipe } from '../direct-deposit.pipes';
import { DirectDepositDetailComponent } from './direct-deposit-detail.component';

@Component({
  selector: 'pla-direct-deposit-detail-page',
  imports: [AllocationTypePipe, DirectDepositDetailComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        defaultHref="/pay/direct-deposits/employees/myself"
        [pageTitle]="account()?.description ?? ('mobile.pay.directDeposit.account' | translate)"
        [actions]="menu()" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.pay.directDeposit.noSuchAccount"
        emptyIcon="bank"
        [wrapInCard]="false"
        [items]="account()"
        [loading]="!deposits.loaded() && !deposits.error()"
        [error]="deposits.error()"
        (reload)="deposits.reload()">
        @if (account(); as account) {
          @if ((deposits.pendingChanges$ | async)?.length) {
            <div class="pla-surface">
              <pla-pending-items-list-item
                [pendingItems]="deposits.pendingChanges$ | async"
                (pendingItemsClicked)="deposits.viewPendingChanges()" />
            </div>
          }
          <pla-section-heading [label]="'mobile.pay.directDeposit.depositAmount' | translate" [actions]="editAmount" />
          <div class="pla-surface">
            <pla-figure [caption]="company()?.name">{{
              account.allocation | plaAllocationType: groupSize() : account.currencyCode
            }}</pla-figure>
          </div>
          <pla-section-heading
            [label]="'mobile.pay.directDeposit.accountDetails' | translate"
            [actions]="editDetails" />
          <pla-direct-deposit-detail [directDeposit]="account" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class DirectDepositDetailPage {
  private readonly store = inject(Store);
  private readonly dialogs = inject(DialogService);
  private readonly navigation = inject(NavigationDataService);
  private readonly detail = viewChild(DirectDepositDetailComponent);
  private isShown = true;
  protected readonly deposits = inject(DirectDepositFacade);

  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly companyId = this.params.get('companyId') ?? '';

  private readonly id = { companyId: this.companyId, sequence: this.params.get('sequence') ?? '' };
  protected readonly account = computed(() => this.deposits.account(this.id));
  protected readonly company = computed(() => this.deposits.companies().find(({ id }) => id === this.companyId));
  protected readonly groupSize = computed(
    () => this.company()?.directDeposits.filter(({ active }) => active === this.account()?.active).length ?? 0,
  );
  protected readonly editAmount: AppBarAction[] = [
    {
      label: { translationKey: 'pellora.Edit' },
      daKey: 'edit-amount',
      isPrimary: true,
      handler: () => this.deposits.editDirectDepositAmount(this.id),
    },
  ];
  protected readonly editDetails: AppBarAction[] = [
    {
      label: { translationKey: 'pellora.Edit' },
      daKey: 'edit-details',
      isPrimary: true,
      handler: () => this.deposits.editAccountDetails(this.id),
    },
  ];
  protected readonly menu = computed((): AppBarAction[] => {
    const account = this.account();
    if (!account || this.deposits.saving()) return [];
    const activate = {
      label: { translationKey: 'mobile.pay.directDeposit.activateAccountOption' },
      handler: () => this.store.dispatch(ActivateDirectDeposit(account)),
    };
    const inactivate = this.confirmed(InactivateDirectDeposit(account), {
      confirm: 'mobile.pay.directDeposit.inactivateAccountOption',
      header: 'mobile.pay.directDeposit.inactivateAccount',
      message: 'mobile.pay.directDeposit.inactivateAccountMessage',
    });
    const remove = this.confirmed(DeleteDirectDeposit(account), {
      confirm: 'mobile.pay.directDeposit.deleteAccountOption',
      header: 'mobile.pay.directDeposit.deleteAccount',
      message: 'mobile.pay.directDeposit.deleteAccountMessage',
    });
    return [account.active ? inactivate : activate, remove];
  });

  constructor() {
    let existed = false;
    effect(() => {
      const exists = !!this.account();
      // Signing out empties the store, too, but then `loaded` is false.
      if (existed && !exists && this.isShown && this.deposits.loaded()) untracked(() => this.navigation.back());
      existed = exists;
    });
  }

  ionViewWillEnter(): void {
    this.isShown = true;
  }

  ionViewWillLeave(): void {
    this.isShown = false;
    this.detail()?.maskAccountNumber.set(true);
  }

  private confirmed(action: Action, question: Question): AppBarAction {
    const handler = async () => {
      if (await this.dialogs.confirm(question)) this.store.dispatch(action);
    };
    return { label: { translationKey: question.confirm }, handler };
  }
}
