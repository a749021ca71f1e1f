import { computed, signal, type WritableSignal } from '@angular/core';
import { Validators, type AbstractControl, type FormControl, type ValidatorFn } from '@angular/forms';
import { haveSameContents } from '@tovira/core/http/contents-of';
import type { PayRates, PayStep } from '@tovira/core/people';
import { dayOf } from '@tovira/ui/forms';
import { isoDay, localDay } from '@tovira/ui/formats/local-days';
import type { JobAndSalaryService } from './job-and-salary.service';
import { RateFrequency, type JobChange, type JobRecord, type JobTerms, type PayScale } from './job-api';
import {
  JobSalaryValidators,
  createJobSalaryForm,
  frequencyOf,
  optionOf,
  termsIn,
  toJobChange,
  withOwnTerms,
  type JobSalaryData,
  type JobSalaryForm,
} from './job-salary-form';
import { percentChange, rateAfterRaise, ratesFrom, stepsInForce } from './pay-rates';
import { JobSalaryFormState } from './salary-change';
import { changeAfter, termsOnDay, type LaterChange, type TermsOnDay } from './terms-on-day';

/** How far ahead a new job or salary can be planned. */
const YEARS_AHEAD = 5;

/** What the salary part shows. */
interface ShownPay {
  rate: number | null;
  frequency: keyof PayRates | null;
  percent: number | null;
}

/**
 * One change while it is entered: the form, and the rules that tie job, effective date, pay group and pay together. The
 * pay that the form shows is the one that is sent. Where it can't be known, the field is empty and the user enters it.
 */
export class JobSalaryEditor {
  readonly data: JobSalaryData;
  readonly form: JobSalaryForm;
  readonly pickableStartDate: string | undefined;
  readonly pickableEndDate: string;

  private readonly isToggled = signal(false);
  readonly changesJob = computed(() => this.initialState === JobSalaryFormState.Job || this.isToggled());
  readonly changesSalary = computed(() => this.initialState === JobSalaryFormState.Salary || this.isToggled());

  private readonly currentTerms: TermsOnDay;
  /** The job and pay on the effective date, before this change. */
  private readonly terms: WritableSignal<TermsOnDay>;
  /** Undefined while they are the same as today's. */
  readonly otherTerms = computed(() => (haveSameContents(this.terms(), this.currentTerms) ? undefined : this.terms()));
  readonly laterChange: WritableSignal<LaterChange | undefined>;
  /** With the currency and the pay period of the chosen pay group. */
  readonly payroll: WritableSignal<Pick<TermsOnDay, 'currencyCode' | 'payPeriodCode'>>;
  readonly hasScheduledHours = computed(() => !!this.terms().scheduledHours);
  readonly hasPayGroup = computed(() => !!this.terms().payGroupCode);

  /** Those of the chosen job. */
  readonly selectedPayScales = signal<PayScale[]>([]);
  /** Those of the chosen pay scale on the effective date. */
  readonly paySteps = signal<PayStep[] | null>(null);
  /** A job with pay scales has no pay until a step is chosen. */
  readonly hasPay = signal(true);
  /** Not in the employee's own job: their pay stays until another step is chosen. */
  readonly needsStep = signal(false);
  /** Whether there is a pay to compare the new one with: one of that day, and in the same currency. */
  readonly isPayKnown = signal(true);
  /** The employee's own pay scale and step. While these are chosen, the pay stays, even if it isn't that of the step. */
  private ownStep: { payScales: PayScale | null; payScalesStepDetails: PayStep | null } | null = null;
  /** The job whose pay is shown. */
  private jobCode: string | undefined;

  /** The terms with which the form opened, but with the job and pay on the effective date. */
  private shown: JobTerms;
  /** Other rates are calculated from this one. Null if the pay isn't known, or the user has cleared it. */
  private source: Pick<ShownPay, 'rate' | 'frequency'> | null = null;
  private shownFrequency: keyof PayRates | null = null;
  /** The pay before a job with pay scales was chosen. */
  private payWithoutScales?: ShownPay;

