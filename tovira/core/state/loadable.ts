/** What a server is asked for, and how the asking stands. The last answer stays while the next one loads. */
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

/** True while there is neither an answer nor a failure to show. */
export const isAwaited = ({ loaded, error }: Loadable<unknown>): boolean => !loaded && !error;
