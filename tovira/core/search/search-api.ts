/**
 * The mobile gateway's endpoint for the global search. Plain data, shared with the stand-in server: no framework
 * imports in this file.
 */

/** GET with `query` returns a list of `ContentHit`. */
export const CONTENT_SEARCH_PATH = '/api/v1/news/search';

export interface ContentHit {
  id: string;
  type: 'CONTENTBOX' | 'ITEM';
  title: string;
}