  constructor(
    data: JobSalaryData,
    private readonly initialState: JobSalaryFormState,
    /** Whether the user may add the other part of the change. */
    readonly toggleIsVisible: boolean,
    private readonly rates: JobAndSalaryService,
  ) {
    this.data = withOwnTerms(data);
    const last = localDay();
    last.setFullYear(last.getFullYear() + YEARS_AHEAD);
    this.pickableEndDate = isoDay(last);
    this.pickableStartDate = data.profile.hireDate && isoDay(data.profile.hireDate);
    this.form = createJobSalaryForm(this.data, {
      first: this.pickableStartDate,
      today: isoDay(),
      last: this.pickableEndDate,
    });
    this.currentTerms = termsOnDay(isoDay(), this.data);
    this.terms = signal(this.currentTerms);
    this.laterChange = signal(changeAfter(isoDay(), this.data));
    this.payroll = signal(this.currentTerms);
    this.shown = withTerms(termsIn(this.form, null), this.currentTerms);
    this.addValidators();

    const { formToggle, reason, job, salary, payroll } = this.form.controls;
    // The selects also emit values that were set by code, so each rule only acts on a real change.
    onChange(formToggle, isOn => {
      this.isToggled.set(isOn);
      if (initialState === JobSalaryFormState.Salary) this.followJob(isOn ? this.chosenJob() : this.terms().job);
    });
    onChange(reason.controls.effectiveDate, () => this.followDay());
    onChange(payroll.controls.payGroup, () => this.followPayroll());
    onChange(payroll.controls.scheduledHours, () => this.followPayroll());
    onChange(job.controls.hourlySalaried, () => this.followStep());
    onChange(salary.controls.payScales, () => this.updateSteps());
    onChange(salary.controls.payScalesStepDetails, () => this.followStep());
    salary.controls.frequency.valueChanges.subscribe(frequency => {
      if (frequency !== this.shownFrequency) this.onFrequencyChanged(frequency);
    });

    const { payGroupCode: payGroup, scheduledHours } = this.currentTerms;
    payroll.setValue({ payGroup, scheduledHours });
    this.followPayroll();
    this.followInitialPay();
    this.onJobSelectedChange(this.currentTerms.job);
  }

  /** Another job that is paid by pay scales needs the salary part: it is switched on and cannot be left out. */
  onJobSelectedChange(job: JobRecord | undefined): void {
    this.followJob(job);
    this.followToggle();
  }

  /** The user has typed it, or cleared it. */
  onRateChanged(rate: number | null): void {
    const { frequency, percent } = this.form.controls.salary.controls;
    this.source = rate === null ? null : { rate, frequency: frequency.value };
    this.updateRates();
    const change = this.percentTo(rate, frequency.value);
    if (change === null) return;
    percent.setValue(change, { emitEvent: false });
    percent.markAsDirty({ onlySelf: true });
  }

  onPercentChanged(change: number): void {
    const { frequency, rate } = this.form.controls.salary.controls;
    const raised = frequency.value && rateAfterRaise(this.rates.getInitialRates(), frequency.value, change);
    if (!raised) return;
    rate.setValue(raised, { emitEvent: false });
    rate.markAsPristine({ onlySelf: true });
    this.source = { rate: raised, frequency: frequency.value };
    this.updateRates();
  }

  /** Null while a field of the parts that are switched on is wrong. */
  toRequest(): JobChange | null {
    const { job, salary, reason, payroll } = this.form.controls;
    const parts = { job: this.changesJob(), salary: this.changesSalary() };
    const isWrong = reason.invalid || payroll.invalid || (parts.job && job.invalid) || (parts.salary && salary.invalid);
    if (isWrong) return null;
    const entered = termsIn(this.form, this.payroll().currencyCode ?? null);
    return toJobChange(this.form, this.shown, { ...entered, salary: this.withUnchangedPay(entered.salary) }, parts);
  }

