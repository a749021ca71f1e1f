/*
 * Lists, creates, changes and deletes the action items that two people share. The items of all
 * companies lie in one array, filled from the meeting pairs at the start and changed in place by
 * the mutations. Queries, updates and deletions reach it through itemsOf, which checks the
 * permission and leaves only items of the asker's company in which the asker takes part. Input for
 * new and changed items passes through the same validation before anything is stored.
 */
import { addDays, instantOf, today, type Company } from '@stand-ins/records';
import {
  ACTION_ITEM_INPUT_TYPES,
  ACTION_ITEM_TITLE_MAX_LENGTH,
  DUE_FIRST,
  LAST_COMPLETED_FIRST,
  isOpen,
  type ActionItem,
  type ActionItemInput,
  type ActionItemValues,
  type ActionItemsVariables,
} from '@tovira/performance/action-items/action-items-api';
import { fieldsOf } from '@tovira/performance/core/input-types';
import type { GatewayGraphQlContext as Asker, GraphQlPart } from '../graphql-part';
import { meetingPairs } from './meeting-pairs';
import { businessIdOf, listedPeople, pageOf, performanceId, personById, refuse, requirePermission } from './people';

/**
 * The business id keeps companies apart within the shared array. A deleted item stays there with
 * its flag set, so that it can be restored.
 */
interface StoredItem extends ActionItem {
  businessId: string;
  isDeleted?: boolean;
}

/** In days from today. */
const OPEN: [title: string, byLead: boolean, dueIn: number | null][] = [
  ['Send the figures for last month', false, -3],
  ['Ask for access to the planning tool', true, 0],
  ['Draft the training plan', false, 0],
  ['Pick a course for the spring', false, 6],
  ['Find a mentor in another team', true, null],
];
const DONE = [
  'Update the handover list',
  'Book the safety refresher',
  'Share the notes of the team meeting',
  'Check next month’s schedule',
  'Order the missing supplies',
];

function agreedItems(company: Company): StoredItem[] {
  const at = (days: number, time: string) => instantOf(addDays(today(), days), time).toISOString();
  return meetingPairs(company).flatMap(({ lead, other, meetings }, pair) => {
    const item = (key: string, title: string, byLead: boolean, createdAt: string) => ({
      id: `item-${lead.eeid}-${other.eeid}-${key}`,
      businessId: businessIdOf(company),
      title,
      assignee: performanceId(byLead ? lead : other),
      subject: performanceId(byLead ? other : lead),
      createdAt,
      createdBy: performanceId(lead),
      updatedAt: createdAt,
      updatedBy: performanceId(lead),
    });
    // Pairs with more than two meetings get all five open items and 36 completed ones. Any other
    // pair gets the open item at position pair % 8, if there is one: pair 9 gets the second, while
    // pair 6 gets none.
    const meetOften = meetings > 2;
    // The second index counts after the filter, so a lone item is always "open-0". An item is due
    // at the last millisecond of its day, so one for today is not overdue in the morning.
    const open = OPEN.filter((_, index) => meetOften || index === pair % 8).map(([title, byLead, dueIn], index) => ({
      ...item(`open-${index}`, title, byLead, at(-14, '10:30')),
      dueDate: dueIn === null ? null : at(dueIn, '23:59:59.999'),
      completedAt: null,
    }));
    // Each was completed twelve days after its creation: the first was created 14 days ago and
    // completed 2 days ago, the last 154 and 142 days ago. Every fourth one is assigned to the
    // lead.
    const done = Array.from({ length: meetOften ? 36 : 0 }, (_, index) => ({
      ...item(`done-${index}`, DONE[index % DONE.length], index % 4 === 3, at(-14 - index * 4, '10:30')),
      dueDate: null,
      completedAt: at(-2 - index * 4, '15:00'),
    }));
    return [...open, ...done];
  });
}

const INPUT_FIELDS = fieldsOf(ACTION_ITEM_INPUT_TYPES);

const typeDefs = `
  extend type Query {
    actionItems(
      assignee: String, assigneeOrSubject: String, subject: String, completed: Boolean, dueDateIsAtOrAfter: String,
      dueDateIsAtOrBefore: String, dueDateIsBefore: String, includeNoDueDate: Boolean, page: Int, size: Int, sort: String
    ): ActionItemPage!
  }
  extend type Mutation {
    createActionItem(${INPUT_FIELDS}): RecordId!
    updateActionItem(id: String!, ${INPUT_FIELDS}, completedAt: String): RecordId!
    deleteActionItem(id: String!, delete: Boolean!): RecordId!
  }
  type ActionItem {
    ${INPUT_FIELDS}
    id: ID! applicationId: String! businessId: String! completedAt: String views: [RecordView!]!
    createdAt: String! createdBy: String! updatedAt: String! updatedBy: String!
  }
  type ActionItemPage { _embedded: EmbeddedActionItems! page: PageInfo! }
  type EmbeddedActionItems { actionItemList: [ActionItem!]! people: [DescribedPerson!]! }
`;

/**
 * The latest time that a Date can hold, used for a missing time. It is finite, so two missing
 * times differ by 0, whereas subtracting Infinity from itself would give NaN and upset the
 * sorting.
 */
const NEVER = 8.64e15;
const timeOf = (time: string | null | undefined) => (time ? Date.parse(time) : NEVER);

const ORDERS: Record<string, ((a: ActionItem, b: ActionItem) => number) | undefined> = {
  [DUE_FIRST]: (a, b) => timeOf(a.dueDate) - timeOf(b.dueDate),
  // Items that are not completed count as latest and therefore come first.
  [LAST_COMPLETED_FIRST]: (a, b) => timeOf(b.completedAt) - timeOf(a.completedAt),
};

