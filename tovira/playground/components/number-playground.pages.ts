/*
 * Builds two pages of number inputs, one for currency and one for percent, on a shared base class.
 * The base turns a map of field names into a reactive form and a signal with the display options
 * of each field. The templates loop over the names, bind each input to its control and its
 * options, and offer buttons that call back into the base to change either. Values live in the
 * form and options in the signal, so changing a locale leaves the number alone.
 */
import { Component, signal } from '@angular/core';
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { SAMPLE_HOST, SampleFrameComponent } from '../samples';

interface NumberOptions {
  /**
   * In the notation of Angular's number pipes, 1.2-4 means at least one integer digit and two to
   * four fraction digits.
   */
  digitsInfo: string;
  locale: string;
}

interface CurrencyOptions extends NumberOptions {
  currencyCode: string;
  display: string;
}

/** Fields whose value and options are changed one by one. A field's name says whether it is required or disabled. */
abstract class NumberFields<Options> {
  /**
   * These fields have no written type: TypeScript infers it from the assignments in the
   * constructor, which therefore have to stay there.
   */
  readonly form;
  readonly options;
  protected readonly names;
  protected readonly locales = ['en-us', 'de-de', 'fr-ca'];

  constructor(
    readonly fields: Record<string, string>,
    options: Options,
  ) {
    // The values of the map name the controls, while its keys let a template pick out a field:
    // fields['localized'] gives salary-localized on the currency page.
    this.names = Object.values(fields);
    // The suffix decides the setup: salary-req gets the required validator, salary-disabled starts
    // disabled, and plain salary gets neither. Renaming a field can thus change how it behaves.
    const control = (name: string) =>
      new FormControl<number | null>(
        { value: null, disabled: name.endsWith('-disabled') },
        name.endsWith('-req') ? Validators.required : null,
      );
    this.form = new FormGroup(Object.fromEntries(this.names.map(name => [name, control(name)])));
    // All fields start out sharing one options object, so it must not be changed in place.
    this.options = signal(Object.fromEntries(this.names.map(name => [name, options])));
  }

  /**
   * Expects the control's name, such as salary-req, and not the map key required. A disabled
   * control takes the value as well.
   */
  patch(field: string, value: number | null): void {
    this.form.controls[field].patchValue(value);
  }

  /**
   * Unlike patch, this also marks the control as pristine and untouched. A bare value leaves a
   * disabled control disabled.
   */
  reset(field: string, value: number | null): void {
    this.form.controls[field].reset(value);
  }

  protected patchOptions(field: string, options: Partial<Options>): void {
    // Copies both the outer map and the field's own entry. The new outer object makes the signal
    // notify its readers, and the new entry keeps the other fields as they were. With { locale:
    // 'de-de' } for salary-localized, its currency code stays USD.
    this.options.update(all => ({ ...all, [field]: { ...all[field], ...options } }));
  }
}

const STYLES = '.choices { display: flex; flex-wrap: wrap; }';

/**
 * The localized field gets one button for each locale and the salary field one for each display;
 * the required and disabled fields have just Patch and Reset.
 */
@Component({
  selector: 'pla-currency-input-page',
  imports: [PlaForms, PlaSharedModule, SampleFrameComponent],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Currency Input">
      <form [formGroup]="form">
        @for (name of names; track name) {
          @let own = options()[name];
          <div class="pla-surface pla-padded" role="group" [attr.aria-label]="name">
            <pla-form-item>
              <pla-currency-input
                [formControlName]="name"
                [label]="name"
                [currencyCode]="own.currencyCode"
                [display]="own.display"
                [digitsInfo]="own.digitsInfo"
                [locale]="own.locale" />
            </pla-form-item>
            <div class="choices">
              <zuv-button emphasis="low" (zuvMenuTrigger)="patch(name, 1234.5)">Patch</zuv-button>
              <zuv-button emphasis="low" (zuvMenuTrigger)="reset(name, null)">Reset</zuv-button>
              @if (name === fields['localized']) {
                @for (locale of locales; track locale) {
                  <zuv-button emphasis="low" (zuvMenuTrigger)="patchCurrencyOption(name, { locale })">{{
                    locale
                  }}</zuv-button>
                }
              } @else if (name === fields['salary']) {
                @for (display of displays; track display) {
                  <zuv-button emphasis="low" (zuvMenuTrigger)="patchCurrencyOption(name, { display })">{{
                    display
                  }}</zuv-button>
                }
              }
            </div>
          </div>
        }
      </form>
    </pla-sample-frame>
  `,
  styles: STYLES,
})
export class CurrencyInputPlaygroundPage extends NumberFields<CurrencyOptions> {
  /**
   * Angular's currency pipe prints a display other than the first three as the symbol itself,
   * which is the case CUSTOM tries out.
   */
  protected readonly displays = ['code', 'symbol', 'symbol-narrow', 'CUSTOM'];

  constructor() {
    super(
      { salary: 'salary', required: 'salary-req', disabled: 'salary-disabled', localized: 'salary-localized' },
      { currencyCode: 'USD', display: 'symbol', digitsInfo: '1.2-4', locale: 'en-us' },
    );
  }

  patchCurrencyOption(field: string, options: Partial<CurrencyOptions>): void {
    this.patchOptions(field, options);
  }
}

/**
 * The normalized field is patched with 0.125 and the others with 12.5: the same share, once as a
 * fraction of one and once in percent.
 */
@Component({
  selector: 'pla-percent-input-page',
  imports: [PlaForms, PlaSharedModule, SampleFrameComponent],
  host: SAMPLE_HOST,
  template: `
    <pla-sample-frame pageTitle="Percent Input">
      <form [formGroup]="form">
        @for (name of names; track name) {
          @let own = options()[name];
          @let normalized = name === fields['normalized'];
          <div class="pla-surface pla-padded" role="group" [attr.aria-label]="name">
            <pla-form-item>
              <pla-percent-input
                [formControlName]="name"
                [label]="name"
                [normalized]="normalized"
                [digitsInfo]="own.digitsInfo"
                [locale]="own.locale" />
            </pla-form-item>
            <div class="choices">
              <zuv-button emphasis="low" (zuvMenuTrigger)="patch(name, normalized ? 0.125 : 12.5)">Patch</zuv-button>
              <zuv-button emphasis="low" (zuvMenuTrigger)="reset(name, null)">Reset</zuv-button>
              @if (name === fields['localized']) {
                @for (locale of locales; track locale) {
                  <zuv-button emphasis="low" (zuvMenuTrigger)="patchPercentOption(name, { locale })">{{
                    locale
                  }}</zuv-button>
                }
              }
            </div>
          </div>
        }
      </form>
    </pla-sample-frame>
  `,
  styles: STYLES,
})
export class PercentInputPlaygroundPage extends NumberFields<NumberOptions> {
  constructor() {
    super(
      {
        percent: 'percent',
        required: 'percent-req',
        disabled: 'percent-disabled',
        localized: 'percent-localized',
        normalized: 'percent-normalized',
      },
      { digitsInfo: '1.0-2', locale: 'en-us' },
    );
  }

  patchPercentOption(field: string, options: Partial<NumberOptions>): void {
    this.patchOptions(field, options);
  }
}
