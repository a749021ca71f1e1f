/*
 * Prepares page tests for the structure area with sample org levels, a sample structure and a
 * function that opens a route against a fake gateway. The function registers default answers first
 * and then lets the test register its own.
 */
import { openPage, type TestApp, type FakeGateway } from '@tovira/testing';
import {
  ACTIVE,
  PositionsPermission,
  StructurePath,
  bsUrl,
  type AccessRights,
  type OrgTypeRule,
  type Structure,
} from './core';
import * as area from './structure.area';

/**
 * The order follows the position in the object: MAST gets 0 and JOB gets 4. Moving an entry
 * therefore changes the hierarchy in the tests.
 */
export const LEVELS: OrgTypeRule[] = Object.entries({
  MAST: 'Master Company',
  COMP: 'Component Company',
  LOC: 'Location',
  DEPT: 'Department',
  JOB: 'Job',
}).map(([orgTypeCode, title], order) => ({
  orgTypeId: `type-${orgTypeCode}`,
  orgTypeCode,
  order,
  translation: { title },
}));

/**
 * The structure uses four of the five levels, without DEPT, so a test has one level left to add.
 * Changes are merged only at the top level: a given `orgTypeRules` replaces the whole list.
 */
export const aStructure = (changes: Partial<Structure> = {}): Structure => ({
  id: 'S1',
  title: 'North',
  description: 'Plants in the north',
  status: 'DRAFT',
  updatedOn: '2024-03-05T12:00:00Z',
  isBsStructure: false,
  orgTypeRules: LEVELS.filter(({ orgTypeCode }) => orgTypeCode !== 'DEPT'),
  toviraOrgTypes: LEVELS,
  positionCount: 0,
  openPositionCount: 0,
  ...changes,
});

export interface StructureSituation {
  params?: Record<string, string>;
  /** Values of `TenantFeature`; none by default. */
  features?: string[];
  /** By default the user has every right. */
  rights?: AccessRights;
  /**
   * Runs after the default answers are registered; its return value is ignored.
   */
  server?: (server: FakeGateway) => unknown;
}

/** Opens a route of the feature for an active tenant with one draft, `aStructure()`. */
export function openStructurePage(
  route: string,
  { params, features = [], rights, server }: StructureSituation = {},
): Promise<TestApp> {
  const allRights = Object.fromEntries(Object.values(PositionsPermission).map(key => [key, true]));
  return openPage(bsUrl(route, params), {
    area,
    flags: ['BSS_FEATURE_ENABLED'],
    server: gateway => {
      // The given rights are spread last, so a test takes away a single right by setting it to
      // false.
      gateway.on('GET', StructurePath.rights, { ...allRights, ...rights });
      gateway.on('GET', StructurePath.tenant, { statusCode: ACTIVE, features });
      gateway.on('GET', StructurePath.locales, [
        { header: 'English', localeCode: 'en-US' },
        { header: 'Français', localeCode: 'fr-CA' },
      ]);
      gateway.on('GET', StructurePath.paStructures, [aStructure()]);
      gateway.on('GET', StructurePath.paStructure, aStructure());
      gateway.on('GET', StructurePath.notificationStatus, { showNotification: false });
      gateway.on('GET', StructurePath.import, { status: 'NO_IMPORT' });
      server?.(gateway);
    },
  });
}
