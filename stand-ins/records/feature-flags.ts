import type { ProductId } from '@frame/contracts/lumeno-tenant';
import { FeatureFlagDirectory } from '@frame/feature-flags/feature-flag-directory';
import type { Account } from './types';

/** Additional flags of managers and administrators. */
const FOR_LEADS = /^((CORE|PTA|PTM|PZR|TALENT|VAQ)_TEAM|TALENT_MGR|PZR_ATTENDANCE|PZR_DATAVIEW)_/;

const FOR_ADMINISTRATORS = ['BSS_FEATURE_ENABLED', 'CORE_BUSINESS_INTELLIGENCE_VIEW', 'CORE_USAGE_INSIGHTS'];

/** Flags that the gateway supports, but that are off for everybody. */
const OFF = [
  'CORE_MYSELF_BRIEFING',
  'DEV_RECRUITING_OPPORTUNITIES',
  'ENABLE_TERMINATION_FILER',
  'QA_AUTOMATION',
  'ZUV_POST_REBRAND_WELCOME_MODAL',
];

/** Flags that apply before the user has signed in. */
export const PRE_LOGIN_FLAGS = ['HIDDEN_FEATURES', 'QA_AUTOMATION', 'ZUV_POST_REBRAND_WELCOME_MODAL'];

/** If the app asks for these flags about an employee, they are on only if that employee reports to the user. */
export function concernsTeam(flag: string): boolean {
  return /_(TEAM|MGR)_/.test(flag);
}

/** A flag is off if the user doesn't have this time product, or the workforce product (PZR). */
function productOf(flag: string): string | undefined {
  if (flag.startsWith('CORE_MYSELF_TIME_OFF_')) return 'CORE';
  return /^(PTA|PTM|PZR|VAQ)_/.exec(flag)?.[1];
}

/**
 * All of the gateway's flags, and whether they are on for this user by default. To give a single demo user a right, or to
 * take it away, use the `flags` of an area, as `servers/gateway/structure/structures-area.ts` does.
 */
export function featureFlags(
  { role, timeProduct, otherTimeProducts = [], isDeveloper = false }: Account,
  products: readonly ProductId[],
): Map<string, boolean> {
  const used: (string | undefined)[] = [undefined, timeProduct, ...otherTimeProducts];
  if (products.includes('velquist')) used.push('PZR');
  const isOn = (flag: string) =>
    !OFF.includes(flag) &&
    (isDeveloper || flag !== 'HIDDEN_FEATURES') &&
    used.includes(productOf(flag)) &&
    (role === 'administrator' || !FOR_ADMINISTRATORS.includes(flag)) &&
    (role !== 'employee' || !FOR_LEADS.test(flag));
  return new Map(Object.keys(FeatureFlagDirectory).map(flag => [flag, isOn(flag)]));
}
