export type CheckedState = boolean | 'mixed';

/** The bare attribute, and any text but "false" and "mixed", means checked. */
export function readState(value: unknown): CheckedState {
  if (value === 'mixed') return 'mixed';
  return value != null && value !== false && value !== 'false';
}

/** The state of a box that represents several others: true, false or "mixed". An empty list counts as checked. */
export function combineStates(states: readonly CheckedState[]): CheckedState {
  if (states.every(state => state === true)) return true;
  return states.some(Boolean) && 'mixed';
}

export function combineOptions(options: readonly { checked?: boolean }[]): CheckedState {
  return combineStates(options.map(({ checked }) => !!checked));
}
