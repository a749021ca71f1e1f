import { gql } from 'apollo-angular';
import type { ActionItemInput, ActionItemList, ActionItemsVariables } from './action-items-api';

export const actionItems = gql<{ actionItems?: ActionItemList | null }, ActionItemsVariables>`
  query actionItems(
    $assignee: String
    $assigneeOrSubject: String
    $subject: String
    $dueDateIsAtOrAfter: String
    $dueDateIsAtOrBefore: String
    $dueDateIsBefore: String
    $completed: Boolean
    $includeNoDueDate: Boolean
    $page: Int
    $size: Int
    $sort: String
  ) {
    actionItems(
      assignee: $assignee
      assigneeOrSubject: $assigneeOrSubject
      subject: $subject
      completed: $completed
      dueDateIsAtOrAfter: $dueDateIsAtOrAfter
      dueDateIsAtOrBefore: $dueDateIsAtOrBefore
      dueDateIsBefore: $dueDateIsBefore
      includeNoDueDate: $includeNoDueDate
      page: $page
      size: $size
      sort: $sort
    ) {
      _embedded {
        actionItemList {
          id
          applicationId
          assignee
          businessId
          completedAt
          createdAt
          createdBy
          dueDate
          subject
          title
          updatedAt
          updatedBy
          views {
            hasViewedLatest
            viewedAt
            viewer
          }
        }
        people {
          email
          first_name
          job_title
          last_name
          name
          preferred_name
          uuid
        }
      }
      page {
        number
        size
        totalElements
        totalPages
      }
    }
  }
`;

export const createActionItem = gql<{ createActionItem: { id: string } }, ActionItemInput>`
  mutation createActionItem($title: String!, $assignee: String!, $subject: String!, $dueDate: String) {
    createActionItem(title: $title, assignee: $assignee, subject: $subject, dueDate: $dueDate) {
      id
    }
  }
`;

/** Apollo's cache passes the new `completedAt` on to every list that has the item, without a refetch. */
export const updateActionItem = gql<
  { updateActionItem: { id: string; completedAt: string | null } },
  ActionItemInput & { id: string }
>`
  mutation updateActionItem(
    $id: String!
    $title: String!
    $assignee: String!
    $subject: String!
    $dueDate: String
    $completedAt: String
  ) {
    updateActionItem(
      id: $id
      title: $title
      assignee: $assignee
      subject: $subject
      dueDate: $dueDate
      completedAt: $completedAt
    ) {
      id
      completedAt
    }
  }
`;

/** With `delete` false, it restores a deleted item. */
export const deleteActionItem = gql<{ deleteActionItem: { id: string } }, { id: string; delete: boolean }>`
  mutation deleteActionItem($id: String!, $delete: Boolean!) {
    deleteActionItem(id: $id, delete: $delete) {
      id
    }
  }
`;
