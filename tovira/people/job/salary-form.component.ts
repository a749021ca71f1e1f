import { Component, DestroyRef, computed, effect, inject, input, untracked, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import type { JobInfo, PayStep, SalaryInfo } from '@tovira/core/people';
import { PlaCurrencyPipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui/option-selector';
import type { Observable } from 'rxjs';
import { CalculationsService } from './calculations';
import { ChangeIndicatorComponent } from './change-indicator.component';
import { JobAndSalaryService } from './job-and-salary.service';
import { RateFrequency, type PayScale } from './job-api';
import { frequencyOf, type JobSalaryForm } from './job-salary-form';
import { percentChange, rateAfterRaise } from './pay-rates';
import { lastSalaryChange } from './salary-change';

const single = (options: OptionSelectorConfiguration['options']): OptionSelectorConfiguration => ({
  mode: SelectorMode.SINGLE_SELECT,
  options,
});

/** The salary part of the job and salary form: rate, percent and pay step keep each other up to date. */
@Component({
  selector: 'pla-salary-form',
  imports: [ChangeIndicatorComponent, PlaForms, PlaSharedModule],
  templateUrl: './salary-form.component.html',
})
export class SalaryFormComponent implements OnInit {
  private readonly jobAndSalaryService = inject(JobAndSalaryService);
  private readonly calculationsService = inject(CalculationsService);
  private readonly translation = inject(TranslationService);
  private readonly currency = inject(PlaCurrencyPipe);
  private readonly destroyRef = inject(DestroyRef);

  readonly salaryForm = input.required<JobSalaryForm['controls']['salary']>();
  readonly salaryInfo = input.required<SalaryInfo>();
  readonly jobInfo = input.required<JobInfo>();
  /** Those of the chosen job. */
  readonly payScales = input<PayScale[]>([]);
  /** Those of the chosen pay scale on the effective date. */
  readonly paySteps = input<PayStep[] | null>(null);
  readonly payStep = input<PayStep | null>(null);

  /** Reacts only to what the user types, not to what one field writes into another. */
  isRateFocused = false;
  isPercentFocused = false;
  private scheduledHours = -1;

  protected readonly lastChange = computed(() => lastSalaryChange(this.salaryInfo()));
  protected readonly frequencyConfig = single([
    { value: RateFrequency.HOURLY, label: { translationKey: 'pellora.Hourly' } },
    { value: RateFrequency.WEEKLY, label: { translationKey: 'pellora.Weekly' } },
    { value: RateFrequency.PERIOD, label: { translationKey: 'mobile.people.perPayPeriod' } },
    { value: RateFrequency.ANNUAL, label: { translationKey: 'pellora.Annual' } },
  ]);
  protected readonly payScaleConfig = computed(() =>
    single(
      this.payScales().map(scale => ({
        value: scale,
        label: { value: `${this.translation.instant(scale.code)} - ${scale.description}` },
      })),
    ),
  );
  protected readonly payStepConfig = computed(() => {
    const { currencyCode } = this.salaryInfo();
    return single(
      (this.paySteps() ?? []).map(step => ({
        value: step,
        label: { value: `${step.stepNo} - ${this.currency.format(step.stepAmount, currencyCode)}` },
      })),
    );
  });

  private get controls() {
    return this.salaryForm().controls;
  }

  constructor() {
    effect(() => {
      const step = this.payStep();
      if (step) untracked(() => this.onSalaryStepChange(step));
    });
  }

  ngOnInit(): void {
    const { rate, frequency, percent } = this.controls;
    this.on(rate.valueChanges, value => this.isRateFocused && value !== null && this.onRateChanged(value));
    this.on(percent.valueChanges, value => this.isPercentFocused && value !== null && this.onPercentChanged(value));
    this.on(frequency.valueChanges, () => this.setValuesByFrequency());
    this.on(this.jobAndSalaryService.getScheduledHours$(), hours => {
      this.scheduledHours = hours;
      const step = this.payStep();
      if (step) this.onSalaryStepChange(step);
      else this.updateRates();
    });
  }

  onRateChanged(rate: number): void {
    this.updatePercent(rate);
    this.updateRates(rate);
  }

  onPercentChanged(percent: number): void {
    const rate = rateAfterRaise(this.jobAndSalaryService.getInitialRates(), this.controls.frequency.value, percent);
    if (rate === null) return;
    this.controls.rate.setValue(rate);
    this.controls.rate.markAsPristine({ onlySelf: true });
    this.updateRates(rate);
  }

  onSalaryStepChange(step: PayStep): void {
    const { payScales, frequency, rate } = this.controls;
    if (!payScales.value) return;
    frequency.setValue(frequencyOf(this.jobInfo()), { emitEvent: false, onlySelf: true });
    rate.setValue(this.jobAndSalaryService.calculatePayScalesPayRate(payScales.value, step, frequency.value));
    if (rate.value !== null) this.onRateChanged(rate.value);
  }

  updateRates(rate = this.controls.rate.value): void {
    const payPeriod = this.jobAndSalaryService.getPayPeriod();
    if (rate === null || !payPeriod || this.scheduledHours < 0) return;
    this.jobAndSalaryService.updateRates(rate, this.controls.frequency.value, this.scheduledHours, payPeriod);
  }

  showCalculations(): void {
    const data = this.calculationsService.createPopoverData(
      this.salaryInfo().currencyCode,
      this.jobAndSalaryService.getUpdatedRates(),
    );
    void this.calculationsService.getCalculationsPopover$(data);
  }

  /**
   * Converts the pay to the new frequency, or clears it if it can't be converted. With other scheduled hours, a raise by
   * the hour may be a cut by the year, so the percentage changes, too.
   */
  private setValuesByFrequency(): void {
    const { rate, frequency } = this.controls;
    const rates = this.scheduledHours < 0 ? null : this.jobAndSalaryService.getUpdatedRates();
    const converted = rates?.[frequency.value] ?? null;
    rate.setValue(converted, { emitEvent: false });
    if (converted !== null) this.updatePercent(converted);
  }

  private updatePercent(rate: number): void {
    const { frequency, percent } = this.controls;
    const initial = this.jobAndSalaryService.getInitialRates()[frequency.value];
    if (initial === 0) return;
    percent.setValue(percentChange(initial, rate), { onlySelf: true });
    percent.markAsDirty({ onlySelf: true });
  }

  private on<Value>(stream: Observable<Value>, handle: (value: Value) => unknown): void {
    stream.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(handle);
  }
}
