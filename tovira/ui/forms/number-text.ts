/** Parses "1.2-2": at least one integer digit, and exactly two decimals. */
export function digitsOf(digitsInfo: string) {
  const [, whole, least, most] = /^(\d+)?\.(?:(\d+)(?:-(\d+))?)?$/.exec(digitsInfo) ?? [];
  const minimumFractionDigits = Number(least ?? 0);
  return {
    minimumIntegerDigits: Math.max(Number(whole ?? 1), 1),
    minimumFractionDigits,
    maximumFractionDigits: Number(most ?? Math.max(minimumFractionDigits, 3)),
  };
}

/**
 * Parses a number as the user writes it. Returns null for an empty text, and NaN if it isn't a number. The decimal
 * separator on a phone's keypad may differ from that of the app's language: it is accepted, too, unless it separates
 * thousands.
 */
export function parseNumber(text: string, locale: string): number | null {
  const bare = text.replace(/[\s%\p{Sc}]/gu, '').replace('−', '-');
  if (!bare) return null;
  const decimal = (1.5).toLocaleString(locale).includes(',') ? ',' : '.';
  const other = decimal === ',' ? '.' : ',';
  const isGrouped = new RegExp(`^-?[1-9]\\d{0,2}(\\${other}\\d{3})+(\\${decimal}\\d*)?$`).test(bare);
  const plain = (isGrouped ? bare.replaceAll(other, '') : bare).replace(',', '.');
  return /^-?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : NaN;
}

/** 2 for 1.25, and 0 for 1.0. */
export function decimalsOf(number: number): number {
  const [digits, exponent] = number.toExponential().split('e');
  return Math.max((digits.split('.')[1]?.length ?? 0) - Number(exponent), 0);
}
