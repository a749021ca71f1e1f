/*
 * Serves goals, competencies and notes of employees, and the goals of a manager's team. Requests
 * for one employee's data pass through `open`, which finds the person, checks that the asker may
 * see them and fetches the file. Files are seeded on first use and then kept in memory, so a note
 * or progress written by `createNote` shows up in later queries, including the averages in
 * `teamGoals`. State lives inside `talentArea`: each call of it starts afresh.
 */
import { coidsOf, directReports, findPerson, manages, type Company, type Person } from '@stand-ins/records';
import { fieldsOf } from '@tovira/performance/core/input-types';
import { NOTE_INPUT_TYPES, NoteType, NoteVisibility, type NewNote } from '@tovira/performance/talent/talent-api';
import type { GatewayGraphQlContext as Asker, GraphQlPart } from '../graphql-part';
import { refuse } from './people';
import { seedTalentFile, teamGoalsOf, type StoredNote, type TalentFile } from './talent-records';

/**
 * The arguments of both list and single queries; only the latter send an `id`.
 */
interface Asked {
  employeeId: string;
  id?: string;
}

/**
 * Used for both `Note` and `NoteInput`, so the fields a client writes and reads back stay the
 * same.
 */
const NOTE_FIELDS = fieldsOf(NOTE_INPUT_TYPES);

const typeDefs = `
  extend type Query {
    goals(employeeId: String!): [Goal!]!
    goal(employeeId: String!, id: String!): Goal!
    teamGoals: [TeamGoal!]!
    teamGoal(id: String!): TeamGoal!
    competencies(employeeId: String!): [Competency!]!
    competency(employeeId: String!, id: String!): Competency!
    notes(employeeId: String!): [Note!]!
    note(employeeId: String!, id: String!): Note!
  }
  extend type Mutation {
    createNote(note: NoteInput!): Note!
  }
  enum NoteType { G C O }
  enum NoteVisibility { PUBLIC PRIVATE RESTRICTED }
  type Goal {
    id: ID! title: String! description: String percentComplete: Int canUpdateProgress: Boolean!
  }
  type TeamGoal {
    id: ID! title: String! description: String percentComplete: Int canUpdateProgress: Boolean!
    assigneesCount: Int! assignees: [GoalAssignee!]!
  }
  type GoalAssignee {
    eeid: String! preferredName: String firstName: String lastName: String percentComplete: Int
  }
  type Competency { id: ID! title: String! description: String }
  type Note {
    ${NOTE_FIELDS}
    id: ID! createdBy: PerformanceUserName
  }
  input NoteInput { ${NOTE_FIELDS} }
`;

function withId<Item extends { id: string }>(items: Item[], id: string | undefined): Item {
  const item = items.find(candidate => candidate.id === id);
  if (!item) throw refuse(`There is no "${id}".`, 'NOT_FOUND');
  return item;
}

/**
 * Gives undefined for general notes, whose list is empty, and for an id that belongs to the other
 * kind of item.
 */
function parentOf({ goals, competencies }: TalentFile, { type, parentId }: Pick<NewNote, 'type' | 'parentId'>) {
  const items = { [NoteType.Goal]: goals, [NoteType.Competency]: competencies, [NoteType.General]: [] }[type];
  return items.find(({ id }) => id === parentId);
}