  private chosenJob(): JobRecord | undefined {
    return this.form.controls.job.controls.job.value[0]?.value;
  }

  private effectiveDay(): string | null {
    return dayOf(this.form.controls.reason.controls.effectiveDate.value);
  }

  private isOwnJob(code: string | undefined): boolean {
    return code !== undefined && code === this.terms().job?.code;
  }

  /** On another date, the employee may have another job and pay. What the user has entered stays. */
  private followDay(): void {
    const day = this.effectiveDay();
    this.laterChange.set(day ? changeAfter(day, this.data) : undefined);
    const [before, now] = [this.terms(), day ? termsOnDay(day, this.data) : this.terms()];
    const hasChosenStep = this.selectedPayScales().length > 0 && !this.keepsStep();
    if (!haveSameContents(before, now)) {
      this.terms.set(now);
      this.shown = withTerms(this.shown, now);
      this.showTerms(before, now);
      const { job, salary } = this.form.controls;
      if (salary.controls.frequency.value === before.frequency && salary.controls.rate.pristine)
        this.showPay({ ...salary.getRawValue(), frequency: now.frequency });
      this.followPayroll();
      this.followInitialPay();
      if (this.chosenJob()?.code === before.job?.code) job.controls.job.setValue(now.job ? [optionOf(now.job)] : []);
      this.onJobSelectedChange(this.changesJob() ? this.chosenJob() : now.job);
    }
    if (!hasChosenStep && this.isOwnJob(this.jobCode)) return this.presetOwnStep();
    // The step that the user has chosen may have another amount now.
    this.ownStep = null;
    this.updateSteps();
  }

  /** Fields that the user has changed stay. */
  private showTerms(before: TermsOnDay, now: TermsOnDay): void {
    const { job, payroll } = this.form.controls;
    const follow = <Value>(control: FormControl<Value>, read: (terms: TermsOnDay) => Value) => {
      if (haveSameContents(control.value, read(before))) control.setValue(read(now));
    };
    follow(job.controls.alternateTitle, terms => terms.alternateTitle ?? '');
    follow(job.controls.hourlySalaried, terms => terms.payType);
    follow(job.controls.manager, ({ manager }) => (manager ? [manager] : []));
    for (const [level, control] of Object.entries(job.controls.orgLevels.controls))
      follow(control, ({ orgLevels: { [level]: value } }) => (value ? [optionOf(value)] : []));
    follow(payroll.controls.payGroup, terms => terms.payGroupCode);
    follow(payroll.controls.scheduledHours, terms => terms.scheduledHours);
  }

  /** Another pay group may have another currency and pay period: the old amounts or hours then say nothing. */
  private followPayroll(): void {
    const { payGroup, scheduledHours } = this.form.controls.payroll.controls;
    const { rate, frequency } = this.form.controls.salary.controls;
    const terms = this.terms();
    const isOther = payGroup.value !== terms.payGroupCode;
    const group = isOther ? this.data.payGroups.find(({ code }) => code === payGroup.value) : undefined;
    const before = this.payroll();
    const now = {
      currencyCode: group?.currencyCode ?? terms.currencyCode,
      payPeriodCode: group?.payFrequency?.code ?? terms.payPeriodCode,
    };
    this.payroll.set(now);
    const isSamePeriod = now.payPeriodCode === terms.payPeriodCode;
    const hasOtherPeriod = now.payPeriodCode !== before.payPeriodCode;
    if (hasOtherPeriod) scheduledHours.setValue(isSamePeriod ? terms.scheduledHours : null);

    const rates = now.currencyCode === terms.currencyCode ? (terms.rates ?? {}) : {};
    const period = isSamePeriod
      ? rates.period
      : ratesFrom(rates.annual ?? 0, 'annual', { ...now, scheduledHours: null }).period;
    this.isPayKnown.set(Object.values(rates).some(Boolean));
    this.rates.setInitialPay({ ...terms, rates: { ...rates, period } });
    this.rates.setPayroll({ ...now, scheduledHours: scheduledHours.value });
    const hasOtherCurrency = now.currencyCode !== before.currencyCode;
    if (hasOtherCurrency || (hasOtherPeriod && frequency.value === RateFrequency.PERIOD)) this.clearPay();
    if (rate.value !== null) this.source = { rate: rate.value, frequency: frequency.value };
    this.updateRates();
    // It can perhaps be converted now.
    if (rate.value === null) this.onFrequencyChanged(frequency.value);
    this.followStep();
    this.followToggle();
  }

