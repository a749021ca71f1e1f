import { tembraConfig } from './config';

/** Writes a number as the user's language does, such as "1,180". */
export function formatNumber(value: number, options?: Intl.NumberFormatOptions): string {
  try {
    return value.toLocaleString(tembraConfig.get('language')?.replaceAll('_', '-') || 'en', options);
  } catch {
    return value.toLocaleString('en', options);
  }
}
