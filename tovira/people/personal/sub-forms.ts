import { Component, computed, inject, input, signal, type OnInit } from '@angular/core';
import { FormBuilder, Validators } from '@angular/forms';
import type { Address, Code, PhoneNumber } from '@tovira/core/people';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { catchError, of } from 'rxjs';
import { follow } from '../follow';
import { CodeSelectComponent } from '../records/code-select.component';
import { CountriesService } from '../records/countries.service';
import { PhoneFieldComponent } from '../records/phone-field.component';
import { keepDigits, normalizeNumberInput, phoneNumberValidator } from '../records/phone-numbers';

const build = new FormBuilder().nonNullable;
const { required } = Validators;
const line = Validators.maxLength(30);

/** @param today in the long form of the user's language */
export const createAddressFormGroup = (address: Partial<Address>, today: string) =>
  build.group({
    type: address.type ?? '',
    addressLine1: [address.addressLine1 ?? '', [required, line]],
    addressLine2: address.addressLine2 ?? '',
    city: [address.city ?? '', [required, line]],
    county: [address.county ?? '', line],
    stateCode: [address.stateCode ?? '', required],
    zip: [address.zip ?? '', required],
    countryCode: [address.countryCode ?? '', required],
    effectiveDate: [today, required],
  });

export function createPhoneNumbersFormGroup(phone: PhoneNumber) {
  const countryCode = build.control(phone.countryCode ?? '');
  const group = build.group({
    type: phone.type,
    primary: !!phone.primary,
    number: [normalizeNumberInput(phone.number, phone.countryCode), phoneNumberValidator(() => countryCode.value)],
    extension: phone.extension ?? '',
    private: !!phone.private,
    countryCode,
  });
  keepDigits(group.controls.number, () => countryCode.value);
  keepDigits(group.controls.extension);
  return group;
}

type AddressGroup = ReturnType<typeof createAddressFormGroup>;
export type PhoneGroup = ReturnType<typeof createPhoneNumbersFormGroup>;

@Component({
  selector: 'pla-address-form',
  imports: [CodeSelectComponent, PlaForms, PlaSharedModule],
  template: `
    @let fields = group().controls;
    <pla-code-select
      required
      [control]="fields.countryCode"
      [codes]="countries()"
      [label]="'pellora.Country' | translate"
      (changed)="handleCountryChange($event)" />
    <pla-form-item
      ><zuv-label>{{ 'pellora.AddressLine1' | translate }}</zuv-label
      ><zuv-input required [formControl]="fields.addressLine1"
    /></pla-form-item>
    <pla-form-item
      ><zuv-label>{{ 'pellora.AddressLine2' | translate }}</zuv-label
      ><zuv-input [formControl]="fields.addressLine2"
    /></pla-form-item>
    <pla-form-item
      ><zuv-label>{{ 'pellora.City' | translate }}</zuv-label
      ><zuv-input required [formControl]="fields.city"
    /></pla-form-item>
    <pla-form-item
      ><zuv-label>{{ 'pellora.County' | translate }}</zuv-label
      ><zuv-input [formControl]="fields.county"
    /></pla-form-item>
    @if (isStateTyped()) {
      <pla-form-item
        ><zuv-label>{{ 'mobile.people.stateOrProvince' | translate }}</zuv-label
        ><zuv-input required [formControl]="fields.stateCode"
      /></pla-form-item>
    } @else {
      <pla-code-select
        required
        [control]="fields.stateCode"
        [codes]="states()"
        [label]="'mobile.people.stateOrProvince' | translate" />
    }
    <pla-form-item
      ><zuv-label>{{ 'mobile.people.postalCode' | translate }}</zuv-label
      ><zuv-input required [formControl]="fields.zip"
    /></pla-form-item>
  `,
})
export class AddressFormComponent implements OnInit {
  private readonly places = inject(CountriesService);

  readonly group = input.required<AddressGroup>();
  readonly countries = input.required<Code[]>();

  private readonly country = signal('');
  protected readonly states = follow(this.country, code => this.places.getStates(code).pipe(catchError(() => of([]))));
  /** Without a list, also after a failure to load it. */
  protected readonly isStateTyped = computed(() => this.states()?.length === 0);

  ngOnInit(): void {
    this.country.set(this.group().controls.countryCode.value);
  }

  protected handleCountryChange(code: string): void {
    this.country.set(code);
    this.group().controls.stateCode.setValue('');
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
  readonly required = input(false);

  protected onCountryChange(): void {
    this.group().controls.number.updateValueAndValidity();
  }
}
