/*
 * Models a position through its versions over time, the people assigned to it with their shares,
 * and a history. Status, end day and staffing are not stored: they are worked out from start days
 * and assignments whenever a row is asked for, so they shift as the days pass. Versions and
 * assignments change through methods that also write the matching history entries. What an
 * employee has left is read from the assignments of all positions in the same structure, so
 * positions of one structure limit each other.
 */
import type {
  ChangeEventType,
  EmployeeFteAssignment,
  AssignmentAnswer,
  PositionHistoryRecord,
  PositionRecord,
  PositionStatusCode,
  PositionTexts,
  PositionTranslation,
  StaffingStatus,
} from '@tovira/structure/core/positions-api';
import { DEFAULT_LOCALE } from '@tovira/structure/core/structure-api';
import { addDays, fullName, today, type Day, type Person } from '@stand-ins/records';
import type { StoredStructure } from './tenant';
import { pathOf, type TreeNode } from './tree';

export interface Version {
  start: Day;
  fte: number;
  statusCode: PositionStatusCode;
  translations: PositionTranslation[];
}

/** A row of the tables, with everything by which the lists are searched and filtered. */
export type FullRecord = Required<PositionRecord> & { statusCode: PositionStatusCode };

interface Assignment {
  person: Person;
  fte: number;
  from: Day;
  /** The last day, if it is known. */
  until?: Day;
}

/** Who changed something, and when. */
export interface Stamp {
  createdBy: string;
  createdDate: string;
}

export const stampOf = (person: Person): Stamp => ({
  createdBy: fullName(person),
  createdDate: new Date().toISOString(),
});

/** The history contains the description of the reason. */
const REASONS: Partial<Record<string, string>> = {
  '100': 'New hire',
  '200': 'Promotion',
  '300': 'Transfer',
  '400': 'Reorganization',
  '500': 'Budget change',
  '600': 'Data correction',
};

/**
 * Adds in whole hundredths, because 0.1 + 0.2 is slightly more than 0.3 in floating point. Here
 * they give 10 + 20 = 30, which can be compared exactly.
 */
const hundredths = (shares: readonly { fte: number }[]) =>
  shares.reduce((sum, { fte }) => sum + Math.round(fte * 100), 0);

/** A version's texts in this locale as they are stored, or if there are none, in the first locale that has a title. */
export function textsOf({ translations }: Version, locale = DEFAULT_LOCALE): PositionTexts {
  // At least one translation must have a title. Without one, a locale that isn't found leaves
  // undefined here, and the destructuring throws.
  const { title, description, alternatePositionNumber, reason, reasonDescription } =
    translations.find(({ localeCode }) => localeCode === locale) ?? translations.find(texts => texts.title)!;
  return { title, description, alternatePositionNumber, reason, reasonDescription };
}

/** A position with several versions. Each is valid until the next one starts. */
export class Position {
  /**
   * Sorted by start day, with no two versions starting on the same day. The lookup by day and the
   * end day in a row both rely on this.
   */
  versions: Version[];
  assignments: Assignment[] = [];
  /**
   * The newest entry comes first.
   */
  readonly history: PositionHistoryRecord[] = [];

  constructor(
    readonly id: string,
    public number: string,
    readonly structure: StoredStructure,
    public node: TreeNode,
    first: Version,
    stamp: Stamp,
  ) {
    this.versions = [first];
    this.note('CREATE_POSITION', stamp, first);
  }

  /** Before the first version starts, returns that one. */
  versionOn(day: Day = today()): Version {
    return this.versions.findLast(({ start }) => start <= day) ?? this.versions[0];
  }

  /**
   * Both ends count, so someone still holds the position on their last day. Without a last day,
   * the day asked for takes its place and the second test passes.
   */
  holdersOn(day: Day): Assignment[] {
    return this.assignments.filter(({ from, until = day }) => from <= day && until >= day);
  }

  get incumbents(): Assignment[] {
    return this.holdersOn(today());
  }

