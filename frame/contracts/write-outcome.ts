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

/** What an action says about the write that it answers, if it is an outcome. */
export function answerIn(action: Action & Partial<Answer> & { payload?: Partial<Answer> | null }): Partial<Answer> {
  return action.payload ?? action;
}

/** Whether an action is the outcome of this very write, and not of another one of the same type. */
export const isOutcomeOf = (write: Action, action: Action): boolean => answerIn(action).write === write;

const isToast = (action: Action): action is ReturnType<typeof ShowToast | typeof ShowToastLocalized> =>
  action.type === ShowToast.type || action.type === ShowToastLocalized.type;

interface TitledWrite extends Action {
  /**
   * Returns the header for a toast about this write: what was changed if the user has gone elsewhere since, or undefined if
   * they still see it.
   */
  headerOf?: () => string | undefined;
}

/**
 * Adds the write's header to a toast that has none. Returns other actions unchanged. The write queue calls this for every
 * action that an effect emits for a write; call it yourself for a toast that another effect shows.
 */
export function toastAbout<Shown extends Action>(write: TitledWrite, action: Shown): Shown {
  if (!isToast(action)) return action;
  const header = write.headerOf?.();
  return { ...action, payload: { ...action.payload, header: action.payload.header || header } };
}
