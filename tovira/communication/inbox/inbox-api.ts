/** What the app and the gateway agree on for the inbox. Plain data, shared with the server that answers it. */

/** GET with `status`, `page` (from 1) and `limit` returns an `InboxItemAnswer`. */
export const INBOX_ITEMS_PATH = '/api/v1/inbox/items';
export const INBOX_PAGE_SIZE = 20;
/** GET returns a number. */
export const INBOX_TODO_COUNT_PATH = '/api/v1/inbox/items/todo/count';
/** POST {`code`}. */
export const UNIFIED_INBOX_ACTION_PATH = '/api/v1/inbox/items/unified-inbox-action/:referenceId';

export enum InboxStatus {
  Todo = 'todo',
  Waiting = 'waiting',
  Done = 'done',
}

/** Sources whose items open on a page of another feature, if they have a `businessObjectId`. */
export const PTA_TIME_OFF_SOURCE = 'pta.timeoff-request-approve';
export const PTA_SHIFT_SWAP_SOURCE = 'pta.shift-swap';
export const TASK_ASSIGNMENT_SOURCE = 'talent.task-assignment';
/** Changes to HR records; these have a `jobCode`. */
export const WORKFLOW_SOURCE = 'workflow';

/** Adds a comment without deciding anything. */
export const COMMENT_ACTION_CODE = 'COMNT';
/** The outcome of a request of which only some days were approved. */
export const PARTLY_APPROVED_CODE = 'APPROVE_PARTLY';
/** The `type` of a change whose `newValue` is the address of a photo, or empty when the photo is to be removed. */
export const PHOTO_FIELD_TYPE = 'photo';

interface SelfLinked {
  _links: { self: { href: string } };
}

export interface InboxItem extends SelfLinked {
  source: string;
  modified: string;
  eeid?: string;
  employeeName: string;
  description: string;
  forEmployeeName?: string;
  /** Id of the request in the feature that it comes from. */
  businessObjectId?: string;
  /** Code of the action that ended it. Without it, the item may be decided or not. */
  outcomeCode?: string;
  /** A `WorkflowJobCode`, for changes to HR records. */
  jobCode?: string;
  payload?: Record<string, unknown>;
  additionalProperties?: CommunityBroadcast;
  originalReferenceId?: string;
}

export interface CommunityBroadcast {
  subject: string;
  body: string;
  acknowledgementRequested?: boolean;
  acknowledged?: boolean;
  dismissed?: boolean;
}

export interface InboxItemAnswer {
  items?: InboxItem[];
  hasMore?: boolean;
}

export type InboxItemPage = Required<InboxItemAnswer>;

/** A POST on its self link performs it, with {`comments`} or no body, and may return an `InboxActionResult`. */
export interface InboxAction extends Partial<SelfLinked> {
  code: string;
  name: string;
  source?: string;
  confirmTitle?: string;
  commentRequired?: boolean;
}

export interface InboxActionResult {
  /** The item's new status. */
  status?: InboxStatus;
}

/** What a GET on an item's self link returns. */
export interface InboxItemDetails extends InboxItem {
  /** Who has made the request. Notices don't have it. */
  byEmployeeId?: string;
  byEmployeeName?: string;
  initiatorComments?: string;
  changeGroups?: InboxChangeGroup[];
  approvers?: InboxApproverActivity[];
  actions?: InboxAction[];
}

export interface InboxChangeGroup {
  name: string;
  changes?: InboxChange[];
}

export enum InboxFieldStatus {
  Changed = 'changed',
  Unchanged = 'unchanged',
}

export type InboxValue = string | number | boolean;

export interface InboxChange {
  id: string;
  name: string;
  oldValue?: InboxValue;
  newValue?: InboxValue;
  type?: string;
  status?: InboxFieldStatus;
}

export const isUnchanged = ({ type, status, oldValue = '', newValue = '' }: Omit<InboxChange, 'id' | 'name'>) =>
  status ? status === InboxFieldStatus.Unchanged : type !== PHOTO_FIELD_TYPE && oldValue === newValue;

/** What an approver has done. Without a `code`, the item is waiting for them. */
export interface InboxApproverActivity {
  /** Missing if it is a group, such as "HR administrators", or a system. */
  eeid?: string;
  name: string;
  code?: string;
  date?: string;
  comments?: string;
}