  saveVersion(version: Version, stamp: Stamp): void {
    // A version with the same start day is replaced, not kept beside the new one. Otherwise the
    // older one would be left with an end day before its own start.
    const others = this.versions.filter(({ start }) => start !== version.start);
    this.versions = [...others, version].sort((a, b) => a.start.localeCompare(b.start));
    this.note('CREATE_POSITION_VERSION', stamp, version);
  }

  /**
   * Assigns the position to these employees only, from this day on. Those who start later with the same share still do so.
   * If an employee's new share is refused, they keep the previous one.
   */
  assign(
    wanted: readonly EmployeeFteAssignment[],
    people: readonly Person[],
    stamp: Stamp,
    day = today(),
  ): AssignmentAnswer {
    // Only an assignment that began before a day in the future is kept, and ends on the day
    // before. In every other case it leaves the list altogether, and only the history still tells
    // of it.
    const end = (assignment: Assignment) => {
      if (assignment.from < day && day > today()) assignment.until = addDays(day, -1);
      else this.assignments = this.assignments.filter(other => other !== assignment);
    };
    // People who would start after this day are vacated as well. Assignments that ended before it
    // stay as they are.
    const vacated = this.assignments.filter(
      ({ person, until = day }) => until >= day && !wanted.some(({ employeeId }) => employeeId === person.eeid),
    );
    vacated.forEach(end);
    const added: Assignment[] = [];
    const changed: Assignment[] = [];
    const employeeResponse = wanted.map(({ employeeId, employeeFte: fte }) => {
      const person = people.find(({ eeid }) => eeid === employeeId);
      // Someone who holds the position on this day comes first; otherwise a later start of the
      // same person counts as the one to change.
      const held =
        this.holdersOn(day).find(assignment => assignment.person === person) ??
        this.assignments.find(assignment => assignment.person === person && assignment.from > day);
      const refuse = (message: string) => ({ employeeId, status: 'FAILED' as const, message });
      if (!person) return refuse('No such employee.');
      if (typeof fte !== 'number' || !(fte > 0 && fte <= 1))
        return refuse('The employee FTE must lie between 0 and 1.');
      // The share held here already counts against what is available, so it is added back. With
      // 0.5 held here and 0.5 free, a share of 1 passes, as 100 is not more than 50 + 50. With
      // 0.25 free it is refused, as 100 is more than 25 + 50.
      if (
        hundredths([{ fte }]) >
        hundredths([{ fte: availableFte(this.structure, person, day) }, { fte: held?.fte ?? 0 }])
      )
        return refuse('The employee has not that much FTE available.');
      if (held?.fte === fte) return { employeeId, status: 'SUCCESS' as const };
      // Must be read before the old assignment is ended, which may overwrite its last day. The new
      // assignment takes this day over.
      const { until } = held ?? {};
      if (held) end(held);
      const assignment = { person, fte, from: day, until };
      this.assignments.push(assignment);
      (held ? changed : added).push(assignment);
      return { employeeId, status: 'SUCCESS' as const };
    });
    const changes = { VACATE_EMPLOYEES: vacated, ASSIGN_EMPLOYEES: added, UPDATE_EMPLOYEES_FTE: changed };
    for (const [type, list] of Object.entries(changes)) {
      const employees = list.map(({ person, fte }) => `${fullName(person)} (${fte})`).join(', ');
      // The start is replaced so that the entry takes effect on the day of the assignment and not
      // on the day the version began. An empty list gives an empty string and therefore no entry.
      if (employees) this.note(type as ChangeEventType, stamp, { ...this.versionOn(day), start: day }, { employees });
    }
    return { employeeResponse };
  }

