import { FormBuilder, Validators, type AbstractControl, type FormControl, type ValidatorFn } from '@angular/forms';
import { codeRecord, digitsOnly, keepDigits, phoneNumberValidator } from '../records/phone-numbers';
import { following } from '@tovira/ui/forms/following';
import { orAsStored } from '@tovira/ui/forms/validators';
import { PhoneType, type EmergencyContact } from './contacts-api';

const NAME_LENGTH = 100;
const name = Validators.compose([Validators.required, Validators.pattern(/\S/), Validators.maxLength(NAME_LENGTH)])!;

/** The controls of one emergency contact and the rules between them. */
export class EmergencyContactForm {
  readonly group = new FormBuilder().nonNullable.group({
    firstName: ['', name],
    middleName: ['', Validators.maxLength(NAME_LENGTH)],
    lastName: ['', name],
    suffix: '',
    relationship: ['', Validators.required],
    gender: '',
    phonePreference: ['', Validators.required],
    homePhoneCountry: '',
    homePhone: '',
    workPhoneCountry: '',
    workPhone: '',
    workExtension: '',
    cellPhoneCountry: '',
    cellPhone: '',
    cellPhoneType: '',
  });
  readonly fields = this.group.controls;
  readonly phones = {
    [PhoneType.HOME]: { number: this.fields.homePhone, country: this.fields.homePhoneCountry },
    [PhoneType.WORK]: { number: this.fields.workPhone, country: this.fields.workPhoneCountry },
    [PhoneType.OTHER]: { number: this.fields.cellPhone, country: this.fields.cellPhoneCountry },
  };

  /** The phone that is asked for at once; the others are among "More". */
  readonly mainPhone: PhoneType;
  readonly otherPhones: PhoneType[];

  /**
   * @param hasCountries false for version 1 of the gateway, which knows only numbers of the United States
   * @param ownCountry of the employee, whose contacts mostly live there too
   */
  constructor(
    readonly hasCountries: boolean,
    private readonly contact?: EmergencyContact,
    ownCountry?: string,
  ) {
    const types = Object.values(PhoneType);
    if (contact) this.fill(contact);
    this.mainPhone = types.find(type => type === this.fields.phonePreference.value) ?? PhoneType.HOME;
    this.otherPhones = types.filter(type => type !== this.mainPhone);
    const { phonePreference } = this.fields;
    const hasNumber = (type: string) => !!this.phones[type as PhoneType]?.number.value;
    // In a new contact, it is the one with the first number entered.
    following(phonePreference, () => [phonePreference.value, ...types].find(hasNumber) ?? PhoneType.HOME);
    if (hasCountries && ownCountry) this.proposeCountries(ownCountry);
    for (const { number, country } of Object.values(this.phones)) keepDigits(number, () => country.value || 'USA');
    keepDigits(this.fields.workExtension);
    this.group.valueChanges.subscribe(() => this.applyRules());
    this.applyRules();
  }

  markAsRequired(type: PhoneType): '*' | '' {
    const { cellPhone, cellPhoneType } = this.fields;
    return this.isRequired(type) || (type === PhoneType.OTHER && (cellPhone.value || cellPhoneType.value)) ? '*' : '';
  }

  /** The country can be cleared only if there is no number. */
  needsCountry(type: PhoneType): boolean {
    const { number, country } = this.phones[type];
    const isPreferred = this.fields.phonePreference.value === type;
    return (isPreferred || !!number.value) && (!!country.value || this.isChanged(type));
  }

  needsPhoneType(): boolean {
    return this.fields.phonePreference.value === PhoneType.OTHER && this.isChanged(PhoneType.OTHER);
  }

  hasErrorInMore(): boolean {
    const { firstName, lastName, relationship } = this.fields;
    const { number, country } = this.phones[this.mainPhone];
    const shown: AbstractControl[] = [firstName, lastName, relationship, number, country];
    return Object.values(this.fields).some(control => control.invalid && !shown.includes(control));
  }

