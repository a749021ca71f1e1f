/*
 * Builds the data that an option selector works with: a complete source from little more than its
 * `items`, and a cancel and confirm pair of actions.
 */
import {
  SelectorActionRole,
  type OptionsSource,
  type SelectorAction,
  type SelectorOption,
} from '@tovira/ui/option-selector';
import { of } from 'rxjs';

const no = () => of(false);

/** A source with a single page. By default, it is neither loading nor failed. */
export const optionsSourceOf = <Value>(
  source: Pick<OptionsSource<Value>, 'items'> & Partial<OptionsSource<Value>>,
): OptionsSource<Value> => ({
  loading: no,
  hasMore: no,
  error: no,
  loadMore: no,
  refreshData: no,
  ...source,
});

/**
 * The handler takes the selected options as an array and hands `choose` the first, which suits
 * selectors with a single choice.
 */
export const selectActions = <Value>(
  translationKey: string,
  choose: (option: SelectorOption<Value>) => void,
): SelectorAction[] => [
  { label: { translationKey: 'vaq.sched.controls.form.action.cancel' }, role: SelectorActionRole.Cancel },
  { label: { translationKey }, isPrimary: true, handler: ([option]: SelectorOption<Value>[]) => choose(option) },
];
