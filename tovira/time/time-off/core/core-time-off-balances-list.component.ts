/*
 * Lists the user's plans from the store with their balances, and loads them together with the
 * page. The store state drives the loading, error and empty displays, and the reload event runs
 * the same load again. Figures appear only for plans whose balance the user may view; an unlimited
 * plan leaves out what was earned and shows a word in place of the number left.
 */
import { Component, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { loadWithPage } from '../../pages/page-loads';
import { CoreAmountPipe } from './core-amount.pipe';
import { isUnlimited } from './core-time-off-api';
import { LoadCorePtoPlans, selectCorePlansLoading, selectCorePlansState } from './core-time-off.slice';

/** The plans, each with what is earned, taken and left. */
@Component({
  selector: 'core-time-off-balances-list',
  imports: [CoreAmountPipe, PlaSharedModule],
  template: `
    <pla-infinite-list
      lblEmptyToken="mobile.core.pto.noPlans"
      emptyIcon="airplane-sharp"
      [wrapInCard]="false"
      [items]="rows()"
      [loading]="plans().loading && !plans().loaded"
      [error]="plans().error"
      (reload)="load()">
      @for (plan of rows(); track $index) {
        <div class="pla-surface pla-divided" data-automation="core-plan">
          <zuv-list-item tabindex="-1">
            <p class="zuv-line-primary">{{ plan.planName }}</p>
            <p class="zuv-line-tertiary">{{ plan.companyName }}</p>
          </zuv-list-item>
          @if (plan.userCanView) {
            @if (!isUnlimited(plan)) {
              <pla-detail inline [label]="'mobile.core.pto.earned' | translate">{{
                plan.earned | coreAmount: plan.type
              }}</pla-detail>
            }
            <pla-detail inline [label]="'mobile.core.pto.taken' | translate">{{
              plan.taken | coreAmount: plan.type
            }}</pla-detail>
            <pla-detail total [label]="'mobile.core.pto.available' | translate">
              {{ isUnlimited(plan) ? ('pellora.Unlimited' | translate) : (plan.available | coreAmount: plan.type) }}
            </pla-detail>
          }
        </div>
      }
    </pla-infinite-list>
  `,
})
export class CoreTimeOffBalancesListComponent {
  private readonly store = inject(Store);

  /**
   * The template needs `loaded` as well as `loading`: the list counts as loading only until the
   * first success, so a later reload does not put it back into that state.
   */
  protected readonly plans = this.store.selectSignal(selectCorePlansState);
  protected readonly rows = computed(() => this.plans().value);
  /**
   * A template can call only members of its class, so the imported function is made one.
   */
  protected readonly isUnlimited = isUnlimited;

  /**
   * The constructor body runs after the field initializers, so the store is ready, and it is still
   * an injection context.
   */
  constructor() {
    loadWithPage(() => this.load(), this.store.selectSignal(selectCorePlansLoading));
  }

  protected load(): void {
    this.store.dispatch(LoadCorePtoPlans());
  }
}
