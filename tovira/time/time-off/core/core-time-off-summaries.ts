/*
 * Provides the short lists of recent requests, balances and recent accruals, and a module that
 * bundles them. Each list reads its state from the store as a signal and offers its view-all
 * action only while it has rows. Requests and accruals get both state and reload from
 * injectCoreList, whereas the balances read the shared plans state and dispatch a load only when
 * the user asks for a reload.
 */
import { Component, NgModule, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { viewAll } from '../view-all';
import { CoreAmountPipe } from './core-amount.pipe';
import { isUnlimited, planNameAmong } from './core-time-off-api';
import { injectCoreList } from './core-list';
import { CoreTimeOffAccrualListItemComponent, CoreTimeOffRequestListItemComponent } from './core-time-off-list-items';
import { LoadCorePtoSummary, selectCorePendingCount, selectCorePlansState } from './core-time-off.slice';

@Component({
  selector: 'core-time-off-requests-list-summary',
  imports: [CoreTimeOffRequestListItemComponent, PlaSharedModule],
  template: `
    @let state = list.state();
    <pla-section-heading
      [label]="
        (pending() ? 'mobile.core.pto.requestsWithPending' : 'pellora.Requests') | translate: { count: pending() }
      "
      [actions]="state.value.length ? viewAll : []" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="mobile.core.noRequestsFound"
      [state]="state"
      (reload)="list.load()">
      @for (request of state.value; track request.id) {
        <core-time-off-request-list-item [request]="request" />
      }
    </pla-infinite-list>
  `,
})
export class CoreTimeOffRequestsListSummaryComponent {
  /**
   * This list has its own state in the store, so a filter set on the full list of requests doesn't
   * change what appears here.
   */
  protected readonly list = injectCoreList('recentRequests');
  /**
   * Starts at 0, which is falsy, so the heading is the plain one until a count above 0 has
   * arrived.
   */
  protected readonly pending = inject(Store).selectSignal(selectCorePendingCount);
  protected readonly viewAll = viewAll('RequestsListPage');
}

/** Shows the plans that the plan summary above it loads. */
@Component({
  selector: 'core-time-off-balances-list-summary',
  imports: [CoreAmountPipe, PlaSharedModule],
  template: `
    <pla-section-heading [label]="'mobile.core.balances' | translate" [actions]="rows().length ? viewAll : []" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="vaq.toa.domain.balances.empty"
      [items]="rows()"
      [state]="plans()"
      (reload)="load()">
      @for (plan of rows(); track $index) {
        <pla-detail role="listitem" inline [label]="planNameAmong(plan, rows())">
          {{ isUnlimited(plan) ? ('pellora.Unlimited' | translate) : (plan.available | coreAmount: plan.type) }}
        </pla-detail>
      }
    </pla-infinite-list>
  `,
})
export class CoreTimeOffBalancesListSummaryComponent {
  private readonly store = inject(Store);

  protected readonly plans = this.store.selectSignal(selectCorePlansState);
  /**
   * Plans whose balance the user may not see are dropped before anything else uses the rows. If no
   * other plans remain, the list counts as empty and the view-all action disappears too.
   */
  protected readonly rows = computed(() => this.plans().value.filter(({ userCanView }) => userCanView));
  protected readonly viewAll = viewAll('BalancesPage');
  protected readonly isUnlimited = isUnlimited;
  /**
   * Templates reach only members of the component, hence these two fields. The name is compared
   * with the visible rows alone: two plans called Vacation both show their company, but if one of
   * them is hidden the other is just Vacation.
   */
  protected readonly planNameAmong = planNameAmong;

  /**
   * The reducer marks the plans as loading on this action, so the plan summary, which shares that
   * state, is affected as well. With noCache the reload asks for a fresh answer.
   */
  protected load(): void {
    this.store.dispatch(LoadCorePtoSummary({ noCache: true }));
  }
}

@Component({
  selector: 'core-time-off-accruals-list-summary',
  imports: [CoreTimeOffAccrualListItemComponent, PlaSharedModule],
  template: `
    @let state = list.state();
    <pla-section-heading [label]="'pellora.Accruals' | translate" [actions]="state.value.length ? viewAll : []" />
    <pla-infinite-list
      messageWrapInCard
      lines="full"
      lblEmptyToken="mobile.core.pto.noAccruals"
      [state]="state"
      (reload)="list.load()">
      @for (accrual of state.value; track accrual.id) {
        <core-time-off-accrual-list-item [accrual]="accrual" />
      }
    </pla-infinite-list>
  `,
})
export class CoreTimeOffAccrualsListSummaryComponent {
  /**
   * Kept apart from the full list of accruals, in the same way as the recent requests.
   */
  protected readonly list = injectCoreList('recentAccruals');
  protected readonly viewAll = viewAll('CoreTimeOffAccrualsPage');
}

const SUMMARIES = [
  CoreTimeOffRequestsListSummaryComponent,
  CoreTimeOffBalancesListSummaryComponent,
  CoreTimeOffAccrualsListSummaryComponent,
];

/**
 * The components are standalone, so the module declares nothing; it imports them and passes them
 * on, and one import makes all three selectors available.
 */
@NgModule({ imports: SUMMARIES, exports: SUMMARIES })
export class CoreTimeOffSummaryModule {}
