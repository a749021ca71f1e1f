/*
 * Supplies the initial talent data: goals, competencies and notes for one employee, computed from
 * the company's records. `seedTalentFile` builds a whole file and takes the manager's goals from
 * `teamGoalsOf`, which can also be called alone to get the same goals without progress. Both
 * derive goal ids from the manager's `eeid`, and that is how a report's copy can be matched to the
 * team goal.
 */
import { directReports, findPerson, type Company, type Person } from '@stand-ins/records';
import { NoteType, NoteVisibility, type Goal, type NewNote } from '@tovira/performance/talent/talent-api';

/**
 * Goals and notes are stored without `employeeId`, since the file they lie in already belongs to
 * one employee.
 */
type StoredGoal = Omit<Goal, 'employeeId'>;

export interface StoredNote extends Omit<NewNote, 'employeeId'> {
  id: string;
  /**
   * The whole person, not an id, so that authorship can be tested by comparing objects.
   */
  createdBy: Person;
}

export interface TalentFile {
  goals: StoredGoal[];
  competencies: typeof COMPETENCIES;
  /** The newest first. */
  notes: StoredNote[];
}

const COMPETENCIES = [
  {
    id: 'teamwork',
    title: 'Teamwork',
    description:
      '<p>Works with others toward a shared result, and puts it before their own.</p><ul><li>Offers help before being asked.</li><li>Hands over work so that the next person can go on at once.</li><li>Raises disagreements early, calmly and with the person concerned.</li><li>Gives credit where it is due.</li><li>Makes new colleagues feel welcome.</li></ul>',
  },
  {
    id: 'safety',
    title: 'Safety awareness',
    description: '<p>Sees risks, reports them and keeps to the rules under pressure.</p>',
  },
  {
    id: 'customers',
    title: 'Customer focus',
    description: '<p>Knows who depends on their work, and what they need.</p>',
  },
  { id: 'initiative', title: 'Initiative', description: null },
];

const TEAM_GOALS = [
  [
    'safety-course',
    'Complete the safety refresher',
    'Everybody takes the <b>four modules</b> and the practical test by the end of the quarter.',
  ],
  [
    'handover',
    'Use the new handover checklist',
    'Fill in the checklist at the end of every working day, for eight weeks in a row.',
  ],
];

/** The goals that a manager has set for all their reports. Empty if they have none. */
export function teamGoalsOf(company: Company, manager: Person | undefined): Omit<StoredGoal, 'percentComplete'>[] {
  // The check for reports keeps people who manage nobody from having team goals.
  if (!manager || !directReports(company, manager).length) return [];
  return TEAM_GOALS.map(([name, title, text]) => ({
    id: `${name}-${manager.eeid}`,
    title,
    description: `<p>${text}</p>`,
    canUpdateProgress: true,
  }));
}

/**
 * Builds new goals and notes on each call, so the caller has to keep the result if changes are to
 * last. `person` must be an object from `company.people`: for any other, `indexOf` gives -1 and
 * the first team goal would start at -25 percent.
 */
export function seedTalentFile(company: Company, person: Person): TalentFile {
  if (person.isNewHire) return { goals: [], competencies: [], notes: [] };
  const manager = findPerson(company, person.managerEeid);
  // The position varies progress between colleagues yet gives the same values each time. At
  // position 3 the two team goals get 3 % 5 * 25 = 75 and 5 % 5 * 25 = 0; the results are
  // multiples of 25 up to 100.
  const seed = company.people.indexOf(person);
  const goals: StoredGoal[] = [
    {
      id: 'cross-training',
      title: 'Learn a second role',
      description: '<p>Be able to stand in for a colleague in another role for a whole week, without help.</p>',
      percentComplete: 40,
      canUpdateProgress: true,
    },
    ...teamGoalsOf(company, manager).map((goal, index) => ({
      ...goal,
      percentComplete: ((seed + index * 2) % 5) * 25,
    })),
    {
      id: 'mentoring',
      title: 'Mentor a new colleague',
      description: null,
      percentComplete: null,
      canUpdateProgress: false,
    },
  ];
  const { PUBLIC, PRIVATE, RESTRICTED } = NoteVisibility;
  const general = { type: NoteType.General, parentId: null, percentComplete: null };
  // A `parentId` has to name a goal or competency of this same file. The first note's 40 percent
  // agrees with the progress of `cross-training` above.
  const written: [createdBy: Person | undefined, note: Omit<NewNote, 'employeeId'>][] = [
    [
      person,
      {
        type: NoteType.Goal,
        parentId: 'cross-training',
        percentComplete: 40,
        visibility: PUBLIC,
        content: 'Shadowed two full days. Next: a day on my own.',
      },
    ],
    [
      manager,
      {
        type: NoteType.Competency,
        parentId: 'teamwork',
        percentComplete: null,
        visibility: PUBLIC,
        content: 'Stayed on to help with the stock count. <b>Thank you!</b>',
      },
    ],
    [manager, { ...general, visibility: RESTRICTED, content: 'Could be ready for more responsibility next year.' }],
    [person, { ...general, visibility: PRIVATE, content: 'Ask about the training budget at the next one-on-one.' }],
  ];
  // Notes by a manager are dropped if there is none. The index is taken before that, so ids may
  // have gaps: such a person has notes 0 and 3.
  const notes = written.flatMap(([createdBy, note], index) =>
    createdBy ? [{ ...note, id: `note-${person.eeid}-${index}`, createdBy }] : [],
  );
  // This array is shared by all files that have competencies, so changing it in one would change
  // it in the others.
  return { goals, competencies: COMPETENCIES, notes };
}
