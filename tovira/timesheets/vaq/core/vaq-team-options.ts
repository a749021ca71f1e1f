import type { VaqTaTeam } from '@tovira/time/vaq';
import type { SelectorOption } from '@tovira/ui/option-selector';

// Not in `vaq-filter-options.ts`, because the effects import this file: the area would load all filters at its start.

export type Option = SelectorOption<string>;

export const option = (label: string, value = label): Option => ({ label: { value: label }, value });

/** If there are several teams, the first option is for all except the administrative ones. */
export function convertTeamsToFilterOptions(teams?: readonly VaqTaTeam[] | null): Option[] {
  const options = (teams ?? []).map(({ id, name, delegatedTeam }) =>
    option(delegatedTeam ? `${name} (Delegated)` : name, id),
  );
  if (!teams || teams.length < 2) return options;
  const value = teams.flatMap(({ id, adminTeam }) => (adminTeam ? [] : id)).join(',');
  return [{ label: { translationKey: 'vaq.ta.controls.teamDropdown.all.pelloraTeams' }, value }, ...options];
}
