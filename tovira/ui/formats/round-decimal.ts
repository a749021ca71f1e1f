/**
 * Rounds the decimal text, with halves away from zero, as people do on paper. 1.005 becomes 1.01, which `Math.round`
 * and `toFixed` get wrong. Use this for money and hours.
 */
export function roundDecimal(value: number, decimals = 2): number {
  if (!Number.isFinite(value)) return value;
  // Fifteen digits remove floating-point errors: 1.1 * 1.15 is 1.2649999999999999.
  const magnitude = Number(Math.abs(value).toPrecision(15));
  const rounded = movePoint(Math.round(movePoint(magnitude, decimals)), -decimals);
  return rounded === 0 ? 0 : Math.sign(value) * rounded;
}

export function movePoint(value: number, places: number): number {
  const [digits, exponent] = value.toExponential().split('e');
  return Number(`${digits}e${Number(exponent) + places}`);
}

/** Digits of Angular's number formats: integer digits, then the least and the most fraction digits. @public */
export enum DecimalDigitsFormat {
  EXACTLY_TWO_DECIMAL_DIGITS = '1.2-2',
  EXACTLY_FOUR_DECIMAL_DIGITS = '1.4-4',
}
