import type { TranslationService } from '@frame/language';
import type { VaqError } from './vaq-api';
import type { VaqProduct } from './vaq-values';

/** Time-off errors whose texts have placeholders like "{{name | number}}". */
export const TIME_OFF_ERRORS_WITH_NUMBERS = {
  insufficientBalance: 'error.timeOffRequest.insufficientBalance',
  belowMinimum: 'error.timeOffRequest.belowMinimum',
  aboveMaximum: 'error.timeOffRequest.aboveMaximum',
} as const;

/**
 * The server's reason for refusing a request, if it gave one. It isn't only in `VaqTimeHelperService`, because code that
 * runs when the area starts must not load the time zones.
 */
export function vaqErrorText(
  translation: TranslationService,
  response: unknown,
  product: VaqProduct,
): string | undefined {
  const { translationKey, arguments: values } = (response as { error?: VaqError } | null)?.error ?? {};
  if (!translationKey) return undefined;
  const key = `vaq.${product}.${translationKey}`;
  const message = translation.instant(key, values);
  // The server has more reasons than the app has texts.
  if (message === key) return undefined;
  const hasNumbers = product === 'toa' && Object.values<string>(TIME_OFF_ERRORS_WITH_NUMBERS).includes(translationKey);
  if (!hasNumbers || !values) return message;
  return Object.entries(values).reduce((text, [name, value]) => fill(text, `{{${name} | number}}`, value), message);
}

/** Replaces with a function, because a "$" in a replacement text has a special meaning. */
export const fill = (text: string, placeholder: string, value: unknown): string =>
  text.replace(placeholder, () => String(value ?? ''));
