import { Injectable, inject } from '@angular/core';
import { OptionSelectorTheme } from '@tovira/time/ptm';
import {
  OptionSelectorService,
  type OptionSelectorConfiguration,
  type OptionsSource,
  type SelectorOption,
} from '@tovira/ui/option-selector';

/** `raw` is the record behind the option, as JSON. */
export type FilterOption = SelectorOption & { raw: string };

interface FilterListConfiguration extends Pick<OptionSelectorConfiguration, 'mode' | 'title' | 'enableSearch'> {
  selected: unknown[];
  /** `Simple` is the bare list, without a search. */
  theme: OptionSelectorTheme;
  optionsSource: OptionsSource;
  onApply: (chosen: FilterOption[]) => void;
}

/** Lets the manager choose the options of a filter. */
@Injectable({ providedIn: 'root' })
export class PtmOptionSelectorService {
  private readonly selector = inject(OptionSelectorService);

  show({ selected, theme, onApply, ...config }: FilterListConfiguration): void {
    this.selector.show({
      ...config,
      enableSearch: theme !== OptionSelectorTheme.Simple && config.enableSearch,
      selectedValues: selected,
      actions: [{ label: { translationKey: 'mobile.time.teamTimeOff.select' }, isPrimary: true, handler: onApply }],
    });
  }
}
