/** Data from a server, with the state of its request. The previous value stays while the next one loads. */
export interface Loadable<T> {
  value: T;
  loading: boolean;
  loaded: boolean;
  error: unknown;
}

export const notLoaded = <T>(value: T): Loadable<T> => ({ value, loading: false, loaded: false, error: null });
export const loading = <State extends Loadable<unknown>>(state: State): State => ({
  ...state,
  loading: true,
  error: null,
});
export const loaded = <T>(value: T): Loadable<T> => ({ value, loading: false, loaded: true, error: null });
/**
 * The old value stays, and counts as loaded. With an `error`, it is outdated: see `keepCurrent`. If it is gone, or the user
 * may no longer see it, it doesn't count as loaded.
 */
export const failed = <State extends Loadable<unknown>>(state: State, error: unknown): State => ({
  ...state,
  loading: false,
  loaded: state.loaded && !isGone(error),
  error,
});

/** Whether the server says that there is no such record, or not for this user. */
export const isGone = (error: unknown): boolean =>
  [403, 404, 410].includes((error as { status?: number } | null)?.status ?? 0);

/** Whether the value is up to date. Disable buttons that pass it on until then: it loads again by itself. */
export const isCurrent = ({ loading, error }: Pick<Loadable<unknown>, 'loading' | 'error'>): boolean =>
  !loading && !error;

/** True until there is either a value or an error to show. */
export const isAwaited = ({ loaded, error }: Loadable<unknown>): boolean => !loaded && !error;
