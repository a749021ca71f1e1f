/*
 * Renders one input for each labor metric of a timesheet configuration and keeps the values as
 * controls of the surrounding form. The group first adds the controls with their initial values,
 * then loads the persona's choices and cascades, and shows the fields once these have arrived.
 * Each choice made after that runs the cascades again, which may narrow what metrics offer and
 * clear what no longer fits. The form holds the values, while signals hold the loaded data and the
 * limits.
 */
import { Component, DestroyRef, NgModule, computed, inject, input, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ControlContainer, FormControl, FormGroupDirective, Validators, type ValidatorFn } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import {
  SelectorActionRole,
  SelectorMode,
  type OptionSelectorConfiguration,
  type SelectorOption,
} from '@tovira/ui/option-selector';
import type { VaqChoice } from '../vaq-api';
import { VaqTimeHelperService } from '../vaq-time-helper.service';
import { VaqWeekStripComponent } from '../vaq-week-strip.component';
import {
  cascadeChoicesByLevel,
  choiceOf,
  choicesOf,
  type CascadeResult,
  type HeldChoice,
  type LaborMetricFormValues,
} from './labor-metric-cascade';
import type { VaqLaborMetricConfig, VaqLaborMetricData, VaqLaborMetricMap } from './labor-metrics-api';
import { VaqLaborMetricService } from './vaq-labor-metric.service';

/**
 * The first of these that is set decides the input: `config` gives a select, then `digits` a
 * decimal input, and with neither the metric is plain text.
 */
interface LaborMetricField {
  labelTranslationKey: string;
  required: boolean;
  /** For a metric with choices. */
  config?: OptionSelectorConfiguration;
  /** For a number. */
  digits?: string;
}

const CHOICE = 'domain.laborMetric.valueType.choice';
const MULTI_CHOICE = 'domain.laborMetric.valueType.multiChoice';
/**
 * In the notation of Angular's `digitsInfo`, so `1.2-2` means exactly two decimals. A type that is
 * neither here nor a choice gets the text input.
 */
const DIGITS: Record<string, string | undefined> = {
  'domain.laborMetric.valueType.int': '1.0-0',
  'domain.laborMetric.valueType.currency': '1.2-2',
  'domain.laborMetric.valueType.decimal': '1.0-10',
};

/**
 * Makes lists comparable by their ids, in order: ids 3 and 7 give `3,7`. No list gives undefined,
 * which differs from the result for an empty one.
 */
const idsOf = (choices?: VaqChoice[]) => choices?.map(({ id }) => id).join();

/**
 * `formControlName` looks for its `ControlContainer` no further than the host of this view.
 * Providing the surrounding `FormGroupDirective` again as a view provider lets the inputs find the
 * form.
 */
@Component({
  selector: 'vaq-labor-metric',
  imports: [PlaForms, PlaSharedModule],
  viewProviders: [{ provide: ControlContainer, useExisting: FormGroupDirective }],
  template: `
    @let label = field().labelTranslationKey | translate;
    @if (field().config; as config) {
      <pla-form-item
        ><pla-select
          placement="stacked"
          [formControlName]="controlName()"
          [label]="label"
          [required]="field().required"
          [config]="config"
      /></pla-form-item>
    } @else if (field().digits; as digits) {
      <pla-form-item
        ><pla-decimal-input
          [formControlName]="controlName()"
          [label]="label"
          [digitsInfo]="digits"
          [required]="field().required"
      /></pla-form-item>
    } @else {
      <pla-form-item>
        <zuv-label>{{ label }}</zuv-label>
        <zuv-input [formControlName]="controlName()" [required]="field().required" />
      </pla-form-item>
    }
  `,
  styles: ':host { display: block; }',
})
export class VaqLaborMetricComponent {
  readonly controlName = input.required<string>();
  readonly field = input.required<LaborMetricField>();
}

