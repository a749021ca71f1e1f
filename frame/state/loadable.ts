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
export const failed = <State extends Loadable<unknown>>(state: State, error: unknown): State => ({
  ...state,
  loading: false,
  error,
});

/** True until there is either a value or an error to show. */
export const isAwaited = ({ loaded, error }: Loadable<unknown>): boolean => !loaded && !error;

/** The error to show. After a failed reload there is none, because the old value is still there. */
export const shownError = ({ loaded, error }: Loadable<unknown>): unknown => (loaded ? null : error);
