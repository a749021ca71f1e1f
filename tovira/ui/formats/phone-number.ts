/** "(202) 555-0133" for a whole number of the United States or Canada; any other number as it is. */
export function formatPhoneNumber(number: string, countryCode?: string): string {
  if (countryCode !== 'USA' && countryCode !== 'CAN') return number;
  const [, area, exchange, line] = /^(\d{3})(\d{3})(\d{4})$/.exec(number.replace(/\D/g, '')) ?? [];
  return area ? `(${area}) ${exchange}-${line}` : number;
}

/** Calling codes of countries whose national numbers begin with a "0" that isn't dialled from abroad. */
const WITHOUT_ZERO: Record<string, number | undefined> = {
  AUS: 61,
  AUT: 43,
  BEL: 32,
  CHE: 41,
  DEU: 49,
  FIN: 358,
  FRA: 33,
  GBR: 44,
  IRL: 353,
  MYS: 60,
  NLD: 31,
  NZL: 64,
  PHL: 63,
  SWE: 46,
  ZAF: 27,
};

/** Calling codes, and complete national numbers. From abroad, the group in brackets is dialled. */
const COMPLETE: Record<string, [number, string] | undefined> = {
  CAN: [1, '([2-9]\\d{9})'],
  DNK: [45, '(\\d{8})'],
  ESP: [34, '(\\d{9})'],
  IND: [91, '0?((?!1800)[1-9]\\d{9})'],
  JPN: [81, '0?((?!800)[1-9]\\d{8,9})'],
  MEX: [52, '(\\d{10})'],
  NOR: [47, '(\\d{8})'],
  POL: [48, '(\\d{9})'],
  PRT: [351, '(\\d{9})'],
  USA: [1, '([2-9]\\d{9})'],
};

/**
 * With the calling code, so that it can be dialled in any country. Unchanged if that isn't certain: a short number may be
 * an extension, and many toll-free ones, such as "0800 123456", only work without the code.
 */
function withCallingCode(number: string, countryCode = ''): string {
  const code = WITHOUT_ZERO[countryCode];
  // Forms save digits only, so a number that begins with the calling code may have lost its "+".
  if (code) return number.replace(new RegExp(`^(?:0|\\+?${code}0?(?=\\d{9}))((?!800)[1-9]\\d{6,})$`), `+${code}$1`);
  const [callingCode, national] = COMPLETE[countryCode] ?? [];
  return national ? number.replace(new RegExp(`^(?:${callingCode})?${national}$`), `+${callingCode}$1`) : number;
}

/** The URL that calls a number. If it contains an extension, the phone waits at the ";" before it dials that. */
export function callUrlOf(number: string, countryCode?: string): string {
  const [main, ...extension] = number
    // "+44 (0)20 7946 0018". In Italy, the 0 is dialled from abroad, too.
    .replace(/^(\+(?!39)\d+ ?)\(0\)/, '$1')
    // "(514) 555-0147 poste 22", in whatever language.
    .replace(/(\d)[\s(]*(?:\p{L}+\.?|[#;,])\s*(?=\d+\D*$)/u, '$1;')
    .replace(/[^\d;+]/g, '')
    .split(';');
  return `tel:${[withCallingCode(main, countryCode), ...extension].join(';')}`;
}
