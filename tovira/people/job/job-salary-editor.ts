import { computed, signal, type WritableSignal } from '@angular/core';
import { Validators, type AbstractControl, type ValidatorFn } from '@angular/forms';
import { haveSameContents } from '@tovira/core/http/contents-of';
import type { PayStep } from '@tovira/core/people';
import { dayOf } from '@tovira/ui/forms';
import { isoDay, localDay } from '@tovira/ui/formats/local-days';
import type { JobAndSalaryService } from './job-and-salary.service';
import type { JobChange, JobRecord, JobTerms, PayGroup, PayScale } from './job-api';
import {
  JobSalaryValidators,
  createJobSalaryForm,
  frequencyOf,
  optionOf,
  termsIn,
  toJobChange,
  type JobSalaryData,
  type JobSalaryForm,
} from './job-salary-form';
import { percentChange, rateAfterRaise, stepsInForce } from './pay-rates';
import { JobSalaryFormState } from './salary-change';
import { changeAfter, termsOnDay, type LaterChange, type TermsOnDay } from './terms-on-day';

/** How far ahead a new job or salary can be planned. */
const YEARS_AHEAD = 5;

type OwnSalary = ReturnType<JobSalaryForm['controls']['salary']['getRawValue']>;

/** One change while it is entered: the form, and the rules that tie job, effective date and pay scale together. */
export class JobSalaryEditor {
  readonly form: JobSalaryForm;
  readonly pickableStartDate: string | undefined;
  readonly pickableEndDate: string;

  private readonly isToggled = signal(false);
  readonly changesJob = computed(() => this.initialState === JobSalaryFormState.Job || this.isToggled());
  readonly changesSalary = computed(() => this.initialState === JobSalaryFormState.Salary || this.isToggled());

  readonly selectedPayScales = signal<PayScale[]>([]);
  readonly paySteps = signal<PayStep[] | null>(null);
  readonly payStep = signal<PayStep | null>(null);
  readonly payGroup = signal<PayGroup | undefined>(undefined);
  private readonly currentTerms: TermsOnDay;
  /** The job and pay on the effective date, before this change. */
  private readonly terms: WritableSignal<TermsOnDay>;
  /** Undefined while they are the same as today's. */
  readonly otherTerms = computed(() => (haveSameContents(this.terms(), this.currentTerms) ? undefined : this.terms()));
  readonly laterChange: WritableSignal<LaterChange | undefined>;
  /** The terms with which the form opened, but with the job and pay on the effective date. */
  shown: JobTerms;
  /** The salary fields before a job with pay scales was chosen. */
  private ownSalary?: OwnSalary;

  constructor(
    readonly data: JobSalaryData,
    private readonly initialState: JobSalaryFormState,
    /** Whether the user may add the other part of the change. */
    readonly toggleIsVisible: boolean,
    private readonly rates: JobAndSalaryService,
  ) {
    const last = localDay();
    last.setFullYear(last.getFullYear() + YEARS_AHEAD);
    this.pickableEndDate = isoDay(last);
    this.pickableStartDate = data.profile.hireDate && isoDay(data.profile.hireDate);
    this.form = createJobSalaryForm(data, {
      first: this.pickableStartDate,
      today: isoDay(),
      last: this.pickableEndDate,
    });
    this.currentTerms = termsOnDay(isoDay(), data);
    this.terms = signal(this.currentTerms);
    this.laterChange = signal(changeAfter(isoDay(), data));
    if (data.salaryInfo) rates.setInitialRates(data.salaryInfo.rates);
    this.addPayScaleValidators();

    const { formToggle, reason, salary, payroll } = this.form.controls;
    // The selects also emit values that were set by code, so each rule only acts on a real change.
    onChange(formToggle, isOn => {
      this.isToggled.set(isOn);
      if (initialState === JobSalaryFormState.Salary) this.followJob(isOn ? this.chosenJob() : this.terms().job);
    });
    onChange(reason.controls.effectiveDate, () => {
      this.updateSteps();
      this.followTerms();
    });
    onChange(salary.controls.payScales, () => this.updateSteps());
    onChange(salary.controls.payScalesStepDetails, step => this.payStep.set(step));
    onChange(payroll.controls.payGroup, () => this.followPayroll());
    onChange(payroll.controls.scheduledHours, () => this.followPayroll());

    this.followPayroll();
    this.onJobSelectedChange(this.terms().job);
    this.shown = termsIn(this.form);
  }

  /** A job that is paid by pay scales needs the salary part: it is switched on and cannot be left out. */
  onJobSelectedChange(job: JobRecord | undefined): void {
    this.followJob(job);
    if (this.initialState !== JobSalaryFormState.Job) return;
    const { formToggle } = this.form.controls;
    if (!job?.payScalesCodes?.length) return formToggle.enable();
    if (this.toggleIsVisible) formToggle.setValue(true);
    formToggle.disable();
  }

  /** Null while a field of the parts that are switched on is wrong. */
  toRequest(): JobChange | null {
    const { job, salary, reason, payroll } = this.form.controls;
    const parts = { job: this.changesJob(), salary: this.changesSalary() };
    const isWrong = reason.invalid || payroll.invalid || (parts.job && job.invalid) || (parts.salary && salary.invalid);
    return isWrong ? null : toJobChange(this.form, this.shown, parts);
  }

