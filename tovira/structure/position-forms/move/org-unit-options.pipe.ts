import { Pipe, type PipeTransform } from '@angular/core';
import { SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui/option-selector';
import { labelsOf, type OrgUnit } from '../../core';

export const NO_SELECTION = 'no-selection';

/**
 * Org units as options for a `pla-select`, sorted by name; undefined while they are loading. If the level is optional,
 * the first option clears it.
 */
@Pipe({ name: 'orgUnitOptions' })
export class OrgUnitOptionsPipe implements PipeTransform {
  transform(units: readonly OrgUnit[] | undefined, isOptional: boolean): OptionSelectorConfiguration {
    const labelOf = labelsOf(units ?? []);
    const options = units
      ?.map(unit => ({ value: unit, label: { value: labelOf(unit) } }))
      .sort((a, b) => a.label.value.localeCompare(b.label.value, undefined, { numeric: true }));
    const none = { value: NO_SELECTION, label: { translationKey: 'cxhr.positionStructure.defaultOptionLabel' } };
    return {
      mode: SelectorMode.SINGLE_SELECT,
      enableSearch: true,
      options: options && isOptional ? [none, ...options] : options,
    };
  }
}
