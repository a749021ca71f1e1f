/*
 * Holds the inbox's state as six slices, each with its own reducer: the to-do count, the lists
 * together with pending changes, three slices of details, and the comments of failed decisions. A
 * load action marks an entry as loading, and the success or fail action that answers it settles
 * the same entry. Entries are filed by status, by `pendingKey` or by self link, so the answer for
 * one item leaves the others as they are. The reducers copy what they change, because selectors
 * notice a change by a new reference.
 */
import { createReducer, on, type ActionReducerMap } from '@ngrx/store';
import { extractIds } from '@tovira/core/people/employee-id';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { failed, loaded, loading, notLoaded, type Loadable } from '@tovira/core/state/loadable';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { InboxAction, InboxItem, InboxItemDetails, InboxStatus } from './inbox-api';
import * as Inbox from './inbox.actions';

export interface PendingItems extends Loadable<InboxItem[]> {
  /**
   * Kept beside the rows because the key holds only the `eeid` and the job code, from which the
   * `employeeId` that was asked for can't be rebuilt.
   */
  query: Inbox.PendingItemsQuery;
}

export interface LoadState {
  loading: boolean;
  error: unknown;
}

type ByHref<T> = Record<string, T | undefined>;

interface Entities {
  /**
   * Self links in the order in which the items first arrived; a link stays in its place when its
   * item is loaded again.
   */
  ids: string[];
  entities: ByHref<InboxItemDetails>;
}

export interface InboxState {
  count: LoadState & { todoCount: number | null };
  summaries: {
    lists: ByKey<Paged<InboxItem>>;
    pending: ByKey<PendingItems>;
  };
  details: ByHref<LoadState & { item?: InboxItemDetails }>;
  communityBroadcastDetails: Entities & { loading: ByHref<boolean>; errors: ByHref<unknown> };
  unifiedInboxDetails: Entities & { byId: ByHref<LoadState> };
  /** What the user wrote to a decision that has failed, for the next try. */
  unsentComments: Record<string, string | undefined>;
}

export const selfHrefOf = (item: InboxItem): string => item._links.self.href;

/** Pending changes belong to the person, whichever of their companies the id names. */
export const pendingKey = ({ employeeId, jobCode = '' }: Inbox.PendingItemsQuery) =>
  `${extractIds(employeeId).eeid}/${jobCode}`;

/**
 * Starting a load and failing both keep the last number, so a count of 5 still reads 5 during a
 * reload. Only a success replaces it, and it also clears the error.
 */
const count = createReducer<InboxState['count']>(
  { loading: false, error: null, todoCount: null },
  on(Inbox.LoadInboxTodoCount, state => ({ ...state, loading: true, error: null })),
  on(Inbox.LoadTodoCountSuccess, (_, { payload }) => ({ loading: false, error: null, todoCount: payload })),
  on(Inbox.LoadTodoCountFail, (state, { payload }) => ({ ...state, loading: false, error: payload })),
);

type Summaries = InboxState['summaries'];

const withList = (
  state: Summaries,
  status: InboxStatus,
  change: (list: Paged<InboxItem>) => Paged<InboxItem>,
): Summaries => ({ ...state, lists: withEntry(state.lists, status, noPages(), change) });

/**
 * The start value carries the query, so an entry has one from its first load on. A success builds
 * its entry anew with `loaded`, which knows nothing of queries, and therefore has to add the query
 * again.
 */
const withPending = (
  state: Summaries,
  { employeeId, jobCode }: Inbox.PendingItemsQuery,
  change: (items: PendingItems) => PendingItems,
): Summaries => {
  const query = { employeeId, jobCode };
  return { ...state, pending: withEntry(state.pending, pendingKey(query), { ...notLoaded([]), query }, change) };
};

