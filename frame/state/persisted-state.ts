import {
  Injectable,
  inject,
  makeEnvironmentProviders,
  provideEnvironmentInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { AuthActions, persistedStatePaths } from '@frame/contracts';
import { Store, createAction, props, type Action, type ActionReducer } from '@ngrx/store';

/** Values of the store by their dotted paths. */
export type StateRecord = Record<string, unknown>;

interface PersistedPaths {
  /** Store paths ("feature.field") with values of the session. In a browser, each tab has its own. */
  persist?: readonly string[];
  /** The same for values that must be encrypted. */
  persistSecurely?: readonly string[];
  /**
   * Store paths with values of the device, which all tabs of a browser share. Not stored inside the shell. A path that
   * is also in `persist` belongs to the tab, and a new tab starts with the value that was stored last.
   */
  persistForAllTabs?: readonly string[];
  /** The shell's user-data keys for values that the shell stores anyway. Inside the shell, they are only read. */
  keptByLumeno?: Readonly<Record<string, string>>;
}

/** The stored values have been read and are in the store. */
export const AppStateRestored = createAction('[App] State Restored');
/** A feature that is loaded later has registered paths to store. */
const PersistedPathsAdded = createAction('[App] Persisted Paths Added', props<{ paths: string[] }>());

export interface PersistedPath {
  keys: string[];
  /** Its value belongs to the session. */
  isOfSession: boolean;
  isForAllTabs: boolean;
  isSecure: boolean;
  lumenoKey?: string;
}

/** Which paths of the store are stored on the device, and their values at the app's start. */
@Injectable({ providedIn: 'root' })
export class PersistedState {
  readonly paths = new Map<string, PersistedPath>();
  /** What the storage has for each path, as far as this app knows. */
  readonly saved = new Map<string, unknown>();
  /** The stored values of the session. */
  private ofSession: StateRecord = {};
  /** The stored values that all tabs share. */
  private forAllTabs: StateRecord = {};
  /** Whether the stored values are of a session that has ended. */
  hasForgotten = false;

  constructor() {
    for (const list of inject(persistedStatePaths, { optional: true }) ?? []) this.register({ persist: list });
  }

  /** Returns the paths that are new. */
  register({
    persist = [],
    persistSecurely = [],
    persistForAllTabs = [],
    keptByLumeno = {},
  }: PersistedPaths): string[] {
    const ofSession = [...persist, ...persistSecurely];
    const added = [...new Set([...ofSession, ...persistForAllTabs])].filter(path => !this.paths.has(path));
    for (const path of added) {
      this.paths.set(path, {
        keys: path.split('.'),
        isOfSession: ofSession.includes(path),
        isForAllTabs: persistForAllTabs.includes(path),
        isSecure: persistSecurely.includes(path),
        lumenoKey: keptByLumeno[path],
      });
    }
    return added;
  }

  /** Takes the stored values. Dispatch `AppStateRestored` to put them into the store. */
  restore(ofSession: StateRecord, forAllTabs: StateRecord = {}): void {
    this.ofSession = ofSession;
    this.forAllTabs = forAllTabs;
    for (const [path, { isOfSession }] of this.paths) {
      if (!this.storedValue(path)) continue;
      // A value that a new tab has from the others isn't its own until it is stored for the tab, too.
      if (isOfSession && !(path in ofSession)) this.saved.set(path, undefined);
      else this.saved.delete(path);
    }
  }

  /** The stored value of a path, if there is one. */
  storedValue(path: string): { value: unknown } | null {
    const { isOfSession = false, isForAllTabs = false } = this.paths.get(path) ?? {};
    if (isOfSession && path in this.ofSession) return { value: this.ofSession[path] };
    return isForAllTabs && path in this.forAllTabs ? { value: this.forAllTabs[path] } : null;
  }

  /** Drops the values of the session that no feature has asked for yet: they belong to the user who signs out. */
  forget(): void {
    this.ofSession = {};
    this.hasForgotten = true;
  }

  /** Notes what each path starts with, so that only changes are saved. */
  noteFirstValues(state: object): void {
    for (const [path, { keys }] of this.paths) {
      if (!this.saved.has(path) && hasPlaceFor(state, keys)) this.saved.set(path, valueAt(state, keys));
    }
  }
}

/**
 * Puts stored values into the store: when they have been read, when a path is registered, and in the step that adds a
 * feature, so that the feature is never seen without them.
 */
export const persistedStateMetaReducer =
  (persisted: PersistedState) =>
  <S>(reducer: ActionReducer<S>): ActionReducer<S> =>
  (state: S | undefined, action: Action) => {
    const next = reducer(state, action);
    // Features that a sign-out empties look like new ones.
    if (action.type === AuthActions.Logout.type) return next;
    const named = isPathsAdded(action) ? action.paths : [];
    const isDue = (path: string, keys: string[]) =>
      action.type === AppStateRestored.type || named.includes(path) || !hasPlaceFor(state, keys);
    return [...persisted.paths].reduce((filled, [path, { keys }]) => {
      const stored = hasPlaceFor(next, keys) && isDue(path, keys) ? persisted.storedValue(path) : null;
      return stored ? withValue(filled, keys, stored.value) : filled;
    }, next);
  };

const isPathsAdded = (action: Action): action is ReturnType<typeof PersistedPathsAdded> =>
  action.type === PersistedPathsAdded.type;

/** For the providers of a page or an app: stores the values of these paths, and restores them at the next start. */
export function persist(paths: PersistedPaths): EnvironmentProviders {
  return makeEnvironmentProviders([provideEnvironmentInitializer(() => keepPaths(paths))]);
}

/** The same for code that runs in an injection context. */
export function keepPaths(paths: PersistedPaths): void {
  const added = inject(PersistedState).register(paths);
  inject(Store).dispatch(PersistedPathsAdded({ paths: added }));
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

export function valueAt(state: unknown, keys: readonly string[]): unknown {
  return keys.reduce<unknown>((value, key) => (isRecord(value) ? value[key] : undefined), state);
}

const hasPlaceFor = (state: unknown, keys: readonly string[]) => isRecord(valueAt(state, keys.slice(0, -1)));

function withValue<S>(state: S, [key, ...rest]: readonly string[], value: unknown): S {
  const record = state as Record<string, unknown>;
  return { ...record, [key!]: rest.length ? withValue(record[key!], rest, value) : value } as S;
}
