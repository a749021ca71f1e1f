// Goals, competencies and notes as the performance gateway sends them. Plain data: the stand-in server reads it too.

import type { InputTypes } from '../core/input-types';

export const MAX_NOTE_LENGTH = 4000;

export interface TalentItem {
  id: string;
  /** The complete id of the employee whose it is. */
  employeeId: string;
  title: string;
  /** HTML. */
  description?: string | null;
}

/** The assignees of a team goal all have a goal with its id. */
export interface Goal extends TalentItem {
  percentComplete?: number | null;
  canUpdateProgress: boolean;
}

export type Competency = TalentItem;

interface NamedPerson {
  preferredName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
}

export interface Assignee extends NamedPerson {
  eeid: string;
  percentComplete?: number | null;
}

export interface TeamGoal extends Omit<Goal, 'employeeId'> {
  assigneesCount: number;
}

export interface TeamGoalDetail extends TeamGoal {
  assignees: Assignee[];
}

export enum NoteType {
  Goal = 'G',
  Competency = 'C',
  /** An observation that is linked to nothing. */
  General = 'O',
}

export enum NoteVisibility {
  /** The employee and their managers. */
  PUBLIC = 'PUBLIC',
  /** Only the author. */
  PRIVATE = 'PRIVATE',
  /** Managers, but not the employee. */
  RESTRICTED = 'RESTRICTED',
}

export interface NewNote {
  employeeId: string;
  type: NoteType;
  parentId: string | null;
  /** HTML. */
  content: string;
  visibility: NoteVisibility;
  /** The progress that the note gives its goal. */
  percentComplete: number | null;
}

export const NOTE_INPUT_TYPES: InputTypes<NewNote> = {
  employeeId: 'String!',
  type: 'NoteType!',
  parentId: 'String',
  content: 'String!',
  visibility: 'NoteVisibility!',
  percentComplete: 'Int',
};

export interface Note extends NewNote {
  id: string;
  createdBy?: NamedPerson | null;
}

export const getCreatedByName = (person: NamedPerson): string =>
  `${person.preferredName || person.firstName || ''} ${person.lastName ?? ''}`;

export const isGoal = (item: Goal | Competency): item is Goal => 'canUpdateProgress' in item;
