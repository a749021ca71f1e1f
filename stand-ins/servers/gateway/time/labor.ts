import type { Company, Person } from '@stand-ins/records';

/**
 * Something to which working time can be assigned. Some products need the numeric `id`, which is unique within its
 * list.
 */
export interface LaborChoice {
  id: number;
  code: string;
  name: string;
}

export type LaborKind = 'job' | 'department' | 'location' | 'project' | 'docket' | 'timeCode';

/** The codes to which a punch or a shift is assigned. */
export type Labor = Record<'job' | 'department' | 'location' | 'timeCode', string> & Partial<Record<LaborKind, string>>;

const codeOf = (name: string) => name.toUpperCase().replace(/[^A-Z0-9]+/g, '_');
const choices = (names: string[]) =>
  [...new Set(names)].map((name, index) => ({ id: index + 1, code: codeOf(name), name }));

/** The last three codes are those of the time-off plans. */
const TIME_CODES = Object.entries({
  WRK: 'Work',
  TRN: 'Training',
  MTG: 'Meeting',
  TRV: 'Travel',
  HOL: 'Holiday',
  VAC: 'Vacation',
  SICK: 'Sick Leave',
  PERS: 'Personal Day',
}).map(([code, name], index) => ({ id: index + 1, code, name }));

const PROJECTS = choices([
  'Daily Operations',
  'Seasonal Orders',
  'Stocktaking',
  'Site Maintenance',
  'New Product Trial',
]);
const LOCATIONS = choices(['Main Site', 'North Warehouse', 'Downtown Store']);
const DOCKETS = choices(Array.from({ length: 45 }, (_, index) => `Work Order ${4101 + index}`));

export function laborChoices({ people }: Company, kind: LaborKind): LaborChoice[] {
  if (kind === 'job') return choices(people.map(({ jobTitle }) => jobTitle));
  if (kind === 'department') return choices(people.map(({ department }) => department));
  return { location: LOCATIONS, project: PROJECTS, docket: DOCKETS, timeCode: TIME_CODES }[kind];
}

export function laborChoice(company: Company, kind: LaborKind, code: string | undefined): LaborChoice | undefined {
  return laborChoices(company, kind).find(choice => choice.code === code);
}

/** A person's default assignment, unless they transfer. */
export function homeLabor({ jobTitle, department }: Person): Labor {
  return { job: codeOf(jobTitle), department: codeOf(department), location: LOCATIONS[0].code, timeCode: 'WRK' };
}
