/*
 * Defines the `inbox` feature of the store and the selectors over it, and shares the key functions
 * that effects need to name the same entries. Lists, pending changes and details go through one
 * cycle: a load action marks the entry, then success or failure replaces it. A decision runs
 * beside that: submitting records it under the item's self link, and its answer clears the record
 * and keeps or discards the user's comments. The `with…` helpers each copy the state and change a
 * single entry.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { selectMyDefaultId } from '@tovira/core/people/employee-data.selectors';
import { MYSELF, extractIds, isSamePersonById } from '@tovira/core/people/employee-id';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import {
  INBOX_PAGE_SIZE,
  type InboxAction,
  type InboxItem,
  type InboxItemDetails,
  type InboxStatus,
} from './inbox-api';
import * as Inbox from './inbox.actions';

const INBOX_BADGE_LIMIT = 20;

interface PendingItems extends Loadable<InboxItem[]> {
  /**
   * `keepPendingFresh$` sends this query again after a change. The key alone wouldn't do, since it
   * has lost everything of the `employeeId` except the `eeid`.
   */
  query: Inbox.PendingItemsQuery;
}

type ItemDetails = Loadable<InboxItemDetails | undefined>;
/** By the item's self link. */
type Details = ByKey<ItemDetails>;

/**
 * The details slices are named exactly like the values of `InboxDetailsKind`, so that
 * `state[kind]` finds the right one. A new kind needs an entry in `initialState` too.
 */
interface InboxState extends Record<Inbox.InboxDetailsKind, Details> {
  count: Loadable<number | null>;
  /** One list for each `InboxStatus`. */
  summaries: ByKey<Paged<InboxItem>>;
  pending: ByKey<PendingItems>;
  /** The decision or comment that is being sent, by the item's self link. */
  submitting: ByKey<InboxAction>;
  /** The comments of decisions that failed to be sent, for the next try. */
  unsentComments: ByKey<string>;
}

const initialState: InboxState = {
  count: notLoaded(null),
  summaries: {},
  pending: {},
  details: {},
  communityBroadcastDetails: {},
  unifiedInboxDetails: {},
  submitting: {},
  unsentComments: {},
};
/**
 * One shared object, so that the selector returns the same reference each time for a link without
 * an entry.
 */
const NO_DETAILS: ItemDetails = notLoaded(undefined);

export const selfHrefOf = (item: InboxItem): string => item._links.self.href;

/** Loads the list with all rows that it has by now, so that users keep their place in it. */
export const loadAgain = (status: InboxStatus, list: Paged<InboxItem> | undefined) =>
  Inbox.LoadInboxItems({
    status,
    page: 1,
    through: Math.max(1, Math.ceil((list?.value.length ?? 0) / INBOX_PAGE_SIZE)),
  });

/** Pending changes belong to the person, whichever of their companies the id names. */
export const pendingKey = ({ employeeId, jobCode = '' }: Inbox.PendingItemsQuery) =>
  `${extractIds(employeeId).eeid}/${jobCode}`;

/**
 * `unsentComments` is cleared by the prefix of link and space, so the link has to come first and
 * the space has to stay. With them, a success for `/items/1` leaves the text under `/items/12
 * DENY` alone.
 */
export const unsentKey = (item: InboxItem, { code }: InboxAction) => `${selfHrefOf(item)} ${code}`;

const withList = (
  state: InboxState,
  status: InboxStatus,
  change: (list: Paged<InboxItem>) => Paged<InboxItem>,
): InboxState => ({ ...state, summaries: withEntry(state.summaries, status, noPages(), change) });

/**
 * Loading and failing work on the existing entry, whose query stays. A success replaces the entry
 * and takes over the query it answers, which may name the same person by another id.
 */
const withPending = (
  state: InboxState,
  { employeeId, jobCode }: Inbox.PendingItemsQuery,
  change: (items: PendingItems) => PendingItems,
): InboxState => {
  // Picks the two fields by name, so that nothing else from a payload ends up in the stored query.
  const query = { employeeId, jobCode };
  return { ...state, pending: withEntry(state.pending, pendingKey(query), { ...notLoaded([]), query }, change) };
};

/**
 * The entry is addressed by kind and link together, so a late answer settles its own item, even if
 * the user has opened another one since.
 */
const withDetails = (
  state: InboxState,
  { kind, selfHref }: Inbox.DetailsQuery,
  change: (details: ItemDetails) => ItemDetails,
): InboxState => ({ ...state, [kind]: withEntry(state[kind], selfHref, NO_DETAILS, change) });

/**
 * Called without an action, this marks the item as no longer being sent. The key then remains with
 * the value undefined, so readers must test the value and not whether the key exists. There is one
 * place for each item, so a second submission replaces the first.
 */
const withSubmitting = (state: InboxState, item: InboxItem, action?: InboxAction): InboxState => ({
  ...state,
  submitting: { ...state.submitting, [selfHrefOf(item)]: action },
});

