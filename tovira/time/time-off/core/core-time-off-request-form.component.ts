/*
 * Lets an employee pick a plan, days, hours and a comment, and sends them to the store as one
 * request. The form controls are the source: signals made from the plan and the dates give the
 * scheduled hours, which feed the hours field and are compared with it for the warning banner. The
 * plans come from the store, and the constructor starts loading them. Nothing is sent while the
 * form is invalid.
 */
import { Component, DestroyRef, Input, computed, effect, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { TitleService } from '@frame/ui/title.service';
import { Store } from '@ngrx/store';
import {
  BannerService,
  DateRangePipe,
  FormComponent,
  FormSubmission,
  PlaDatePipe,
  PlaForms,
  PlaNumberPipe,
  PlaSharedModule,
  addDays,
  following,
  localDay,
  requiresStartAndEndDateAsync,
  roundDecimal,
  startAfterAsync,
} from '@tovira/ui';
import { SelectorMode } from '@tovira/ui/option-selector';
import { debounceTime, distinctUntilChanged, filter, map, take } from 'rxjs';
import { PtmTimeOffValidators } from '../ptm/ptm-amounts';
import * as Rules from './core-request-rules';
import {
  planNameAmong,
  type CorePlanIdentifier,
  type CoreTimeOffFailure,
  type CoreTimeOffPlan,
} from './core-time-off-api';
import * as Core from './core-time-off.slice';

const YEARS_BACK = 3;

/**
 * Counts back in whole calendar years, so 2031-03-07 gives 2028-03-07. From 2032-02-29 it gives
 * 2029-03-01, because JavaScript rolls a day that the earlier year lacks over to the next month.
 */
function earliestStartLimit(): Date {
  const limit = localDay();
  limit.setFullYear(limit.getFullYear() - YEARS_BACK);
  return limit;
}

/** The modal in which an employee asks for time off. */
@Component({
  selector: 'core-time-off-request-form',
  imports: [PlaForms, PlaSharedModule, ZuvProgressCircular],
  templateUrl: './core-time-off-request-form.component.html',
})
export class CoreTimeOffRequestFormComponent {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly banner = inject(BannerService);
  private readonly plaDate = inject(PlaDatePipe);
  private readonly numbers = inject(PlaNumberPipe);
  private readonly ranges = inject(DateRangePipe);
  private readonly formElement = viewChild(FormComponent);
  private readonly startDateLimit = earliestStartLimit();

  /** The plan that is selected at first. */
  @Input() selectedPlanIdentifier?: CorePlanIdentifier;

  /**
   * The order of the fields matters: the limit above must exist before the date validator is
   * built, and the signals below read these controls. The hours start at 0, which
   * Validators.required accepts, so zero needs a check of its own.
   */
  protected readonly form = new FormGroup({
    plan: new FormControl<CoreTimeOffPlan | null>(null, Validators.required),
    dateRange: new FormControl<Rules.DateRange | null>(null, {
      asyncValidators: [requiresStartAndEndDateAsync, startAfterAsync(this.startDateLimit)],
    }),
    timeOffQuantityHours: new FormControl<number | null>(0, [
      Validators.required,
      PtmTimeOffValidators.isNegative,
      PtmTimeOffValidators.isZero,
    ]),
    comments: new FormControl('', Validators.maxLength(Rules.COMMENT_MAX_LENGTH)),
  });

  protected readonly requestable = this.store.selectSignal(Core.selectCoreRequestablePlansState);
  /**
   * The body of a failed response can be null or absent; the empty object then leads to null, as
   * does a body without shouldDisplay. The server's message is passed on only when that flag is
   * set.
   */
  protected readonly submission = new FormSubmission(error => {
    const { shouldDisplay, message } = (error as { error?: CoreTimeOffFailure | null }).error ?? {};
    return shouldDisplay ? message : null;
  });
  /** Empty while they reload: the selected plan has to be one of the option objects. */
  protected readonly plans = computed(() => (this.requestable().loading ? [] : (this.requestable().value ?? [])));
  /**
   * The value of an option is the plan object itself, so the control holds the object that the
   * store delivered and not a copy or a code.
   */
  protected readonly planChoice = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.plans().map(plan => ({ value: plan, label: { value: planNameAmong(plan, this.plans()) } })),
  }));

  /**
   * valueChanges doesn't replay the current value, so this is undefined until a plan is first set.
   */
  private readonly plan = toSignal(this.form.controls.plan.valueChanges);
  private readonly range = toSignal(this.form.controls.dateRange.valueChanges, { initialValue: null });
  /** The hours of the chosen days, as long as none of them is a holiday. */
  protected readonly scheduledHours = computed(() => {
    // Friday to the next Monday at 7.5 hours a day is 2 × 7.5 = 15 without weekends; at 8 hours a
    // day with weekends it is 4 × 8 = 32. Without a plan the result is 0.
    const [plan, { start, end }] = [this.plan(), Rules.daysOf(this.range())];
    return plan ? Rules.calculateTimeOffQuantityTotalHours(start, end, plan.includeWeekends, plan.dailyHours) : 0;
  });
  protected readonly balanceLabel = computed(() => {
    const plan = this.plan();
    const key = plan && Rules.balanceLabelKey(plan, this.numbers.isSingular(plan.available));
    return key ? this.translation.instant(key, { value: this.numbers.transform(roundDecimal(plan.available)) }) : '';
  });

  constructor() {
    // The reducer marks the requestable plans as loading on this action, so plans() turns empty
    // and no object of an earlier load can become the initial plan.
    this.store.dispatch(Core.InitCoreTimeOffRequest());
    // coverTitleByKey runs right away; the function that it returns runs when the form is
    // destroyed.
    inject(DestroyRef).onDestroy(inject(TitleService).coverTitleByKey('pellora.RequestTimeOff'));
    following(this.form.controls.timeOffQuantityHours, () => this.scheduledHours());
    // The next two methods call takeUntilDestroyed() and toObservable() without an injector, so
    // they have to run in the constructor's injection context.
    this.showWarnings();
    this.chooseInitialPlan();
    // The view doesn't exist yet while the constructor runs. The effect runs again when the
    // viewChild signal gets the form element, and then the labels are set.
    effect(() => this.configureErrorLabels());
  }

  /**
   * Also serves after a first load that failed: chooseInitialPlan is still waiting for a list with
   * plans then, and selects from the one that arrives.
   */
  protected loadPlans(): void {
    this.store.dispatch(Core.LoadCoreRequestablePlans());
  }

  protected submit(): void {
    const { plan, dateRange, timeOffQuantityHours, comments } = this.form.getRawValue();
    // The form isn't valid while the async date validators are pending either, so a call at that
    // moment sends nothing.
    if (!this.form.valid || !plan || !dateRange || timeOffQuantityHours === null) return;
    const request = Rules.prepareRequestForSubmission(plan, dateRange, timeOffQuantityHours, comments ?? '');
    // Has to be set before sending: the user may leave while the request is under way, and a
    // refusal then names these days, such as “Mar 7 – 10, 2031”.
    this.submission.about = this.ranges.transform(dateRange);
    void this.submission.send(
      Core.CreateCoreTimeOffRequest(request),
      Core.CreateCoreTimeOffRequestSuccess,
      Core.CreateCoreTimeOffRequestFail,
    );
  }

  private showWarnings(): void {
    const { plan, timeOffQuantityHours } = this.form.controls;
    // A control emits before its parent group, so scheduledHours() already knows the new plan or
    // days here. Entering 24 hours where 16 are scheduled gives the key for too many hours. While
    // the key stays the same the banner is left alone, and a null key dismisses it.
    this.form.valueChanges
      .pipe(
        map(() => Rules.warningKey(Rules.hoursWarnings(timeOffQuantityHours.value, this.scheduledHours(), plan.value))),
        distinctUntilChanged(),
        takeUntilDestroyed(),
      )
      .subscribe(id =>
        id
          ? this.banner.show({ mode: 'warning', messageTranslations: [{ id }], scrollIntoView: false })
          : this.banner.dismiss(),
      );
  }

  private chooseInitialPlan(): void {
    // Empty lists are skipped, so loading or a failure doesn't use up the single choice, and
    // take(1) keeps a later reload from replacing the user's selection. The input is read when the
    // plans arrive, as it isn't set yet during construction. An identifier that matches no plan
    // leads to the first plan.
    toObservable(this.plans)
      .pipe(
        filter(plans => plans.length > 0),
        debounceTime(1),
        take(1),
      )
      .subscribe(plans => this.form.controls.plan.setValue(Rules.initialPlan(plans, this.selectedPlanIdentifier)));
  }

  private configureErrorLabels(): void {
    const text = (key: string, values?: Record<string, string>) => this.translation.get(key, values);
    // The limit itself is still too early, so the message names the day after it: with a limit of
    // 2028-03-07 that is 2028-03-08.
    const startDate = this.plaDate.transform(addDays(this.startDateLimit, 1));
    this.formElement()?.configureMessages({
      timeOffQuantityHours: {
        isNegative: text('mobile.ptm.requestMinHour.error.message'),
        isZero: text('mobile.ptm.requestMinHour.error.message'),
      },
      dateRange: {
        required: text('mobile.core.pto.startDateEndDateRequired'),
        startAfter: text('mobile.core.pto.startDateNotBefore', { startDate }),
        endBeforeStart: text('mobile.core.pto.endDateBeforeStartDate'),
        'start:missing_value': text('mobile.core.pto.missingStartDate'),
        'start:invalid_date': text('mobile.core.pto.startDateInvalid'),
        'end:missing_value': text('mobile.core.pto.missingEndDate'),
        'end:invalid_date': text('mobile.core.pto.endDateInvalid'),
        'end:end_date_before_start_date': text('mobile.core.pto.endDateBeforeStartDate'),
      },
    });
  }
}