/** Adds a control for each labor metric to the surrounding form, which reads them with `laborMetricMapOf`. */
@Component({
  selector: 'vaq-labor-metric-group',
  imports: [PlaSharedModule, VaqLaborMetricComponent],
  template: `
    @if (data()) {
      @for (entry of fields(); track entry.code) {
        <vaq-labor-metric [controlName]="entry.code" [field]="entry.field" />
      }
    } @else if (hasFailed()) {
      <pla-list-placeholder showRetry (retry)="load()">{{
        'mobile.common.error.somethingWentWrong' | translate
      }}</pla-list-placeholder>
    } @else {
      <pla-list-spinner />
    }
  `,
})
export class VaqLaborMetricGroupComponent implements OnInit {
  private readonly host = inject(FormGroupDirective);
  private readonly service = inject(VaqLaborMetricService);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * By metric code, the choices that the cascades leave. A code without an entry isn't limited,
   * but an empty list means that nothing can be chosen.
   */
  private readonly limits = signal<CascadeResult>({});

  readonly currentPersonaId = input.required<string>();
  readonly timesheetConfigGroup = input.required<VaqLaborMetricConfig>();
  /** The initial values. */
  readonly laborMericMap = input<VaqLaborMetricMap>();
  /** How the chosen values are found in a cascade. */
  readonly cascadeWalk = input(cascadeChoicesByLevel);

  protected readonly data = signal<VaqLaborMetricData | null>(null);
  protected readonly hasFailed = signal(false);
  /** Until then the user doesn't see what they would submit. */
  readonly isLoaded = computed(() => !!this.data());
  /**
   * `selectorOf` reads `control.value`, which no signal tracks. This still runs again after a
   * choice, because `choose` ends in `setLimits` with a new object. The controls must exist by
   * then, so the template reads this only once there is data.
   */
  protected readonly fields = computed(() => {
    const settings = this.timesheetConfigGroup().laborMetricSettings;
    return settings.map(({ laborMetric: { code, valueTypeNameKey: type }, required = false }) => {
      const labelTranslationKey = this.vaqTimeHelperService.getTaLaborMetricTitle(code, settings);
      const hasChoices = type === CHOICE || type === MULTI_CHOICE;
      // A required choice metric with nothing on offer can't be filled in, so it isn't marked as
      // required. The validator in `ngOnInit` follows the same rule, and the two must agree.
      const isRequired = required && (!hasChoices || this.offered(code).length > 0);
      const field: LaborMetricField = {
        labelTranslationKey,
        required: isRequired,
        ...(hasChoices && { config: this.selectorOf(code, labelTranslationKey, isRequired, type === MULTI_CHOICE) }),
        digits: DIGITS[type],
      };
      return { code, field };
    });
  });

  ngOnInit(): void {
    for (const { laborMetric, required } of this.timesheetConfigGroup().laborMetricSettings) {
      const value = this.laborMericMap()?.[laborMetric.code] ?? null;
      const held = value && typeof value === 'object' ? this.hold(value) : value;
      const { code, valueTypeNameKey } = laborMetric;
      const hasChoices = valueTypeNameKey === CHOICE || valueTypeNameKey === MULTI_CHOICE;
      // A choice above may leave nothing to choose here.
      const needsValue: ValidatorFn = control =>
        hasChoices && this.data() && !this.offered(code).length ? null : Validators.required(control);
      this.host.form.addControl(code, new FormControl(held, required ? needsValue : null));
    }
    this.load();
  }