  /** What the user has entered no longer counts, and they have to enter it again: today's pay could look like theirs. */
  private clearPay(): void {
    const { rate, percent } = this.form.controls.salary.controls;
    const isOfUser = rate.dirty || !!percent.value;
    rate.reset(null, { emitEvent: false });
    if (isOfUser) rate.markAsDirty();
    this.payWithoutScales = { rate: null, frequency: this.terms().frequency, percent: null };
    this.followInitialPay();
  }

  /** Keeps the raise in percent, unless the user has typed the new rate. */
  private followInitialPay(): void {
    const { rate, frequency, percent } = this.form.controls.salary.getRawValue();
    if (this.selectedPayScales().length) return;
    const initial = (frequency && this.rates.getInitialRates()[frequency]) || null;
    if (this.form.controls.salary.controls.rate.dirty)
      this.showPay({ rate, frequency, percent: this.percentTo(rate, frequency) });
    else if (!initial) this.showPay({ rate: null, frequency, percent: null });
    else {
      const raised = percent ? rateAfterRaise({ [frequency!]: initial }, frequency!, percent) : initial;
      this.showPay({ rate: raised, frequency, percent: percent ?? 0 });
    }
  }

  private followJob(job: JobRecord | undefined): void {
    const { payScales, payScalesStepDetails } = this.form.controls.salary.controls;
    const scales = this.data.payScales.filter(({ code }) => job?.payScalesCodes?.includes(code));
    const hadScales = this.selectedPayScales().length > 0;
    if (scales.length && !hadScales) this.payWithoutScales = this.form.controls.salary.getRawValue();
    this.selectedPayScales.set(scales);
    if (!scales.includes(payScales.value!)) payScales.reset(null);
    if (job?.code !== this.jobCode) {
      this.jobCode = job?.code;
      this.ownStep = null;
      if (this.isOwnJob(this.jobCode)) this.presetOwnStep();
    }
    this.followStep();
    // The pay step has overwritten the salary, which must not be sent with a job that has no pay scales.
    if (!scales.length && hadScales) this.showPay(this.payWithoutScales!);
    this.followInitialPay();
    for (const control of [payScales, payScalesStepDetails]) control.updateValueAndValidity();
  }

  private followToggle(): void {
    if (this.initialState !== JobSalaryFormState.Job) return;
    const { formToggle } = this.form.controls;
    const hasOtherCurrency = this.payroll().currencyCode !== this.terms().currencyCode;
    const job = this.chosenJob();
    if (!hasOtherCurrency && (!job?.payScalesCodes?.length || this.isOwnJob(job.code))) return formToggle.enable();
    if (this.toggleIsVisible) formToggle.setValue(true);
    formToggle.disable();
  }

  /** The pay step alone determines the pay of a job with pay scales. */
  private followStep(): void {
    if (!this.selectedPayScales().length) return this.hasPay.set(true);
    const { payScales, payScalesStepDetails } = this.form.controls.salary.getRawValue();
    const { frequency } = this.terms();
    this.needsStep.set(!this.keepsStep());
    this.hasPay.set(this.keepsStep() || !!payScalesStepDetails);
    if (this.keepsStep()) {
      const rate = this.rates.getInitialRates()[frequency] ?? null;
      this.showPay({ rate, frequency, percent: rate && 0 });
    } else if (payScales && payScalesStepDetails) {
      const pay = this.rates.calculatePayScalesPayRate(payScales, payScalesStepDetails, this.usualFrequency());
      this.showPay({ ...pay, percent: this.percentTo(pay.rate, pay.frequency) });
    } else this.showPay({ rate: null, frequency, percent: null });
  }

