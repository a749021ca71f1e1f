import { withPayload, type NavigationOptions } from '@frame/contracts';
import { createAction, type Action } from '@ngrx/store';
import type { InboxAction, InboxItem, InboxItemDetails, InboxItemPage, InboxStatus } from './inbox-api';

export const LoadInboxTodoCount = createAction('[Inbox Count] Load Inbox Todo Count');
export const LoadTodoCountSuccess = createAction('[Inbox API] Load Todo Count Success', withPayload<number>());
export const LoadTodoCountFail = createAction('[Inbox API] Load Todo Count Fail', withPayload<unknown>());

/** With `through`, loads all pages up to that one at once, so that the rows already shown stay. */
export const LoadInboxItems = createAction(
  '[Inbox List] Load Items',
  withPayload<{ status: InboxStatus; page: number; through?: number }>(),
);
export const LoadInboxItemsSuccess = createAction(
  '[Inbox API] Load Items Success',
  withPayload<InboxItemPage & { status: InboxStatus; page: number; through?: number }>(),
);
export const LoadInboxItemsFail = createAction(
  '[Inbox API] Load Items Fail',
  withPayload<{ status: InboxStatus; page: number; error: unknown }>(),
);

/** Whose pending changes to load; without a job code, those of every kind. */
export interface PendingItemsQuery {
  employeeId: string;
  jobCode?: string;
}

/** Loads the requests about an employee that wait for approval. The id is the employee's. */
export const LoadPendingInboxItemsById = createAction(
  '[Inbox] Load Pending Inbox Items By Id',
  withPayload<PendingItemsQuery>(),
);
export const LoadPendingInboxItemsSuccess = createAction(
  '[Inbox API] Load Pending Items Success',
  withPayload<PendingItemsQuery & { items: InboxItem[] }>(),
);
export const LoadPendingInboxItemsFail = createAction(
  '[Inbox API] Load Pending Items Fail',
  withPayload<PendingItemsQuery & { error: unknown }>(),
);

/** The slice that holds an item's details. */
export type InboxDetailsKind = 'details' | 'communityBroadcastDetails' | 'unifiedInboxDetails';

export interface DetailsQuery {
  kind: InboxDetailsKind;
  selfHref: string;
}

export const LoadInboxItemDetails = createAction('[Inbox Details Page] Load Item', withPayload<DetailsQuery>());
export const LoadInboxItemDetailsSuccess = createAction(
  '[Inbox API] Load Item Success',
  withPayload<DetailsQuery & { item: InboxItemDetails }>(),
);
export const LoadInboxItemDetailsFail = createAction(
  '[Inbox API] Load Item Fail',
  withPayload<DetailsQuery & { error: unknown }>(),
);

export const InboxPageNavigateToItemDetail = createAction(
  '[Inbox Page] Navigate To Item Detail',
  withPayload<{ item: InboxItem; status: InboxStatus; navOptions?: NavigationOptions }>(),
);
export const NavigatedToInboxItemDetail = createAction(
  '[Inbox] Navigated To Item Detail',
  withPayload<{ item: InboxItem }>(),
);

export const InboxActionChosen = createAction(
  '[Inbox Details Page] Action Chosen',
  withPayload<{ item: InboxItem; action: InboxAction }>(),
);
export const SubmitInboxItemAction = createAction(
  '[Inbox Action Dialog] Submit Item Action',
  withPayload<{ item: InboxItem; action: InboxAction; comments: string }>(),
);

export const InboxActionSucceeded = createAction(
  '[Inbox API] Item Action Success',
  withPayload<{ write: Action; item: InboxItem; action: InboxAction }>(),
);
export const InboxActionFailed = createAction(
  '[Inbox API] Item Action Fail',
  withPayload<{ write: Action; item: InboxItem; action: InboxAction; comments: string; error: unknown }>(),
);

/** Status and link are null when the page was not opened from the inbox. */
interface ProcessedItem {
  currentInboxStatus: string | null | undefined;
  selfHref: string | null | undefined;
  shouldStayOnPage: boolean;
}

/** A detail page of another area has acted on an item. */
export const InboxItemProcessed = createAction('[Inbox] Item Processed', withPayload<ProcessedItem>());
export { InboxItemProcessed as InboxItemActionCompleted };

/** Something was added to an inbox, or decided on another page: reloads the count and the lists. */
export const InboxChanged = createAction('[Inbox] Changed');
