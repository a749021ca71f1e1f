/*
 * Reads goals, competencies and notes over GraphQL and creates notes. The reads go through `read`,
 * which unwraps the response data; the public methods then turn null lists into empty ones and add
 * the employee id where the response lacks it. Creating a note goes through SecondTries, which
 * also gets the employee's notes and a way to find equal ones among them.
 */
import { Injectable, inject } from '@angular/core';
import type { TypedDocumentNode } from '@apollo/client';
import { isSame } from '@tovira/core/http/is-same';
import { SecondTries } from '@tovira/core/http/second-tries';
import { gql } from 'apollo-angular';
import { map, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, dataOf } from '../../core';
import { namesOf } from '../../core/input-types';
import {
  NOTE_INPUT_TYPES,
  type Assignee,
  type Competency,
  type Goal,
  type NewNote,
  type Note,
  type TeamGoal,
  type TeamGoalDetail,
} from '../talent-api';

/** Goals and competencies are asked for by employee, and don't name them. */
type OfEmployee<Item> = Omit<Item, 'employeeId'>;

const COMPETENCY = 'id title description';
/**
 * Expands to `id title description percentComplete canUpdateProgress`, so a field added to
 * COMPETENCY is requested for goals too.
 */
const GOAL = `${COMPETENCY} percentComplete canUpdateProgress`;
const TEAM_GOAL = 'id title description percentComplete canUpdateProgress assigneesCount';
const NAME = 'preferredName firstName lastName';
/**
 * The field names are taken from NOTE_INPUT_TYPES, so the queries don't keep a second list of
 * them.
 */
const NOTE = `id ${namesOf(NOTE_INPUT_TYPES)} createdBy { ${NAME} }`;

const goals = gql<{ goals: OfEmployee<Goal>[] | null }, object>(
  `query goals($employeeId: String!) { goals(employeeId: $employeeId) { ${GOAL} } }`,
);
const goal = gql<{ goal: OfEmployee<Goal> }, object>(
  `query goal($employeeId: String!, $id: String!) { goal(employeeId: $employeeId, id: $id) { ${GOAL} } }`,
);
const teamGoals = gql<{ teamGoals: TeamGoal[] | null }, object>(`query teamGoals { teamGoals { ${TEAM_GOAL} } }`);
/**
 * Assignees are requested only for a single team goal, not for the list, and may be null.
 */
const teamGoal = gql<{ teamGoal: TeamGoal & { assignees: Assignee[] | null } }, object>(
  `query teamGoal($id: String!) { teamGoal(id: $id) { ${TEAM_GOAL} assignees { eeid ${NAME} percentComplete } } }`,
);
const competencies = gql<{ competencies: OfEmployee<Competency>[] | null }, object>(
  `query competencies($employeeId: String!) { competencies(employeeId: $employeeId) { ${COMPETENCY} } }`,
);
const competency = gql<{ competency: OfEmployee<Competency> }, object>(
  `query competency($employeeId: String!, $id: String!) { competency(employeeId: $employeeId, id: $id) { ${COMPETENCY} } }`,
);
const notes = gql<{ notes: Note[] | null }, object>(
  `query notes($employeeId: String!) { notes(employeeId: $employeeId) { ${NOTE} } }`,
);
const note = gql<{ note: Note }, object>(
  `query note($employeeId: String!, $id: String!) { note(employeeId: $employeeId, id: $id) { ${NOTE} } }`,
);
/**
 * Only the new id is requested; the other fields of the result are those that were sent.
 */
const createNote = gql<{ createNote: { id: string } }, { note: NewNote }>(
  `mutation createNote($note: NoteInput!) { createNote(note: $note) { id } }`,
);

/** Goals, competencies and notes. The store keeps them, so the client's cache does not. */
@Injectable({ providedIn: 'root' })
export class TalentService {
  private readonly client = inject(PerformanceGraphQlClient);
  /**
   * Kept on the root service, so the createNote calls share this one instance.
   */
  private readonly tries = new SecondTries<Note[]>();

  /**
   * The requested employee id is written onto each goal because the query doesn't select it: for
   * employee 7, a goal `{ id: 'g1' }` gains `employeeId: '7'`.
   */
  getGoals(employeeId: string): Observable<Goal[]> {
    return this.read(goals, { employeeId }).pipe(
      map(data => (data.goals ?? []).map(goal => ({ ...goal, employeeId }))),
    );
  }

  getGoal(employeeId: string, id: string): Observable<Goal> {
    return this.read(goal, { employeeId, id }).pipe(map(data => ({ ...data.goal, employeeId })));
  }

  getTeamGoals(): Observable<TeamGoal[]> {
    return this.read(teamGoals, {}).pipe(map(data => data.teamGoals ?? []));
  }

  getTeamGoal(id: string): Observable<TeamGoalDetail> {
    return this.read(teamGoal, { id }).pipe(
      map(({ teamGoal }) => ({ ...teamGoal, assignees: teamGoal.assignees ?? [] })),
    );
  }

  getCompetencies(employeeId: string): Observable<Competency[]> {
    return this.read(competencies, { employeeId }).pipe(
      map(data => (data.competencies ?? []).map(competency => ({ ...competency, employeeId }))),
    );
  }

  getCompetency(employeeId: string, id: string): Observable<Competency> {
    return this.read(competency, { employeeId, id }).pipe(map(data => ({ ...data.competency, employeeId })));
  }

  /** Those that the user may see, the newest first. */
  getNotes(employeeId: string): Observable<Note[]> {
    // Notes are passed on without adding the employee, since their response type is the whole
    // Note, unlike goals and competencies.
    return this.read(notes, { employeeId }).pipe(map(data => data.notes ?? []));
  }

  getNote(employeeId: string, id: string): Observable<Note> {
    return this.read(note, { employeeId, id }).pipe(map(data => data.note));
  }

  /**
   * The result is the sent note plus the id from the server, so a value that the server changed
   * shows up only after a reload.
   */
  createNote(note: NewNote): Observable<Note> {
    const create$ = this.client.mutate({ mutation: createNote, variables: { note }, fetchPolicy: 'no-cache' }).pipe(
      dataOf(),
      map(({ createNote: { id } }) => ({ ...note, id })),
    );
    // Compares the note as sent, which has no id yet, with the known ones; without a match the
    // result is empty.
    const alikeIn = (notes: Note[]) => notes.filter(known => isSame(note, known));
    return this.tries.make(note, create$, alikeIn, this.getNotes(note.employeeId));
  }

  /** Without deduplication: a read after a new note must not share the response of one that began before it. */
  private read<Data>(query: TypedDocumentNode<Data, object>, variables: Record<string, string>): Observable<Data> {
    // `no-cache` keeps the response out of the cache but doesn't stop identical queries in flight
    // from being merged, so deduplication is switched off separately.
    return this.client
      .query<Data>({ query, variables, fetchPolicy: 'no-cache', context: { queryDeduplication: false } })
      .pipe(dataOf());
  }
}
