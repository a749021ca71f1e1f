import type { Page } from '@tovira/core/state/paged';
import type { PtaPage, PtaPageAnswer } from './pta-api';

/** Completes the answer to a request with `index` and `max`. If the server doesn't say otherwise, a full page has a next one. */
export const ptaPageFrom =
  (index: number, max: number) =>
  <T, Answer extends PtaPageAnswer<T>>(answer: Answer & PtaPageAnswer<T>): Answer & PtaPage<T> => {
    const entities = answer.entities ?? [];
    return { ...answer, entities, index, hasMore: answer.hasMore ?? entities.length >= max };
  };

/** For `withPage`: the next page is requested by the position of its first entry. */
export const toPage = <T>({ entities, index, hasMore }: PtaPage<T>): Page<T> => ({
  rows: entities,
  next: hasMore ? index + entities.length : null,
  isFirst: index === 0,
});
