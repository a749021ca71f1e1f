/** What the app and the gateway agree on for news and information. Plain data, shared with the server. */
export const NewsPath = {
  /** GET returns a list of `NewsInfoItem`. */
  latest: '/api/v1/news/latest',
  /** GET with `itemsPerBox` returns a list of `ContentBoxAnswer`. */
  summary: '/api/v1/news/summary',
  /** GET with `page` (from 1) and `limit` returns a `ContentBoxAnswer`. */
  contentBox: '/api/v1/news/content-boxes/:contentBoxId',
  item: '/api/v1/news/items/:contentId',
  thumbnail: '/api/v1/news/items/:contentId/thumbnail',
  /** Files come with their name in the header "Content-Disposition". */
  attachment: '/api/v1/news/items/:contentId/attachment',
  /** Also the address by which pictures and links in an item's text name their files. */
  embeddedFile: '/api/v1/news/items/:contentId/files/:fileId',
} as const;

export enum NewsInfoDataType {
  FILE = 'FILE',
  TEXT = 'TEXT',
}

export interface NewsInfoItem {
  contentId: number;
  title: string;
  /** HTML. */
  text?: string;
  thumbnailUrl?: string;
  dataType: NewsInfoDataType;
}

export interface ContentBoxAnswer {
  contentBox: { id: string; title?: string };
  items?: NewsInfoItem[];
  hasMore?: boolean;
}

export type ContentBoxPage = Required<ContentBoxAnswer>;
