import type { LocalizedString } from '@frame/contracts';
import { of, type Observable } from 'rxjs';

/** Option values can be texts, numbers or whole records, often side by side in the same form. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type OptionValue = any;

export interface SelectorOption<Value = OptionValue> {
  value: Value;
  label: LocalizedString;
  subLabel?: LocalizedString;
  helpText?: LocalizedString;
  /** The user can't select or deselect this option. */
  readonly?: boolean;
  titleTextWrap?: boolean;
  checked?: boolean;
  /** The label's language, if it differs from the app's. */
  language?: string;
}

/** Options that have to be loaded, with or without paging. */
export interface OptionsSource<Value = OptionValue> {
  items(): Observable<readonly SelectorOption<Value>[] | null | undefined>;
  loading(): Observable<boolean>;
  hasMore(): Observable<boolean>;
  /** Any truthy value counts as a failure. */
  error(): Observable<unknown>;
  loadMore(): unknown;
  refreshData(): unknown;
}

export enum SelectorActionRole {
  Cancel = 'cancel',
  SelectAll = 'select-all',
}

export enum SelectorMode {
  MULTI_SELECT = 'MULTI_SELECT',
  SINGLE_SELECT = 'SINGLE_SELECT',
}

export interface SelectorAction {
  label: LocalizedString;
  /**
   * Gets a list with the selected option in single selection, and a list of the selected values in multiple selection.
   */
  handler?: (selection: OptionValue) => unknown;
  role?: string;
  isPrimary?: boolean;
}

export interface OptionSelectorConfiguration<Value = OptionValue> {
  mode: SelectorMode;
  title?: LocalizedString;
  /** The line below the title of a page with options, such as the name of the employee whom the choice is about. */
  subtitle?: string;
  /** Set either this or `optionsSource`. */
  options?: readonly SelectorOption<Value>[];
  optionsSource?: OptionsSource<Value>;
  /** The initially selected options, as returned by `valueComparator`. A text is treated as a list with one entry. */
  selectedValues?: readonly unknown[] | string | null;
  valueComparator?: (value: Value) => unknown;
  actions?: readonly SelectorAction[];
  /** In a selection of several options, the user may also choose none. */
  mayBeEmpty?: boolean;
  enableSearch?: boolean;
  searchPlaceholder?: LocalizedString;
  initialSearchValue?: string;
  /** The caller filters the options itself, in `onSearchInput`. */
  useClientSearchLogic?: boolean;
  /** The page always filters the options, too. */
  forceClientSearch?: boolean;
  onSearchInput?: (text: string) => unknown;
  onApply?: () => unknown;
  onDismiss?: () => unknown;
  isModal?: boolean;
}

/** The configuration of a selector with several choices. @public */
export type MultiSelectConfiguration<Value = OptionValue> = OptionSelectorConfiguration<Value>;

/** Injection token for the option selector, for code that must not import its class. */
export abstract class OptionSelectorToken {}

/** The key by which options are compared. */
export const keyOf = ({ valueComparator }: OptionSelectorConfiguration, { value }: SelectorOption): unknown =>
  valueComparator ? valueComparator(value) : value;

export const selectedKeysOf = ({ selectedValues }: OptionSelectorConfiguration): readonly unknown[] =>
  typeof selectedValues === 'string' ? [selectedValues] : (selectedValues ?? []);

export const isOptionSelected = (config: OptionSelectorConfiguration, option: SelectorOption): boolean =>
  selectedKeysOf(config).includes(keyOf(config, option));

export const isCancel = ({ role }: SelectorAction): boolean => role === SelectorActionRole.Cancel;

/** The action that applies the selection. */
export const applyOf = ({ actions }: OptionSelectorConfiguration): SelectorAction | undefined =>
  actions?.find(action => action.isPrimary) ?? actions?.find(action => !isCancel(action));

/** If there is a fixed list, it is used instead of the source. */
export function sourceOf({ options, optionsSource }: OptionSelectorConfiguration): OptionsSource {
  if (optionsSource && !options) return optionsSource;
  const no = () => of(false);
  return { items: () => of(options ?? []), loading: no, hasMore: no, error: no, loadMore: no, refreshData: no };
}
