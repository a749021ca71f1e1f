/*
 * Lists one company's accounts as clickable rows and reports a click to the parent as an account
 * id. A row whose account is active and in prenote has an info button in place of the caret, and
 * the button opens a dialog with an explanation. The two template conditions are exact opposites,
 * so a row shows one or the other. The button sits beside the list item, not inside it, so
 * pressing it does not also count as a click on the row.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaSharedModule, SimpleDialogService } from '@tovira/ui';
import type { DirectDepositId, DirectDepositsByCompany } from '../direct-deposit.slice';
import { DirectDepositListItemComponent } from './direct-deposit-list-item.component';

/** The accounts of one company. */
@Component({
  selector: 'pla-direct-deposit-list',
  imports: [DirectDepositListItemComponent, PlaSharedModule],
  host: { class: 'pla-divided', role: 'list' },
  template: `
    @let group = directDepositsByCompany();
    @for (account of group.directDeposits; track account.sequence) {
      <div role="listitem" [attr.data-automation]="group.companyId + '-direct-deposit-' + $index">
        <zuv-list-item
          (zuvListItemClicked)="
            directDepositClicked.emit({ companyId: account.companyId, sequence: account.sequence })
          ">
          <pla-direct-deposit-list-item
            [directDeposit]="account"
            [numberOfDirectDeposits]="group.directDeposits.length" />
          @if (!account.active || !account.inPrenote) {
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          }
        </zuv-list-item>
        @if (account.active && account.inPrenote) {
          <zuv-button
            emphasis="low"
            iconOnly
            [attr.aria-label]="'mobile.pay.directDeposit.prenoteInfoIconAria' | translate"
            (zuvMenuTrigger)="showPrenoteInformation()">
            <zuv-icon slot="icon-only" name="info" />
          </zuv-button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    div {
      display: flex;
      align-items: center;
    }
    zuv-list-item {
      flex: 1;
      min-width: 0;
    }
    zuv-button {
      margin-inline: calc(-1 * var(--zuv_ref_spacing_08)) 6px;
    }
  `,
})
export class DirectDepositListComponent {
  private readonly dialogs = inject(SimpleDialogService);
  private readonly translation = inject(TranslationService);

  /**
   * Its length is handed to each row as the number of accounts, so the group must hold all the
   * accounts that are shown together.
   */
  readonly directDepositsByCompany = input.required<DirectDepositsByCompany>();
  /**
   * The id is the pair of companyId and sequence, both taken from the account itself. Rows in
   * prenote emit it too, although they show no caret.
   */
  readonly directDepositClicked = output<DirectDepositId>();

  /**
   * The text is looked up at each press and not kept in a field, so it follows the translations in
   * place at that moment.
   */
  showPrenoteInformation(): void {
    this.dialogs.show(this.translation.instant('mobile.pay.directDeposit.prenoteMessage'));
  }
}
