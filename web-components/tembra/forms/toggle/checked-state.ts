export type CheckedState = boolean | 'mixed';

/** The bare attribute, and any text but "false" and "mixed", means checked. */
export function readState(value: unknown): CheckedState {
  if (value === 'mixed') return 'mixed';
  return value != null && value !== false && value !== 'false';
}

/** What stands for several: all checked, none, or some. Where there are none, nothing is unchecked. */
export function combineStates(states: readonly CheckedState[]): CheckedState {
  if (states.every(state => state === true)) return true;
  return states.some(Boolean) && 'mixed';
}

export function combineOptions(options: readonly { checked?: boolean }[]): CheckedState {
  return combineStates(options.map(({ checked }) => !!checked));
}
