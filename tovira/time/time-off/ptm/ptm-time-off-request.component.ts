/*
 * Collects a plan, a date range, an amount for each day and a comment, and submits them as one
 * request. A change of dates loads the work days of that range into the store; from these come the
 * amount controls, and from their values the requested days, which feed both the total and the
 * submission. The amounts are a form group of their own beside `form`, so the two are validated
 * separately. Plans and policy are read once when the form opens, whereas work days are followed
 * as a signal.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { keepCurrent } from '@frame/state/shown-data';
import { Store } from '@ngrx/store';
import {
  BannerService,
  DateRangePipe,
  FormSubmission,
  PlaForms,
  PlaSharedModule,
  isoDay,
  requiresStartAndEndDate,
} from '@tovira/ui';
import { SelectorMode } from '@tovira/ui/option-selector';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { startWith, switchMap } from 'rxjs';
import { PtmAmountPipe, hoursPerDayOf, sumDays, sumHours } from './ptm-amounts';
import {
  PtmTimeOffAmountsFormComponent,
  amountControlsOf,
  requestedDaysOf,
  type PtmAmounts,
} from './ptm-time-off-amounts-form.component';
import type { PtmWorkDay } from './ptm-time-off-api';
import { selectPtmRequestableBalances, selectPtmSelectedBalance } from './ptm-time-off.selectors';
import * as Ptm from './ptm-time-off.slice';

/** The modal in which an employee asks for time off. It opens only once plans and policy are loaded. */
@Component({
  selector: 'ptm-time-off-request',
  imports: [PlaForms, PlaSharedModule, PtmAmountPipe, PtmTimeOffAmountsFormComponent],
  template: `
    <pla-form
      [title]="'mobile.menu.timeOffRequest' | translate"
      [submission]="submission"
      [disableSubmit]="workDays().loading">
      <form [formGroup]="form" (ngSubmit)="submit()">
        <pla-form-item>
          <pla-select
            formControlName="payCodeId"
            required
            [label]="'vaq.toa.page.timeOff.history.labels.timeOffType' | translate"
            [config]="planChoice" />
          <p>
            {{ 'mobile.core.pto.available' | translate | plaLabelled: (balance()?.hours ?? 0 | ptmAmount: policy) }}
          </p>
        </pla-form-item>
        <pla-form-item [messages]="{ required: 'mobile.core.pto.startDateEndDateRequired' | translate }">
          <pla-date-range-input formControlName="dateRange" format="YYYY-MM-DD" required canBackwardsSelected />
        </pla-form-item>
        @if (workDays().loading) {
          <pla-list-spinner [wrapInCard]="false" />
        } @else if (workDays().error; as error) {
          <pla-list-placeholder showRetry (retry)="loadWorkDays()">{{
            refusalOf(error) ?? ('mobile.core.error' | translate)
          }}</pla-list-placeholder>
        } @else {
          <ptm-time-off-amounts-form
            [workDays]="workDays().value"
            [controls]="amounts()"
            [inDays]="policy.showPtoInDays"
            [total]="total()" />
        }
        <pla-form-item>
          <zuv-label>{{ 'pellora.Comment' | translate }}</zuv-label>
          <zuv-textarea formControlName="comment" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class PtmTimeOffRequestComponent {
  private readonly store = inject(Store);
  private readonly banner = inject(BannerService);
  private readonly ranges = inject(DateRangePipe);
  /**
   * The second pair of parentheses reads the signal at once. A later reload of the balances
   * therefore changes neither the options nor the selection while the form is open.
   */
  private readonly plans = this.store.selectSignal(selectPtmRequestableBalances)();
  private readonly selected = this.store.selectSignal(selectPtmSelectedBalance)();

  /**
   * Not null only because the form is opened after the summary has loaded; any new way to open it
   * must wait for that too.
   */
  protected readonly policy = this.store.selectSignal(Ptm.PtmPolicyRuleSelector)()!;
  protected readonly workDays = this.store.selectSignal(Ptm.selectPtmWorkDays);
  protected readonly submission = new FormSubmission();
  protected readonly refusalOf = refusalOf;

  /**
   * Starts on the plan chosen on the hub if it is requestable, else on the first that is. With
   * plan 7 selected but its `isRequestable` false, and 3 the first requestable plan, it starts on
   * 3. A missing `isRequestable` counts as true. At least one requestable plan must exist when the
   * form opens.
   */
  protected readonly form = new FormGroup({
    payCodeId: new FormControl(
      (this.selected && this.selected.isRequestable !== false ? this.selected : this.plans[0]).payCodeId,
      {
        nonNullable: true,
      },
    ),
    dateRange: new FormControl<{ startDate: string; endDate: string } | null>(null, requiresStartAndEndDate),
    comment: new FormControl('', Validators.maxLength(1500)),
  });
  protected readonly planChoice = {
    mode: SelectorMode.SINGLE_SELECT,
    options: this.plans.map(plan => ({ value: plan.payCodeId, label: { value: plan.payCodeDescription } })),
  };

  /**
   * `valueChanges` does not emit the starting value, so it is given separately; otherwise no
   * balance would be shown until the plan is changed.
   */
  private readonly payCodeId = toSignal(this.form.controls.payCodeId.valueChanges, {
    initialValue: this.form.controls.payCodeId.value,
  });
  protected readonly balance = computed(() => this.plans.find(({ payCodeId }) => payCodeId === this.payCodeId()));

  /**
   * Builds the amount controls anew for each list of days, handing over the previous days and
   * controls. An empty list after the first run keeps the previous value, so what was entered is
   * still at hand when the next range arrives.
   */
  private readonly shown = linkedSignal<readonly PtmWorkDay[], PtmAmounts>({
    source: () => this.workDays().value,
    // While the days of a new date are loading, there are none.
    computation: (days, before) =>
      before && !days.length ? before.value : { days, controls: amountControlsOf(days, this.policy, before?.value) },
  });
  protected readonly amounts = computed(() => this.shown().controls);
  /**
   * Each new set of controls replaces the subscription to the old one. `startWith` supplies the
   * values the new controls already have, because `valueChanges` emits only on a later change and
   * the total would otherwise lag behind.
   */
  private readonly entered = toSignal(
    toObservable(this.amounts).pipe(switchMap(amounts => amounts.valueChanges.pipe(startWith(amounts.value)))),
    { initialValue: {} },
  );
  /**
   * Uses the store's days rather than those kept in `shown`, so it follows the range as it is now.
   */
  private readonly days = computed(() => requestedDaysOf(this.workDays().value, this.entered(), this.policy));
  protected readonly total = computed(() =>
    this.policy.showPtoInDays ? sumDays(this.days(), hoursPerDayOf(this.policy)) : sumHours(this.days()),
  );

  constructor() {
    // The store outlives the form, so days from an earlier opening are dropped before anything
    // here relies on them; the date range starts out empty.
    this.store.dispatch(Ptm.ClearPtmWorkDays());
    keepCurrent(this.workDays, () => this.loadWorkDays(), { isNew: true });
    // Without an argument `takeUntilDestroyed` needs an injection context, which is why this is
    // set up in the constructor.
    this.form.controls.dateRange.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.loadWorkDays());
  }

  /**
   * Runs on each change of dates and on retry. A missing or invalid range clears the days, which
   * also ends a load still under way, so its answer cannot turn up for dates no longer chosen. A
   * control updates its validity before it emits `valueChanges`, so `valid` already belongs to the
   * new value.
   */
  protected loadWorkDays(): void {
    const { value, valid } = this.form.controls.dateRange;
    this.banner.dismiss();
    this.store.dispatch(
      value && valid
        ? Ptm.LoadPtmWorkDays({ startDate: isoDay(value.startDate), endDate: isoDay(value.endDate) })
        : Ptm.ClearPtmWorkDays(),
    );
  }

  /**
   * `form` does not contain the amounts, so their validity is checked separately. The work days
   * must be loaded as well, because during a load the amounts are still those of the previous
   * range.
   */
  protected submit(): void {
    if (!this.form.valid || !this.amounts().valid || !this.workDays().loaded) return;
    const { payCodeId, dateRange, comment } = this.form.getRawValue();
    const days = this.days();
    this.submission.about = this.ranges.transform(dateRange);
    // With no requested day nothing is sent and a banner says so; the next change of dates
    // dismisses it. An empty comment is left undefined.
    if (days.length)
      void this.submission.send(
        Ptm.SubmitPtmRequest({ payCodeId, days, comment: comment || undefined }),
        Ptm.SubmitPtmRequestSuccess,
        Ptm.SubmitPtmRequestFail,
      );
    else this.banner.show({ mode: 'error', messageTranslations: [{ id: 'mobile.ptm.timeOff.noDay' }] });
  }
}