const summaries = createReducer<Summaries>(
  { lists: {}, pending: {} },
  on(Inbox.LoadInboxItems, (state, { payload }) => withList(state, payload.status, loading)),
  on(Inbox.LoadInboxItemsSuccess, (state, { payload: { status, page, items, hasMore } }) =>
    withList(state, status, list =>
      withPage(list, { rows: items, next: hasMore ? page + 1 : null, isFirst: page === 1 }, selfHrefOf),
    ),
  ),
  on(Inbox.LoadInboxItemsFail, (state, { payload: { status, page, error } }) =>
    // Further pages would not fit an outdated first one.
    withList(state, status, list => ({ ...failed(list, error), next: page === 1 ? null : list.next })),
  ),
  on(Inbox.LoadPendingInboxItemsById, (state, { payload }) => withPending(state, payload, loading)),
  on(Inbox.LoadPendingInboxItemsSuccess, (state, { payload: { items, ...query } }) =>
    withPending(state, query, () => ({ ...loaded(items), query })),
  ),
  on(Inbox.LoadPendingInboxItemsFail, (state, { payload: { error, ...query } }) =>
    withPending(state, query, pending => failed(pending, error)),
  ),
);

/**
 * The code is part of the key so that the texts for approving and for denying the same item are
 * kept apart. A second failure of the same action overwrites the first text.
 */
export const unsentKey = (item: InboxItem, { code }: InboxAction) => `${selfHrefOf(item)} ${code}`;

/**
 * A success drops the item's texts for every action, not just the one that went through. The space
 * that ends the prefix matters: without it, a success for `/items/1` would also remove the key
 * `/items/12 DENY`.
 */
const unsentComments = createReducer<InboxState['unsentComments']>(
  {},
  on(Inbox.InboxActionFailed, (state, { payload: { item, action, comments } }) => ({
    ...state,
    [unsentKey(item, action)]: comments,
  })),
  on(Inbox.InboxActionSucceeded, (state, { payload: { item } }) =>
    Object.fromEntries(Object.entries(state).filter(([key]) => !key.startsWith(`${selfHrefOf(item)} `))),
  ),
);

/** The three slices of details follow the same actions; each says how it files a load's state and its item. */
function detailsReducer<State>(
  ownKind: Inbox.InboxDetailsKind,
  initial: State,
  file: (state: State, selfHref: string, load: LoadState, item?: InboxItemDetails) => State,
) {
  return createReducer(
    initial,
    on(
      Inbox.LoadInboxItemDetails,
      Inbox.LoadInboxItemDetailsSuccess,
      Inbox.LoadInboxItemDetailsFail,
      (state: State, { type, payload }) => {
        // Each details reducer sees the loads of all three kinds. Without this check, an item
        // would be filed in every slice. Returning the same state also keeps selectors from
        // running again.
        if (payload.kind !== ownKind) return state;
        // Start gives loading true and error null, success gives false and null, and fail gives
        // false and the payload's error. A new attempt thus clears the error of the last one.
        const load = {
          loading: type === Inbox.LoadInboxItemDetails.type,
          error: 'error' in payload ? payload.error : null,
        };
        return file(state, payload.selfHref, load, 'item' in payload ? payload.item : undefined);
      },
    ) as never,
  );
}

function upsert({ ids, entities }: Entities, selfHref: string, item?: InboxItemDetails): Entities {
  // Start and fail bring no item, so an item loaded earlier stays available during a reload and
  // after a failed one.
  if (!item) return { ids, entities };
  return { ids: ids.includes(selfHref) ? ids : [...ids, selfHref], entities: { ...entities, [selfHref]: item } };
}

/**
 * In `details`, the default for `item` does what `upsert` does for the other two: when a load
 * brings none, the entry keeps the item it had.
 */
export const inboxReducers: ActionReducerMap<InboxState> = {
  count,
  summaries,
  unsentComments,
  details: detailsReducer<InboxState['details']>('details', {}, (state, href, load, item = state[href]?.item) => ({
    ...state,
    [href]: { ...load, item },
  })),
  communityBroadcastDetails: detailsReducer<InboxState['communityBroadcastDetails']>(
    'communityBroadcastDetails',
    { ids: [], entities: {}, loading: {}, errors: {} },
    (state, href, { loading, error }, item) => ({
      ...upsert(state, href, item),
      loading: { ...state.loading, [href]: loading },
      errors: { ...state.errors, [href]: error },
    }),
  ),
  unifiedInboxDetails: detailsReducer<InboxState['unifiedInboxDetails']>(
    'unifiedInboxDetails',
    { ids: [], entities: {}, byId: {} },
    (state, href, load, item) => ({ ...upsert(state, href, item), byId: { ...state.byId, [href]: load } }),
  ),
};
