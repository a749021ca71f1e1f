import type { GatewayClient, GatewayPath, QueryValues } from '@frame/http';
import type { Page } from '@tovira/core/state/paged';
import { map, type Observable } from 'rxjs';
import type { PtaPage, PtaPageAnswer } from './pta-api';

/**
 * Requests `max` rows of a list, from the position `index` on. Without a response body, the list is empty. If the server
 * doesn't say otherwise, a full page has a next one. `More` is what the response has beside the rows.
 */
export function getPtaPage<Row, More = object>(
  gateway: GatewayClient,
  path: GatewayPath,
  query: QueryValues & { index: number; max: number },
): Observable<Partial<More> & PtaPage<Row>> {
  const { index, max } = query;
  return gateway.get<(Partial<More> & PtaPageAnswer<Row>) | null>(path, { query, mayBeEmpty: true }).pipe(
    map(answer => {
      const entities = (answer?.entities ?? []).filter(row => row !== null);
      return { ...answer!, entities, index, hasMore: answer?.hasMore ?? entities.length >= max };
    }),
  );
}

/** For `withPage`: the next page is requested by the position of its first entry. */
export const toPage = <T>({ entities, index, hasMore }: PtaPage<T>): Page<T> => ({
  rows: entities,
  next: hasMore ? index + entities.length : null,
  isFirst: index === 0,
});
