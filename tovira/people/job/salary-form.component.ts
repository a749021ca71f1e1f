/*
 * Prepares what the salary part offers and shows: the choices of frequency, pay scale and pay
 * step, the last change of pay, and a popover with calculations. The form and the rules belong to
 * the `editor`, from which the computed signals derive their values. The choices of scale and step
 * thus follow the rules, while those of the frequency are fixed.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaCurrencyPipe, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui/option-selector';
import { CalculationsService } from './calculations';
import { ChangeIndicatorComponent } from './change-indicator.component';
import { RateFrequency } from './job-api';
import type { JobSalaryEditor } from './job-salary-editor';
import { lastSalaryChange } from './salary-change';

/**
 * Its value is null, so picking it stands for no choice.
 */
const NONE: SelectorOption = { value: null, label: { translationKey: 'pellora.None' } };

/**
 * `NONE` goes first in a new array, so the list passed in stays as it was.
 */
const single = (options: SelectorOption[], canClear = false): OptionSelectorConfiguration => ({
  mode: SelectorMode.SINGLE_SELECT,
  options: canClear ? [NONE, ...options] : options,
});

/** The salary part of the job and salary form. `JobSalaryRules` has its rules. */
@Component({
  selector: 'pla-salary-form',
  imports: [ChangeIndicatorComponent, PlaForms, PlaSharedModule],
  templateUrl: './salary-form.component.html',
})
export class SalaryFormComponent {
  private readonly calculationsService = inject(CalculationsService);
  private readonly translation = inject(TranslationService);
  private readonly currency = inject(PlaCurrencyPipe);

  readonly editor = input.required<JobSalaryEditor>();

  /**
   * `editor` is a required input and can't be read while the fields are initialised. Inside
   * `computed` it is read only when the value is first needed.
   */
  protected readonly salaryForm = computed(() => this.editor().form.controls.salary);
  protected readonly currencyCode = computed(() => this.editor().rules.payroll().currencyCode ?? '');
  protected readonly salaryInfo = computed(() => this.editor().data.salaryInfo);
  /** None if another change comes before this one. */
  protected readonly lastChange = computed(() =>
    this.editor().rules.otherTerms() ? null : lastSalaryChange(this.salaryInfo()),
  );
  protected readonly frequencyConfig = single([
    { value: RateFrequency.HOURLY, label: { translationKey: 'pellora.Hourly' } },
    { value: RateFrequency.WEEKLY, label: { translationKey: 'pellora.Weekly' } },
    { value: RateFrequency.PERIOD, label: { translationKey: 'mobile.people.perPayPeriod' } },
    { value: RateFrequency.ANNUAL, label: { translationKey: 'pellora.Annual' } },
  ]);
  /**
   * The value of an option is the scale object itself, not its code, so the choice carries the
   * steps and the frequency along.
   */
  protected readonly payScaleConfig = computed(() =>
    single(
      this.editor()
        .rules.selectedPayScales()
        .map(scale => ({
          value: scale,
          label: { value: `${this.translation.instant(scale.code)} - ${scale.description}` },
        })),
      this.editor().rules.canClearScale(),
    ),
  );
  /**
   * Without steps in force the list is empty, apart from `NONE` if the step can be cleared. The
   * label starts with the step's number, because amounts alone wouldn't tell which step is which.
   */
  protected readonly payStepConfig = computed(() =>
    single(
      (this.editor().rules.paySteps() ?? []).map(step => ({
        value: step,
        label: {
          value: `${step.stepNo} - ${this.currency.format(step.stepAmount, this.currencyCode(), null, null, 4)}`,
        },
      })),
      this.editor().rules.canClearStep(),
    ),
  );

  showCalculations(): void {
    // Currency and rates are read at the moment of the call, so the data starts from what the form
    // says then.
    const data = this.calculationsService.createPopoverData(this.currencyCode(), this.editor().rules.rates());
    void this.calculationsService.getCalculationsPopover$(data);
  }
}
