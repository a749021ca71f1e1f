import { loaded, loading, notLoaded, type Loadable } from '../../store/loadable';
import type { PtaPage } from '../pta-api';

/** The pages of a list that have come so far. */
export interface Paged<T> extends Loadable<T[]> {
  hasMore: boolean;
  /** What the rows were asked for with. */
  query?: object;
}

export const noPages = <T>(): Paged<T> => ({ ...notLoaded<T[]>([]), hasMore: false });

/** The rows stay while the same list is refreshed; those of another week or filter go at once. */
export function reloading<T>(state: Paged<T>, query: object): Paged<T> {
  const kept = JSON.stringify(state.query) === JSON.stringify(query) ? state : noPages<T>();
  return { ...kept, ...loading(kept), query };
}

export const withPage = <T>(state: Paged<T>, { entities, index, hasMore }: Omit<PtaPage<T>, 'total'>): Paged<T> => ({
  ...state,
  ...loaded([...state.value.slice(0, index), ...entities]),
  hasMore,
});
