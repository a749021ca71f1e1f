/*
 * Picks one message for a control that may have several errors, as a translation key with an
 * optional limit. The first match wins, so the order of the checks is the order of priority:
 * unreadable input comes first, then limits, then the rest.
 */
import type { LocalizedString } from '@frame/contracts';
import type { ValidationErrors } from '@angular/forms';
import { dateFormatter } from '../formats/formatters';

const MEDIUM_DATE = { year: 'numeric', month: 'short', day: 'numeric' } as const;

/** Default error messages, for errors for which the form has no text. */
export function defaultMessageOf(errors: ValidationErrors, language: string): LocalizedString {
  const say = (translationKey: string, limit?: unknown) => ({ translationKey, interpolateParams: { limit } });
  // Without a zone, `T00:00` means local midnight. "2025-01-01" alone would be midnight in UTC,
  // which is still December 31 in America.
  const formatDay = (day: string) => dateFormatter(language, MEDIUM_DATE).format(new Date(`${day}T00:00`));
  const { decimals, min, max, minlength, maxlength, minDate, maxDate } = errors;
  if (errors['number']) return say('mobile.form.error.number');
  if (errors['date']) return say('mobile.form.error.date');
  if (errors['time']) return say('mobile.form.error.time');
  // Must come before the general case: a `max` of 0 asks for a whole number, while 2 gives the
  // limit 2.
  if (decimals?.max === 0) return say('mobile.form.error.wholeNumber');
  if (decimals) return say('mobile.form.error.decimals', decimals.max);
  // A `text` that comes with the error replaces the bare number.
  if (min) return say('mobile.form.error.min', min.text ?? min.min);
  if (max) return say('mobile.form.error.max', max.text ?? max.max);
  if (minDate?.min) return say('mobile.form.error.minDate', formatDay(minDate.min));
  if (maxDate?.max) return say('mobile.form.error.maxDate', formatDay(maxDate.max));
  if (errors['endBeforeStart']) return say('mobile.form.error.endBeforeStart');
  if (errors['required']) return say('pellora.Required');
  if (errors['email']) return say('mobile.form.error.email');
  if (minlength) return say('mobile.form.error.minLength', minlength.requiredLength);
  if (maxlength) return say('mobile.form.error.maxLength', maxlength.requiredLength);
  if (errors['startAfter']) return say('mobile.form.error.startAfter');
  // Also reached by a `minDate` or `maxDate` error that names no limit.
  return say('mobile.form.error.invalid');
}
