import { Component, computed, inject, signal } from '@angular/core';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule, roundDecimal } from '@tovira/ui';
import { injectChooseOne } from '../../pages/choose-one';
import { loadWithPage } from '../../pages/page-loads';
import { TimeOffService } from '../time-off.service';
import { CoreAmountPipe, isUnlimited } from './core-amount.pipe';
import type { CorePlanIdentifier } from './core-time-off-api';
import {
  LoadCorePtoSummary,
  LoadCoreRequestablePlans,
  selectCorePlansLoading,
  selectCorePlansState,
  selectCoreRequestablePlans,
} from './core-time-off.slice';

const keyOf = ({ planCode, companyId }: CorePlanIdentifier) => `${planCode} ${companyId}`;

/** The top of the hub: what is left of one plan, and the way to a request. */
@Component({
  selector: 'core-time-off-plan-summary',
  imports: [CoreAmountPipe, PlaSharedModule],
  template: `
    @if (plan(); as plan) {
      @if (plan.userCanView) {
        <pla-figure [label]="'mobile.core.pto.available' | translate">
          @if (isUnlimited(plan)) {
            {{ 'pellora.Unlimited' | translate }}
          } @else if (plan.type === 'Hours') {
            {{ roundDecimal(plan.available) | plaNumber: '1.2-2' }}
            <small>{{ 'mobile.time.hoursAbbreviated' | translate }}</small>
          } @else {
            {{ plan.available | coreAmount: plan.type }}
          }
        </pla-figure>
      }
      <zuv-button
        isDark
        emphasis="low"
        childIcon="menu-caret-down"
        data-automation="select-plan"
        (zuvMenuTrigger)="selectPlan()">
        {{ plan.planName }}
      </zuv-button>
    }
    @if (canAsk()) {
      <div class="pla-buttons">
        <zuv-button isDark [disabled]="requestablePlans()?.length === 0" (zuvMenuTrigger)="requestTimeOff()">
          {{ 'pellora.RequestTimeOff' | translate }}
        </zuv-button>
      </div>
      @if (requestablePlans()?.length === 0) {
        <p class="pla-note">{{ 'mobile.core.noRequestPlans' | translate }}</p>
      }
    }
  `,
  styleUrl: '../plan-summary.css',
})
export class CoreTimeOffPlanSummaryComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly product = inject(TimeOffService).product;
  private readonly chooseOne = injectChooseOne();
  private readonly plans = this.store.selectSignal(selectCorePlansState);
  private readonly chosen = signal<string | null>(null);

  protected readonly canAsk = computed(() => this.product() === 'CORE_ADD');
  protected readonly requestablePlans = this.store.selectSignal(selectCoreRequestablePlans);
  protected readonly plan = computed(() => {
    const plans = this.plans().value;
    return plans.find(plan => keyOf(plan) === this.chosen()) ?? plans.at(0);
  });
  protected readonly isUnlimited = isUnlimited;
  protected readonly roundDecimal = roundDecimal;

  protected readonly requestTimeOff = () =>
    this.forms.open(
      () => import('./core-time-off-request-form.component').then(file => file.CoreTimeOffRequestFormComponent),
      { selectedPlanIdentifier: this.plan() },
    );

  constructor() {
    loadWithPage(() => {
      this.store.dispatch(LoadCorePtoSummary({ noCache: this.plans().loaded }));
      if (this.canAsk()) this.store.dispatch(LoadCoreRequestablePlans());
    }, this.store.selectSignal(selectCorePlansLoading));
  }

  protected selectPlan(): void {
    const options = this.plans().value.map(plan => ({ value: keyOf(plan), label: { value: plan.planName } }));
    this.chooseOne('mobile.core.pto.plan', options, keyOf(this.plan()!), key => this.chosen.set(key));
  }
}
