/*
 * Turns a list of tax inputs described by data into a form, or into plain text when `readonly` is
 * set. The setup signal feeds `fields`, which pairs each input with a control and its select
 * choices, and `form` then collects those same controls by input id. The template picks the widget
 * by input type and treats a type it doesn't name as a yes/no switch. Since both steps are
 * computed signals, a new setup or new start values produce a new form.
 */
import { Component, computed, input } from '@angular/core';
import { FormControl, FormRecord, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { StateTaxInputType, type StateTaxInfoSetup, type StateTaxInput, type StateTaxValue } from '../model-my-pay-api';
import { ModelSelectComponent } from '../model-select.component';
import type { StateTaxInputValue } from './state-tax-inputs';

const isYesNo = ({ type }: StateTaxInput) => type === StateTaxInputType.boolean;

/** A state's own withholding form, as the server describes it. */
@Component({
  selector: 'pla-model-my-pay-state-tax-form',
  imports: [ModelSelectComponent, PlaForms, PlaSharedModule],
  template: `
    @if (stateTaxInputsLoading()) {
      <pla-list-spinner [wrapInCard]="false" />
    } @else if (!fields().length) {
      <p class="hint">{{ 'mobile.pay.modelMyPay.NoStateTaxes' | translate }}</p>
    } @else if (readonly()) {
      @for (field of fields(); track field) {
        <pla-detail [label]="field.text | translate">
          @switch (field.type) {
            @case (taxInputTypes.currency) {
              {{ +(field.defaultValue ?? 0) | plaCurrency | async }}
            }
            @case (taxInputTypes.number) {
              {{ field.defaultValue ?? 0 }}
            }
            @case (taxInputTypes.list) {
              {{ getTaxInputListValue(field) }}
            }
            @default {
              {{ getTaxInputBooleanValue(field) | translate }}
            }
          }
        </pla-detail>
      }
    } @else {
      <div nestedForm="stateTaxesForm" [formGroup]="form()">
        @for (field of fields(); track field) {
          @let label = field.text | translate;
          @switch (field.type) {
            @case (taxInputTypes.currency) {
              <pla-form-item [wrapInItem]="false"
                ><pla-currency-input
                  [formControl]="field.control"
                  [label]="label"
                  [digitsInfo]="getCurrencyFormat(field)"
                  [minValue]="0"
                  [maxValue]="taxCreditsMaxValue"
              /></pla-form-item>
            }
            @case (taxInputTypes.number) {
              <pla-form-item [wrapInItem]="false"
                ><pla-decimal-input
                  [formControl]="field.control"
                  [label]="label"
                  [required]="field.id !== 'AdditionalAllowances'"
                  [digitsInfo]="zeroDecimalPlaces"
                  [minValue]="ALLOWANCES_MIN_VALUE"
                  [maxValue]="ALLOWANCES_MAX_VALUE"
              /></pla-form-item>
            }
            @case (taxInputTypes.list) {
              <pla-model-my-pay-select required [control]="field.control" [label]="label" [options]="field.choices" />
            }
            @default {
              <pla-form-item
                ><zuv-switch [formControl]="field.control">{{ label }}</zuv-switch></pla-form-item
              >
            }
          }
        }
      </div>
    }
  `,
  styleUrl: '../model-form.css',
})
export class ModelMyPayStateTaxFormComponent {
  /** Shows each input's `defaultValue`. */
  readonly readonly = input(false);
  readonly stateTaxInputsLoading = input(false);
  readonly currentStateTaxInputValues = input<readonly StateTaxInputValue[]>([]);
  readonly currentStateTaxInfoSetup = input<StateTaxInfoSetup | null>();

  readonly taxInputTypes = StateTaxInputType;
  /**
   * These limits go to the inputs in the template; the controls built in `fields` don't carry them
   * as validators.
   */
  readonly ALLOWANCES_MIN_VALUE = 0;
  readonly ALLOWANCES_MAX_VALUE = 99;
  readonly taxCreditsMaxValue = 999_999.99;
  readonly zeroDecimalPlaces = '1.0-0';

  /**
   * Puts the yes/no inputs last and otherwise keeps the given order: switch A, currency B, list C,
   * switch D becomes B, C, A, D. Each recomputation creates fresh controls, so it drops what the
   * user has typed; the inputs of this component should change only when that is wanted.
   */
  protected readonly fields = computed(() => {
    const inputs = this.currentStateTaxInfoSetup()?.stateTaxInputs ?? [];
    // The spread copies each input, so the control and the choices are added without changing the
    // objects that came in through the setup.
    return [...inputs.filter(one => !isYesNo(one)), ...inputs.filter(isYesNo)].map(one => ({
      ...one,
      control: new FormControl(
        this.startValueOf(one),
        one.type === StateTaxInputType.list ? Validators.required : null,
      ),
      choices: (one.options ?? []).map(({ code, text }) => ({ value: code, label: { value: text } })),
    }));
  });
  /**
   * Holds the very controls that the template binds through `fields`. A parent must read this
   * signal again after a change, as a `FormRecord` it kept from before is no longer the one on
   * screen. The ids have to be unique: of two equal ones, only the last control would be in the
   * record.
   */
  readonly form = computed(
    () => new FormRecord(Object.fromEntries(this.fields().map(({ id, control }) => [id, control]))),
  );

  /**
   * With `wholeDollars` an amount such as 1200 is shown without decimals, otherwise with exactly
   * two, as 1,200.00.
   */
  getCurrencyFormat({ wholeDollars }: StateTaxInput): string {
    return wholeDollars ? this.zeroDecimalPlaces : '1.2-2';
  }

  /**
   * A value without a matching option is shown as it is, and a missing one as an empty text. The
   * comparison is strict, so the number 1 doesn't match the code '1'.
   */
  getTaxInputListValue({ options, defaultValue }: StateTaxInput): string {
    return options?.find(({ code }) => code === defaultValue)?.text ?? String(defaultValue ?? '');
  }

  /**
   * Returns a translation key, which the template translates. A missing value counts as no.
   */
  getTaxInputBooleanValue({ defaultValue }: StateTaxInput): string {
    return defaultValue ? 'pellora.Yes' : 'pellora.No';
  }

  /**
   * An entry whose value is null or undefined falls back to the default of the input, but 0 and
   * false are kept, as `??` lets them through. Without either value the control starts at null.
   */
  private startValueOf({ id, defaultValue = null }: StateTaxInput): StateTaxValue {
    return this.currentStateTaxInputValues().find(entry => entry.id === id)?.value ?? defaultValue;
  }
}
