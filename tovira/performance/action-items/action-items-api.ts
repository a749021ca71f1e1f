/*
 * Holds the shapes of action items as they are sent and read, the filters for querying them, and
 * the sections that open items are grouped in. The item types build on each other: the form's
 * input, then the completion time, then the id and the fields about creation and update.
 */
import type { InputTypes } from '../core/input-types';
import type { ListedPerson, PageInfo } from '../core/performance-api';

export const ACTION_ITEM_TITLE_MAX_LENGTH = 255;

export const DUE_FIRST = 'dueDate,asc';
export const LAST_COMPLETED_FIRST = 'completedAt,desc';

/** What the form sends. */
export interface ActionItemInput {
  title: string;
  /** Who has to do it. */
  assignee: string;
  /** The other person of the meeting. */
  subject: string;
  /**
   * Null means no due date; dueSectionOf then puts the item in DUE_SOON.
   */
  dueDate: string | null;
}

/**
 * The GraphQL documents take their variables, arguments and item fields from this map, so a new
 * input field has to be entered here as well. Only the due date may be null, so its type has no
 * exclamation mark.
 */
export const ACTION_ITEM_INPUT_TYPES: InputTypes<ActionItemInput> = {
  title: 'String!',
  assignee: 'String!',
  subject: 'String!',
  dueDate: 'String',
};

/** What the user can change of an item. */
export interface ActionItemValues extends ActionItemInput {
  /**
   * Null as long as the item is open.
   */
  completedAt: string | null;
}

export interface ActionItem extends ActionItemValues {
  id: string;
  createdAt: string;
  createdBy: string;
  updatedAt: string;
  updatedBy: string;
}

export interface ActionItemsVariables {
  assignee?: string;
  assigneeOrSubject?: string;
  subject?: string;
  dueDateIsAtOrAfter?: string;
  dueDateIsAtOrBefore?: string;
  dueDateIsBefore?: string;
  completed?: boolean;
  /** Includes items without a due date, whatever the bounds. */
  includeNoDueDate?: boolean;
  page?: number;
  size?: number;
  sort?: string;
}

export interface ActionItemList {
  /**
   * Each level may be missing or null, so readers fall back to an empty list.
   */
  _embedded?: { actionItemList?: ActionItem[] | null; people?: ListedPerson[] | null } | null;
  page?: PageInfo | null;
}

export const ActionItemDueSection = {
  OVERDUE: 'OVERDUE',
  DUE_TODAY: 'DUE_TODAY',
  DUE_SOON: 'DUE_SOON',
  COMPLETED: 'COMPLETED',
} as const;
export type ActionItemDueSection = keyof typeof ActionItemDueSection;
export type OpenSection = Exclude<ActionItemDueSection, 'COMPLETED'>;

export const OPEN_SECTIONS: readonly OpenSection[] = ['OVERDUE', 'DUE_TODAY', 'DUE_SOON'];

/**
 * The Record type makes the compiler ask for a label when an open section is added.
 */
export const ActionItemDueSectionLabel: Record<OpenSection, string> = {
  OVERDUE: 'mobile.perf.actionItems.section.overdue',
  DUE_TODAY: 'mobile.perf.actionItems.section.dueToday',
  DUE_SOON: 'mobile.perf.actionItems.section.dueSoon',
};

export const isOpen = ({ completedAt }: Pick<ActionItem, 'completedAt'>): boolean => !completedAt;
