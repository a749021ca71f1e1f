import { Pipe, type PipeTransform } from '@angular/core';
import { SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui/option-selector';
import type { OrgUnit } from '../../core';

export const NO_SELECTION = 'no-selection';

/** Org units by their names, as a `pla-select` offers them. Where a level may be left out, that comes first. */
@Pipe({ name: 'orgUnitOptions' })
export class OrgUnitOptionsPipe implements PipeTransform {
  transform(units: readonly OrgUnit[] | undefined, isOptional: boolean): OptionSelectorConfiguration {
    const options = (units ?? [])
      .map(unit => ({ value: unit, label: { value: unit.orgUnitName } }))
      .sort((a, b) => a.label.value.localeCompare(b.label.value, undefined, { numeric: true }));
    const none = { value: NO_SELECTION, label: { translationKey: 'cxhr.positionStructure.defaultOptionLabel' } };
    return { mode: SelectorMode.SINGLE_SELECT, enableSearch: true, options: isOptional ? [none, ...options] : options };
  }
}
