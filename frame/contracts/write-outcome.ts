import type { Action } from '@ngrx/store';
import { ShowToast, ShowToastLocalized } from './toast.actions';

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

const isToast = (action: Action): action is ReturnType<typeof ShowToast | typeof ShowToastLocalized> =>
  action.type === ShowToast.type || action.type === ShowToastLocalized.type;

/** By write: returns the header of the toast about it. */
const toastHeaders = new WeakMap<Action, () => string | undefined>();

/**
 * For whoever sends a write. Once an effect shows a toast about it, `headerOf` returns what the write was about if the user
 * has left the place where they made it, and otherwise undefined. A form knows that better than the effect that sends it.
 */
export function onToastAbout(write: Action, headerOf: () => string | undefined): void {
  if (!toastHeaders.has(write)) toastHeaders.set(write, headerOf);
}

/**
 * Makes a toast the one about this write, which gives it a header if it has none. Other actions stay as they are.
 * `injectWriteQueue` does this for what an effect emits for a write.
 */
export function toastAbout<Shown extends Action>(write: Action, action: Shown): Shown {
  if (!isToast(action)) return action;
  const header = toastHeaders.get(write)?.();
  return { ...action, payload: { ...action.payload, header: action.payload.header || header } };
}