  /** Also has the form's own fields, such as `cellPhoneType`: version 2 of the API gets them, too. */
  payload(): EmergencyContact {
    const value = this.group.getRawValue();
    return {
      ...value,
      ...(this.contact?.contactId && { contactId: this.contact.contactId }),
      homePhone: { number: value.homePhone, country: codeRecord(value.homePhoneCountry) },
      workPhone: {
        number: value.workPhone,
        country: codeRecord(value.workPhoneCountry),
        extension: value.workExtension,
      },
      cellPhone: {
        number: value.cellPhone,
        country: codeRecord(value.cellPhoneCountry),
        type: codeRecord(value.cellPhoneType),
      },
    };
  }

  private fill({ homePhone, workPhone, cellPhone, ...person }: EmergencyContact): void {
    this.group.patchValue({
      ...Object.fromEntries(Object.entries(person).filter(([, value]) => value != null)),
      workExtension: workPhone?.extension ?? '',
      cellPhoneType: cellPhone?.type?.code ?? '',
    });
    for (const [type, phone] of [
      [PhoneType.HOME, homePhone],
      [PhoneType.WORK, workPhone],
      [PhoneType.OTHER, cellPhone],
    ] as const) {
      if (!phone?.number) continue;
      this.phones[type].number.setValue(phone.number);
      this.phones[type].country.setValue(phone.country?.code ?? '');
    }
    const { firstName, lastName, phonePreference } = this.fields;
    // Some people have only one name.
    for (const control of [firstName, lastName]) {
      control.setValidators(orAsStored(name, control.value));
      control.updateValueAndValidity();
    }
    const known = Object.values(PhoneType).filter(type => this.phones[type].number.value);
    // The preferred phone may have no number, which the form would demand.
    if (!known.some(type => type === person.phonePreference)) phonePreference.setValue(known[0] ?? PhoneType.HOME);
  }

  /** A country requires a number, so it is set and cleared together with the number. */
  private proposeCountries(code: string): void {
    const propose = () => {
      for (const type of Object.values(PhoneType)) {
        const { country } = this.phones[type];
        const isNeeded = this.needsCountry(type);
        if (isNeeded && !country.value) country.setValue(code);
        else if (!isNeeded && country.value === code) country.setValue('');
      }
    };
    if (!this.contact) propose();
    for (const control of [this.fields.phonePreference, ...Object.values(this.phones).map(({ number }) => number)])
      control.valueChanges.subscribe(propose);
  }

  private isRequired(type: PhoneType): boolean {
    return (
      this.fields.phonePreference.value === type ||
      (type === PhoneType.WORK && !!this.fields.workExtension.value) ||
      (this.hasCountries && !!this.phones[type].country.value)
    );
  }

  private applyRules(): void {
    const rule = (control: FormControl<string>, ...validators: (ValidatorFn | false)[]) => {
      const before = JSON.stringify(control.errors);
      control.setValidators(validators.filter(validator => !!validator));
      control.updateValueAndValidity({ emitEvent: false });
      // Its field redraws on this change of status; a change of value would run the rules again.
      if (JSON.stringify(control.errors) !== before) control.setErrors(control.errors);
    };
    for (const type of Object.values(PhoneType)) {
      const { number, country } = this.phones[type];
      const isChecked =
        (this.hasCountries && !!country.value) || (type === PhoneType.WORK && !!this.fields.workExtension.value);
      rule(
        number,
        this.isRequired(type) && Validators.required,
        isChecked && this.isChanged(type) && phoneNumberValidator(() => country.value || 'USA'),
      );
      rule(country, this.hasCountries && !!number.value && this.needsCountry(type) && Validators.required);
    }
    rule(this.fields.cellPhoneType, this.needsPhoneType() && Validators.required);
  }

  /** A stored number needn't follow the rules until the user changes it. */
  private isChanged(type: PhoneType): boolean {
    const { number, country } = this.phones[type];
    const stored = { H: this.contact?.homePhone, W: this.contact?.workPhone, O: this.contact?.cellPhone }[type];
    return (
      !stored?.number ||
      digitsOnly(number.value) !== digitsOnly(stored.number) ||
      country.value !== (stored.country?.code ?? '')
    );
  }
}
