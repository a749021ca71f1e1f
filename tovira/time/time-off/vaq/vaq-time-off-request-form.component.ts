/*
 * Collects a time-off request, estimates its duration and dispatches it. The form's raw values
 * feed one signal, from which computed signals derive the policy, the type of request, the days,
 * the duration and the time codes on offer. Effects set up in the constructor carry those results
 * back into the form: they enable the fields in use, take over dates, load time codes for new days
 * and clear choices that no longer fit. Submitting reads the same signals, so the request matches
 * what the form has derived.
 */
import { Component, Input, computed, effect, inject, untracked, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators, type AbstractControl } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { DateRangePipe, FormSubmission, PlaForms, PlaSharedModule, requiresStartAndEndDate } from '@tovira/ui';
import { withUnits } from '@tovira/ui/formats/formatters';
import { countDaysInRange, daysBetween } from '@tovira/ui/formats/local-days';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui/option-selector';
import { map } from 'rxjs';
import { selectSelectedVaqPersona } from '../../vaq/personas/vaq-personas.slice';
import { vaqNameOf } from '../../vaq/vaq-api';
import { VaqTimeHelperService } from '../../vaq/vaq-time-helper.service';
import { VaqToaPipesModule, injectUnitLabelOf } from './vaq-amounts';
import { accrualDurationFilter, composeTimeOffRequest, durationOf } from './vaq-request-rules';
import type { VaqPartialDay, VaqTimeOffRequest } from './vaq-toa-api';
import * as Toa from './vaq-toa.actions';
import * as Select from './vaq-toa.selectors';

