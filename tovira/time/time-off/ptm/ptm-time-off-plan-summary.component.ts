/*
 * Shows the balance that `selectPtmSelectedBalance` picks and lets the user switch plans or open
 * the request form. A choice is not kept here: it is dispatched as `PtmPlanSelected`, and the new
 * balance comes back through the selector. The request form reads the same selection when it
 * opens, so it can start on the plan shown here.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { injectChooseOne } from '../../pages/choose-one';
import { PTM_HOURS_PRECISION } from '../../ptm/ptm-constants';
import { PtmHoursPipe } from '../../ptm/ptm-hours.pipe';
import { TimeOffHeadComponent } from '../time-off-head.component';
import { injectPtmSummary } from './ptm-time-off-lists';
import { selectPtmBalances, selectPtmRequestableBalances, selectPtmSelectedBalance } from './ptm-time-off.selectors';
import { PtmPlanSelected } from './ptm-time-off.slice';

/** The top of the hub: the balance of one plan, and the button to request time off. */
@Component({
  selector: 'ptm-time-off-plan-summary',
  imports: [PlaSharedModule, PtmHoursPipe, TimeOffHeadComponent],
  template: `
    @let balance = selectedBalance();
    <pla-time-off-head
      [loading]="!summary.state().loaded"
      [error]="summary.state().error"
      [hasFigure]="!!balance"
      [unit]="unit() | translate"
      [choice]="balance?.payCodeDescription"
      [mayRequest]="mayRequest() && summary.state().loaded"
      [hasPlans]="!summary.state().loaded || isPtoRequestAllowed()"
      (reload)="summary.load()"
      (choose)="selectPlan()"
      (request)="showRequestTimeOff()"
      >{{ balance?.quantity | ptmHours }}</pla-time-off-head
    >
  `,
})
export class PtmTimeOffPlanSummaryComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly numbers = inject(PlaNumberPipe);
  private readonly chooseOne = injectChooseOne();
  private readonly balances = this.store.selectSignal(selectPtmBalances);
  private readonly requestable = this.store.selectSignal(selectPtmRequestableBalances);

  protected readonly summary = injectPtmSummary();
  protected readonly selectedBalance = this.store.selectSignal(selectPtmSelectedBalance);
  /**
   * Picks the unit's label to fit the number: a quantity of 3 keeps 'mobile.time.days', while a
   * singular one turns it into 'mobile.time.day', or 'mobile.time.hour' when the policy counts in
   * hours. Without a balance the label is undefined.
   */
  protected readonly unit = computed(() => {
    const balance = this.selectedBalance();
    if (!balance || !this.numbers.isSingular(balance.quantity, PTM_HOURS_PRECISION)) return balance?.unitLbl;
    return balance.unitLbl === 'mobile.time.days' ? 'mobile.time.day' : 'mobile.time.hour';
  });
  /**
   * False until the flags have answered. The template also waits for the summary to be loaded,
   * because the request form reads plans and policy just once, on creation.
   */
  protected readonly mayRequest = toSignal(inject(FeatureFlagsService).hasAny(['PTM_MYSELF_TIME_OFF_EDIT']), {
    initialValue: false,
  });
  /**
   * Also false before the balances arrive, so the template consults it only once the summary is
   * loaded; otherwise a user would seem to have no plans during the load.
   */
  protected readonly isPtoRequestAllowed = computed(() => this.requestable().length > 0);

  /**
   * The dynamic import fetches the form's code only when it is first opened.
   */
  protected readonly showRequestTimeOff = () =>
    this.forms.open(() => import('./ptm-time-off-request.component').then(file => file.PtmTimeOffRequestComponent));

  /**
   * Offers all balances, not just the requestable ones, since a plan may be looked at without
   * being open to requests. If such a plan is selected, the request form starts on the first
   * requestable one instead.
   */
  protected selectPlan(): void {
    const options = this.balances().map(balance => ({
      value: balance.payCodeId,
      label: { value: balance.payCodeDescription },
    }));
    this.chooseOne(
      'vaq.toa.page.timeOff.history.labels.timeOffType',
      options,
      this.selectedBalance()?.payCodeId,
      payCodeId => this.store.dispatch(PtmPlanSelected({ payCodeId })),
    );
  }
}
