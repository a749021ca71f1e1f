/** One page of a list, as the server sends it. It needn't say whether there are more. */
export interface ItemPageAnswer<Item> {
  items?: Item[] | null;
  hasMore?: boolean;
}

/** The same as the clients return it. */
export interface ItemPage<Item> {
  items: Item[];
  hasMore: boolean;
}

/** Completes the answer to a request for `pageSize` items. If the server doesn't say otherwise, a full page has a next one. */
export function itemPageFrom<Item>({ items, hasMore }: ItemPageAnswer<Item>, pageSize: number): ItemPage<Item> {
  return { items: items ?? [], hasMore: hasMore ?? (items?.length ?? 0) >= pageSize };
}