function matches(item: ActionItem, wanted: ActionItemsVariables): boolean {
  const { assignee, subject, assigneeOrSubject, completed } = wanted;
  const { dueDateIsAtOrAfter: from, dueDateIsAtOrBefore: until, dueDateIsBefore: before } = wanted;
  const due = timeOf(item.dueDate);
  // A missing upper bound becomes the latest time and excludes nothing, but a missing lower bound
  // would exclude nearly everything and is skipped instead. Items without a due date pass if they
  // are asked for, or if no bound is given.
  const isWithinBounds = item.dueDate
    ? (!from || due >= timeOf(from)) && due <= timeOf(until) && due < timeOf(before)
    : !!wanted.includeNoDueDate || !(from ?? until ?? before);
  return (
    isWithinBounds &&
    (!assignee || item.assignee === assignee) &&
    (!subject || item.subject === subject) &&
    (!assigneeOrSubject || [item.assignee, item.subject].includes(assigneeOrSubject)) &&
    (completed == null || completed !== isOpen(item))
  );
}

/** Tasks that two people have agreed on. Only they can see them, and they can restore deleted ones. */
export function actionItemsArea({ companies }: { companies: readonly Company[] }): { performance: GraphQlPart } {
  const all = companies.flatMap(agreedItems);

  function itemsOf(asker: Asker): StoredItem[] {
    requirePermission(asker, 'NU_PERFORMANCE_CHECK_IN');
    const me = performanceId(asker.user);
    return all.filter(
      item => item.businessId === businessIdOf(asker.company) && [item.assignee, item.subject].includes(me),
    );
  }

  // An unknown id and an item of other people give the same error, so the answer does not reveal
  // which ids exist.
  function itemOf(asker: Asker, id: string, { evenDeleted = false } = {}): StoredItem {
    const item = itemsOf(asker).find(candidate => candidate.id === id && (evenDeleted || !candidate.isDeleted));
    if (!item) throw refuse('The user has no such action item.', 'NOT_FOUND');
    return item;
  }

  // Times that are left out become null, so an update without a due date or completion time clears
  // the stored one.
  function checked(
    { title, assignee, subject, dueDate = null, completedAt = null }: ActionItemInput & Partial<ActionItemValues>,
    { company, user }: Asker,
  ): ActionItemValues & Pick<ActionItem, 'updatedAt' | 'updatedBy'> {
    const two = [assignee, subject];
    // The user must be one of the two, the other must be somebody else, and both must be found in
    // the company.
    if (assignee === subject || !two.includes(performanceId(user)) || !two.every(id => personById(company, id))) {
      throw refuse('An action item is between the user and one other person.');
    }
    if (!title.trim() || title.length > ACTION_ITEM_TITLE_MAX_LENGTH) throw refuse('The title is empty or too long.');
    // A missing time passes, since only a text that Date.parse cannot read gives NaN.
    if ([dueDate, completedAt].map(timeOf).some(Number.isNaN)) throw refuse('A time cannot be read.');
    return {
      title,
      assignee,
      subject,
      dueDate,
      completedAt,
      updatedAt: new Date().toISOString(),
      updatedBy: performanceId(user),
    };
  }

  const resolvers = {
    ActionItem: {
      applicationId: () => 'PERF',
      views: ({ updatedAt, updatedBy }: StoredItem) => [
        { viewer: updatedBy, viewedAt: updatedAt, hasViewedLatest: true },
      ],
    },
    Query: {
      actionItems(_root: unknown, wanted: ActionItemsVariables, asker: Asker) {
        const order = ORDERS[wanted.sort ?? DUE_FIRST];
        if (!order) throw refuse(`Action items cannot be sorted by "${wanted.sort}".`);
        const found = itemsOf(asker).filter(item => !item.isDeleted && matches(item, wanted));
        // Sorting happens in place, but on the new array from the filter, so the shared one keeps
        // its order.
        const { rows, page } = pageOf(found.sort(order), wanted.page, wanted.size);
        const people = listedPeople(
          asker.company,
          rows.flatMap(({ assignee, subject }) => [assignee, subject]),
        );
        return { _embedded: { actionItemList: rows, people }, page };
      },
    },
    Mutation: {
      createActionItem(_root: unknown, input: ActionItemInput, asker: Asker) {
        // Creating does not go through itemsOf, so the permission is checked here.
        requirePermission(asker, 'NU_PERFORMANCE_CHECK_IN');
        const fields = checked(input, asker);
        // The length works as a unique number because items are only flagged as deleted and never
        // removed from the array.
        const item = {
          ...fields,
          id: `item-new-${all.length}`,
          businessId: businessIdOf(asker.company),
          createdAt: fields.updatedAt,
          createdBy: fields.updatedBy,
        };
        all.push(item);
        return item;
      },
      // The item is looked up and the input validated before anything is assigned, so a refused
      // update leaves the item as it was. Its id, company and creation data are not among the
      // copied fields.
      updateActionItem: (_root: unknown, input: ActionItemValues & { id: string }, asker: Asker) =>
        Object.assign(itemOf(asker, input.id), checked(input, asker)),
      // Deleted items must be found here too, because "delete: false" restores them.
      deleteActionItem: (_root: unknown, input: { id: string; delete: boolean }, asker: Asker) =>
        Object.assign(itemOf(asker, input.id, { evenDeleted: true }), { isDeleted: input.delete }),
    },
  };

  return { performance: { typeDefs, resolvers } };
}
