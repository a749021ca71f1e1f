import { computed, signal } from '@angular/core';
import type { ValidationErrors } from '@angular/forms';
import { haveSameContents } from '@tovira/core/http/contents-of';
import { changesOf } from '@tovira/core/http/record-writes';
import type { PayRates } from '@tovira/core/people';
import { isoDay } from '@tovira/ui/formats/local-days';
import { dayOf } from '@tovira/ui/forms';
import { RateFrequency, type JobChange, type JobTerms } from './job-api';
import { defaultJobGroup, frequencyOf, optionOf, termsIn, type JobSalaryData, type Values } from './job-salary-form';
import {
  payOfStep,
  percentChange,
  rateAfterRaise,
  ratesFrom,
  stepsInForce,
  type KnownPay,
  type KnownRates,
} from './pay-rates';
import { JobSalaryFormState } from './salary-change';
import { changeAfter, termsOnDay, type TermsOnDay } from './terms-on-day';

/** The currency and the pay period of the chosen pay group. */
type Payroll = Pick<TermsOnDay, 'currencyCode' | 'payPeriodCode'>;
type Entries = { [Name in keyof Values]?: { value: Values[Name]; shown: Values & Payroll } };

/**
 * The rules that tie job, effective date, pay group and pay together. They keep only what the user has entered; all that
 * the form shows follows from it. The pay that the form shows is the one that is sent. Where it can't be known, the field
 * is empty and the user enters it.
 */
export class JobSalaryRules {
  /** Each with what the form showed at that time. */
  private readonly entries = signal<Entries>({});

  constructor(
    private readonly data: JobSalaryData,
    private readonly initialState: JobSalaryFormState,
    /** Whether the user may add the other part of the change. */
    readonly toggleIsVisible: boolean,
  ) {}

  enter<Name extends keyof Values>(name: Name, entered: Values[Name]): void {
    const shown = { ...this.values(), ...this.payroll() };
    // Levels that the user hasn't changed are still those of the chosen day.
    const value = name === 'orgLevels' ? (changesOf(this.own().orgLevels, entered as object) as Values[Name]) : entered;
    const others: Entries = { ...this.entries(), [name]: undefined };
    const isPay = name === 'rate' || name === 'percent';
    if (isPay) {
      // The new rate and the raise in percent replace each other.
      others.rate = others.percent = undefined;
      // Users who enter a pay want the salary part, even if they had switched it off.
      if (!others.formToggle?.value) others.formToggle = undefined;
    }
    // If a job with pay scales has switched the salary part on, it stays on.
    if (name === 'job' && this.job()?.payScalesCodes?.length && shown.formToggle)
      others.formToggle = { value: true, shown };
    this.entries.set(others);
    // The salary part doesn't close while the user types in it: "0" may become "0.5".
    const wouldClose = isPay && shown.formToggle && !this.isToggled();
    // If the user has changed the field back, there is nothing to keep. The switch stays as they have set it.
    if (name === 'formToggle' || wouldClose || !haveSameContents(entered, this.values()[name]))
      this.entries.set({ ...others, [name]: { value, shown } });
  }

  // Which day?

  private readonly day = computed(() => dayOf(this.entries().effectiveDate?.value) ?? isoDay());
  /** The job and pay on that day, before this change. */
  readonly terms = computed(() => termsOnDay(this.day(), this.data));
  /** Undefined while they are the same as today's. */
  readonly otherTerms = computed(() =>
    haveSameContents(this.terms(), termsOnDay(isoDay(), this.data)) ? undefined : this.terms(),
  );
  readonly laterChange = computed(() => changeAfter(this.day(), this.data));

  // Which job?

  readonly changesJob = computed(() => this.initialState === JobSalaryFormState.Job || this.isToggled());
  readonly changesSalary = computed(() => this.initialState === JobSalaryFormState.Salary || this.isToggled());
  private readonly isToggled = computed(
    (): boolean =>
      (this.toggleIsVisible && this.needsSalary()) || (this.entries().formToggle?.value ?? this.hasPayForNewType()),
  );
  /** Whether the user has chosen another pay type, and entered the rate or the raise for it. */
  private readonly hasPayForNewType = computed(() => {
    const { hourlySalaried: payType, rate, percent } = this.entries();
    const isForJob = this.initialState === JobSalaryFormState.Job;
    return isForJob && !!payType && (rate ?? percent)?.shown.hourlySalaried === payType.value;
  });
  /** In another currency or on another pay scale, the old pay means nothing. */
  private readonly needsSalary = computed(
    () =>
      this.initialState === JobSalaryFormState.Job &&
      (this.payroll().currencyCode !== this.terms().currencyCode ||
        (!!this.job()?.payScalesCodes?.length && !this.isOwnJob()) ||
        // Without scheduled hours, an annual salary can't be converted to an hourly rate. If the user enters half the
        // hours, that rate doubles, which they have to see and can change, unless a pay step sets it.
        (!!this.newFrequency() &&
          (!this.terms().rates?.[this.newFrequency()!] ||
            (!!this.enteredHours() && !this.hasSameSchedule() && !this.selectedPayScales().length)))),
  );
  private readonly job = computed(() => {
    const entry = this.changesJob() && this.entries().job;
    return entry ? entry.value[0]?.value : this.terms().job;
  });
  private readonly isOwnJob = computed(() => !!this.job() && this.job()?.code === this.terms().job?.code);

