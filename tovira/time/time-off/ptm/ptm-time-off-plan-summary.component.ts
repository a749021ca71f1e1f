import { Component, computed, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { injectChooseOne } from '../../pages/choose-one';
import { PtmHoursPipe } from '../../ptm/ptm-hours.pipe';
import { injectPtmSummary } from './ptm-time-off-lists';
import { selectPtmBalances, selectPtmRequestableBalances, selectPtmSelectedBalance } from './ptm-time-off.selectors';
import { PtmPlanSelected } from './ptm-time-off.slice';

/** The top of the hub: what is left of one plan, and the way to a request. */
@Component({
  selector: 'ptm-time-off-plan-summary',
  imports: [PlaSharedModule, PtmHoursPipe],
  template: `
    @if (summary.state().error) {
      <div class="pla-surface">
        <pla-list-placeholder showRetry (retry)="summary.load()">{{
          'mobile.time.timeoff.error.loadPlans' | translate
        }}</pla-list-placeholder>
      </div>
    } @else if (!summary.state().loaded) {
      <pla-list-spinner />
    } @else {
      @if (selectedBalance(); as balance) {
        <pla-figure [label]="'mobile.core.pto.available' | translate">
          {{ balance.quantity | ptmHours }} <small>{{ balance.unitLbl | translate }}</small>
        </pla-figure>
        <zuv-button
          isDark
          emphasis="low"
          childIcon="menu-caret-down"
          data-automation="select-plan"
          (zuvMenuTrigger)="selectPlan()">
          {{ balance.payCodeDescription }}
        </zuv-button>
      }
      <div *plaRequiredFlags="['PTM_MYSELF_TIME_OFF_EDIT']" class="pla-buttons">
        <zuv-button isDark [disabled]="!isPtoRequestAllowed()" (zuvMenuTrigger)="showRequestTimeOff()">
          {{ 'pellora.RequestTimeOff' | translate }}
        </zuv-button>
      </div>
      @if (!isPtoRequestAllowed()) {
        <h2 class="pla-note">{{ 'mobile.core.noRequestPlans' | translate }}</h2>
      }
    }
  `,
  styleUrl: '../plan-summary.css',
})
export class PtmTimeOffPlanSummaryComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly chooseOne = injectChooseOne();
  private readonly balances = this.store.selectSignal(selectPtmBalances);
  private readonly requestable = this.store.selectSignal(selectPtmRequestableBalances);

  protected readonly summary = injectPtmSummary();
  protected readonly selectedBalance = this.store.selectSignal(selectPtmSelectedBalance);
  protected readonly isPtoRequestAllowed = computed(() => this.requestable().length > 0);

  protected readonly showRequestTimeOff = () =>
    this.forms.open(() => import('./ptm-time-off-request.component').then(file => file.PtmTimeOffRequestComponent));

  protected selectPlan(): void {
    const options = this.balances().map(balance => ({
      value: balance.payCodeId,
      label: { value: balance.payCodeDescription },
    }));
    this.chooseOne('mobile.core.pto.plan', options, this.selectedBalance()?.payCodeId, payCodeId =>
      this.store.dispatch(PtmPlanSelected({ payCodeId })),
    );
  }
}
