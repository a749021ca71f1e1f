import { isFeatureFlagId, type FeatureFlagId } from './feature-flag-directory';

export enum FeatureFlagSource {
  /** From the gateway. */
  SERVER = 'SERVER',
  /** From the build's settings; wins over the server. */
  LOCAL = 'LOCAL',
}

export interface FeatureFlag {
  id: FeatureFlagId;
  value: boolean;
  source?: FeatureFlagSource;
}

/** One flag as the gateway gives it; it may be one that this build does not know. */
export interface GatewayFlag {
  key: string;
  active: boolean;
}

/** A flag from outside, before the directory has been asked. */
export type UncheckedFeatureFlag = Omit<FeatureFlag, 'id'> & { id: string };

export type FeatureFlagValues = Partial<Record<FeatureFlagId, boolean>>;

/** What a flag says about one employee of one company. */
export interface QualifiedFeatureFlag {
  loading: boolean;
  /** When the answer came, in milliseconds since the epoch; absent until then. */
  loadedOn?: number;
  value: boolean;
}

export type QualifiedFeatureFlags = Partial<Record<FeatureFlagId, QualifiedFeatureFlag>>;

export const flagValues = (flags: readonly FeatureFlag[]): FeatureFlagValues =>
  Object.fromEntries(flags.map(({ id, value }) => [id, value]));

export const isKnownFlag = (flag: UncheckedFeatureFlag): flag is FeatureFlag => isFeatureFlagId(flag.id);

/** The two parts of a complete employee id, "<employee>|<company>". */
export function extractIds(employeeId: string | null | undefined): { eeid: string; coid: string | null } {
  const [eeid = '', coid = ''] = (employeeId ?? '').split('|');
  return { eeid: eeid.trim(), coid: coid.trim() || null };
}

export function isValidEmployeeId(employeeId: string | null | undefined): boolean {
  const { eeid, coid } = extractIds(employeeId);
  return eeid !== '' && coid !== null;
}