  /** What the employee has on that day, without this change. */
  private readonly own = computed(() => {
    const [terms, { jobInfo, jobGroups }] = [this.terms(), this.data];
    return {
      effectiveDate: isoDay(),
      job: terms.job ? [optionOf(terms.job)] : [],
      jobGroup: [optionOf(jobGroups.find(({ code }) => code === jobInfo.jobGroupCode) ?? defaultJobGroup)],
      alternateTitle: terms.alternateTitle,
      hourlySalaried: terms.payType,
      fullPartTime: jobInfo.fullOrPartTimeCode?.code ?? null,
      employeeType: jobInfo.employeeTypeCode?.code ?? null,
      employeeNumber: jobInfo.employeeNumber ?? null,
      manager: terms.manager ? [terms.manager] : [],
      orgLevels: Object.fromEntries(
        Object.entries(terms.orgLevels).map(([level, value]) => [level, value ? [optionOf(value)] : []]),
      ),
      payGroup: terms.payGroupCode,
      scheduledHours: terms.scheduledHours,
    };
  });

  // Which pay group?

  readonly payroll = computed((): Payroll => {
    const { payGroupCode, currencyCode, payPeriodCode } = this.terms();
    const chosen = this.entries().payGroup?.value;
    const group = this.data.payGroups.find(({ code }) => code === chosen && code !== payGroupCode);
    return {
      currencyCode: group?.currencyCode ?? currencyCode,
      payPeriodCode: group?.payFrequency?.code ?? payPeriodCode,
    };
  });
  /** Hours that were entered for another pay period say nothing. */
  private readonly enteredHours = computed(() => {
    const entry = this.entries().scheduledHours;
    return entry?.shown.payPeriodCode === this.payroll().payPeriodCode ? entry : undefined;
  });
  private readonly scheduledHours = computed(() => {
    const [entry, { payPeriodCode, scheduledHours }] = [this.enteredHours(), this.terms()];
    if (entry) return entry.value;
    return payPeriodCode === this.payroll().payPeriodCode ? scheduledHours : null;
  });
  private readonly schedule = computed(() => ({
    scheduledHours: this.scheduledHours() || null,
    payPeriodCode: this.payroll().payPeriodCode,
  }));
  private readonly hasSameSchedule = computed(() => {
    const { scheduledHours, payPeriodCode } = this.terms();
    return haveSameContents(this.schedule(), { scheduledHours, payPeriodCode });
  });

  // Which pay step?

  /** Those of the chosen job. */
  readonly selectedPayScales = computed(() =>
    this.data.payScales.filter(({ code }) => this.job()?.payScalesCodes?.includes(code)),
  );
  private readonly ownScale = computed(
    () => (this.isOwnJob() && this.selectedPayScales().find(({ code }) => code === this.terms().payScaleCode)) || null,
  );
  private readonly payScale = computed(() => {
    const chosen = this.entries().payScales?.value;
    return chosen && this.selectedPayScales().includes(chosen) ? chosen : this.ownScale();
  });
  /** Those of the chosen pay scale on the effective date. */
  readonly paySteps = computed(() => this.payScale() && stepsInForce(this.payScale()!, this.day()));
  /** In their own job and pay scale, employees keep their pay until another step is chosen. */
  private readonly keepsPay = computed(
    () => this.isOwnJob() && this.isPayKnown() && this.payScale() === this.ownScale(),
  );
  private readonly ownStep = computed(
    () => (this.keepsPay() && this.paySteps()?.find(({ stepNo }) => stepNo === this.terms().stepNo)) || null,
  );
  /** Counts only for the pay scale in which the user has chosen it. */
  private readonly chosenStep = computed(() => {
    const entry = this.entries().payScalesStepDetails;
    return entry?.shown.payScales === this.payScale() ? entry : undefined;
  });
  private readonly payStep = computed(() => {
    const entry = this.chosenStep();
    // On another day, the step may have another amount.
    if (entry) return dayOf(entry.shown.effectiveDate) === this.day() ? entry.value : null;
    return this.ownStep();
  });
  private readonly stepPay = computed(() => {
    const [scale, step] = [this.payScale(), this.payStep()];
    if (!scale || !step) return null;
    const usual = this.newFrequency() ?? this.terms().frequency ?? RateFrequency.HOURLY;
    const pay = payOfStep(scale, step, usual, this.schedule(), this.initialPay());
    return { ...pay, frequency: this.chosenFrequency() ?? pay.frequency };
  });
  /**
   * The pay step alone determines the pay of a job with pay scales. Employees who keep their pay still get the amount of
   * their own step if it is higher.
   */
  readonly isPaidByStep = computed(() => {
    if (!this.selectedPayScales().length) return false;
    if (!this.keepsPay() || this.chosenStep()) return true;
    const frequency = this.payScale()?.frequency ?? this.stepPay()?.frequency;
    const pay = frequency && this.initialPay().rates[frequency];
    return !!pay && !!this.payStep() && this.payStep()!.stepAmount > pay;
  });
  /** Some employees are on no pay scale, or earn more than its top step. The user can go back to that. */
  readonly canClearScale = computed(
    () => !!this.payScale() && !this.ownScale() && this.isOwnJob() && this.isPayKnown(),
  );
  readonly canClearStep = computed(() => !!this.payStep() && !this.ownStep() && this.keepsPay());
  /** A job with pay scales has no pay until a step is chosen. */
  readonly hasPay = computed(() => !this.isPaidByStep() || !!this.payStep());