  note(
    changeEventType: ChangeEventType,
    header: Stamp,
    version = this.versionOn(),
    more: PositionHistoryRecord['detail'] = {},
  ): void {
    const { description, alternatePositionNumber, reason, reasonDescription } = textsOf(version);
    // The number in the id comes from the length, so removing entries would make ids repeat.
    this.history.unshift({
      positionHistoryId: `${this.id}-h${this.history.length + 1}`,
      header,
      metaData: { changeEventType, effectiveDate: version.start },
      detail: {
        reason: reasonDescription || (reason ? (REASONS[reason] ?? reason) : undefined),
        currentPositionNumber: this.number,
        currentPositionPath: pathOf(this.node),
        fte: version.fte,
        alternatePositionNumber,
        statusCode: statusCodeOf(version),
        notes: description,
        ...more,
      },
    });
  }

  jobTypeOf(person: Person): string {
    return jobTypeOf(person, this.node.unit.orgUnitName);
  }

  record(version = this.versionOn(), locale?: string): FullRecord {
    // The version must be the very object in the list. For a copy, indexOf gives -1, and the first
    // version would be taken for the next one.
    const next = this.versions[this.versions.indexOf(version) + 1] as Version | undefined;
    const end = next ? addDays(next.start, -1) : null;
    // A future version shows its holders on its first day, a past one on its last day, and the
    // current one those of today. If versions start on days 1 and 31, the first ends on day 30,
    // and from day 31 on its row shows who held the position on day 30.
    const holders = this.holdersOn(version.start > today() ? version.start : end && end < today() ? end : today());
    const { title, alternatePositionNumber } = textsOf(version, locale);
    const statusCode = statusCodeOf(version);
    return {
      positionId: this.id,
      structureId: this.structure.id,
      jobStructureNodeId: this.node.id,
      parentStructureNodeId: this.node.parent!.id,
      positionNumber: this.number,
      alternatePositionNumber,
      title,
      jobCode: this.node.unit.orgUnitCode,
      jobTitle: this.node.unit.orgUnitName,
      fte: version.fte,
      status: statusCode === 'ACTIVE' ? staffingOf(version, holders) : statusCode,
      statusCode,
      effectivePeriod: { start: version.start, end },
      path: pathOf(this.node),
      employeeCount: holders.length,
      incumbents: holders.map(({ person, fte }) => ({
        incumbent: fullName(person),
        employeeFte: fte,
        jobType: this.jobTypeOf(person),
      })),
    };
  }
}

export const jobTypeOf = (person: Person, jobTitle: string): string =>
  person.jobTitle === jobTitle ? 'Primary' : 'Secondary';

/** A version is "proposed" until it starts. */
function statusCodeOf({ start, statusCode }: Version): PositionStatusCode {
  // An inactive version stays inactive even before it starts. Otherwise the start day alone
  // decides, whatever code is stored.
  if (statusCode === 'INACTIVE') return statusCode;
  return start > today() ? 'PROPOSED' : 'ACTIVE';
}

function staffingOf(version: Version, holders: readonly Assignment[]): StaffingStatus {
  if (!holders.length) return 'OPEN';
  // Two holders with 1 and 0.5 in a version of 2 give 150 - 200 = -50, which is partially filled.
  const excess = hundredths(holders) - hundredths([version]);
  return excess === 0 ? 'FILLED' : excess > 0 ? 'OVERSTAFFED' : 'PARTIALLY_FILLED';
}

/** What the employee has left on every day from this one on. */
export function availableFte(structure: StoredStructure, person: Person, day = today()): number {
  const held = structure.positions.flatMap(({ assignments }) =>
    assignments.filter(assignment => assignment.person === person),
  );
  const heldOn = (date: Day) => hundredths(held.filter(({ from, until = date }) => from <= date && until >= date));
  // The sum can only rise on a day when an assignment starts, so this day and the later starts are
  // enough to find the peak. With 0.5 held now and 0.25 more from next month, the peak is 75 and
  // 0.25 is left.
  const days = [day, ...held.map(({ from }) => from).filter(from => from > day)];
  return (100 - Math.max(...days.map(heldOn))) / 100;
}
