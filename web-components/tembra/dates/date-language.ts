import { type ComponentTextOptions, parseIsoDate, tembraConfig, translateComponentText } from '../utils';

const LONGEST_WAIT = 3000;

/**
 * For `componentWillLoad`: the shell loads the date library only when it is asked for, and a field must not show the
 * English order of day and month meanwhile. Returns undefined if there is nothing to wait for.
 */
export function waitForDateLanguage(): Promise<void> | undefined {
  if (tembraConfig.get('momentLocale') || !document.querySelector('zuv-tembra-shell')) return undefined;
  return new Promise(resolve => {
    const stop = tembraConfig.onChange('momentLocale', goOn);
    const timer = setTimeout(goOn, LONGEST_WAIT);
    function goOn() {
      stop();
      clearTimeout(timer);
      resolve();
    }
  });
}

/** Calls back when the language or the date format changes, until the returned function is called. */
export function followDateLanguage(listener: () => void): () => void {
  const keys = ['momentLocale', 'dateFormat', 'language'] as const;
  const stops = keys.map(key => tembraConfig.onChange(key, listener));
  return () => stops.forEach(stop => stop());
}

/** Formats an ISO date in a pattern of the date library. Returns it unchanged until the library has loaded. */
export function formatDay(date: string | null | undefined, pattern: string): string {
  if (!date) return '';
  return tembraConfig.get('moment')?.(parseIsoDate(date)).format(pattern) ?? date;
}

export function text(key: string, englishDefault: string, options?: ComponentTextOptions): string {
  return translateComponentText(tembraConfig.get('_t'), key, englishDefault, options);
}

/** The title of a date picker, and the name of the button that opens it. */
export const getPickerTitle = (isRange = false): string =>
  isRange
    ? text('DATE_RANGE_PICKER.OPEN_CALENDAR.message', 'Choose date range')
    : text('DATE_PICKER.OPEN_CALENDAR.message', 'Choose date');
