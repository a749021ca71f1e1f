export const ENGLISH_MONTHS = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

const SHORT = 3;

const capitalize = (name: string) => name.charAt(0).toUpperCase() + name.slice(1);

/** Three characters each, and one more where two months would read the same, as "juin" and "juillet" do. */
export function shortenMonths(names: string[]): string[] {
  return names.map(name => {
    const isAmbiguous = names.some(other => other !== name && other.slice(0, SHORT) === name.slice(0, SHORT));
    const short = name.slice(0, isAmbiguous ? SHORT + 1 : SHORT);
    return /^[a-z]/.test(short) ? capitalize(short) : short;
  });
}

/** The full name and the column label of a weekday. Scripts beyond Latin-1 stay as the locale writes them. */
export function nameWeekday(full: string, minimal: string): { name: string; label: string } {
  if (/[\u0100-\uffff]/.test(full)) return { name: full, label: minimal };
  return { name: capitalize(full), label: capitalize(minimal.slice(0, 2).toLowerCase()) };
}
