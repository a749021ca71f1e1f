/*
 * Builds the reactive form groups for one address and one phone number, and renders each kind of
 * group in a component of its own. The factories turn stored data into controls without gaps, and
 * the components get such a group as an input and edit it in place, so the values stay with
 * whoever holds the group. Which address fields are required, and whether a phone number is valid,
 * depends on sibling fields, above all the country. A change of country therefore has to pass
 * through the handlers here, which bring the state field or the verdict on the number up to date.
 */
import { Component, computed, inject, input, signal, type OnInit } from '@angular/core';
import { FormBuilder, Validators, type AbstractControl } from '@angular/forms';
import type { Address, Code, PhoneNumber } from '@tovira/core/people';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { catchError, of } from 'rxjs';
import { follow } from '../follow';
import { CodeSelectComponent } from '../records/code-select.component';
import { CountriesService } from '../records/countries.service';
import { orAsStored } from '@tovira/ui/forms/validators';
import { PhoneFieldComponent } from '../records/phone-field.component';
import { keepDigits, normalizeNumberInput, phoneNumberValidator } from '../records/phone-numbers';

/**
 * With `nonNullable`, a reset brings a control back to its first value instead of null, so the
 * string fields stay strings.
 */
const build = new FormBuilder().nonNullable;
/**
 * The default value covers only undefined, so the `??` is there for a null in the data. The limit
 * lets 30 characters pass and stops at 31, with the stored text handed to `orAsStored` along with
 * the rule.
 */
const line = (text = '') => [text ?? '', orAsStored(Validators.maxLength(30), text)];

/**
 * `AddressFormComponent` adds which fields are required.
 *
 * @param today in the long form of the user's language
 */
export const createAddressFormGroup = (address: Partial<Address>, today: string) =>
  build.group({
    type: address.type ?? '',
    addressLine1: line(address.addressLine1),
    addressLine2: address.addressLine2 ?? '',
    city: line(address.city),
    county: line(address.county),
    stateCode: address.stateCode ?? '',
    zip: address.zip ?? '',
    countryCode: address.countryCode ?? '',
    effectiveDate: today,
  });

/** Whether there is more than a country, which the form proposes. */
export const isEntered = ({ addressLine1, addressLine2, city, county, stateCode, zip }: Partial<Address>) =>
  [addressLine1, addressLine2, city, county, stateCode, zip].some(text => text?.trim());

/**
 * The country control is made before the group because the validator of the number reads it
 * through a closure, and that validator already runs while the group is being built.
 */
export function createPhoneNumbersFormGroup(phone: PhoneNumber) {
  const countryCode = build.control(phone.countryCode ?? '');
  // Normalized once, up front: the control and `orAsStored` must start from the same text, or the
  // stored number would not be recognized as unchanged.
  const number = normalizeNumberInput(phone.number, phone.countryCode);
  // Takes a function, not a value, so each validation sees the country that is selected at that
  // moment.
  const rule = phoneNumberValidator(() => countryCode.value);
  const ruleOrStored = orAsStored(rule, number);
  // The number is judged by the lenient rule only while the country is the stored one. If the
  // phone came with USA and the user picks CAN, the plain rule applies, even to the same digits;
  // back on USA, the lenient one returns.
  const group = build.group({
    type: phone.type,
    primary: !!phone.primary,
    number: [
      number,
      (control: AbstractControl) => (countryCode.value === phone.countryCode ? ruleOrStored : rule)(control),
    ],
    extension: phone.extension ?? '',
    private: !!phone.private,
    countryCode,
  });
  keepDigits(group.controls.number, () => countryCode.value);
  keepDigits(group.controls.extension);
  return group;
}

/**
 * Both group types are derived from the factories, so a control that is added or renamed there is
 * checked in the components and templates as well.
 */
type AddressGroup = ReturnType<typeof createAddressFormGroup>;
export type PhoneGroup = ReturnType<typeof createPhoneNumbersFormGroup>;

@Component({
  selector: 'pla-address-form',
  imports: [CodeSelectComponent, PlaForms, PlaSharedModule],
  template: `
    @let fields = group().controls;
    <pla-code-select
      [required]="isRequired('countryCode')"
      [control]="fields.countryCode"
      [codes]="countries()"
      [label]="'pellora.Country' | translate"
      (changed)="handleCountryChange($event)" />
    <pla-form-item
      ><zuv-label>{{ 'pellora.AddressLine1' | translate }}</zuv-label
      ><zuv-input
        [required]="isRequired('addressLine1')"
        autocapitalize="words"
        autocomplete="address-line1"
        [formControl]="fields.addressLine1"
    /></pla-form-item>
    <pla-form-item
      ><zuv-label>{{ 'pellora.AddressLine2' | translate }}</zuv-label
      ><zuv-input autocapitalize="words" autocomplete="address-line2" [formControl]="fields.addressLine2"
    /></pla-form-item>
    <pla-form-item
      ><zuv-label>{{ 'pellora.City' | translate }}</zuv-label
      ><zuv-input
        [required]="isRequired('city')"
        autocapitalize="words"
        autocomplete="address-level2"
        [formControl]="fields.city"
    /></pla-form-item>
    <pla-form-item
      ><zuv-label>{{ 'pellora.County' | translate }}</zuv-label
      ><zuv-input autocapitalize="words" [formControl]="fields.county"
    /></pla-form-item>
    @if (isStateTyped()) {
      <pla-form-item
        ><zuv-label>{{ 'mobile.people.stateOrProvince' | translate }}</zuv-label
        ><zuv-input [required]="isStateRequired()" autocomplete="address-level1" [formControl]="fields.stateCode"
      /></pla-form-item>
    } @else {
      <pla-code-select
        [required]="isStateRequired()"
        [control]="fields.stateCode"
        [codes]="states()"
        [label]="'mobile.people.stateOrProvince' | translate" />
    }
    <pla-form-item
      ><zuv-label>{{ 'mobile.people.postalCode' | translate }}</zuv-label
      ><zuv-input [required]="isRequired('zip')" autocomplete="postal-code" [formControl]="fields.zip"
    /></pla-form-item>
  `,
})
export class AddressFormComponent implements OnInit {
  private readonly places = inject(CountriesService);

