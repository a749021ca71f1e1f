import { Component, DestroyRef, computed, inject, input, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { PlaCurrencyPipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui/option-selector';
import { CalculationsService } from './calculations';
import { ChangeIndicatorComponent } from './change-indicator.component';
import { JobAndSalaryService } from './job-and-salary.service';
import { RateFrequency } from './job-api';
import type { JobSalaryEditor } from './job-salary-editor';
import { lastSalaryChange } from './salary-change';

const single = (options: OptionSelectorConfiguration['options']): OptionSelectorConfiguration => ({
  mode: SelectorMode.SINGLE_SELECT,
  options,
});

/** The salary part of the job and salary form. `JobSalaryEditor` has its rules. */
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

  readonly editor = input.required<JobSalaryEditor>();

  /** Reacts only to what the user types, not to what one field writes into another. */
  isRateFocused = false;
  isPercentFocused = false;

  protected readonly salaryForm = computed(() => this.editor().form.controls.salary);
  protected readonly currencyCode = computed(() => this.editor().payroll().currencyCode ?? '');
  protected readonly salaryInfo = computed(() => this.editor().data.salaryInfo);
  protected readonly lastChange = computed(() => lastSalaryChange(this.salaryInfo()));
  protected readonly frequencyConfig = single([
    { value: RateFrequency.HOURLY, label: { translationKey: 'pellora.Hourly' } },
    { value: RateFrequency.WEEKLY, label: { translationKey: 'pellora.Weekly' } },
    { value: RateFrequency.PERIOD, label: { translationKey: 'mobile.people.perPayPeriod' } },
    { value: RateFrequency.ANNUAL, label: { translationKey: 'pellora.Annual' } },
  ]);
  protected readonly payScaleConfig = computed(() =>
    single(
      this.editor()
        .selectedPayScales()
        .map(scale => ({
          value: scale,
          label: { value: `${this.translation.instant(scale.code)} - ${scale.description}` },
        })),
    ),
  );
  protected readonly payStepConfig = computed(() =>
    single(
      (this.editor().paySteps() ?? []).map(step => ({
        value: step,
        label: {
          value: `${step.stepNo} - ${this.currency.format(step.stepAmount, this.currencyCode(), null, null, 4)}`,
        },
      })),
    ),
  );

  ngOnInit(): void {
    const { rate, percent } = this.salaryForm().controls;
    const untilDestroyed = takeUntilDestroyed<number | null>(this.destroyRef);
    rate.valueChanges.pipe(untilDestroyed).subscribe(value => {
      if (this.isRateFocused) this.editor().onRateChanged(value);
    });
    percent.valueChanges.pipe(untilDestroyed).subscribe(value => {
      if (this.isPercentFocused && value !== null) this.editor().onPercentChanged(value);
    });
  }

  showCalculations(): void {
    const data = this.calculationsService.createPopoverData(
      this.currencyCode(),
      this.jobAndSalaryService.getUpdatedRates(),
    );
    void this.calculationsService.getCalculationsPopover$(data);
  }
}
