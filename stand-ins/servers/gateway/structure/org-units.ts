/*
 * Generates the org units of a company from its people and their jobs, and defines the levels on
 * which units stand. Units are created on first use while the placements are built, so a name
 * occurs once per level and its code depends on the order of creation. The same company data thus
 * gives the same codes on each call, although the objects are new.
 */
import {
  COMP,
  COMPONENT_COMPANY,
  JOB,
  LOC,
  LOCATION,
  MAST,
  MASTER_COMPANY,
  type OrgTypeRule,
  type OrgUnit,
} from '@tovira/structure/core/structure-api';
import type { Company, Job } from '@stand-ins/records';

const TITLES = {
  [MAST]: MASTER_COMPANY,
  [COMP]: COMPONENT_COMPANY,
  DIV: 'Division',
  [LOC]: LOCATION,
  DEPT: 'Department',
  SHIFT: 'Shift',
  [JOB]: 'Job',
};

export type Level = keyof typeof TITLES;

/**
 * The order of the keys in TITLES is the order of the levels from top to bottom.
 */
export const LEVELS = Object.keys(TITLES) as Level[];
export const titleOf = (level: Level): string => TITLES[level];
export const levelOfId = (orgTypeId: unknown): Level | undefined => LEVELS.find(level => `type-${level}` === orgTypeId);

/**
 * A rule's ID depends on the level alone, its order on the list given: for MAST, COMP and JOB, the
 * job has order 2 but the ID 107.
 */
export const rulesOf = (levels: readonly Level[]): OrgTypeRule[] =>
  levels.map((level, order) => ({
    ruleId: 101 + LEVELS.indexOf(level),
    orgTypeId: `type-${level}`,
    orgTypeCode: level,
    order,
    translation: { title: TITLES[level] },
  }));

export interface Unit extends OrgUnit {
  orgUnitCode: string;
  level: Level;
  /** For a location: the component company to which it belongs. */
  companyId?: string;
  /** Whether the unit has been removed from the main product. */
  isRetired?: boolean;
}

/** A job's place in the organisation: one unit of each level. */
type Placement = Record<Level, Unit>;

/** The org units of the main product. */
export interface Organisation {
  units: Unit[];
  placements: Placement[];
}

/** The last place is new. Nobody works there yet, so it isn't in any generated tree. */
const PLACES = {
  USA: ['Baltimore-Plant', 'Frederick-Warehouse', 'Salisbury-Plant', 'Annapolis-Depot'],
  CAN: ['Montréal-Atelier', 'Laval-Entrepôt', 'Sherbrooke-Atelier', 'Gatineau-Boutique'],
  GBR: ['Leeds-North', 'York-Centre', 'Hull-Quay', 'Ripon-Annex'],
};

export function organisationOf(company: Company): Organisation {
  const units: Unit[] = [];
  // Returns the unit of this level and name, or adds it. The second department gets the code
  // DEPT102.
  const unit = (level: Level, orgUnitName: string, companyId?: string): Unit => {
    const peers = units.filter(other => other.level === level);
    const known = peers.find(other => other.orgUnitName === orgUnitName);
    if (known) return known;
    const orgUnitCode = `${level}${101 + peers.length}`;
    units.push({ level, orgUnitName, orgUnitCode, orgUnitId: `unit-${orgUnitCode}`, companyId });
    return units.at(-1)!;
  };
  // Start times are compared as text, so they need two-digit hours: "07:30" is early, "09:00" day
  // and "12:00" late.
  const place = (job: Job, component: Unit, location: string): Placement => ({
    MAST: unit(MAST, `${company.name} Group`),
    COMP: component,
    DIV: unit('DIV', job.payBasis === 'hourly' ? 'Operations' : 'Corporate Services'),
    LOC: unit(LOC, location, component.orgUnitId),
    DEPT: unit('DEPT', job.department),
    SHIFT: unit('SHIFT', job.startsAt < '08:00' ? 'Early shift' : job.startsAt < '12:00' ? 'Day shift' : 'Late shift'),
    JOB: unit(JOB, job.jobTitle),
  });

  const home = unit(COMP, company.name);
  const places = PLACES[company.country];
  // Each person's job is placed at all places but the last, which gives three placements per
  // person.
  const placements = company.people.flatMap(person =>
    places.slice(0, -1).map(location => place(person, home, location)),
  );
  // An affiliate becomes a unit only if someone has another job there, because its unit is created
  // while those jobs are placed.
  for (const { coid, name } of company.affiliates ?? []) {
    const jobs = company.people.flatMap(({ otherJobs = [] }) => otherJobs.filter(job => job.coid === coid));
    placements.push(...jobs.map(job => place(job, unit(COMP, name), 'Towson-Store')));
  }
  // These units get no placement. Creating them last leaves the codes of the placed units
  // unaffected.
  unit(LOC, places.at(-1)!, home.orgUnitId);
  unit('DIV', 'New Ventures');
  unit('DEPT', 'Research');
  unit('SHIFT', 'Weekend shift');
  return { units, placements };
}

export const orgUnitRecord = ({ orgUnitId, orgUnitCode, orgUnitName }: Unit): OrgUnit => ({
  orgUnitId,
  orgUnitCode,
  orgUnitName,
});
