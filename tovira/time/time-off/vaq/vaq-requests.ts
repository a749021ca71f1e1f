/*
 * Shows time-off requests from the store in two forms: a short summary with a link to the full
 * list, and that list, which loads more as needed. Both get their state from injectPersonaList
 * with the same selector and load action, and both draw their rows with the same item component.
 * They differ in how many rows they show and in which list events they handle.
 */
import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { RequestStatusComponent } from '../request-status.component';
import { SUMMARY_ROWS } from '../view-all';
import { VaqTimeOffAmountComponent } from './vaq-amounts';
import type { VaqRequest, VaqRequestStatus } from './vaq-toa-api';
import { injectPersonaList, viewAllOfPersona } from './vaq-toa-context';
import { LoadVaqRequests } from './vaq-toa.actions';
import { selectVaqRequests } from './vaq-toa.selectors';

/**
 * Texts for display, keyed by the status in the request. The Record type makes the compiler demand
 * a name for each status in the union; for a value outside it, the row falls back to the raw
 * status.
 */
export const STATUS_NAMES: Record<VaqRequestStatus, string> = {
  PENDINGAPPROVAL: 'Pending',
  PENDINGCANCELLATION: 'Cancellation pending',
  APPROVED: 'Approved',
  DENIED: 'Denied',
  CANCELLED: 'Cancelled',
};

/**
 * A row with the dates, the policy, the amount and the status. It has room for one comment: the
 * decision's comment wins over the request's own, and without either the line is left out. The
 * negative tabindex keeps the row out of the tab order.
 */
@Component({
  selector: 'vaq-time-off-requests-list-item',
  imports: [PlaSharedModule, RequestStatusComponent, VaqTimeOffAmountComponent],
  template: `
    @let shown = request();
    <zuv-list-item tabindex="-1">
      <p class="zuv-line-primary">{{ shown | plaDateRange }}</p>
      <p class="zuv-line-tertiary">
        {{ shown.policy.name }} · <vaq-time-off-amount [value]="shown.amount" [policy]="shown.policy" />
      </p>
      @if (shown.decisionComments || shown.comments; as comment) {
        <p class="zuv-line-tertiary">{{ comment }}</p>
      }
      <pla-time-off-status slot="right" [status]="statusNames[shown.status] ?? shown.status" />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class VaqTimeOffRequestsListItemComponent {
  readonly request = input.required<VaqRequest>();

  protected readonly statusNames = STATUS_NAMES;
}

/**
 * Cuts the loaded items down to the summary's number of rows and offers the link to all of them if
 * there is at least one. Rows are tracked by id, or by position for a request that has none.
 */
@Component({
  selector: 'vaq-time-off-requests-list-summary',
  imports: [PlaSharedModule, VaqTimeOffRequestsListItemComponent],
  template: `
    @let state = list.state();
    <pla-section-heading [label]="'pellora.Requests' | translate" [actions]="state.items.length ? viewAll : []" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="mobile.core.noRequestsFound"
      [items]="state.items"
      [state]="state"
      (reload)="list.load()">
      @for (request of state.items.slice(0, rows); track request.id ?? $index) {
        <vaq-time-off-requests-list-item [request]="request" />
      }
    </pla-infinite-list>
  `,
})
export class VaqTimeOffRequestsListSummaryComponent {
  protected readonly list = injectPersonaList(selectVaqRequests, LoadVaqRequests);
  protected readonly viewAll = viewAllOfPersona('RequestsListPage');
  protected readonly rows = SUMMARY_ROWS;
}

/**
 * Draws all items loaded so far. The list asks for more through loadMore while hasMore is set, and
 * a refresh calls the same load as the summary's reload.
 */
@Component({
  selector: 'vaq-time-off-requests-list',
  imports: [PlaSharedModule, VaqTimeOffRequestsListItemComponent],
  template: `
    @let state = list.state();
    <pla-infinite-list
      lines="full"
      lblEmptyToken="mobile.core.noRequestsFound"
      emptyIcon="airplane-sharp"
      [items]="state.items"
      [state]="state"
      [hasMore]="state.hasMore"
      (loadMore)="list.loadMore()"
      (refreshData)="list.load()">
      @for (request of state.items; track request.id ?? $index) {
        <vaq-time-off-requests-list-item [request]="request" />
      }
    </pla-infinite-list>
  `,
})
export class VaqTimeOffRequestsListComponent {
  protected readonly list = injectPersonaList(selectVaqRequests, LoadVaqRequests);
}
