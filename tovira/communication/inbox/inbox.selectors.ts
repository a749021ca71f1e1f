/*
 * Reads the inbox's state for badges, pending changes and details, and hides how differently the
 * three kinds of details are stored. The selectors build on `getInboxState`, which falls back to
 * an empty state while the `inbox` slice isn't registered. Those that take a query or a link
 * create a new selector on each call, so callers should keep the result to profit from its memory.
 */
import { INIT, combineReducers, createSelector } from '@ngrx/store';
import { selectMyDefaultId } from '@tovira/core/people/employee-data.selectors';
import { MYSELF, isSamePersonById } from '@tovira/core/people/employee-id';
import type { InboxItemDetails } from './inbox-api';
import type { InboxDetailsKind, PendingItemsQuery } from './inbox.actions';
import { inboxReducers, pendingKey, type InboxState, type LoadState, type PendingItems } from './inbox.reducer';

const INBOX_BADGE_LIMIT = 20;

/**
 * Running the reducers on undefined state yields their initial values. It is done once, so that
 * the fallback keeps the same reference and selectors don't recompute.
 */
const NOTHING_LOADED = combineReducers(inboxReducers)(undefined, { type: INIT });

const getInboxState = (state: { inbox?: InboxState }): InboxState => state.inbox ?? NOTHING_LOADED;
const getInboxCount = createSelector(getInboxState, state => state.count);
const getInboxTodoCount = createSelector(getInboxCount, count => count.todoCount);

export const InboxBadgeText = createSelector(getInboxTodoCount, count => {
  if (!count) return null;
  return count > INBOX_BADGE_LIMIT ? `${INBOX_BADGE_LIMIT}+` : String(count);
});

export const getInboxLists = createSelector(getInboxState, state => state.summaries.lists);

export const getInboxPendingLists = createSelector(getInboxState, state => state.summaries.pending);

/** The user's own changes are found under their id and under "myself", by whichever they were loaded. */
export const getInboxPendingList = ({ employeeId, jobCode }: PendingItemsQuery) =>
  createSelector(getInboxPendingLists, selectMyDefaultId, (pending, myId): PendingItems | undefined => {
    const isMine = myId && (employeeId === MYSELF || isSamePersonById(employeeId, myId));
    const ids = isMine ? [myId, MYSELF] : [employeeId];
    // The first entry found wins, even if it is still loading or has failed.
    return ids.map(id => pending[pendingKey({ employeeId: id, jobCode })]).find(Boolean);
  });

export const getInboxPendingWFItemsById = (query: PendingItemsQuery) =>
  createSelector(getInboxPendingList(query), list => list?.value ?? []);

export const getInboxPendingWFItemsCountById = (query: PendingItemsQuery) =>
  createSelector(getInboxPendingWFItemsById(query), items => items.length);

export const getUnsentComments = createSelector(getInboxState, state => state.unsentComments);

export const getInboxItemDetails = (kind: InboxDetailsKind, selfHref: string) =>
  createSelector(getInboxState, (state): Partial<LoadState> & { item?: InboxItemDetails } => {
    // This slice keeps the item and its load state in one entry, so the entry is returned whole.
    // The other kinds are put together from separate maps below.
    if (kind === 'details') return state.details[selfHref] ?? {};
    const item = state[kind].entities[selfHref];
    // For a link that was never loaded, spreading undefined adds nothing, so `loading` and `error`
    // are simply absent.
    if (kind === 'unifiedInboxDetails') return { item, ...state[kind].byId[selfHref] };
    return { item, loading: state[kind].loading[selfHref], error: state[kind].errors[selfHref] };
  });
