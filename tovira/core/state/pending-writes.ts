import type { Action } from '@ngrx/store';

/** Adds a write to those that have no outcome yet, for a slice that tells whether something is being saved. */
export const withWrite = <Write extends Action>(pending: readonly Write[], write: Write): readonly Write[] => [
  ...pending,
  write,
];

/** Removes a write. Call this for each outcome. */
export const withoutWrite = <Write extends Action>(pending: readonly Write[], write: Action): readonly Write[] =>
  pending.filter(one => one !== write);