  /** Another date or pay scale has other steps: the chosen one is cleared. */
  private updateSteps(): void {
    const { reason, salary } = this.form.controls;
    const { payScales, payScalesStepDetails } = salary.controls;
    const day = this.effectiveDay();
    const steps = payScales.value && day ? stepsInForce(payScales.value, day) : null;
    this.paySteps.set(steps);
    payScalesStepDetails.reset(null);
    setEnabled(payScalesStepDetails, !!steps);
    this.followStep();
    for (const control of [payScales, reason.controls.effectiveDate]) control.updateValueAndValidity();
  }

  private presetOwnStep(): void {
    const { payScales, payScalesStepDetails } = this.form.controls.salary.controls;
    const { payScaleCode, stepNo } = this.terms();
    payScales.setValue(this.selectedPayScales().find(({ code }) => code === payScaleCode) ?? null);
    this.updateSteps();
    payScalesStepDetails.setValue(this.paySteps()?.find(step => step.stepNo === stepNo) ?? null);
    this.ownStep = { payScales: payScales.value, payScalesStepDetails: payScalesStepDetails.value };
    this.followStep();
    for (const control of [payScales, payScalesStepDetails, this.form.controls.reason.controls.effectiveDate])
      control.updateValueAndValidity();
  }

  private keepsStep(): boolean {
    const { payScales, payScalesStepDetails } = this.form.controls.salary.controls;
    return (
      this.ownStep?.payScales === payScales.value &&
      this.ownStep.payScalesStepDetails === payScalesStepDetails.value &&
      this.payroll().currencyCode === this.terms().currencyCode
    );
  }

  /** The frequency in which a pay step is shown. */
  private usualFrequency(): keyof PayRates {
    const payType = this.form.controls.job.controls.hourlySalaried.value;
    const isOther = this.changesJob() && payType !== this.shown.job.salaryOrHourlyCode;
    return isOther ? frequencyOf(payType) : this.terms().frequency;
  }

  /** Converts the pay, or clears it if it can't be converted. The user then has to enter it. */
  private onFrequencyChanged(frequency: keyof PayRates | null): void {
    const { rate } = this.form.controls.salary.controls;
    this.shownFrequency = frequency;
    if (this.selectedPayScales().length) {
      // The amount is that of the pay step. The user says for what it is paid.
      this.showPay({ rate: rate.value, frequency, percent: this.percentTo(rate.value, frequency) });
      return;
    }
    const converted = (frequency && this.rates.getUpdatedRates()?.[frequency]) || null;
    this.form.controls.salary.patchValue(
      { rate: converted, percent: this.percentTo(converted, frequency) },
      { emitEvent: false },
    );
    this.enablePay();
  }

  private showPay(pay: ShownPay): void {
    this.shownFrequency = pay.frequency;
    this.form.controls.salary.patchValue(pay, { emitEvent: false });
    this.source = pay.rate === null ? null : pay;
    this.updateRates();
    this.enablePay();
  }

  private enablePay(): void {
    const { payScales, payScalesStepDetails, rate, frequency, percent } = this.form.controls.salary.controls;
    const hasScales = this.selectedPayScales().length > 0;
    const isStepUnclear = !!payScalesStepDetails.value && !payScales.value?.frequency && !this.keepsStep();
    setEnabled(rate, !hasScales);
    setEnabled(frequency, !hasScales || isStepUnclear);
    setEnabled(percent, !hasScales && !!frequency.value && !!this.rates.getInitialRates()[frequency.value]);
  }