/**
 * For a list, `through` falls back to `page`: loading pages 1 to 3 at once continues with page 4
 * if there is more, and loading page 2 alone continues with 3. If a further page fails, `next`
 * stays, so the same page can be asked for again. After a failed decision the comments are stored
 * by item and action, and any success for the item removes them all.
 */
export const inboxFeature = createFeature({
  name: 'inbox',
  reducer: createReducer(
    initialState,
    on(Inbox.LoadInboxTodoCount, state => ({ ...state, count: loading(state.count) })),
    on(Inbox.LoadTodoCountSuccess, (state, { payload }) => ({ ...state, count: loaded(payload) })),
    on(Inbox.LoadTodoCountFail, (state, { payload }) => ({ ...state, count: failed(state.count, payload) })),

    on(Inbox.LoadInboxItems, (state, { payload }) => withList(state, payload.status, loading)),
    on(Inbox.LoadInboxItemsSuccess, (state, { payload: { status, page, through = page, items, hasMore } }) =>
      withList(state, status, list =>
        withPage(list, { rows: items, next: hasMore ? through + 1 : null, isFirst: page === 1 }, selfHrefOf),
      ),
    ),
    on(Inbox.LoadInboxItemsFail, (state, { payload: { status, page, error } }) =>
      // Further pages wouldn't follow on from an outdated first one.
      withList(state, status, list => ({ ...failed(list, error), next: page === 1 ? null : list.next })),
    ),

    on(Inbox.LoadPendingInboxItemsById, (state, { payload }) => withPending(state, payload, loading)),
    on(Inbox.LoadPendingInboxItemsSuccess, (state, { payload: { items, ...query } }) =>
      withPending(state, query, () => ({ ...loaded(items), query })),
    ),
    on(Inbox.LoadPendingInboxItemsFail, (state, { payload: { error, ...query } }) =>
      withPending(state, query, pending => failed(pending, error)),
    ),

    on(Inbox.LoadInboxItemDetails, (state, { payload }) => withDetails(state, payload, loading)),
    on(Inbox.LoadInboxItemDetailsSuccess, (state, { payload }) =>
      withDetails(state, payload, () => loaded(payload.item)),
    ),
    on(Inbox.LoadInboxItemDetailsFail, (state, { payload }) =>
      withDetails(state, payload, details => failed(details, payload.error)),
    ),

    on(Inbox.SubmitInboxItemAction, (state, { payload: { item, action } }) => withSubmitting(state, item, action)),
    on(Inbox.InboxActionFailed, (state, { payload: { item, action, comments } }) => ({
      ...withSubmitting(state, item),
      unsentComments: { ...state.unsentComments, [unsentKey(item, action)]: comments },
    })),
    on(Inbox.InboxActionSucceeded, (state, { payload: { item } }) => ({
      ...withSubmitting(state, item),
      unsentComments: Object.fromEntries(
        Object.entries(state.unsentComments).filter(([key]) => !key.startsWith(`${selfHrefOf(item)} `)),
      ),
    })),
  ),
});

const { selectInboxState, selectCount, selectPending } = inboxFeature;

const getInboxTodoCount = createSelector(selectCount, ({ value }) => value);

/** For the tabs in a browser. Inside the shell, `shell/chrome/footer-bar.ts` counts for itself. */
export const InboxBadgeText = createSelector(getInboxTodoCount, count => {
  // Covers both a count that isn't known yet and a count of zero; neither shows a badge.
  if (!count) return null;
  // The limit itself is still shown exactly: 20 gives "20", and 21 gives "20+".
  return count > INBOX_BADGE_LIMIT ? `${INBOX_BADGE_LIMIT}+` : String(count);
});

/** The user's own changes may have been loaded by their id or by "myself", so this looks for both. */
export const getInboxPendingList = ({ employeeId, jobCode }: Inbox.PendingItemsQuery) =>
  createSelector(selectPending, selectMyDefaultId, (pending, myId): PendingItems | undefined => {
    // Until the user's own id is known, this is falsy and only the id from the query is looked up.
    // A query for `MYSELF` then still finds what was loaded under `MYSELF`.
    const isMine = myId && (employeeId === MYSELF || isSamePersonById(employeeId, myId));
    const ids = isMine ? [myId, MYSELF] : [employeeId];
    // If both entries exist, the one under the user's id wins, whatever its load state.
    return ids.map(id => pending[pendingKey({ employeeId: id, jobCode })]).find(Boolean);
  });

export const getInboxPendingWFItemsById = (query: Inbox.PendingItemsQuery) =>
  createSelector(getInboxPendingList(query), list => list?.value ?? []);

/**
 * Zero can also mean that nothing has been loaded. Callers that need the difference can check
 * whether `getInboxPendingList` gives undefined.
 */
export const getInboxPendingWFItemsCountById = (query: Inbox.PendingItemsQuery) =>
  createSelector(getInboxPendingWFItemsById(query), items => items.length);

export const getInboxItemDetails = ({ kind, selfHref }: Inbox.DetailsQuery) =>
  createSelector(selectInboxState, state => state[kind][selfHref] ?? NO_DETAILS);
