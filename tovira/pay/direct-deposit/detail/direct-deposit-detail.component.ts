/*
 * Lists an account's status, bank and numbers, leaving out rows that don't apply. An inactive
 * account is shown as inactive even if it is in prenote, and an active one gets a status row only
 * while in prenote. For Canada the routing number is labelled as the branch number and joined by
 * the institution number; elsewhere it appears only if there is one. The account number follows
 * `maskAccountNumber`, which the eye button changes through `toggle`.
 */
import { Component, inject, input, signal } from '@angular/core';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { PlaSharedModule } from '@tovira/ui';
import type { DirectDeposit } from '../direct-deposit-api';
import { AccountTypePipe } from '../direct-deposit.pipes';

/** An account's bank details. Its number is masked until the user has proved who they are. */
@Component({
  selector: 'pla-direct-deposit-detail',
  imports: [AccountTypePipe, PlaSharedModule],
  template: `
    @let account = directDeposit();
    <div class="pla-surface pla-divided">
      @if (!account.active) {
        <pla-detail [label]="'pellora.Status' | translate">{{ 'pellora.Inactive' | translate }}</pla-detail>
      } @else if (account.inPrenote) {
        <pla-detail [label]="'pellora.Status' | translate">{{
          'mobile.pay.directDeposit.pendingVerification' | translate
        }}</pla-detail>
      }
      @if (account.bankName) {
        <pla-detail [label]="'mobile.pay.directDeposit.bankName' | translate">{{ account.bankName }}</pla-detail>
      }
      <pla-detail [label]="'pellora.AccountType' | translate">{{
        account.accountType | plaAccountType | translate
      }}</pla-detail>
      @if (account.countryCode === 'CAN') {
        <pla-detail [label]="'pellora.BranchNumber' | translate">{{ account.routingNumber }}</pla-detail>
        <pla-detail [label]="'pellora.BankingInstitutionNumber' | translate">{{
          account.institutionNumber
        }}</pla-detail>
      } @else if (account.routingNumber) {
        <pla-detail [label]="'pellora.RoutingNumber' | translate">{{ account.routingNumber }}</pla-detail>
      }
      <div class="number">
        <pla-detail aria-live="polite" [label]="'mobile.pay.directDeposit.accountNumber' | translate">{{
          maskAccountNumber() ? (account.accountNumber | plaStringMask: 0 : 4) : account.accountNumber
        }}</pla-detail>
        <zuv-button
          emphasis="low"
          iconOnly
          [attr.aria-label]="
            (maskAccountNumber()
              ? 'mobile.pay.directDeposit.eyeOffInfoIconAria'
              : 'mobile.pay.directDeposit.eyeInfoIconAria'
            ) | translate
          "
          [description]="
            maskAccountNumber() ? null : ('mobile.pay.directDeposit.eyeInfoIconDescribedByAria' | translate)
          "
          (zuvMenuTrigger)="toggle()">
          <zuv-icon slot="icon-only" [name]="maskAccountNumber() ? 'eye-off' : 'eye'" />
        </zuv-button>
      </div>
    </div>
  `,
  styles: `
    .number {
      display: flex;
      align-items: center;
      justify-content: space-between;
      padding-inline-end: var(--zuv_ref_spacing_08);
    }
  `,
})
export class DirectDepositDetailComponent {
  private readonly auth = inject(AuthManagementService);

  /**
   * Read afresh by the template, so a changed account updates the rows without affecting the mask.
   */
  readonly directDeposit = input.required<DirectDeposit>();
  /**
   * Starts masked with every new instance. It is public because `DirectDepositDetailPage` sets it
   * back to true when the user leaves.
   */
  readonly maskAccountNumber = signal(true);

  /**
   * Only revealing goes through `performHighRiskTask`. The mask is lifted inside the callback, so
   * the number stays hidden for as long as the callback hasn't run; hiding it again is immediate.
   */
  toggle(): void {
    if (this.maskAccountNumber()) this.auth.performHighRiskTask(() => this.maskAccountNumber.set(false));
    else this.maskAccountNumber.set(true);
  }
}
