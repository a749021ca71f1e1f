/**
 * The day of a server's date, such as "2027-01-15". Only some have a time: read as an instant, midnight in UTC would be the
 * day before in America.
 */
export const dayOf = (date: string): string => date.slice(0, 10);

/** For a record's dates that may be missing. */
export const withDays = <Record extends object>(record: Record, ...names: (keyof Record)[]): Record => ({
  ...record,
  ...Object.fromEntries(
    names.flatMap(name => {
      const date = record[name];
      return typeof date === 'string' ? [[name, dayOf(date)]] : [];
    }),
  ),
});
