/*
 * Renders a heading and a list of direct deposit accounts for display only, with no click
 * handling. An empty array renders nothing, so the heading never stands over an empty list. Each
 * row also gets the loop's count, because a row formats its allocation with the number of accounts
 * it is listed with.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import type { DirectDeposit } from '../direct-deposit-api';
import { DirectDepositListItemComponent } from '../lists/direct-deposit-list-item.component';

/** A company's accounts inside a form. */
@Component({
  selector: 'pla-direct-deposit-summary-list',
  imports: [DirectDepositListItemComponent, PlaSharedModule],
  template: `
    @if (directDeposits().length) {
      <h2>{{ 'pellora.DirectDepositSummary' | translate }}</h2>
      <div class="pla-divided" role="list">
        @for (account of directDeposits(); track account.sequence) {
          <div role="listitem">
            <pla-direct-deposit-list-item [directDeposit]="account" [numberOfDirectDeposits]="$count" />
          </div>
        }
      </div>
    }
  `,
  styles: `
    h2 {
      margin: var(--zuv_ref_spacing_24) 0 var(--zuv_ref_spacing_04);
      font-size: 1rem;
      font-weight: 700;
    }
    [role='listitem'] {
      padding-block: 6px;
    }
  `,
})
export class DirectDepositSummaryListComponent {
  /**
   * Rows are tracked by sequence alone, without the company id, so a sequence must occur only once
   * in the array.
   */
  readonly directDeposits = input.required<readonly DirectDeposit[]>();
}