/** The modal to request whole days or part of a day, for employees and for managers on behalf of one. */
@Component({
  selector: 'vaq-time-off-request-form',
  imports: [PlaForms, PlaSharedModule, VaqToaPipesModule],
  templateUrl: './vaq-time-off-request-form.component.html',
})
export class VaqTimeOffRequestFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly translation = inject(TranslationService);
  private readonly ranges = inject(DateRangePipe);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  @Input({ required: true }) personaId!: string;
  /** Undefined for the user's own request. */
  @Input() employeeId?: string | null;
  /**
   * Considered once, in ngOnInit. Later changes to it have no effect.
   */
  @Input() initialPolicyId?: string;

  protected readonly submission = new FormSubmission(error =>
    this.vaqTimeHelperService.getErrorMessageTranslated(error, 'toa'),
  );
  /**
   * Many fields here are required but belong to just one type of request. That works because
   * enableFieldsOf disables the others, and a disabled control isn't validated. The time code
   * starts disabled until there are codes to offer.
   */
  protected readonly form = new FormGroup({
    policyId: new FormControl<string | null>(null, Validators.required),
    partialDay: new FormControl(false),
    incrementValue: new FormControl<SelectorOption<number> | null>(null, Validators.required),
    partialRequestDate: new FormControl<string | null>(null, Validators.required),
    dateRange: new FormControl<{ startDate?: string | null; endDate?: string | null } | null>(
      {},
      requiresStartAndEndDate,
    ),
    startTime: new FormControl('', Validators.required),
    endTime: new FormControl('', Validators.required),
    comments: new FormControl('', Validators.maxLength(500)),
    timeCodeId: new FormControl({ value: '', disabled: true }),
  });

  private readonly persona = this.store.selectSignal(selectSelectedVaqPersona);
  /**
   * The emitted value of valueChanges leaves out disabled controls, so the raw value is read
   * instead. The form must be declared above this field, as its first value is read at once.
   */
  private readonly value = toSignal(this.form.valueChanges.pipe(map(() => this.form.getRawValue())), {
    initialValue: this.form.getRawValue(),
  });
  private readonly policies = this.store.selectSignal(Select.selectVaqRequestablePolicies);
  private readonly balances = this.store.selectSignal(Select.selectVaqShownBalances);
  private readonly policyId = computed(() => this.value().policyId);
  /**
   * Undefined until a policy is chosen that is among the requestable ones.
   */
  private readonly policy = computed(() => this.policies()?.find(({ id }) => id === this.policyId()));

  private readonly numbers = inject(PlaNumberPipe);
  protected readonly unitLabelOf = injectUnitLabelOf();
  protected readonly timeCodes = this.store.selectSignal(Select.selectVaqTimeCodes);
  protected readonly balance = computed(() => this.balances()?.find(({ policy }) => policy.id === this.policyId()));
  protected readonly policyChoice = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: this.policies()?.map(({ id, name }) => ({ value: id, label: { value: name } })),
  }));

  /** Some policies are only for whole days. */
  protected readonly allowsPartialDay = computed(() => {
    // Before a policy is chosen, part of a day counts as allowed.
    const { allowTimeBase, increments } = this.policy()?.config ?? {};
    return !this.policy() || !!allowTimeBase || !!increments?.length;
  });
  /**
   * The switch for a partial day is ignored if the policy allows only whole days, so it may stay
   * on while the policy changes. If a policy has both start and end times and fixed increments,
   * the times win.
   */
  protected readonly type = computed((): VaqTimeOffRequest['type'] => {
    if (!this.value().partialDay || !this.allowsPartialDay()) return 'DAYS';
    return this.policy()?.config?.allowTimeBase ? 'PARTIAL_SPECIFIC' : 'PARTIAL';
  });

  /** Null while a date is missing. */
  protected readonly days = computed(
    () => {
      // Part of a day is a range that starts and ends on the same date.
      const { partialRequestDate: day, dateRange } = this.value();
      const { startDate, endDate } = this.type() !== 'DAYS' ? { startDate: day, endDate: day } : (dateRange ?? {});
      // A reversed range gives null as well. The comparison below treats two ranges with the same
      // dates as equal, so typing a comment doesn't count as a change of days and doesn't load the
      // time codes again.
      return startDate && endDate && startDate <= endDate ? { startDate, endDate } : null;
    },
    { equal: (one, other) => one?.startDate === other?.startDate && one?.endDate === other?.endDate },
  );

  /**
   * Fields not yet filled in become 0 or empty text, for which durationOf returns 0.
   */
  private readonly partial = computed((): VaqPartialDay | undefined => {
    const { startTime, endTime, incrementValue } = this.value();
    if (this.type() === 'DAYS') return undefined;
    return this.type() === 'PARTIAL'
      ? { increment: incrementValue?.value ?? 0 }
      : { startTime: startTime ?? '', endTime: endTime ?? '' };
  });

  protected readonly duration = computed(() => {
    const [policy, days] = [this.policy(), this.days()];
    // A whole-day request has no partial, so durationOf counts weekdays: Monday to Tuesday at 8
    // hours a day gives 16 in a policy in hours and 2 in a policy in days.
    const amount = policy && days ? durationOf(policy, days.startDate, days.endDate, this.partial()) : 0;
    const translate = (key: string) => this.translation.instant(key);
    const text = accrualDurationFilter(amount, policy?.accrualUnit ?? 'HOURS', translate, this.numbers);
    // The text for hours can end with a space, as in "16 h ", so it is trimmed before the units
    // are formatted.
    const duration = withUnits(text.trim(), this.translation.currentLang);
    // Part of a day comes straight from what was entered, so it is shown without "up to".
    if (this.type() !== 'DAYS') return duration;
    // The amount is also 0 if the range covers nothing but a weekend; then no text is shown.
    if (!days || !amount) return '';
    // The server may count fewer, because of holidays, or more, if the employee works on weekends.
    const isOnWeekdays =
      countDaysInRange(days.startDate, days.endDate) === daysBetween(days.startDate, days.endDate) + 1;
    // The first count skips weekends and the second doesn't. Friday to Monday gives 2 against 4,
    // so the text says that the estimate is for weekdays.
    const key = isOnWeekdays ? 'mobile.time.timeoff.upTo' : 'mobile.time.timeoff.upToOnWeekdays';
    return this.translation.instant(key, { duration });
  });

  /** Null until the codes of the chosen days are known. */
  protected readonly timeCodesAvailable = computed(() => {
    // Null and an empty list mean different things to the effect in the constructor. Null leaves
    // the chosen code alone while codes are awaited; an empty list, as for a policy without an
    // entry, clears and disables the field.
    const byPolicy = this.days() && this.timeCodes().value;
    if (!byPolicy) return null;
    const offered = byPolicy.find(({ policyId }) => policyId === this.policyId())?.timeCodes ?? [];
    return offered.filter(({ usedForRequest }) => usedForRequest).map(({ timeCode }) => timeCode);
  });
  protected readonly timeCodeChoice = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: (this.timeCodesAvailable() ?? []).map(({ id, code, description }) => ({
      value: id,
      label: { value: `${code} - ${description}` },
    })),
  }));

  /**
   * A function and not a computed signal, because it reads the control directly. Each call marks
   * the increment that is selected at that moment.
   */
  protected readonly getDurationsConfig = (): OptionSelectorConfiguration => {
    const control = this.form.controls.incrementValue;
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'vaq.toa.page.timeOff.history.labels.duration' },
      enableSearch: true,
      searchPlaceholder: { translationKey: 'vaq.toa.page.teamTimeOff.teamRequests.search.defaultMessage' },
      selectedValues: control.value ? [control.value.value] : [],
      options: (this.policy()?.config?.increments ?? []).map(({ name, value }) => ({ label: { value: name }, value })),
      actions: [
        {
          label: { translationKey: 'vaq.toa.controls.form.action.select' },
          isPrimary: true,
          // The whole option is stored, not just its number; partial and selectedValues take the
          // number out of it.
          handler: ([option]: SelectorOption<number>[]) => control.setValue(option),
        },
      ],
    };
  };

  constructor() {
    // Tracks the source alone. The reactions read other signals and write to the form, whose
    // values feed these same signals; without untracked, those reads would become triggers too. A
    // reaction also runs once at the start, which sets up the enabled fields.
    const on = <T>(source: () => T, react: (value: T) => void) =>
      effect(() => {
        const value = source();
        untracked(() => react(value));
      });
    on(this.type, type => this.enableFieldsOf(type));
    // Reduced to a boolean so that a change of policy that swaps one kind of partial day for the
    // other doesn't move any dates.
    on(
      computed(() => this.type() === 'DAYS'),
      isWholeDays => this.keepDays(isWholeDays),
    );
    on(this.days, () => this.loadTimeCodes());
    // The codes depend on the policy as well as on the days, so this also runs when just the
    // policy changes.
    on(this.timeCodesAvailable, codes => codes && this.offerTimeCodes(codes.map(({ id }) => id)));
    // An increment is an amount in the unit of its own policy.
    on(this.policyId, () => this.form.controls.incrementValue.reset());
  }

  ngOnInit(): void {
    // An id that isn't among the requestable policies at this moment is ignored, and the field
    // stays empty.
    if (this.policies()?.some(({ id }) => id === this.initialPolicyId))
      this.form.controls.policyId.setValue(this.initialPolicyId!);
  }

  /**
   * Does nothing while a date is missing. The presence of employeeId, not of personaId, tells a
   * request on behalf of someone from the user's own, for which no persona is sent.
   */
  protected loadTimeCodes(): void {
    const days = this.days();
    if (!days) return;
    this.store.dispatch(
      this.employeeId
        ? Toa.LoadVaqEmployeeTimeCodes({ ...days, personaId: this.personaId })
        : Toa.LoadVaqTimeCodes(days),
    );
  }

  /**
   * Needs more than a valid form: the policy must be among the requestable ones, and the days must
   * be complete and in order. Otherwise it returns without sending anything.
   */
  protected async submit(): Promise<void> {
    const [policy, days] = [this.policy(), this.days()];
    if (!this.form.valid || !policy || !days) return;
    const { comments, timeCodeId } = this.form.getRawValue();
    // The code is looked up among those on offer, so the empty text of an unchosen field becomes
    // undefined. Empty comments are left undefined too.
    const request = {
      ...composeTimeOffRequest(
        this.personaId,
        policy.id,
        policy.accrualUnit === 'HOURS',
        days.startDate,
        days.endDate,
        this.type(),
        this.partial(),
      ),
      // If the codes of the chosen days failed to load, the field is hidden.
      timeCodeId: this.timeCodesAvailable()?.find(({ id }) => id === timeCodeId)?.id,
      comments: comments || undefined,
    };
    // Describes the submission by its dates and is set before sending.
    this.submission.about = this.ranges.transform(days);
    await this.submission.send(
      Toa.SubmitVaqTimeOffRequest({
        request,
        employeeName: this.employeeId ? vaqNameOf(this.persona()?.employee) : undefined,
      }),
      Toa.SubmitVaqTimeOffRequestSuccess,
      Toa.SubmitVaqTimeOffRequestFail,
    );
  }

  /**
   * Switches the fields between the three types. Disabling takes a field out of validation but
   * keeps its value, which lets keepDays find the dates of the other mode later.
   */
  private enableFieldsOf(type: VaqTimeOffRequest['type']): void {
    const { dateRange, partialRequestDate, incrementValue, startTime, endTime } = this.form.controls;
    const used: AbstractControl[] = {
      DAYS: [dateRange],
      PARTIAL: [partialRequestDate, incrementValue],
      PARTIAL_SPECIFIC: [partialRequestDate, startTime, endTime],
    }[type];
    for (const control of [dateRange, partialRequestDate, incrementValue, startTime, endTime])
      control[used.includes(control) ? 'enable' : 'disable']();
  }

  /** Takes over what was entered for whole days, or for a part of one, unless the other field already agrees with it. */
  private keepDays(isWholeDays: boolean): void {
    const { dateRange, partialRequestDate } = this.form.controls;
    const [day, { startDate, endDate }] = [partialRequestDate.value, dateRange.value ?? {}];
    // With a range of 11 to 12 and the 11th as the single day, both stay as they are, so switching
    // back and forth doesn't lose the 12th. A range without an end accepts any day from its start
    // on.
    if (day && startDate && startDate <= day && day <= (endDate ?? day)) return;
    // Here the two disagree or one is empty, so the side just left wins: a single 29th replaces a
    // range of 25 to 26 with 29 to 29.
    if (isWholeDays && day) dateRange.setValue({ startDate: day, endDate: day });
    // Of a longer range, the single-day field can take over just the first day.
    if (!isWholeDays && startDate) partialRequestDate.setValue(startDate);
  }

  /**
   * Keeps the chosen code if it is still on offer, even after a change of policy, and otherwise
   * empties the field. It doesn't pick a code itself, not even a sole one.
   */
  private offerTimeCodes(ids: readonly (string | null)[]): void {
    const { timeCodeId } = this.form.controls;
    // The empty text is passed because reset without a value would set this control to null.
    if (!ids.includes(timeCodeId.value)) timeCodeId.reset('');
    // If there are no codes to choose from, a required field would block the request.
    timeCodeId[ids.length ? 'enable' : 'disable']();
  }
}