  // Which pay?

  /** The pay before this change, as far as it can be compared with the new one. */
  private readonly initialPay = computed((): KnownPay => {
    const [terms, payroll] = [this.terms(), this.payroll()];
    const rates = payroll.currencyCode === terms.currencyCode ? (terms.rates ?? {}) : {};
    const period =
      payroll.payPeriodCode === terms.payPeriodCode
        ? rates.period
        : ratesFrom(rates.annual ?? 0, 'annual', { ...payroll, scheduledHours: null }).period;
    return { ...terms, rates: { ...rates, period } };
  });
  readonly isPayKnown = computed(() => Object.values(this.initialPay().rates).some(Boolean));

  /** None in a job with pay scales, where these fields are disabled. */
  private readonly payEntries = computed((): Pick<Entries, 'rate' | 'percent'> =>
    this.selectedPayScales().length ? {} : this.entries(),
  );
  /** That of the pay type, if the user has chosen another one. */
  readonly newFrequency = computed(() => {
    const payType = this.changesJob() && this.entries().hourlySalaried;
    return payType ? frequencyOf(payType.value) : null;
  });
  /** Counts only for the pay step that was shown when the user chose it, or for the pay without one. */
  private readonly chosenFrequency = computed(() => {
    const { frequency } = this.entries();
    return frequency?.shown.payScalesStepDetails === this.payStep() ? frequency.value : null;
  });

  /** The pay after this change, as it was entered. Null if it isn't known, or the user has cleared it. */
  private readonly newPay = computed((): { rate: number; frequency: keyof PayRates | null } | null => {
    if (this.isPaidByStep()) return this.stepPay();
    const [{ rates }, payroll] = [this.initialPay(), this.payroll()];
    const { rate: typed, percent: raise } = this.payEntries();
    const shown = (typed ?? raise)?.shown;
    const frequency = shown?.frequency ?? this.terms().frequency ?? this.chosenFrequency();
    // The user has to enter it again. If the old pay were shown instead, it could look like theirs.
    if (shown && shown.currencyCode !== payroll.currencyCode) return null;
    if (shown && frequency === RateFrequency.PERIOD && shown.payPeriodCode !== payroll.payPeriodCode) return null;
    const initial = frequency && rates[frequency];
    const raised = initial && raise?.value ? rateAfterRaise(rates, frequency, raise.value) : initial;
    const rate = typed ? typed.value : raised;
    return rate ? { rate, frequency } : null;
  });

  /** The new pay in all frequencies. */
  readonly rates = computed((): KnownRates | null => {
    const [pay, initial] = [this.newPay(), this.initialPay()];
    if (!pay?.frequency) return null;
    // The server may have calculated the other rates before it rounded this one.
    if (this.hasSameSchedule() && pay.rate === initial.rates[pay.frequency]) return initial.rates;
    return ratesFrom(pay.rate, pay.frequency, this.schedule(), initial);
  });

  private readonly shownPay = computed(() => {
    const [pay, { rate: typed, percent: raise }] = [this.newPay(), this.payEntries()];
    const usual = pay ? pay.frequency : ((typed ?? raise)?.shown.frequency ?? this.terms().frequency);
    const frequency = this.chosenFrequency() ?? (this.isPaidByStep() ? usual : (this.newFrequency() ?? usual));
    // If the pay can't be converted, the field is empty, and the user enters it.
    const rate = frequency ? this.rates()?.[frequency] || null : (pay?.rate ?? null);
    const initial = frequency && this.initialPay().rates[frequency];
    // With other scheduled hours, a raise by the hour may be a cut by the year.
    return { rate, frequency, percent: rate !== null && initial ? percentChange(initial, rate) : null };
  });