  readonly group = input.required<AddressGroup>();
  readonly countries = input.required<Code[]>();

  /**
   * Mirrors the country control as a signal, since computed values don't react to a form control.
   * It is set in `ngOnInit` and `handleCountryChange` only; a country written to the control by
   * other code must be set here too.
   */
  private readonly country = signal('');
  /**
   * A failed request becomes an empty list, which switches the field from a select to free text.
   * While there is no list yet, its length is undefined and not 0, so the select stays.
   */
  protected readonly states = follow(this.country, code => this.places.getStates(code).pipe(catchError(() => of([]))));
  /** Without a list, also after a failure to load it. */
  protected readonly isStateTyped = computed(() => this.states()?.length === 0);

  /** Many countries have no states, and the gateway lists none for them. */
  protected readonly isStateRequired = computed(
    () => this.isRequired('stateCode') && (!!this.states()?.length || ['USA', 'CAN'].includes(this.country())),
  );
  /**
   * A snapshot from the opening of the form. It must not follow the edits, because `isRequired`
   * and `handleCountryChange` compare against it.
   */
  private readonly stored = signal<Partial<Address>>({});
  /**
   * Stays empty until the first change in the group, so a new address starts with nothing
   * required.
   */
  private readonly entered = signal<Partial<Address>>({});

  /**
   * An input can't be read before Angular has set it, so the snapshot is taken here and not in a
   * field initializer. The group is read once, and the component counts on keeping it for its
   * whole life.
   */
  ngOnInit(): void {
    const group = this.group();
    this.stored.set(group.getRawValue());
    this.country.set(group.controls.countryCode.value);
    group.valueChanges.subscribe(address => this.entered.set(address));
  }

  /**
   * A new address may stay empty, so a field is required only once another one is filled in: what was chosen first can
   * be cleared again. In a stored one, what was missing may be missing until another country is chosen.
   */
  protected isRequired(field: keyof Address): boolean {
    const stored = this.stored();
    // The field in question is blanked before the check, so it can't make itself required. With
    // only the city filled in, the zip is required but the city is not; with both filled in, each
    // makes the other required. The country doesn't count as entered, so a proposed one alone
    // requires nothing.
    if (!isEntered(stored)) return isEntered({ ...this.entered(), [field]: '' });
    // With a stored city and no stored zip, the city is required and the zip is not. Choosing
    // another country makes both required, and going back to the stored one lifts the demand on
    // the zip.
    return !!stored[field] || this.country() !== stored.countryCode;
  }

  protected handleCountryChange(code: string): void {
    this.country.set(code);
    const { countryCode, stateCode = '' } = this.stored();
    // A state code belongs to its country. From a stored USA and NY, choosing CAN empties the
    // state, and choosing USA again restores NY, though not a state that was typed in between.
    this.group().controls.stateCode.setValue(code === countryCode ? stateCode : '');
  }
}

@Component({
  selector: 'pla-phone-form',
  imports: [CodeSelectComponent, PhoneFieldComponent, PlaForms, PlaSharedModule],
  template: `
    @let fields = group().controls;
    <pla-code-select
      [required]="required()"
      [control]="fields.countryCode"
      [codes]="countries()"
      [label]="'pellora.Country' | translate"
      (changed)="onCountryChange()" />
    <pla-phone-field
      autocomplete="tel-national"
      [control]="fields.number"
      [label]="'mobile.people.phone.number' | translate"
      [required]="required()" />
    <pla-form-item
      ><zuv-label>{{ 'pellora.Ext' | translate }}</zuv-label
      ><zuv-input inputmode="numeric" [formControl]="fields.extension"
    /></pla-form-item>
    <pla-form-item
      ><zuv-switch [formControl]="fields.private">{{ 'pellora.Private' | translate }}</zuv-switch></pla-form-item
    >
  `,
})
export class PhoneFormComponent {
  readonly group = input.required<PhoneGroup>();
  readonly countries = input.required<Code[]>();
  /**
   * Applies to the country and the number alike; the extension stays optional.
   */
  readonly required = input(false);

  protected onCountryChange(): void {
    // Angular revalidates a changed control and its parents, but not its siblings. Without this
    // call, the number would keep the verdict that it got under the previous country.
    this.group().controls.number.updateValueAndValidity();
  }
}
