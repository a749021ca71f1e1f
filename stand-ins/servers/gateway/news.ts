/*
 * Answers a content search with the id, type and title of each news item whose title and text
 * together contain all words of the query, in whatever order and also inside longer words.
 */
import { CONTENT_SEARCH_PATH } from '@frame/contracts/search-api';
import { NEWS } from '@stand-ins/records/news';
import type { MakeGatewayArea } from './area';
import { foldText } from './text';

export const newsArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get<{ Querystring: { query?: string } }>(CONTENT_SEARCH_PATH, ({ query: { query = '' } }) => {
      const words = foldText(query).split(/\s+/).filter(Boolean);
      // `every` is true for an empty list, so without the length check a blank query would find
      // all news.
      const holds = (text: string) => words.length > 0 && words.every(word => foldText(text).includes(word));
      return NEWS.filter(({ title, text }) => holds(`${title} ${text}`)).map(({ id, type, title }) => ({
        id,
        type,
        title,
      }));
    });
  },
});
