import { SelectorMode, type SelectorOption } from '@tovira/ui/option-selector';

/** The configuration of a `pla-select` whose control holds the chosen value. */
export const singleChoice = (options: SelectorOption<string>[]) => ({ mode: SelectorMode.SINGLE_SELECT, options });
