import type { AbstractControl, ValidatorFn } from '@angular/forms';

/** Some servers send numbers instead of texts. */
export const digitsOnly = (text: string | number | null | undefined): string => String(text ?? '').replace(/\D/g, '');

export const codeRecord = (code?: string | null) => ({ code: code ?? '' });

const hasTenDigits = (countryCode?: string | null) => countryCode === 'USA' || countryCode === 'CAN';

/** The digits, without the country code "1" of a complete US or Canadian number. */
export function normalizeNumberInput(text: string, countryCode?: string | null): string {
  const digits = digitsOnly(text);
  return hasTenDigits(countryCode) ? digits.replace(/^1(?=\d{10}$)/, '') : digits;
}

/** Checks a number against the country that is chosen at the time. An empty number passes. */
export function phoneNumberValidator(country: () => string | null | undefined): ValidatorFn {
  return ({ value }: AbstractControl<string>) => {
    if (!value) return null;
    const { length } = normalizeNumberInput(value, country());
    if (hasTenDigits(country())) return length === 10 ? null : { tenDigits: true };
    return length >= 4 && length <= 15 ? null : { phoneNumber: true };
  };
}

/** Removes everything but digits from what the user types or pastes. */
export function keepDigits(control: AbstractControl<string>, country?: () => string | null | undefined): void {
  control.valueChanges.subscribe(typed => {
    const digits = normalizeNumberInput(typed ?? '', country?.());
    if (digits !== typed) control.setValue(digits, { emitEvent: false });
  });
}
