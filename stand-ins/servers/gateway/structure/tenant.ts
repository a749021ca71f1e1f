/*
 * Keeps a company's structures and positions in memory and provides the guards that the routes
 * share. Lookups and guards throw refusals that become HTTP errors, so a route can use what they
 * return without further checks. Background tasks run no timers: a structure stores when its
 * generation and its last import end, and its reported state follows from comparing these times
 * with the clock. Rights are worked out from the account whenever they are asked for.
 */
import { type Company, type Person, type User, hasLeft } from '@stand-ins/records';
import {
  ACTIVE,
  DEFAULT_LOCALE,
  JOB,
  PositionsPermission,
  StructureProblem,
  TenantFeature,
  type AccessRights,
  type ImportProgress,
  type StructureStatus,
  type StructureTranslation,
  type SupportedLocale,
} from '@tovira/structure/core/structure-api';
import type { FastifyRequest } from 'fastify';
import { Refusal, badRequest, forbidden, notFound } from '../../problem';
import { organisationOf, type Level, type Organisation, type Unit } from './org-units';
import { Position, type Stamp, type Version } from './positions';
import { Tree, type TreeNode } from './tree';

/**
 * Duration of the background tasks in ms: first the structures service generates a tree, then the positions service
 * imports it.
 */
export const PACE = { generation: 1200, takeOver: 1200, nodeSync: 300, import: 1500 };

export const LOCALES: SupportedLocale[] = [
  { header: 'English (United States)', localeCode: DEFAULT_LOCALE },
  { header: 'Français (Canada)', localeCode: 'fr-CA' },
  { header: 'Español (Estados Unidos)', localeCode: 'es-US' },
];

/** A manager with read-only access to structures and positions. */
export const READER = 'ruth.abernathy';

export interface StoredStructure {
  id: string;
  translations: StructureTranslation[];
  levels: Level[];
  /** Set once the tree has been generated. */
  status: 'DRAFT' | 'PUBLISHED' | 'DEACTIVATED';
  /**
   * Time in ms at which the structures service is done. It lies in the future while generation
   * runs, and 0 means that it ended long ago.
   */
  generatedAt: number;
  updatedOn: string;
  tree: Tree;
  positions: Position[];
  /**
   * `endsAt` lies in the future while the import still counts as running.
   */
  lastImport?: NonNullable<ImportProgress['lastImport']> & { endsAt: number; result: string[][] };
}

/**
 * With `generatedAt` at 10,000, both sides report GEN_IN_PROGRESS at 9,000. At 10,500 the
 * structures side reports GENERATIONCOMPLETED and the positions side is still in progress. From
 * 11,200 on, both return the stored status.
 */
export function statusOf({ generatedAt, status }: StoredStructure, isBsSide = false): StructureStatus {
  const sinceGeneration = Date.now() - generatedAt;
  if (sinceGeneration >= PACE.takeOver) return status;
  return isBsSide && sinceGeneration >= 0 ? 'GENERATIONCOMPLETED' : 'GEN_IN_PROGRESS';
}

export const isImporting = ({ lastImport }: StoredStructure): boolean => !!lastImport && Date.now() < lastImport.endsAt;

export const conflict = (title: string, type = '/error.conflict'): Refusal => new Refusal(409, { type, title });

/**
 * The assertion signature narrows types, so after `check(unit, ...)` TypeScript treats `unit` as
 * defined. Any falsy condition is refused as a bad request.
 */
export function check(condition: unknown, title: string): asserts condition {
  if (!condition) throw badRequest(title);
}

/**
 * Meant for objects: an empty text or 0 would count as not found too.
 */
export function found<T>(value: T | undefined, what: string): T {
  if (!value) throw notFound(`No such ${what}.`);
  return value;
}

/** Throws if a structure can't be changed because it is deactivated or busy. */
export function changeable(structure: StoredStructure): StoredStructure {
  if (structure.status === 'DEACTIVATED') throw conflict('The structure is deactivated.');
  // This asks for the positions side's status, so changes stay blocked during the take-over, when
  // the structures side already reports completion.
  if (statusOf(structure) === 'GEN_IN_PROGRESS') throw conflict('The tree is being generated.');
  if (isImporting(structure)) throw conflict('Positions are being imported.', StructureProblem.importRunning);
  return structure;
}

/** A company's structures and positions. */
export class Tenant {
  readonly organisation: Organisation;
  structures: StoredStructure[] = [];
  activation: { pa?: string; bs?: string } = {};
  /** Positions of a company without effective dating have no dates. */
  features: string[] = [TenantFeature.localization];
  /**
   * The counters only go up, so the id of a deleted structure or position isn't given out again.
   * The first position number is "100001".
   */
  private counts = { structures: 0, positions: 0, numbers: 100_000 };

  constructor(private readonly company: Company) {
    this.organisation = organisationOf(company);
  }

  get isActive(): boolean {
    return this.activation.pa === ACTIVE && this.activation.bs === ACTIVE;
  }

