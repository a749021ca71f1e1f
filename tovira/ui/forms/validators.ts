import type { AbstractControl, AsyncValidatorFn, ValidationErrors, ValidatorFn } from '@angular/forms';
import { of } from 'rxjs';
import { isoDay, localDay, type DateValue } from '../formats/local-days';

type MaybeDate = DateValue | null | undefined;
type Range = Partial<Record<'startDate' | 'endDate' | 'start' | 'end', MaybeDate>>;

/** The calendar day as "YYYY-MM-DD", or null if the value isn't a date. */
export function dayOf(value: MaybeDate): string | null {
  return value == null || value === '' || Number.isNaN(localDay(value).getTime()) ? null : isoDay(value);
}

function daysOf({ value }: AbstractControl<Range | null>) {
  return { start: dayOf(value?.startDate ?? value?.start), end: dayOf(value?.endDate ?? value?.end) };
}

/** Fails with `minDate` for a day before the limit. An empty field and a missing limit pass. */
export function minDate(limit: MaybeDate): ValidatorFn {
  const min = dayOf(limit);
  return ({ value }) => {
    const actual = dayOf(value);
    return actual && min && actual < min ? { minDate: { min, actual } } : null;
  };
}

/** Fails with `maxDate` for a day after the limit. An empty field and a missing limit pass. */
export function maxDate(limit: MaybeDate): ValidatorFn {
  const max = dayOf(limit);
  return ({ value }) => {
    const actual = dayOf(value);
    return actual && max && actual > max ? { maxDate: { max, actual } } : null;
  };
}

/** Fails with `startAfter` if the range starts before the limit. */
export function startAfter(limit: DateValue): ValidatorFn {
  const first = dayOf(limit);
  return control => {
    const { start } = daysOf(control);
    return start && first && start < first ? { startAfter: true } : null;
  };
}

/** Fails with `startAfter` unless the range starts after the limit: unlike above, the limit itself is too early. */
export function startAfterAsync(limit: DateValue): AsyncValidatorFn {
  const last = dayOf(limit);
  return control => {
    const { start } = daysOf(control);
    return of(start && last && start <= last ? { startAfter: true } : null);
  };
}

/** Fails with `required` unless the range has a start and an end. */
export function requiresStartAndEndDate(control: AbstractControl): ValidationErrors | null {
  const { start, end } = daysOf(control);
  return start && end ? null : { required: true };
}

export const requiresStartAndEndDateAsync: AsyncValidatorFn = control => of(requiresStartAndEndDate(control));

/** The validators above in one object. @public */
export const DateRangeValidators = {
  startAfter,
  startAfterAsync,
  requiresStartAndEndDate,
  requiresStartAndEndDateAsync,
};

/** Accepts a stored value even if it breaks the rule: users who change another field needn't correct it. */
export const orAsStored =
  (rule: ValidatorFn, stored: string | null | undefined): ValidatorFn =>
  control =>
    (control.value ?? '') === (stored ?? '') ? null : rule(control);
