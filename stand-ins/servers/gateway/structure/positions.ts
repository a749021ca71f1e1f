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

const hundredths = (shares: readonly { fte: number }[]) =>
  shares.reduce((sum, { fte }) => sum + Math.round(fte * 100), 0);

/** A version's texts in this locale, or in the first locale that has a title. */
export function textsOf({ translations }: Version, locale = DEFAULT_LOCALE): PositionTexts {
  const named = translations.filter(({ title }) => title);
  const { title, description, alternatePositionNumber, reason, reasonDescription } =
    named.find(({ localeCode }) => localeCode === locale) ?? named[0];
  return { title, description, alternatePositionNumber, reason, reasonDescription };
}

/** A position with several versions. Each is valid until the next one starts. */
export class Position {
  versions: Version[];
  assignments: Assignment[] = [];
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

  get incumbents(): Assignment[] {
    return this.assignments.filter(({ from }) => from <= today());
  }

  saveVersion(version: Version, stamp: Stamp): void {
    const others = this.versions.filter(({ start }) => start !== version.start);
    this.versions = [...others, version].sort((a, b) => a.start.localeCompare(b.start));
    this.note('CREATE_POSITION_VERSION', stamp, version);
  }

  /**
   * Assigns the position to these employees only. If an employee's new share is refused, they keep the previous one.
   */
  assign(
    wanted: readonly EmployeeFteAssignment[],
    people: readonly Person[],
    stamp: Stamp,
    day = today(),
  ): AssignmentAnswer {
    const from = this.versions[0].start > day ? this.versions[0].start : day;
    const vacated = this.assignments.filter(
      ({ person }) => !wanted.some(({ employeeId }) => employeeId === person.eeid),
    );
    this.assignments = this.assignments.filter(assignment => !vacated.includes(assignment));
    const added: Assignment[] = [];
    const changed: Assignment[] = [];
    const employeeResponse = wanted.map(({ employeeId, employeeFte: fte }) => {
      const person = people.find(({ eeid }) => eeid === employeeId);
      const held = this.assignments.find(assignment => assignment.person === person);
      const refuse = (message: string) => ({ employeeId, status: 'FAILED' as const, message });
      if (!person) return refuse('No such employee.');
      if (typeof fte !== 'number' || !(fte > 0 && fte <= 1))
        return refuse('The employee FTE must lie between 0 and 1.');
      if (hundredths([{ fte }]) > hundredths([{ fte: availableFte(this.structure, person) }, { fte: held?.fte ?? 0 }]))
        return refuse('The employee has not that much FTE available.');
      if (!held) {
        added.push({ person, fte, from });
        this.assignments.push(added.at(-1)!);
      } else if (held.fte !== fte) changed.push(Object.assign(held, { fte }));
      return { employeeId, status: 'SUCCESS' as const };
    });
    const changes = { VACATE_EMPLOYEES: vacated, ASSIGN_EMPLOYEES: added, UPDATE_EMPLOYEES_FTE: changed };
    for (const [type, list] of Object.entries(changes)) {
      const employees = list.map(({ person, fte }) => `${fullName(person)} (${fte})`).join(', ');
      if (employees) this.note(type as ChangeEventType, stamp, { ...this.versionOn(from), start: from }, { employees });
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
    const next = this.versions[this.versions.indexOf(version) + 1] as Version | undefined;
    const end = next ? addDays(next.start, -1) : null;
    const lastDay = end ?? (version.start > today() ? version.start : today());
    const holders = this.assignments.filter(({ from }) => from <= lastDay);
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
  if (statusCode === 'INACTIVE') return statusCode;
  return start > today() ? 'PROPOSED' : 'ACTIVE';
}

function staffingOf(version: Version, holders: readonly Assignment[]): StaffingStatus {
  if (!holders.length) return 'OPEN';
  const excess = hundredths(holders) - hundredths([version]);
  return excess === 0 ? 'FILLED' : excess > 0 ? 'OVERSTAFFED' : 'PARTIALLY_FILLED';
}

export function availableFte(structure: StoredStructure, person: Person): number {
  const held = structure.positions.flatMap(({ assignments }) =>
    assignments.filter(assignment => assignment.person === person),
  );
  return (100 - hundredths(held)) / 100;
}
