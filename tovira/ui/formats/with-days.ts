import { isoDay } from './local-days';

/**
 * Shortens a record's dates to days, such as "2027-01-15". Only some have a time: read as an instant, midnight in UTC would
 * be the day before in America.
 */
export const withDays = <Record extends object>(record: Record, ...names: (keyof Record)[]): Record => ({
  ...record,
  ...Object.fromEntries(
    names.flatMap(name => {
      const date = record[name];
      return date && typeof date === 'string' ? [[name, isoDay(date)]] : [];
    }),
  ),
});
