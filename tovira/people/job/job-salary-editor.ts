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

/** What the user has typed: a rate, or a raise in percent. The rate is null if they have to enter it again. */
type PayEntry = { frequency: keyof PayRates } & ({ rate: number | null } | { raise: number });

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
  /** Null as long as the pay is to stay as it is. */
  private entry: PayEntry | null = null;
  /** The one in which the user wants to see the pay. */
  private frequency: keyof PayRates;
  /** That of the chosen pay step, if the company doesn't say and the user had to choose it. */
  private stepFrequency: keyof PayRates | null = null;
  private shownFrequency: keyof PayRates | null = null;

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
    this.frequency = this.currentTerms.frequency;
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
    const showStep = () => {
      this.stepFrequency = null;
      this.showPay();
    };
    onChange(job.controls.hourlySalaried, showStep);
    onChange(salary.controls.payScales, () => this.updateSteps());
    onChange(salary.controls.payScalesStepDetails, showStep);
    salary.controls.frequency.valueChanges.subscribe(frequency => {
      if (frequency !== this.shownFrequency) this.onFrequencyChanged(frequency);
    });

    const { payGroupCode: payGroup, scheduledHours } = this.currentTerms;
    payroll.setValue({ payGroup, scheduledHours });
    this.followPayroll();
    this.onJobSelectedChange(this.currentTerms.job);
  }

  /** Another job that is paid by pay scales needs the salary part: it is switched on and cannot be left out. */
  onJobSelectedChange(job: JobRecord | undefined): void {
    this.followJob(job);
    this.followToggle();
  }

  /** The user has typed it, or cleared it. */
  onRateChanged(rate: number | null): void {
    this.entry = { rate, frequency: this.frequency };
    this.showPay('rate');
    this.form.controls.salary.controls.percent.markAsDirty({ onlySelf: true });
  }

  onPercentChanged(raise: number): void {
    this.entry = { raise, frequency: this.frequency };
    this.showPay('percent');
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
      if (!this.entry && this.frequency === before.frequency) this.frequency = now.frequency;
      this.followPayroll();
      const { job } = this.form.controls;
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
    // The user has to enter it again. If the old pay were shown instead, it could look like theirs.
    const isOutdated =
      now.currencyCode !== before.currencyCode || (hasOtherPeriod && this.entry?.frequency === RateFrequency.PERIOD);
    if (this.entry && isOutdated) this.entry = { rate: null, frequency: this.entry.frequency };
    this.showPay();
    this.followToggle();
  }

  private followJob(job: JobRecord | undefined): void {
    const { payScales, payScalesStepDetails } = this.form.controls.salary.controls;
    const scales = this.data.payScales.filter(({ code }) => job?.payScalesCodes?.includes(code));
    this.selectedPayScales.set(scales);
    if (!scales.includes(payScales.value!)) payScales.reset(null);
    if (job?.code !== this.jobCode) {
      this.jobCode = job?.code;
      this.ownStep = null;
      if (this.isOwnJob(this.jobCode)) this.presetOwnStep();
    }
    this.showPay();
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

  /** Another date or pay scale has other steps: the chosen one is cleared. */
  private updateSteps(): void {
    const { reason, salary } = this.form.controls;
    const { payScales, payScalesStepDetails } = salary.controls;
    const day = this.effectiveDay();
    const steps = payScales.value && day ? stepsInForce(payScales.value, day) : null;
    this.paySteps.set(steps);
    payScalesStepDetails.reset(null);
    setEnabled(payScalesStepDetails, !!steps);
    this.showPay();
    for (const control of [payScales, reason.controls.effectiveDate]) control.updateValueAndValidity();
  }

  private presetOwnStep(): void {
    const { payScales, payScalesStepDetails } = this.form.controls.salary.controls;
    const { payScaleCode, stepNo } = this.terms();
    payScales.setValue(this.selectedPayScales().find(({ code }) => code === payScaleCode) ?? null);
    this.updateSteps();
    payScalesStepDetails.setValue(this.paySteps()?.find(step => step.stepNo === stepNo) ?? null);
    this.ownStep = { payScales: payScales.value, payScalesStepDetails: payScalesStepDetails.value };
    this.showPay();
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

  /** The pay step alone determines the pay of a job with pay scales, except in the employee's own. */
  private isPaidByStep(): boolean {
    return this.selectedPayScales().length > 0 && !this.keepsStep();
  }

  /** The pay after the change, as it was entered. Null if it isn't known, or the user has cleared it. */
  private newPay(): { rate: number; frequency: keyof PayRates | null } | null {
    const { payScales, payScalesStepDetails } = this.form.controls.salary.getRawValue();
    const initial = this.rates.getInitialRates();
    if (this.isPaidByStep()) {
      if (!payScales || !payScalesStepDetails) return null;
      const pay = this.rates.calculatePayScalesPayRate(payScales, payScalesStepDetails, this.usualFrequency());
      return this.stepFrequency ? { ...pay, frequency: this.stepFrequency } : pay;
    }
    const entry = this.selectedPayScales().length ? null : this.entry;
    const { frequency } = entry ?? this.terms();
    const raised = entry && 'raise' in entry ? rateAfterRaise(initial, frequency, entry.raise) : initial[frequency];
    const rate = entry && 'rate' in entry ? entry.rate : raised;
    return rate ? { rate, frequency } : null;
  }

  private usualFrequency(): keyof PayRates {
    const payType = this.form.controls.job.controls.hourlySalaried.value;
    const isOther = this.changesJob() && payType !== this.shown.job.salaryOrHourlyCode;
    return isOther ? frequencyOf(payType) : this.terms().frequency;
  }

  private onFrequencyChanged(frequency: keyof PayRates | null): void {
    if (this.selectedPayScales().length) this.stepFrequency = frequency;
    else this.frequency = frequency ?? this.frequency;
    this.showPay();
  }

  /**
   * Shows the pay in the chosen frequency. If it can't be converted, the field is empty, and the user enters it.
   *
   * @param typed this field is left alone
   */
  private showPay(typed?: 'rate' | 'percent'): void {
    const { salary } = this.form.controls;
    const { payScales, payScalesStepDetails, ...fields } = salary.controls;
    const [hasScales, isPaidByStep, pay] = [this.selectedPayScales().length > 0, this.isPaidByStep(), this.newPay()];
    this.needsStep.set(isPaidByStep);
    this.hasPay.set(!isPaidByStep || !!payScalesStepDetails.value);
    this.rates.updateRates(pay?.frequency ? pay.rate : null, pay?.frequency ?? this.frequency);

    const ofStep = pay ? pay.frequency : this.terms().frequency;
    const frequency = hasScales ? ofStep : this.frequency;
    const rate = frequency ? this.rates.getUpdatedRates()?.[frequency] || null : (pay?.rate ?? null);
    const initial = frequency && this.rates.getInitialRates()[frequency];
    // With other scheduled hours, a raise by the hour may be a cut by the year.
    const percent = rate !== null && initial ? percentChange(initial, rate) : null;
    const shown = { rate, percent, frequency };
    this.shownFrequency = frequency;
    for (const [name, control] of Object.entries(fields) as [keyof typeof shown, FormControl<unknown>][])
      if (name !== typed) control.setValue(shown[name], { emitEvent: false });
    setEnabled(fields.rate, !hasScales);
    setEnabled(fields.percent, !hasScales && !!initial);
    setEnabled(fields.frequency, !hasScales || (isPaidByStep && !!pay && !payScales.value?.frequency));
  }

  /** The same pay in another frequency isn't a change. */
  private withUnchangedPay(entered: JobTerms['salary']): JobTerms['salary'] {
    const [{ salary }, terms] = [this.shown, this.terms()];
    if (this.selectedPayScales().length) return this.isPaidByStep() ? entered : salary;
    const isSameSchedule =
      this.form.controls.payroll.controls.scheduledHours.value === terms.scheduledHours &&
      this.payroll().payPeriodCode === terms.payPeriodCode;
    const isSamePay =
      !this.entry ||
      (entered.rate === this.rates.getInitialRates()[entered.frequency] &&
        (entered.frequency === terms.frequency || isSameSchedule));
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
    const needsStep = () => this.isPaidByStep();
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