  private updateRates(): void {
    const { frequency } = this.terms();
    this.rates.updateRates(this.source?.rate ?? null, this.source?.frequency ?? frequency);
  }

  /** In percent. With other scheduled hours, a raise by the hour may be a cut by the year. Null if it isn't known. */
  private percentTo(rate: number | null, frequency: keyof PayRates | null): number | null {
    const initial = frequency && this.rates.getInitialRates()[frequency];
    return rate !== null && initial ? percentChange(initial, rate) : null;
  }

  /** The same pay in another frequency isn't a change. */
  private withUnchangedPay(entered: JobTerms['salary']): JobTerms['salary'] {
    const [{ salary }, terms] = [this.shown, this.terms()];
    if (this.selectedPayScales().length) return this.keepsStep() ? salary : entered;
    const isSameSchedule =
      this.form.controls.payroll.controls.scheduledHours.value === terms.scheduledHours &&
      this.payroll().payPeriodCode === terms.payPeriodCode;
    const isSamePay =
      entered.rate === this.rates.getInitialRates()[entered.frequency] &&
      (entered.frequency === terms.frequency || isSameSchedule);
    return {
      ...entered,
      ...(isSamePay && { rate: salary.rate, frequency: salary.frequency }),
      // The company may not list the pay scales of the employee's own job.
      ...(this.isOwnJob(this.jobCode) && { payScaleCode: salary.payScaleCode, stepNo: salary.stepNo }),
    };
  }

  private addValidators(): void {
    const { reason, job, salary, payroll } = this.form.controls;
    const { payScales, payScalesStepDetails } = salary.controls;
    const only =
      (isNeeded: () => boolean, validator: () => ValidatorFn): ValidatorFn =>
      control =>
        isNeeded() ? validator()(control) : null;
    const required = () => Validators.required;
    const needsStep = () => this.selectedPayScales().length > 0 && !this.keepsStep();
    payScales.addValidators([
      only(needsStep, required),
      only(needsStep, () => JobSalaryValidators.payScaleDate(this.effectiveDay())),
    ]);
    payScalesStepDetails.addValidators(only(needsStep, required));
    reason.controls.effectiveDate.addValidators(
      only(needsStep, () => JobSalaryValidators.effectiveDate(payScales.value)),
    );
    job.controls.job.addValidators(
      only(
        () => !this.isOwnJob(this.chosenJob()?.code),
        () => JobSalaryValidators.jobPayScale(this.data.payScales),
      ),
    );
    payroll.controls.payGroup.addValidators(only(this.hasPayGroup, required));
    payroll.controls.scheduledHours.addValidators(only(this.hasScheduledHours, required));
  }
}

const withTerms = ({ job }: JobTerms, terms: TermsOnDay): JobTerms => ({
  payroll: { payGroupCode: terms.payGroupCode, scheduledHours: terms.scheduledHours },
  job: {
    ...job,
    jobCode: terms.job?.code ?? '',
    alternateTitle: terms.alternateTitle?.trim() || null,
    salaryOrHourlyCode: terms.payType,
    managerId: terms.manager?.value ?? null,
    orgLevels: Object.fromEntries(
      Object.entries(terms.orgLevels).flatMap(([level, value]) => (value ? [[level, value.code]] : [])),
    ),
  },
  salary: {
    rate: terms.rates?.[terms.frequency] as number,
    frequency: terms.frequency,
    currencyCode: terms.currencyCode ?? null,
    payScaleCode: terms.payScaleCode ?? null,
    stepNo: terms.stepNo ?? null,
  },
});

function onChange<Value>(control: AbstractControl<Value>, handle: (value: Value) => void): void {
  let last = control.value;
  control.valueChanges.subscribe(value => {
    if (value === last) return;
    last = value;
    handle(value);
  });
}

function setEnabled(control: AbstractControl, isEnabled: boolean): void {
  if (isEnabled === control.enabled) return;
  if (isEnabled) control.enable({ emitEvent: false });
  else control.disable({ emitEvent: false });
}
