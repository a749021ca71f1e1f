export type ByteUnit = 'gb' | 'mb' | 'kb' | 'byte' | 'bit';

const DIVISORS: [ByteUnit, number][] = [
  ['gb', 1_000_000_000],
  ['mb', 1_000_000],
  ['kb', 1000],
  ['byte', 1],
  ['bit', 1 / 8],
];

/** A number of bytes in the largest unit that it fills. */
export function toByteUnit(count: number): { value: number; unit: ByteUnit } {
  const [unit, divisor] = DIVISORS.find(([, size]) => size <= count) ?? DIVISORS[DIVISORS.length - 1];
  return { value: count / divisor, unit };
}
