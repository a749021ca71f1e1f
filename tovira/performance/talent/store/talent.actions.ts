/*
 * Defines the actions that carry talent data between pages, effects and reducers. A load consists
 * of a request, a success and a failure, and ids in the request are repeated in both outcomes.
 * Reducers use those ids to find the entry to change, so answers for different employees or items
 * can arrive in any order without landing in the wrong entry. Creating a note has the same three
 * steps, but its outcomes carry the original action instead of ids.
 */
import { withPayload } from '@frame/contracts';
import { createAction, type Action } from '@ngrx/store';
import type { Competency, Goal, NewNote, Note, TeamGoal, TeamGoalDetail } from '../talent-api';

/** Always the complete id, never "myself". */
type Employee = { employeeId: string };
/**
 * Both ids are needed: the reducer files a goal's detail under employee and goal id together.
 */
type GoalKey = Employee & { goalId: string };
/**
 * Has no employee, because team goals are kept in a slice of their own and their details are found
 * there by goal id alone.
 */
type TeamGoalKey = { goalId: string };
type CompetencyKey = Employee & { competencyId: string };
/**
 * The employee is needed for the request to the service; the reducer files the detail under the
 * note id alone.
 */
type NoteKey = Employee & { noteId: string };
type Failure = { error: unknown };

export const LoadGoals = createAction('[Talent] Load Goals', withPayload<Employee>());
export const LoadGoalsSuccess = createAction(
  '[Talent API] Load Goals Success',
  withPayload<Employee & { goals: Goal[] }>(),
);
export const LoadGoalsFail = createAction('[Talent API] Load Goals Fail', withPayload<Employee & Failure>());

export const LoadGoalDetail = createAction('[Talent] Load Goal Detail', withPayload<GoalKey>());
export const LoadGoalDetailSuccess = createAction(
  '[Talent API] Load Goal Detail Success',
  withPayload<GoalKey & { goal: Goal }>(),
);
export const LoadGoalDetailFail = createAction('[Talent API] Load Goal Detail Fail', withPayload<GoalKey & Failure>());

/**
 * Takes no payload: there is one team list, kept under a fixed key.
 */
export const LoadTeamGoals = createAction('[Talent] Load Team Goals');
export const LoadTeamGoalsSuccess = createAction(
  '[Talent API] Load Team Goals Success',
  withPayload<{ teamGoals: TeamGoal[] }>(),
);
export const LoadTeamGoalsFail = createAction('[Talent API] Load Team Goals Fail', withPayload<Failure>());

export const LoadTeamGoalDetail = createAction('[Talent] Load Team Goal Detail', withPayload<TeamGoalKey>());
export const LoadTeamGoalDetailSuccess = createAction(
  '[Talent API] Load Team Goal Detail Success',
  withPayload<TeamGoalKey & { teamGoal: TeamGoalDetail }>(),
);
export const LoadTeamGoalDetailFail = createAction(
  '[Talent API] Load Team Goal Detail Fail',
  withPayload<TeamGoalKey & Failure>(),
);

export const LoadCompetencies = createAction('[Talent] Load Competencies', withPayload<Employee>());
export const LoadCompetenciesSuccess = createAction(
  '[Talent API] Load Competencies Success',
  withPayload<Employee & { competencies: Competency[] }>(),
);
export const LoadCompetenciesFail = createAction(
  '[Talent API] Load Competencies Fail',
  withPayload<Employee & Failure>(),
);

export const LoadCompetencyDetail = createAction('[Talent] Load Competency Detail', withPayload<CompetencyKey>());
export const LoadCompetencyDetailSuccess = createAction(
  '[Talent API] Load Competency Detail Success',
  withPayload<CompetencyKey & { competency: Competency }>(),
);
export const LoadCompetencyDetailFail = createAction(
  '[Talent API] Load Competency Detail Fail',
  withPayload<CompetencyKey & Failure>(),
);

export const LoadNotes = createAction('[Talent] Load Notes', withPayload<Employee>());
export const LoadNotesSuccess = createAction(
  '[Talent API] Load Notes Success',
  withPayload<Employee & { notes: Note[] }>(),
);
export const LoadNotesFail = createAction('[Talent API] Load Notes Fail', withPayload<Employee & Failure>());

export const LoadNoteDetail = createAction('[Talent] Load Note Detail', withPayload<NoteKey>());
export const LoadNoteDetailSuccess = createAction(
  '[Talent API] Load Note Detail Success',
  withPayload<NoteKey & { note: Note }>(),
);
export const LoadNoteDetailFail = createAction('[Talent API] Load Note Detail Fail', withPayload<NoteKey & Failure>());

export const CreateNote = createAction('[Note Form] Create Note', withPayload<{ note: NewNote }>());
/**
 * `write` is the CreateNote action that this outcome belongs to. The note form's reducer doesn't
 * read it.
 */
export const CreateNoteSuccess = createAction('[Talent API] Create Note Success', withPayload<{ write: Action }>());
/**
 * The error becomes `errorSubmit` in the note form's state.
 */
export const CreateNoteFail = createAction(
  '[Talent API] Create Note Fail',
  withPayload<{ write: Action; error: unknown }>(),
);
