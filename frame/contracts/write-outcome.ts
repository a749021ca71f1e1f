import type { Action } from '@ngrx/store';

/** What an outcome says about its write: the very action that was dispatched, and why it failed. */
interface Answer {
  write: Action;
  error?: unknown;
}

/** The success or failure action of a write. It names the write in its payload, or beside its type. */
type Outcome<About extends Answer> = Action & ({ payload: About } | About);

/** An action creator for outcomes: `createAction` makes one if `write: Action` is among the props. */
export interface OutcomeCreator<About extends Answer = Answer> {
  (...props: never[]): Outcome<About>;
  readonly type: string;
}

/** For duplicates that aren't sent: the write whose outcome is theirs, too. */
const sentInstead = new WeakMap<Action, Action>();

/** What an action says about the write that it answers, if it is an outcome. */
export function answerIn(action: Action & Partial<Answer> & { payload?: Partial<Answer> | null }): Partial<Answer> {
  return action.payload ?? action;
}

/** Whether an action is the outcome of this very write, and not of another one of the same type. */
export const isOutcomeOf = (write: Action, action: Action): boolean =>
  answerIn(action).write === (sentInstead.get(write) ?? write);

/** Makes the outcome of the first write that of its duplicate, too. */
export const shareOutcome = (first: Action, duplicate: Action): unknown => sentInstead.set(duplicate, first);
