/*
 * Wraps the option selector in a function that takes a title, options and the current value, and
 * reports the chosen value through a callback.
 */
import { inject } from '@angular/core';
import {
  OptionSelectorService,
  SelectorActionRole,
  SelectorMode,
  type SelectorOption,
} from '@tovira/ui/option-selector';

/** Opens a single choice; the callback is not called when the user cancels. */
export function injectChooseOne() {
  // Injected here, so that the returned function can be called later, outside an injection
  // context, such as on a click.
  const selector = inject(OptionSelectorService);
  return <T>(titleKey: string, options: SelectorOption<T>[], current: T | undefined, onChoice: (value: T) => void) =>
    selector.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: titleKey },
      options,
      enableSearch: true,
      selectedValues: [current],
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'pellora.OK' },
          isPrimary: true,
          // The selection comes as an array even for a single choice; its first value is passed
          // on.
          handler: ([{ value }]: SelectorOption<T>[]) => onChoice(value),
        },
      ],
    });
}
