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
  /** Store paths ("feature.field") whose values are stored on the device. */
  persist?: readonly string[];
  /** The same for values that must be encrypted. */
  persistSecurely?: readonly string[];
  /** The shell's user-data keys for values that the shell stores anyway. Inside the shell, they are only read. */
  keptByLumeno?: Readonly<Record<string, string>>;
}

/** The stored values have been read and are in the store. */
export const AppStateRestored = createAction('[App] State Restored');
/** A feature that is loaded later has registered paths to store. */
const PersistedPathsAdded = createAction('[App] Persisted Paths Added', props<{ paths: string[] }>());

interface PersistedPath {
  keys: string[];
  isSecure: boolean;
  lumenoKey?: string;
}

/** Which paths of the store are stored on the device, and their values at the app's start. */
@Injectable({ providedIn: 'root' })
export class PersistedState {
  readonly paths = new Map<string, PersistedPath>();
  /** What the storage has for each path, as far as this app knows. */
  readonly saved = new Map<string, unknown>();
  stored: StateRecord = {};
  /** True after a sign-out, until the storage too has nothing but this app's own paths. */
  hasForgotten = false;

  constructor() {
    for (const list of inject(persistedStatePaths, { optional: true }) ?? []) this.register({ persist: list });
  }

  /** Returns the paths that are new. */
  register({ persist = [], persistSecurely = [], keptByLumeno = {} }: PersistedPaths): string[] {
    const added = [...persist, ...persistSecurely].filter(path => !this.paths.has(path));
    for (const path of added) {
      const isSecure = persistSecurely.includes(path);
      this.paths.set(path, { keys: path.split('.'), isSecure, lumenoKey: keptByLumeno[path] });
    }
    return added;
  }

  /** Takes the stored values. Dispatch `AppStateRestored` to put them into the store. */
  restore(stored: StateRecord): void {
    this.stored = stored;
    for (const path of Object.keys(stored)) this.saved.delete(path);
  }

  /** Drops the stored values that no feature has asked for yet: they belong to the user who signs out. */
  forget(): void {
    this.stored = {};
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
    return Object.entries(persisted.stored).reduce((filled, [path, value]) => {
      const keys = persisted.paths.get(path)?.keys;
      return keys && hasPlaceFor(next, keys) && isDue(path, keys) ? withValue(filled, keys, value) : filled;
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
