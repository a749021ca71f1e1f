/*
 * Shows one direct deposit account, with its amount and bank details, and lets the user edit,
 * activate, inactivate or delete it. The route names the account, and the facade's signals supply
 * its current data, so the page follows the store after each change. Menu entries lead to `send`,
 * some of them after a confirmation, and `submission` tells whether a change is under way. When an
 * account that was once shown disappears from the loaded data, the page leaves for the list.
 */
import { Component, computed, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { DialogService, type Question } from '@frame/ui/dialog.service';
import type { Action } from '@ngrx/store';
import { FormSubmission, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import {
  ActivateDirectDeposit,
  DeleteDirectDeposit,
  DirectDepositChangeFail,
  DirectDepositChangeSuccess,
  InactivateDirectDeposit,
} from '../direct-deposit.actions';
import { DirectDepositFormsService } from '../direct-deposit-forms.service';
import { takesTheRest } from '../direct-deposit-rules';
import { DirectDepositFacade } from '../direct-deposit.facade';
import { AllocationTypePipe } from '../direct-deposit.pipes';
import { DirectDepositDetailComponent } from './direct-deposit-detail.component';

/**
 * Serves both as the back target of the app bar and as the destination once the account is gone.
 */
const LIST = '/pay/direct-deposits/employees/myself';

@Component({
  selector: 'pla-direct-deposit-detail-page',
  imports: [AllocationTypePipe, DirectDepositDetailComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="list"
        [pageTitle]="account()?.description || ('mobile.pay.directDeposit.account' | translate)"
        [actions]="menu()" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.pay.directDeposit.noSuchAccount"
        emptyIcon="bank"
        [wrapInCard]="false"
        [items]="account()"
        [loading]="deposits.load().loading || !(deposits.loaded() || deposits.error())"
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
          <pla-section-heading
            [label]="'mobile.pay.directDeposit.depositAmount' | translate"
            [actions]="editAmount"
            [isSending]="submission.busy()" />
          <div class="pla-surface">
            <pla-figure [caption]="company()?.name">{{
              account.allocation | plaAllocationType: groupSize() : account.currencyCode
            }}</pla-figure>
          </div>
          <pla-section-heading
            [label]="'mobile.pay.directDeposit.accountDetails' | translate"
            [actions]="editDetails"
            [isSending]="submission.busy()" />
          <pla-direct-deposit-detail [directDeposit]="account" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class DirectDepositDetailPage {
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly page = injectPage();
  private readonly detail = viewChild(DirectDepositDetailComponent);
  /** The effects say why a change was refused. */
  protected readonly submission = new FormSubmission(() => '');
  /** The label of the change that is being sent. */
  private readonly sending = signal('');
  protected readonly list = LIST;
  protected readonly deposits = inject(DirectDepositFacade);
  private readonly forms = inject(DirectDepositFormsService);

  /**
   * Read once, so an instance stays with the account it was opened for.
   */
  private readonly params = inject(ActivatedRoute).snapshot.paramMap;
  private readonly companyId = this.params.get('companyId') ?? '';

  private readonly id = { companyId: this.companyId, sequence: this.params.get('sequence') ?? '' };
  /**
   * Looks the account up anew whenever the facade's data changes; the template, the menu and the
   * effect in the constructor all depend on this signal.
   */
  protected readonly account = computed(() => this.deposits.account(this.id));
  protected readonly company = computed(() => this.deposits.companies().find(({ id }) => id === this.companyId));
  /**
   * Counts the company's deposits in the same state as this one, itself included. With three
   * active and one inactive, an active account gets 3 and the inactive one gets 1; an unknown
   * company gives 0.
   */
  protected readonly groupSize = computed(
    () => this.company()?.directDeposits.filter(({ active }) => active === this.account()?.active).length ?? 0,
  );
  /**
   * The handler passes the id and not the account, so this array can be built once and needn't
   * follow later changes.
   */
  protected readonly editAmount: AppBarAction[] = [
    {
      label: { translationKey: 'pellora.Edit' },
      daKey: 'edit-amount',
      isPrimary: true,
      handler: () => this.forms.editAmount(this.id),
    },
  ];
  protected readonly editDetails: AppBarAction[] = [
    {
      label: { translationKey: 'pellora.Edit' },
      daKey: 'edit-details',
      isPrimary: true,
      handler: () => this.forms.editAccountDetails(this.id),
    },
  ];
  /**
   * Recomputed with the account, so the actions in it carry the account's current data.
   */
  protected readonly menu = computed((): AppBarAction[] => {
    const account = this.account();
    if (!account) return [];
    // While a change is being sent, one busy entry with that change's label replaces the whole
    // menu. Its handler does nothing, so a second change can't be started from here.
    if (this.submission.busy())
      return [{ label: { translationKey: this.sending() }, isBusy: true, handler: () => undefined }];
    const activateLabel = 'mobile.pay.directDeposit.activateAccountOption';
    const activate = {
      label: { translationKey: activateLabel },
      // Activating is sent at once, without the question that comes before the other two changes.
      handler: () => this.send(ActivateDirectDeposit(account), activateLabel),
    };
    // Adds a remark to both questions when the account passes `takesTheRest`; otherwise there is
    // none.
    const about = takesTheRest(account) ? this.translation.instant('mobile.pay.directDeposit.excessFunds') : undefined;
    const inactivate = this.confirmed(InactivateDirectDeposit(account), {
      confirm: 'mobile.pay.directDeposit.inactivateAccountOption',
      header: 'mobile.pay.directDeposit.inactivateAccount',
      about,
      message: 'mobile.pay.directDeposit.inactivateAccountMessage',
    });
    const remove = this.confirmed(DeleteDirectDeposit(account), {
      confirm: 'mobile.pay.directDeposit.deleteAccountOption',
      header: 'mobile.pay.directDeposit.deleteAccount',
      about,
      message: 'mobile.pay.directDeposit.deleteAccountMessage',
    });
    // An active account offers inactivate and delete, an inactive one activate and delete.
    return [account.active ? inactivate : activate, { ...remove, isDestructive: true }];
  });

  constructor() {
    // Remembers across runs of the effect that the account was once there. Without it, a link to
    // an unknown account would leave at once instead of showing the "no such account" text.
    let existed = false;
    effect(() => {
      const exists = !!this.account();
      // Signing out empties the store, too, but then `loaded` is false.
      const isGone = existed && !exists && this.deposits.loaded();
      // `untracked` keeps signals read while leaving from becoming dependencies that would run
      // this effect again.
      if (isGone && this.page.isShown()) untracked(() => this.page.leave(LIST));
      // Once true it stays true, and it is updated last so that the check above compares with
      // earlier runs.
      existed ||= exists;
    });
  }

  /**
   * Ionic can keep a page alive beneath the next one, so a revealed number would still be readable
   * on return if it weren't masked here.
   */
  ionViewWillLeave(): void {
    this.detail()?.maskAccountNumber.set(true);
  }

  /**
   * One key, `question.confirm`, names the menu entry, the dialog's button and the busy entry. The
   * question is asked when the entry is pressed, and declining it sends nothing.
   */
  private confirmed(change: Action, question: Question): AppBarAction {
    const handler = async () => {
      if (await this.dialogs.confirm(question)) this.send(change, question.confirm);
    };
    return { label: { translationKey: question.confirm }, handler };
  }

  private send(change: Action, label: string): void {
    // Set before sending, so that the menu has the right label as soon as `busy()` turns true.
    this.sending.set(label);
    // The two action creators tell the submission which outcomes to wait for; the promise is
    // dropped because nothing here follows it.
    void this.submission.send(change, DirectDepositChangeSuccess, DirectDepositChangeFail);
  }
}
