import type { ProductId } from '@frame/contracts/lumeno-tenant';
import { FeatureFlagDirectory } from '@frame/feature-flags/feature-flag-directory';
import type { Account } from './types';

/** Managers and administrators have these on top of everyone's. */
const FOR_LEADS = /^((CORE|PTA|PTM|PZR|TALENT|VAQ)_TEAM|TALENT_MGR|PZR_ATTENDANCE|PZR_DATAVIEW)_/;

const FOR_ADMINISTRATORS = ['BSS_FEATURE_ENABLED', 'CORE_BUSINESS_INTELLIGENCE_VIEW', 'CORE_USAGE_INSIGHTS'];

/** Known to the gateway and off for everybody. */
const OFF = [
  'CORE_MYSELF_BRIEFING',
  'DEV_RECRUITING_OPPORTUNITIES',
  'ENABLE_TERMINATION_FILER',
  'QA_AUTOMATION',
  'ZUV_POST_REBRAND_WELCOME_MODAL',
];

/** Switches that hold before anybody has signed in. */
export const PRE_LOGIN_FLAGS = ['HIDDEN_FEATURES', 'QA_AUTOMATION', 'ZUV_POST_REBRAND_WELCOME_MODAL'];

/** Flags that say something about one employee, not about the signed-in user: off unless that employee reports to the user. */
export function concernsTeam(flag: string): boolean {
  return /_(TEAM|MGR)_/.test(flag);
}

/** The time product, or the workforce product (PZR), without which a flag is off. */
function productOf(flag: string): string | undefined {
  if (flag.startsWith('CORE_MYSELF_TIME_OFF_')) return 'CORE';
  return /^(PTA|PTM|PZR|VAQ)_/.exec(flag)?.[1];
}

/** Every flag that the gateway knows, and whether it is on for such a user unless an area says otherwise. */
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
