import type { Action } from '@ngrx/store';
import { contentsOf } from '../http/contents-of';

/**
 * Adds a write to those that have no outcome yet, for a slice that tells whether something is being saved. Doesn't add a
 * duplicate: `injectWriteQueue` doesn't send it, so it would stay in the list.
 */
export function withWrite<Write extends Action>(pending: readonly Write[], write: Write): readonly Write[] {
  return pending.some(one => contentsOf(one) === contentsOf(write)) ? pending : [...pending, write];
}

/** Removes a write. Call this for each outcome. */
export const withoutWrite = <Write extends Action>(pending: readonly Write[], write: Action): readonly Write[] =>
  pending.filter(one => one !== write);
