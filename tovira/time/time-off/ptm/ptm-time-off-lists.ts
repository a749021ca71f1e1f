/*
 * Shows the user's requests and balances as lists whose data is in the store. The components
 * dispatch load actions and read the results back through selectors, so several of them can be on
 * one page and show the same state. Both lists go through `injectPtmSummary`, because amounts are
 * formatted with the policy that arrives with the balances. The request rows pass the id of a
 * tapped request on to its detail page.
 */
import { Component, booleanAttribute, computed, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { loadWithPage } from '../../pages/page-loads';
import { RequestStatusComponent } from '../request-status.component';
import { SUMMARY_ROWS } from '../view-all';
import { PtmAmountPipe } from './ptm-amounts';
import { typesOf, type PtmTimeOffRequest } from './ptm-time-off-api';
import { selectPtmBalances } from './ptm-time-off.selectors';
import {
  LoadPtmRequests,
  LoadPtmTimeOffSummary,
  PtmPolicyRuleSelector,
  selectPtmRequests,
  selectPtmSummaryState,
} from './ptm-time-off.slice';

/** Loads balances and policy with the page, unless another part of the page is doing so. */
export function injectPtmSummary() {
  // `inject` works only in an injection context, so call this function from a field initializer or
  // a constructor.
  const store = inject(Store);
  const state = store.selectSignal(selectPtmSummaryState);
  // Several components on one page call this, on the hub the plan summary and both lists. While
  // the state says loading, a further call does nothing; otherwise it dispatches, also when a
  // summary is already there, which is what a retry needs.
  const load = () => void (state().loading || store.dispatch(LoadPtmTimeOffSummary()));
  loadWithPage(
    load,
    computed(() => state().loading),
  );
  return { state, load };
}

/**
 * One row: the dates, the types and total amount, and the status of a request.
 */
@Component({
  selector: 'ptm-time-off-requests-list-item',
  imports: [PlaSharedModule, PtmAmountPipe, RequestStatusComponent],
  template: `
    <zuv-list-item (zuvListItemClicked)="open()">
      <p class="zuv-line-primary">{{ [request().fromDate, request().toDate] | plaDateRange }}</p>
      <p class="zuv-line-tertiary">{{ typesOf(request()) }} · {{ request().totalHours | ptmAmount: policy() }}</p>
      <pla-time-off-status slot="right" [status]="request().requestStatus" />
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class PtmTimeOffRequestsListItemComponent {
  private readonly navigation = inject(NavigationDataService);
  protected readonly policy = inject(Store).selectSignal(PtmPolicyRuleSelector);

  readonly request = input.required<PtmTimeOffRequest>();
  /**
   * Templates can reach only members of the class, so the imported function is made one.
   */
  protected readonly typesOf = typesOf;

  protected open(): void {
    // Route parameters are text, hence `String`: request 42 is opened with the id "42".
    this.navigation.forward('PtmTimeOffPage', { params: { id: String(this.request().id) } });
  }
}

/**
 * Has two forms over the same state. As a summary it cuts the loaded rows to `SUMMARY_ROWS` and
 * offers no further pages. In full it takes `state.next` both as the sign that there is more and
 * as the page to ask for, so `next` is set when `loadMore` uses it.
 */
@Component({
  selector: 'ptm-time-off-requests-list',
  imports: [PlaSharedModule, PtmTimeOffRequestsListItemComponent],
  template: `
    @let state = requests();
    @if (summary()) {
      <pla-infinite-list
        messageWrapInCard
        lines="full"
        lblEmptyToken="mobile.core.noRequestsFound"
        [state]="state"
        (reload)="load(1)">
        @for (request of state.value.slice(0, SUMMARY_ROWS); track request.id) {
          <ptm-time-off-requests-list-item [request]="request" />
        }
      </pla-infinite-list>
    } @else {
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.core.noRequestsFound"
        emptyIcon="airplane-sharp"
        [state]="state"
        [hasMore]="state.next"
        (loadMore)="load(state.next!)"
        (refreshData)="load(1)">
        @for (request of state.value; track request.id) {
          <ptm-time-off-requests-list-item [request]="request" />
        }
      </pla-infinite-list>
    }
  `,
})
export class PtmTimeOffRequestsListComponent {
  private readonly store = inject(Store);

  /** Only the first rows, for a hub. */
  readonly summary = input(false, { transform: booleanAttribute });

  protected readonly requests = this.store.selectSignal(selectPtmRequests);
  protected readonly SUMMARY_ROWS = SUMMARY_ROWS;

  constructor() {
    // Called for its load only; the rows read the policy from the store themselves.
    injectPtmSummary();
    loadWithPage(
      () => this.load(1),
      computed(() => this.requests().loading),
    );
  }

  protected load(page: number): void {
    this.store.dispatch(LoadPtmRequests({ page }));
  }
}

/**
 * Lists the balances, including those that cannot be requested from. The pipe is given the raw
 * `hours` and converts them by the policy, so passing it the already converted `quantity` would
 * convert twice. Rows are tracked by `payCodeId`, which should therefore be unique among the
 * balances.
 */
@Component({
  selector: 'ptm-time-off-balances-list',
  imports: [PlaSharedModule, PtmAmountPipe],
  template: `
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="mobile.core.pto.noPlans"
      lblErrorToken="mobile.time.timeoff.error.loadPlans"
      [items]="balances()"
      [state]="summary.state()"
      (reload)="summary.load()">
      @for (balance of balances(); track balance.payCodeId) {
        <pla-detail role="listitem" inline [label]="balance.payCodeDescription">{{
          balance.hours | ptmAmount: summary.state().value?.policyRule
        }}</pla-detail>
      }
    </pla-infinite-list>
  `,
})
export class PtmTimeOffBalancesListComponent {
  protected readonly summary = injectPtmSummary();
  protected readonly balances = inject(Store).selectSignal(selectPtmBalances);
}
