/*
 * Puts a heading with a link to the full list above each of the two lists, and joins both into one
 * card. The components here dispatch nothing: the lists inside them load the data, and the
 * headings read the same store state to decide on their link.
 */
import { Component, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { viewAll } from '../view-all';
import { PtmTimeOffBalancesListComponent, PtmTimeOffRequestsListComponent } from './ptm-time-off-lists';
import { selectPtmBalances } from './ptm-time-off.selectors';
import { selectPtmRequests } from './ptm-time-off.slice';

/**
 * The link appears only once there is at least one request. The bare `summary` attribute becomes
 * true through `booleanAttribute` and limits the list to its first rows.
 */
@Component({
  selector: 'ptm-time-off-requests-list-summary',
  imports: [PlaSharedModule, PtmTimeOffRequestsListComponent],
  template: `
    <pla-section-heading [label]="'pellora.Requests' | translate" [actions]="requests().value.length ? viewAll : []" />
    <ptm-time-off-requests-list summary />
  `,
})
export class PtmTimeOffRequestsListSummaryComponent {
  protected readonly requests = inject(Store).selectSignal(selectPtmRequests);
  /**
   * In the initializer `viewAll` is the imported function, not this field, which would need
   * `this`.
   */
  protected readonly viewAll = viewAll('RequestsListPage');
}

/**
 * Works like the requests above, except that the list has no short form, so every balance is shown
 * here too.
 */
@Component({
  selector: 'ptm-time-off-balances-list-summary',
  imports: [PlaSharedModule, PtmTimeOffBalancesListComponent],
  template: `
    <pla-section-heading [label]="'mobile.core.balances' | translate" [actions]="balances().length ? viewAll : []" />
    <ptm-time-off-balances-list />
  `,
})
export class PtmTimeOffBalancesListSummaryComponent {
  protected readonly balances = inject(Store).selectSignal(selectPtmBalances);
  protected readonly viewAll = viewAll('BalancesPage');
}

/** The user's latest requests and balances, with links to the full lists. */
@Component({
  selector: 'ptm-time-off-summary-card',
  imports: [PtmTimeOffBalancesListSummaryComponent, PtmTimeOffRequestsListSummaryComponent],
  template: `
    <ptm-time-off-requests-list-summary />
    <ptm-time-off-balances-list-summary />
  `,
})
export class PtmTimeOffSummaryCardComponent {}
