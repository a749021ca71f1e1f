/*
 * Shows the balance of one plan and lets the user switch plans or request time off. The summary
 * load fills the plans; a local signal remembers which was picked, and the plan, its unit and the
 * displayed figure follow from these. Requestable plans are loaded only for the product that
 * permits requests. The request form opens with the plan on display.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { FormOpener, PlaSharedModule, roundDecimal } from '@tovira/ui';
import { injectChooseOne } from '../../pages/choose-one';
import { loadWithPage } from '../../pages/page-loads';
import { TimeOffService } from '../time-off.service';
import { TimeOffHeadComponent } from '../time-off-head.component';
import { CoreAmountPipe } from './core-amount.pipe';
import { isUnlimited, planNameAmong, type CorePlanIdentifier } from './core-time-off-api';
import {
  LoadCorePtoSummary,
  LoadCoreRequestablePlans,
  selectCorePlansLoading,
  selectCorePlansState,
  selectCoreRequestablePlans,
} from './core-time-off.slice';

/**
 * Companies may share a plan code, so the key needs both parts: code A at company 1 gives "A 1".
 */
const keyOf = ({ planCode, companyId }: CorePlanIdentifier) => `${planCode} ${companyId}`;

/** The top of the hub: the balance of one plan, and the button to request time off. */
@Component({
  selector: 'core-time-off-plan-summary',
  imports: [CoreAmountPipe, PlaSharedModule, TimeOffHeadComponent],
  template: `
    @let shown = plan();
    <pla-time-off-head
      [loading]="!plans().loaded"
      [error]="plans().error"
      [hasFigure]="!!shown?.userCanView"
      [unit]="unit()"
      [choice]="shown && planNameAmong(shown, plans().value)"
      [mayRequest]="canRequest()"
      [hasPlans]="requestablePlans()?.length !== 0"
      (reload)="load()"
      (choose)="selectPlan()"
      (request)="requestTimeOff()">
      @if (shown) {
        @if (isUnlimited(shown)) {
          {{ 'pellora.Unlimited' | translate }}
        } @else if (unit()) {
          {{ roundDecimal(shown.available) | plaNumber: '1.2-2' }}
        } @else {
          {{ shown.available | coreAmount: shown.type }}
        }
      }
    </pla-time-off-head>
  `,
})
export class CoreTimeOffPlanSummaryComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly product = inject(TimeOffService).product;
  private readonly translation = inject(TranslationService);
  private readonly chooseOne = injectChooseOne();
  /**
   * Holds a key and not the plan, so after a reload the choice finds the new plan object with its
   * new balance.
   */
  private readonly chosen = signal<string | null>(null);

  protected readonly plans = this.store.selectSignal(selectCorePlansState);
  protected readonly canRequest = computed(() => this.product() === 'CORE_ADD');
  protected readonly requestablePlans = this.store.selectSignal(selectCoreRequestablePlans);
  /**
   * Falls back to the first plan if nothing was chosen or the chosen plan is gone. It is undefined
   * while there are no plans, which the template checks for.
   */
  protected readonly plan = computed(() => {
    const plans = this.plans().value;
    return plans.find(plan => keyOf(plan) === this.chosen()) ?? plans.at(0);
  });
  /**
   * Also decides how the figure is drawn. A limited plan in hours gets a bare number beside this
   * unit; undefined leaves the unit off, for money because coreAmount writes the currency itself,
   * and for unlimited plans because a word replaces the number.
   */
  protected readonly unit = computed(() => {
    const plan = this.plan();
    const isInHours = plan?.type === 'Hours' && !isUnlimited(plan);
    return isInHours ? this.translation.instant('mobile.time.hoursAbbreviated') : undefined;
  });
  protected readonly isUnlimited = isUnlimited;
  protected readonly planNameAmong = planNameAmong;
  protected readonly roundDecimal = roundDecimal;

  /**
   * The form's code is imported on opening. A plan contains the code and company that identify it,
   * so it can be passed as the identifier.
   */
  protected readonly requestTimeOff = () =>
    this.forms.open(
      () => import('./core-time-off-request-form.component').then(file => file.CoreTimeOffRequestFormComponent),
      { selectedPlanIdentifier: this.plan() },
    );

  constructor() {
    loadWithPage(() => this.load(), this.store.selectSignal(selectCorePlansLoading));
  }

  /**
   * The first load may be answered from a cache. Once plans are loaded, noCache is true, so a
   * refresh or a return to the page asks for current figures.
   */
  protected load(): void {
    this.store.dispatch(LoadCorePtoSummary({ noCache: this.plans().loaded }));
    if (this.canRequest()) this.store.dispatch(LoadCoreRequestablePlans());
  }

  /**
   * Labels add the company where plans of different companies share a name; otherwise the options
   * would look alike.
   */
  protected selectPlan(): void {
    const options = this.plans().value.map(plan => ({
      value: keyOf(plan),
      label: { value: planNameAmong(plan, this.plans().value) },
    }));
    // Needs at least one plan, since keyOf cannot take undefined. Storing the picked key is
    // enough: the plan, unit and figure are computed from it, without another load.
    this.chooseOne('vaq.toa.page.timeOff.history.labels.timeOffType', options, keyOf(this.plan()!), key =>
      this.chosen.set(key),
    );
  }
}
