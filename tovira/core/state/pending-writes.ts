import type { Action } from '@ngrx/store';
import { contentsOf } from '../http/contents-of';

/**
 * For a slice that shows whether something is being saved: the writes without an outcome. Leaves out a duplicate that
 * `injectWriteQueue` doesn't send, because it gets no outcome of its own.
 */
export function withWrite<Write extends Action>(pending: readonly Write[], write: Write): readonly Write[] {
  return pending.some(one => contentsOf(one) === contentsOf(write)) ? pending : [...pending, write];
}

/** Call this for each outcome. */
export const withoutWrite = <Write extends Action>(pending: readonly Write[], write: Action): readonly Write[] =>
  pending.filter(one => one !== write);
