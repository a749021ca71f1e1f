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

/** By write: returns the header for toasts about it. */
const toastHeaders = new WeakMap<Action, () => string | undefined>();

/**
 * Calls `headerOf` whenever an effect shows a toast about this write. It returns the toast's header: what was changed if the
 * user has gone elsewhere since, or undefined if they still see it. Only the first registration counts, so a form that
 * registers before it dispatches the write has precedence over the write queue.
 */
export function onToastAbout(write: Action, headerOf: () => string | undefined): void {
  if (!toastHeaders.has(write)) toastHeaders.set(write, headerOf);
}

/**
 * Adds the header from `onToastAbout` to a toast that has none. Returns other actions unchanged. The write queue calls this
 * for every action that an effect emits for a write; call it yourself for a toast that another effect shows.
 */
export function toastAbout<Shown extends Action>(write: Action, action: Shown): Shown {
  if (!isToast(action)) return action;
  const header = toastHeaders.get(write)?.();
  return { ...action, payload: { ...action.payload, header: action.payload.header || header } };
}
