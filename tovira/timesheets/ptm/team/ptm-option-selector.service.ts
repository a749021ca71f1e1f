import { Injectable, inject } from '@angular/core';
import { OptionSelectorTheme } from '@tovira/time';
import {
  OptionSelectorService,
  type OptionSelectorConfiguration,
  type OptionsSource,
  type SelectorOption,
} from '@tovira/ui/option-selector';

/** `raw` is the record behind the option, as JSON. */
export type FilterOption = SelectorOption & { raw: string };

export interface FilterListConfiguration extends Pick<OptionSelectorConfiguration, 'mode' | 'title' | 'enableSearch'> {
  selected: unknown[];
  /** `Simple` is the bare list, without a search. */
  theme: OptionSelectorTheme;
  optionsSource: OptionsSource;
  onApply: (chosen: FilterOption[]) => void;
}

/** Opens a list of the filters on its page at once, so that it can also say that it loads or has failed. */
@Injectable({ providedIn: 'root' })
export class PtmOptionSelectorService {
  private readonly selector = inject(OptionSelectorService);

  show({ selected, theme, onApply, ...config }: FilterListConfiguration): void {
    void this.selector.showSingleSelectModal({
      ...config,
      enableSearch: theme !== OptionSelectorTheme.Simple && config.enableSearch,
      selectedValues: selected,
      actions: [{ label: { translationKey: 'mobile.time.teamTimeOff.select' }, isPrimary: true, handler: onApply }],
    });
  }
}
