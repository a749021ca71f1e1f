import {
  Injectable,
  inject,
  makeEnvironmentProviders,
  provideEnvironmentInitializer,
  type EnvironmentProviders,
} from '@angular/core';
import { AuthActions, persistedStatePaths } from '@frame/contracts';
import { Store, createAction, type Action, type ActionReducer } from '@ngrx/store';

/** Values of the store by their dotted paths. */
export type StateRecord = Record<string, unknown>;

export interface PersistedPaths {
  /** Dotted store paths ("feature.field") that outlast the app. */
  persist?: readonly string[];
  /** The same for values that must not lie open on the device. */
  persistSecurely?: readonly string[];
  /** For paths whose value the shell keeps anyway: its user-data key. Inside the shell they are only read, and there. */
  keptByLumeno?: Readonly<Record<string, string>>;
}

/** The stored values have been read and stand in the store. */
export const AppStateRestored = createAction('[App] State Restored');
/** A feature that is loaded later has named the paths that outlast the app. */
export const PersistedPathsAdded = createAction('[App] Persisted Paths Added');

interface PersistedPath {
  keys: string[];
  isSecure: boolean;
  lumenoKey?: string;
}

/**
 * Which paths of the store outlast the app, and the stored values that still wait for their feature. The store's hook
 * below puts a value in place in the very step that adds the feature, so nobody sees the feature without it.
 */
@Injectable({ providedIn: 'root' })
export class PersistedState {
  readonly paths = new Map<string, PersistedPath>();
  /** What the storage holds of each path, as far as this app knows. */
  readonly saved = new Map<string, unknown>();
  private readonly unseen = new Set<string>();
  private stored: StateRecord = {};
  /** True after a sign-out until the storage, too, holds nothing but this app's own paths. */
  hasForgotten = false;

  constructor() {
    for (const list of inject(persistedStatePaths, { optional: true }) ?? []) this.register({ persist: list });
  }

  register({ persist = [], persistSecurely = [], keptByLumeno = {} }: PersistedPaths): void {
    const add = (path: string, isSecure: boolean) => {
      if (this.paths.has(path)) return;
      this.paths.set(path, { keys: path.split('.'), isSecure, lumenoKey: keptByLumeno[path] });
      this.unseen.add(path);
    };
    persist.forEach(path => add(path, false));
    persistSecurely.forEach(path => add(path, true));
  }

  /** Takes the stored values; the next action puts them in place. */
  restore(stored: StateRecord): void {
    this.stored = stored;
    for (const path of this.paths.keys()) if (path in stored) this.unseen.add(path);
  }

  /** Drops the stored values that no feature has asked for yet: they belong to the user who leaves. */
  forget(): void {
    this.stored = {};
    this.hasForgotten = true;
  }

  /** The state with the stored values that now have a place. */
  fill<S>(state: S): S {
    let filled = state;
    for (const path of this.unseen) {
      const { keys } = this.paths.get(path)!;
      if (!hasPlaceFor(filled, keys)) continue;
      this.unseen.delete(path);
      if (path in this.stored) filled = withValue(filled, keys, this.stored[path]);
      this.saved.set(path, valueAt(filled, keys));
    }
    return filled;
  }
}

/** Gives the features of the store their stored values, and forgets those of a user who signs out. */
export const persistedStateMetaReducer =
  (persisted: PersistedState) =>
  <S>(reducer: ActionReducer<S>): ActionReducer<S> =>
  (state: S | undefined, action: Action) => {
    if (action.type === AuthActions.Logout.type) persisted.forget();
    return persisted.fill(reducer(state, action));
  };

/** For the providers of a page or an app: names store paths whose values are kept and given back at the next start. */
export function persist(paths: PersistedPaths): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideEnvironmentInitializer(() => {
      inject(PersistedState).register(paths);
      inject(Store).dispatch(PersistedPathsAdded());
    }),
  ]);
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
