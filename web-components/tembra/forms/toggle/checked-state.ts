export type CheckedState = boolean | 'mixed';

/** The bare attribute, and any text but "false" and "mixed", means checked. */
export function readState(value: unknown): CheckedState {
  if (value === 'mixed') return 'mixed';
  return value != null && value !== false && value !== 'false';
}

/** What stands for a list: all checked, none, or some. An empty list has nothing that is unchecked. */
export function combineStates(options: readonly { checked?: boolean }[]): CheckedState {
  const count = options.filter(({ checked }) => checked).length;
  if (count === options.length) return true;
  return count > 0 && 'mixed';
}