  protected load(): void {
    this.hasFailed.set(false);
    this.service
      .getLaborMetrics(this.currentPersonaId())
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: data => {
          // Must come first: `cascadeResult` asserts that the data is there, and the validators
          // that `setLimits` runs look at it too.
          this.data.set(data);
          // Doesn't go through `applyCascades`, so initial values that the cascades don't allow
          // stay in the form.
          this.setLimits(this.cascadeResult());
        },
        error: () => this.hasFailed.set(true),
      });
  }

  private hold<Value extends VaqChoice | VaqChoice[]>(value: Value): HeldChoice<Value> {
    const { laborMetricDisplayType } = this.timesheetConfigGroup();
    return { label: this.vaqTimeHelperService.laborMetricsText({ value }, laborMetricDisplayType), value };
  }

  private offered(code: string): VaqChoice[] {
    return this.limits()[code] ?? this.data()?.choices[code] ?? [];
  }

  /**
   * The validators depend on the limits, but a control doesn't notice when these change, so each
   * one is validated again. The limits must be set before that, or the old ones would count.
   */
  private setLimits(limits: CascadeResult): void {
    this.limits.set(limits);
    for (const control of Object.values(this.host.form.controls)) control.updateValueAndValidity();
  }

  private selectorOf(
    code: string,
    translationKey: string,
    isRequired: boolean,
    takesSeveral: boolean,
  ): OptionSelectorConfiguration {
    const control = this.host.form.controls[code];
    const choose = (value: VaqChoice | VaqChoice[] | null) => {
      control.setValue(value && this.hold(value));
      this.applyCascades();
    };
    // An empty selection becomes null. Held as a value with an empty list, it would be an object,
    // and `Validators.required` would accept it.
    const handler = takesSeveral
      ? (values: VaqChoice[]) => choose(values.length ? values : null)
      : ([{ value }]: SelectorOption<VaqChoice | null>[]) => choose(value);
    return {
      mode: takesSeveral ? SelectorMode.MULTI_SELECT : SelectorMode.SINGLE_SELECT,
      title: { translationKey },
      options: [
        ...(isRequired || takesSeveral ? [] : [{ value: null, label: { translationKey: 'pellora.None' } }]),
        ...this.offered(code).map(value => ({ value, label: { value: this.hold(value).label } })),
      ],
      selectedValues: takesSeveral ? choicesOf(control.value).map(({ id }) => id) : [choiceOf(control.value)?.id],
      valueComparator: (choice: VaqChoice | null) => choice?.id,
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        { label: { translationKey: 'pellora.Done' }, isPrimary: true, handler },
      ],
    };
  }

  private cascadeResult(): CascadeResult {
    const { cascades, cascadeData } = this.data()!;
    const values = this.host.form.getRawValue() as LaborMetricFormValues;
    return cascades.reduce<CascadeResult>(
      (result, { id, levels }) => this.cascadeWalk()(values, cascadeData[id], levels, 1, result),
      {},
    );
  }

  /**
   * Clears choices that the level above no longer allows, which may free the levels below. Only runs after the user has
   * made a choice, and only clears what that has limited in another way: an older entry keeps what it is booked on.
   */
  private applyCascades(before = this.limits()): void {
    const limits = this.cascadeResult();
    const values = this.host.form.getRawValue() as LaborMetricFormValues;
    this.setLimits(limits);
    // A choice is refused if it isn't on the new list and that list differs from the one in
    // `before`. Say 10 is held where 10 and 11 were allowed: a change to 20 and 21 clears it, but
    // if the list was already 20 and 21, it stays.
    const refused = Object.keys(limits).find(code => {
      const chosen = choiceOf(values[code]);
      const isRefused = chosen && !limits[code]?.some(({ id }) => id === chosen.id);
      return isRefused && idsOf(limits[code]) !== idsOf(before[code]);
    });
    if (!refused) return;
    this.host.form.controls[refused].reset();
    // Without the cleared choice the limits may differ, so they are worked out again. `before`
    // remains the state from before the user's choice, or a list that changed in an earlier round
    // would look unchanged. This ends because each round empties one more control.
    this.applyCascades(before);
  }
}

@NgModule({ imports: [VaqLaborMetricGroupComponent, VaqWeekStripComponent], exports: [VaqLaborMetricGroupComponent] })
export class VaqLaborMetricModule {}
