import { gql } from 'apollo-angular';
import { argumentsOf, namesOf, variablesOf } from '../core/input-types';
import {
  ACTION_ITEM_INPUT_TYPES,
  type ActionItemInput,
  type ActionItemList,
  type ActionItemValues,
  type ActionItemsVariables,
} from './action-items-api';

const INPUT_NAMES = namesOf(ACTION_ITEM_INPUT_TYPES);
const INPUT_VARIABLES = variablesOf(ACTION_ITEM_INPUT_TYPES);
const INPUT_ARGUMENTS = argumentsOf(ACTION_ITEM_INPUT_TYPES);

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
          ${INPUT_NAMES}
          id
          applicationId
          businessId
          completedAt
          createdAt
          createdBy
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
  mutation createActionItem(${INPUT_VARIABLES}) {
    createActionItem(${INPUT_ARGUMENTS}) {
      id
    }
  }
`;

export const updateActionItem = gql<{ updateActionItem: { id: string } }, ActionItemValues & { id: string }>`
  mutation updateActionItem($id: String!, ${INPUT_VARIABLES}, $completedAt: String) {
    updateActionItem(id: $id, ${INPUT_ARGUMENTS}, completedAt: $completedAt) {
      id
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
