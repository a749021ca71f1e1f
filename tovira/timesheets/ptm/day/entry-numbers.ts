import { inject } from '@angular/core';
import { FormControl, Validators, type ValidatorFn } from '@angular/forms';
import { LanguageService } from '@frame/language';
import { roundDecimal } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { parseNumber } from '@tovira/ui/forms/number-text';
import { DURATION_PATTERN } from './entry-rules';

const matchesDuration = Validators.pattern(DURATION_PATTERN);
/** The pattern only knows the decimal point and the hyphen. On its own it would accept "0.abc". */
const isDuration: ValidatorFn = ({ value }) => {
  const text = String(value ?? '');
  return matchesDuration(new FormControl(text.replace(',', '.').replace('−', '-')));
};

/** Reads, writes and validates the numbers of an entry's form in the user's language. */
export function injectEntryNumbers() {
  const languages = inject(LanguageService);
  const numbers = inject(PlaNumberPipe);

  /** Undefined for an empty field, NaN if the text isn't a number. */
  const numberOf = (value: unknown): number | undefined =>
    parseNumber(String(value ?? ''), languages.getCurrentLanguage()) ?? undefined;
  const textOf = (value: number, digits = '1.0-6'): string => numbers.transform(value, digits, { useGrouping: false });
  const amountText = (amount: number): string => textOf(roundDecimal(amount, 2), '1.2-2');

  const isNumber: ValidatorFn = ({ value }) => (Number.isNaN(numberOf(value)) ? { pattern: true } : null);
  return { numberOf, textOf, amountText, isNumber, durationValidators: [Validators.required, isDuration, isNumber] };
}
