/** One page of a list, as the server sends it. It needn't say whether there are more. */
export interface ItemPageAnswer<Item> {
  items?: Item[] | null;
  hasMore?: boolean | null;
}

/** The same as the clients return it. */
export interface ItemPage<Item> {
  items: Item[];
  hasMore: boolean;
}

/** Completes the answer to a request for `pageSize` items. If the server doesn't say otherwise, a full page has a next one. */
export function itemPageFrom<Item>(answer: ItemPageAnswer<Item> | null, pageSize: number): ItemPage<Item> {
  const items = answer?.items ?? [];
  return { items, hasMore: answer?.hasMore ?? items.length >= pageSize };
}