export const talentArea = (): { performance: GraphQlPart } => {
  // Keyed by the person object, so lookups rely on the records handing out the same object each
  // time.
  const files = new Map<Person, TalentFile>();
  let created = 0;

  // Storing the seeded file at once matters: callers change it in place, and a second seeding
  // would lose their changes.
  function fileOf(company: Company, person: Person): TalentFile {
    const file = files.get(person) ?? seedTalentFile(company, person);
    files.set(person, file);
    return file;
  }

  /** Only employees themselves and their managers can see an employee's file. */
  function open(employeeId: string, { company, user }: Asker) {
    // The id has the form `eeid|coid`. Without the second part `coid` is undefined, matches
    // nothing and leads to NOT_FOUND.
    const [eeid, coid] = employeeId.split('|');
    const person = findPerson(company, eeid);
    if (!person || !coidsOf(company, person).includes(coid)) throw refuse('There is no such employee.', 'NOT_FOUND');
    if (person !== user && !manages(company, user, person)) throw refuse('This is not the user’s to see.', 'FORBIDDEN');
    return { file: fileOf(company, person), isOwn: person === user };
  }

  function notesOf({ employeeId }: Asked, asker: Asker) {
    const { file, isOwn } = open(employeeId, asker);
    // Authors see their own notes, PUBLIC ones are open to whoever can open the file, RESTRICTED
    // ones are kept from the employee, and PRIVATE ones are for the author alone. Of the four
    // seeded notes, the employee sees 0, 1 and 3, the manager 0, 1 and 2.
    const maySee = ({ createdBy, visibility }: StoredNote) =>
      createdBy === asker.user ||
      visibility === NoteVisibility.PUBLIC ||
      (visibility === NoteVisibility.RESTRICTED && !isOwn);
    return file.notes.filter(maySee).map(note => ({ ...note, employeeId }));
  }

  /** The progress of a team goal is the average of its assignees' progress. */
  const teamGoals = ({ company, user }: Asker) =>
    teamGoalsOf(company, user).map(goal => {
      // Reports without this goal, such as new hires with their empty files, are left out and
      // don't lower the average.
      const assignees = directReports(company, user).flatMap(person => {
        const own = fileOf(company, person).goals.find(({ id }) => id === goal.id);
        return own ? [{ ...person, percentComplete: own.percentComplete ?? 0 }] : [];
      });
      const sum = assignees.reduce((total, { percentComplete }) => total + percentComplete, 0);
      // Progress of 75, 0 and 50 gives 125 / 3, rounded to 42. The `|| 1` avoids 0 / 0 when there
      // are no assignees.
      return {
        ...goal,
        assignees,
        assigneesCount: assignees.length,
        percentComplete: Math.round(sum / (assignees.length || 1)),
      };
    });

  // All checks come before the first change, so a refused note leaves both progress and notes as
  // they were.
  function createNote({ employeeId, ...note }: NewNote, asker: Asker) {
    const { file, isOwn } = open(employeeId, asker);
    const { type, parentId, percentComplete, content, visibility } = note;
    // A general note must have no parent; the other types need one that exists in this file.
    if (type === NoteType.General ? parentId : !parentOf(file, note))
      throw refuse('The note cannot be linked to this.');
    if (isOwn && visibility === NoteVisibility.RESTRICTED) throw refuse('A note cannot be hidden from its author.');
    // Compares with null because 0 is valid progress. A note that sets progress may have no text.
    if (percentComplete != null) {
      const goal = file.goals.find(({ id }) => type === NoteType.Goal && id === parentId);
      if (!goal?.canUpdateProgress || percentComplete < 0 || percentComplete > 100)
        throw refuse('This progress cannot be set.');
      // Changes the stored goal itself, which is where `goals` and `teamGoals` read it.
      goal.percentComplete = percentComplete;
    } else if (!content.trim()) {
      throw refuse('The note is empty.');
    }
    const id = `note-${++created}`;
    // Added at the front to keep the newest first.
    file.notes.unshift({ ...note, id, createdBy: asker.user });
    // Reading the note back adds the `employeeId` that storage omits. Authors can see their own
    // notes, so it is found.
    return withId(notesOf({ employeeId }, asker), id);
  }

  return {
    performance: {
      typeDefs,
      resolvers: {
        Query: {
          goals: (_root, asked: Asked, asker) => open(asked.employeeId, asker).file.goals,
          goal: (_root, asked: Asked, asker) => withId(open(asked.employeeId, asker).file.goals, asked.id),
          teamGoals: (_root, _asked, asker) => teamGoals(asker),
          teamGoal: (_root, { id }: { id: string }, asker) => withId(teamGoals(asker), id),
          competencies: (_root, asked: Asked, asker) => open(asked.employeeId, asker).file.competencies,
          competency: (_root, asked: Asked, asker) => withId(open(asked.employeeId, asker).file.competencies, asked.id),
          notes: (_root, asked: Asked, asker) => notesOf(asked, asker),
          note: (_root, asked: Asked, asker) => withId(notesOf(asked, asker), asked.id),
        },
        Mutation: { createNote: (_root, { note }: { note: NewNote }, asker) => createNote(note, asker) },
      },
    },
  };
};
