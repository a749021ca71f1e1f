/**
 * What the global search asks the mobile gateway.
 * Plain data, shared with the server that answers it: no framework imports in this file.
 */

/** GET with `query` answers a list of `ContentHit`. */
export const CONTENT_SEARCH_PATH = '/api/v1/news/search';

export interface ContentHit {
  id: string;
  type: 'CONTENTBOX' | 'ITEM';
  title: string;
}