  // What do the fields show?

  readonly values = computed((): Values => {
    const entered = Object.entries(this.entries()).flatMap(([name, entry]) => (entry ? [[name, entry.value]] : []));
    return {
      ...this.own(),
      ...(Object.fromEntries(entered) as Partial<Values>),
      ...this.shownPay(),
      orgLevels: { ...this.own().orgLevels, ...this.entries().orgLevels?.value },
      formToggle: this.isToggled(),
      scheduledHours: this.scheduledHours(),
      payScales: this.payScale(),
      payScalesStepDetails: this.payStep(),
    };
  });

  readonly disabled = computed((): Partial<Record<keyof Values, boolean>> => {
    const hasScales = this.selectedPayScales().length > 0;
    const isPayUnclear = this.isPaidByStep() && !!this.payStep() && !this.payScale()?.frequency;
    return {
      formToggle: this.needsSalary(),
      job: !this.data.jobs.length,
      payScalesStepDetails: !this.paySteps(),
      rate: hasScales,
      percent: hasScales || !this.initialPay().rates[this.shownPay().frequency!],
      frequency: hasScales && !isPayUnclear,
    };
  });

  readonly errors = computed((): Partial<Record<keyof Values, ValidationErrors | false>> => {
    const [job, scale] = [this.job(), this.payScale()];
    const hasNoSteps = this.changesSalary() && this.isPaidByStep() && !!scale && !this.paySteps();
    const { payGroup, scheduledHours } = this.values();
    const missing = (isNeeded: unknown, value: unknown) => !!isNeeded && value === null && { required: true };
    const isOnScales = !!job?.payScalesCodes && (!!job.usePayScales || job.payScalesCodes.length > 0);
    return {
      effectiveDate: hasNoSteps && { effectiveDate: true },
      payScales: hasNoSteps && scale.stepInfos ? { payScaleDate: true } : missing(this.isPaidByStep(), scale),
      payScalesStepDetails: missing(this.isPaidByStep(), this.payStep()),
      job: isOnScales && !this.isOwnJob() && !this.selectedPayScales().length && { payScaleEmpty: true },
      payGroup: missing(this.terms().payGroupCode, payGroup),
      scheduledHours: missing(this.terms().scheduledHours, scheduledHours),
    };
  });

  // What is sent?

  /** Only the parts that are switched on, and only what the user has changed in them. */
  readonly changes = computed((): Pick<JobChange, 'payroll' | 'job' | 'salary'> => {
    const [own, entered] = [termsIn(this.own()), termsIn(this.values())];
    const { orgLevels, ...job } = changesOf(own.job, entered.job);
    // The same number of hours in another pay period is a change.
    if (this.payroll().payPeriodCode !== this.terms().payPeriodCode) own.payroll.scheduledHours = null;
    const levels = orgLevels && { orgLevels: changesOf(own.job.orgLevels, orgLevels) as typeof orgLevels };
    return {
      payroll: changesOf(own.payroll, entered.payroll),
      ...(this.changesJob() && { job: { ...job, ...levels } }),
      ...(this.changesSalary() && { salary: this.salaryChange() }),
    };
  });

  private salaryChange(): Partial<JobTerms['salary']> {
    const { rates, frequency, currencyCode = null, payScaleCode = null, stepNo = null } = this.terms();
    const own = { rate: frequency && rates?.[frequency], frequency, currencyCode, payScaleCode, stepNo };
    const [{ payScales, payScalesStepDetails, ...entered }, pay] = [this.values(), this.newPay()];
    // The same pay in another frequency isn't a change.
    const isSamePay =
      !this.isPaidByStep() &&
      (!pay?.frequency ||
        (pay.rate === this.initialPay().rates[pay.frequency] &&
          (pay.frequency === frequency || this.hasSameSchedule())));
    // The company may not list the pay scales of the employee's own job.
    const isSameStep = !this.isPaidByStep() && this.isOwnJob();
    const salary = {
      rate: isSamePay ? own.rate : entered.rate,
      frequency: isSamePay ? frequency : entered.frequency,
      currencyCode: this.payroll().currencyCode ?? null,
      payScaleCode: isSameStep ? payScaleCode : (payScales?.code ?? null),
      stepNo: isSameStep ? stepNo : (payScalesStepDetails?.stepNo ?? null),
    };
    return haveSameContents(own, salary) ? {} : (salary as JobTerms['salary']);
  }
}