  get employees(): Person[] {
    return this.company.people.filter(person => !hasLeft(person));
  }

  unitsOf(level: Level): Unit[] {
    return this.organisation.units.filter(unit => unit.level === level && !unit.isRetired);
  }

  /**
   * The id may come straight from a request, hence `unknown`: a value of another type matches no
   * unit. Closed units are refused like unknown ones, with a bad request rather than a 404.
   */
  unit(id: unknown): Unit {
    const unit = this.organisation.units.find(({ orgUnitId, isRetired }) => orgUnitId === id && !isRetired);
    check(unit, 'No such org unit.');
    return unit;
  }

  job(id: unknown): Unit {
    const unit = this.unit(id);
    check(unit.level === JOB, 'The org unit is no job.');
    return unit;
  }

  structure(id: unknown): StoredStructure {
    return found(
      this.structures.find(structure => structure.id === id),
      'structure',
    );
  }

  /**
   * Node ids begin with the id of their structure, so an id occurs in one tree at most. The second
   * lookup can't fail, because the structure was chosen by the same search.
   */
  node(id: string): { structure: StoredStructure; node: TreeNode } {
    const structure = found(
      this.structures.find(({ tree }) => tree.find(id)),
      'node',
    );
    return { structure, node: structure.tree.find(id)! };
  }

  /**
   * Searches the positions of all structures, so callers need no structure id. Use `position`
   * where a missing one should end the request with a 404.
   */
  findPosition(id: unknown): Position | undefined {
    return this.structures.flatMap(({ positions }) => positions).find(position => position.id === id);
  }

  position(id: unknown): Position {
    return found(this.findPosition(id), 'position');
  }

  /**
   * The tree is filled at once, and only the reported status can lag behind. With `generatedAt` at
   * 0 the new structure counts as a finished draft, so showing a running generation takes a later
   * time set on the returned structure.
   */
  addStructure(translations: StructureTranslation[], levels: Level[]): StoredStructure {
    const id = `structure-${++this.counts.structures}`;
    const structure: StoredStructure = {
      id,
      translations,
      levels,
      status: 'DRAFT',
      generatedAt: 0,
      updatedOn: new Date().toISOString(),
      tree: new Tree(id),
      positions: [],
    };
    structure.tree.generate(levels, this.organisation);
    this.structures.push(structure);
    return structure;
  }

  /**
   * Uses up one id and one position number, then adds the position to its structure, where
   * `findPosition` looks for it.
   */
  addPosition(structure: StoredStructure, node: TreeNode, version: Version, stamp: Stamp): Position {
    const position = new Position(
      `position-${++this.counts.positions}`,
      this.nextNumber(),
      structure,
      node,
      version,
      stamp,
    );
    structure.positions.push(position);
    return position;
  }

  nextNumber(): string {
    return String(++this.counts.numbers);
  }
}

/**
 * Administrators have each right. The reader has those whose key ends in "_VIEW" or starts with
 * "ENABLE_", and other users have none. Denied rights are present as false, not left out.
 */
export function rightsOf({ account }: User): AccessRights {
  const isOn = (key: string) =>
    account.role === 'administrator' || (account.userName === READER && /_VIEW$|^ENABLE_/.test(key));
  return Object.fromEntries(Object.values(PositionsPermission).map(key => [key, isOn(key)]));
}

const {
  canViewBusinessStructure,
  canViewPositions,
  canAddBusinessStructure,
  canEditBusinessStructure,
  canAddPositions,
  canEditPositions,
} = PositionsPermission;

/**
 * The edit groups include the view right, so someone who may edit but not view is refused. A user
 * needs all rights of a group, not just one.
 */
export const Needs = {
  view: [canViewBusinessStructure, canViewPositions],
  editStructures: [canViewBusinessStructure, canAddBusinessStructure, canEditBusinessStructure],
  editPositions: [canViewPositions, canAddPositions, canEditPositions],
};

export function requireRights(user: User, needs: readonly PositionsPermission[]): void {
  const rights = rightsOf(user);
  if (!needs.every(key => rights[key])) throw forbidden('The user lacks the right to do this.');
}

export interface Call<Body> {
  tenant: Tenant;
  user: User;
  params: Record<string, string>;
  query: Partial<Record<string, string>>;
  /**
   * Fields may be missing, since the body is whatever the client sent, or an empty object if it
   * sent none. Each answer has to check the fields it uses.
   */
  body: Partial<Body>;
  /** The user's locale. */
  locale: string;
  request: FastifyRequest;
  header(name: string, value: string): void;
}

/** Adds routes that check the user's rights and that the tenant is active. */
export interface Routes {
  get(path: string, answer: (call: Call<unknown>) => unknown): void;
  post<Body = unknown>(
    path: string,
    needs: readonly PositionsPermission[],
    answer: (call: Call<Body>) => unknown,
  ): void;
}