  private chosenJob(): JobRecord | undefined {
    return this.form.controls.job.controls.job.value[0]?.value;
  }

  private effectiveDay(): string | null {
    return dayOf(this.form.controls.reason.controls.effectiveDate.value);
  }

  /** On another date, the employee may have another job and pay. What the user has entered stays. */
  private followTerms(): void {
    const day = this.effectiveDay();
    this.laterChange.set(day ? changeAfter(day, this.data) : undefined);
    const [before, now] = [this.terms(), day ? termsOnDay(day, this.data) : this.terms()];
    if (haveSameContents(before, now)) return;
    this.terms.set(now);
    const { job, salary } = this.form.controls;
    const frequency = frequencyOf(this.data.jobInfo);
    this.shown = {
      ...this.shown,
      job: { ...this.shown.job, jobCode: now.job?.code ?? '' },
      salary: {
        rate: now.rates?.[frequency] ?? this.shown.salary.rate,
        frequency,
        payScaleCode: now.payScaleCode ?? null,
        stepNo: now.stepNo ?? null,
      },
    };
    if (now.rates) this.rates.setInitialRates(now.rates);
    this.followInitialRates();
    if (this.chosenJob()?.code === before.job?.code) {
      job.controls.job.setValue(now.job ? [optionOf(now.job)] : []);
      salary.controls.payScales.reset(null);
    }
    this.onJobSelectedChange(this.changesJob() ? this.chosenJob() : now.job);
    this.followInitialRates();
  }

  /** Keeps the raise in percent, unless the user has typed the new rate. */
  private followInitialRates(): void {
    const { rate, percent, frequency } = this.form.controls.salary.getRawValue();
    const initial = this.rates.getInitialRates();
    if (this.selectedPayScales().length || !initial[frequency]) return;
    if (this.form.controls.salary.controls.rate.dirty && rate !== null)
      this.setSalary({ rate, frequency, percent: percentChange(initial[frequency], rate) });
    else
      this.setSalary({
        rate: percent ? rateAfterRaise(initial, frequency, percent) : initial[frequency],
        frequency,
        percent,
      });
  }

  private followJob(job: JobRecord | undefined): void {
    const { salary } = this.form.controls;
    const { payScales, payScalesStepDetails, rate, percent, frequency } = salary.controls;
    const scales = this.data.payScales.filter(({ code }) => job?.payScalesCodes?.includes(code));
    const hadScales = !!this.selectedPayScales().length;
    if (scales.length && !hadScales) this.ownSalary = salary.getRawValue();
    this.selectedPayScales.set(scales);
    if (!scales.includes(payScales.value!)) payScales.reset(null);
    if (!payScales.value && job?.code === this.terms().job?.code) this.presetPayStep();
    // The pay step has overwritten the salary, which must not be sent with a job that has no pay scales.
    if (!scales.length && hadScales) this.setSalary(this.ownSalary!);
    for (const control of [payScales, payScalesStepDetails]) control.updateValueAndValidity();
    // The pay step alone determines the salary of such a job.
    for (const control of [rate, percent, frequency]) setEnabled(control, !scales.length);
  }

  private setSalary({ rate, frequency, percent }: Pick<OwnSalary, 'rate' | 'frequency' | 'percent'>): void {
    const { salary, payroll } = this.form.controls;
    const hours = payroll.controls.scheduledHours.value;
    // First, because a new frequency converts the rate from these.
    if (rate !== null && hours !== null) this.rates.updateRates(rate, frequency, hours, this.rates.getPayPeriod());
    salary.patchValue({ frequency, rate, percent });
  }

  private addPayScaleValidators(): void {
    const { reason, salary } = this.form.controls;
    const { payScales, payScalesStepDetails } = salary.controls;
    const withPayScales =
      (validator: () => ValidatorFn): ValidatorFn =>
      control =>
        this.selectedPayScales().length ? validator()(control) : null;
    payScales.addValidators([
      withPayScales(() => Validators.required),
      withPayScales(() => JobSalaryValidators.payScaleDate(this.effectiveDay())),
    ]);
    payScalesStepDetails.addValidators(withPayScales(() => Validators.required));
    reason.controls.effectiveDate.addValidators(
      withPayScales(() => JobSalaryValidators.effectiveDate(payScales.value)),
    );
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
    for (const control of [payScales, reason.controls.effectiveDate]) control.updateValueAndValidity();
  }

  private presetPayStep(): void {
    const { payScales, payScalesStepDetails } = this.form.controls.salary.controls;
    const { payScaleCode, stepNo: currentStep } = this.terms();
    payScales.setValue(this.selectedPayScales().find(({ code }) => code === payScaleCode) ?? null);
    this.updateSteps();
    payScalesStepDetails.setValue(this.paySteps()?.find(({ stepNo }) => stepNo === currentStep) ?? null);
  }

  private followPayroll(): void {
    const { payGroup, scheduledHours } = this.form.controls.payroll.controls;
    const group = this.data.payGroups.find(({ code }) => code === payGroup.value);
    this.payGroup.set(group);
    this.rates.setPayroll(scheduledHours.value, group?.payFrequency?.code ?? this.data.jobInfo.payPeriodCode);
  }
}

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
