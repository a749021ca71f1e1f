import type { Page } from '@tovira/core/state/paged';
import type { PtaPage } from './pta-api';

/** For `withPage`: the next page is requested by the position of its first entry. */
export const toPage = <T>({ entities, index, hasMore }: PtaPage<T>): Page<T> => ({
  rows: entities,
  next: hasMore ? index + entities.length : null,
  isFirst: index === 0,
});
