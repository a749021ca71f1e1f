import { isFeatureFlagId, type FeatureFlagId } from './feature-flag-directory';

export enum FeatureFlagSource {
  /** From the gateway. */
  SERVER = 'SERVER',
  /** From the build's settings, which override the server's. */
  LOCAL = 'LOCAL',
}

export interface FeatureFlag {
  id: FeatureFlagId;
  value: boolean;
  source?: FeatureFlagSource;
}

/** A flag from the gateway, which this build may not know. */
export interface GatewayFlag {
  key: string;
  active: boolean;
}

/** A flag that may not be in the directory. */
export type UncheckedFeatureFlag = Omit<FeatureFlag, 'id'> & { id: string };

export type FeatureFlagValues = Partial<Record<FeatureFlagId, boolean>>;

/** A flag's value for one employee of one company. */
export interface QualifiedFeatureFlag {
  loading: boolean;
  /** When the value was loaded, in milliseconds since the epoch. Missing until then. */
  loadedOn?: number;
  value: boolean;
}

export type QualifiedFeatureFlags = Partial<Record<FeatureFlagId, QualifiedFeatureFlag>>;

export const flagValues = (flags: readonly FeatureFlag[]): FeatureFlagValues =>
  Object.fromEntries(flags.map(({ id, value }) => [id, value]));

export const isKnownFlag = (flag: UncheckedFeatureFlag): flag is FeatureFlag => isFeatureFlagId(flag.id);

/** Splits a complete employee id, "<employee>|<company>". */
export function extractIds(employeeId: string | null | undefined): { eeid: string; coid: string | null } {
  const [eeid = '', coid = ''] = (employeeId ?? '').split('|');
  return { eeid: eeid.trim(), coid: coid.trim() || null };
}

export function isValidEmployeeId(employeeId: string | null | undefined): boolean {
  const { eeid, coid } = extractIds(employeeId);
  return eeid !== '' && coid !== null;
}
