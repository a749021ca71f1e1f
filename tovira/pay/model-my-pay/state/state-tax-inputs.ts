/*
 * Translates between the tax settings of an employee, which have named fields, and the inputs of a
 * state's form, which are known by id. Both directions share one table, so a new named setting
 * needs only one entry there.
 */
import type { StateTaxInput, StateTaxSettings, StateTaxValue } from '../model-my-pay-api';

export interface StateTaxInputValue {
  id: string;
  value: StateTaxValue;
}

export const USE_FEDERAL_SETTINGS = 'UseFederalSettings';

/**
 * An id missing here is not an error: its value travels under `otherInputs`.
 */
const SETTING_OF_INPUT = new Map<string, Exclude<keyof StateTaxSettings, 'otherInputs'>>([
  [USE_FEDERAL_SETTINGS, 'useFederalElections'],
  ['AdditionalAllowances', 'allowances'],
  ['AdditionalStateWithholding', 'additionalWithholding'],
  ['Exempt', 'exempt'],
  ['StateFilingStatus', 'filingStatus'],
  ['TotalAllowancesClaimed', 'totalAllowancesClaimed'],
]);

export function mapTaxSettingsToTaxInputs(
  inputs: readonly StateTaxInput[] | null | undefined,
  settings: StateTaxSettings | null | undefined,
): StateTaxInputValue[] {
  // Without settings the federal elections apply. `UseFederalSettings` then gets true, and the
  // other known inputs get undefined.
  const known = settings ?? { useFederalElections: true };
  return (inputs ?? []).flatMap(({ id }) => {
    const setting = SETTING_OF_INPUT.get(id);
    // Inputs with no named setting are left out, so callers have to look up their values in
    // `otherInputs`.
    return setting ? { id, value: known[setting] } : [];
  });
}

/**
 * For example, `AdditionalAllowances: 2` and an unlisted `X: 5` become `allowances: 2` and
 * `otherInputs: { X: 5 }`. `otherInputs` is present even when it is empty.
 */
export function mapTaxInputsToTaxSettings(values: Record<string, StateTaxValue>): StateTaxSettings {
  const entries = Object.entries(values);
  const named = entries
    .filter(([id]) => SETTING_OF_INPUT.has(id))
    .map(([id, value]) => [SETTING_OF_INPUT.get(id), value]);
  const otherInputs = Object.fromEntries(entries.filter(([id]) => !SETTING_OF_INPUT.has(id)));
  return { ...(Object.fromEntries(named) as StateTaxSettings), otherInputs };
}
