/**
 * Rounds half to even. 2.675 counts as a half, although its binary value is a little less.
 * No screen uses it yet: it is for figures that a server rounds in this way, too.
 */
export function roundHalfEven(value: number, decimals: number): number {
  const scale = 10 ** Math.max(decimals, 0);
  const scaled = value * scale;
  // Takes away what binary fractions add: 2.675 * 100 is 267.49999999999997.
  const magnitude = Number(Math.abs(scaled).toFixed(10));
  const whole = Math.floor(magnitude);
  const isTie = magnitude - whole === 0.5;
  const rounded = isTie ? whole + (whole % 2) : Math.round(magnitude);
  return rounded === 0 ? 0 : (Math.sign(scaled) * rounded) / scale;
}
