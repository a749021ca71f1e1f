/*
 * Lists accounts company by company for the active, inactive and summary views. The view decides
 * two things: which groups are read from the facade, and which entry of VIEWS supplies the empty
 * text and the automation ids. Each company then gets either its account list or a note that it
 * has none, and its name appears only when there is more than one group. A click in a list goes
 * through the facade to the account's detail.
 */
import { Component, computed, inject, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { DirectDepositFormsService } from '../direct-deposit-forms.service';
import { DirectDepositFacade } from '../direct-deposit.facade';
import type { DirectDepositsByCompany } from '../direct-deposit.slice';
import { DirectDepositListComponent } from './direct-deposit-list.component';

/**
 * The keys are the values the view input accepts, so a new view starts with an entry here. The ids
 * are prefixes: listId is followed by the group's index, as in active-direct-deposits-list-0 for
 * the first company, and emptyId by the company's name.
 */
const VIEWS = {
  active: {
    emptyText: 'mobile.pay.directDeposit.noActiveDirectDepositAccountsForCompany',
    emptyId: 'no-active-direct-deposits-for-company-',
    listId: 'active-direct-deposits-list-',
  },
  inactive: {
    emptyText: 'mobile.pay.directDeposit.noInActiveDirectDepositAccountsForCompany',
    emptyId: 'no-inactive-direct-deposits-for-company-',
    listId: 'inactive-direct-deposits-list-',
  },
  summary: {
    emptyText: 'mobile.pay.directDeposit.noDirectDepositAccountsForCompany',
    emptyId: 'no-active-direct-deposits-for-company-',
    listId: 'summary-direct-deposits-list-',
  },
};

/** The accounts of all companies, for a card. */
@Component({
  selector: 'pla-direct-deposit-groups',
  imports: [DirectDepositListComponent, PlaSharedModule],
  host: { class: 'pla-divided' },
  template: `
    @for (group of groups(); track group.companyId) {
      <div>
        @if ($count > 1) {
          <h3 [attr.data-automation]="'company-' + $index">
            <span [attr.data-automation]="'company-name-' + group.companyName">{{ group.companyName }}</span>
          </h3>
        }
        @if (view() === 'active' && group.excessFundsInCheck) {
          <p class="pla-note" [attr.data-automation]="'account-excessfunds-' + group.companyName">
            {{ 'mobile.pay.directDeposit.excessFunds' | translate }}
          </p>
        }
        @if (group.directDeposits.length) {
          <pla-direct-deposit-list
            [attr.data-automation]="names().listId + $index"
            [directDepositsByCompany]="group"
            (directDepositClicked)="deposits.viewDirectDepositDetail($event)" />
        } @else {
          <p class="pla-note" [attr.data-automation]="names().emptyId + group.companyName">
            {{ emptyTextOf(group) | translate }}
          </p>
          @if (view() === 'summary') {
            <div class="pla-buttons">
              <zuv-button
                emphasis="mid"
                [attr.aria-label]="'mobile.pay.directDeposit.addAccount' | translate"
                (zuvMenuTrigger)="forms.addAccount(group.companyId)"
                >{{ 'pellora.Add' | translate }}</zuv-button
              >
            </div>
          }
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    h3 {
      margin: 0;
      padding: var(--zuv_ref_spacing_16) var(--pla-gap) var(--zuv_ref_spacing_04);
      color: var(--pla-quiet);
      font-size: 0.875rem;
      font-weight: 600;
    }
  `,
})
export class DirectDepositGroupsComponent {
  protected readonly deposits = inject(DirectDepositFacade);
  /**
   * Used in the summary view alone, where a company with an empty group gets a button that passes
   * its own companyId.
   */
  protected readonly forms = inject(DirectDepositFormsService);

  /**
   * Besides the texts, this controls two extras: the excess funds note appears for 'active' only
   * and the add button for 'summary' only.
   */
  readonly view = input.required<keyof typeof VIEWS>();

  protected readonly names = computed(() => VIEWS[this.view()]);
  /**
   * Everything but 'inactive' reads the active groups, so 'summary' lists the same accounts as
   * 'active'.
   */
  protected readonly groups = computed(() =>
    this.view() === 'inactive'
      ? this.deposits.inactiveDirectDepositsByCompany()
      : this.deposits.activeDirectDepositsByCompany(),
  );

  /** On the pay hub, a company without active accounts may still have inactive ones. */
  protected emptyTextOf({ companyId }: DirectDepositsByCompany): string {
    // The first element serves as the test for at least one account. An empty array gives
    // undefined there, and the company does not match.
    const hasOthers = this.deposits.companies().some(({ id, directDeposits }) => id === companyId && directDeposits[0]);
    // In the summary view, a company whose group is empty but which has an account in companies()
    // gets the 'active' text, which denies active accounts only. With no account there either, it
    // gets the summary's own text. The other two views keep their text in both cases.
    return (this.view() === 'summary' && hasOthers ? VIEWS.active : this.names()).emptyText;
  }
}
