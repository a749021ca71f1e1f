import type { LocalizedString } from '@frame/contracts';
import { of, type Observable } from 'rxjs';

/** Screens offer texts, numbers and whole records, often side by side in one form. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type OptionValue = any;

export interface SelectorOption<Value = OptionValue> {
  value: Value;
  label: LocalizedString;
  subLabel?: LocalizedString;
  helpText?: LocalizedString;
  /** The user cannot change whether it is chosen. */
  readonly?: boolean;
  titleTextWrap?: boolean;
  checked?: boolean;
  /** Language of the label, where it is not the app's. */
  language?: string;
}

/** Options that are loaded, perhaps page by page. */
export interface OptionsSource<Value = OptionValue> {
  items(): Observable<readonly SelectorOption<Value>[] | null | undefined>;
  loading(): Observable<boolean>;
  hasMore(): Observable<boolean>;
  /** Any truthy value is a failure. */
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
  /** A single choice gives a list of one option; a choice of several gives their values. */
  handler?: (selection: OptionValue) => unknown;
  role?: string;
  isPrimary?: boolean;
}

export interface OptionSelectorConfiguration<Value = OptionValue> {
  mode: SelectorMode;
  title?: LocalizedString;
  /** Give either these or `optionsSource`. */
  options?: readonly SelectorOption<Value>[];
  optionsSource?: OptionsSource<Value>;
  /** Chosen at the start, as `valueComparator` gives them. A text counts as a list of one. */
  selectedValues?: readonly unknown[] | string | null;
  valueComparator?: (value: Value) => unknown;
  actions?: readonly SelectorAction[];
  enableSearch?: boolean;
  searchPlaceholder?: LocalizedString;
  initialSearchValue?: string;
  /** The caller narrows the options itself, in `onSearchInput`. */
  useClientSearchLogic?: boolean;
  /** The page narrows the options in any case. */
  forceClientSearch?: boolean;
  onSearchInput?: (text: string) => unknown;
  onApply?: () => unknown;
  onDismiss?: () => unknown;
  isModal?: boolean;
}

export type MultiSelectConfiguration<Value = OptionValue> = OptionSelectorConfiguration<Value>;

/** Stands for the option selector where its class must not be imported. */
export abstract class OptionSelectorToken {}

/** What two options are compared by. */
export const keyOf = ({ valueComparator }: OptionSelectorConfiguration, { value }: SelectorOption): unknown =>
  valueComparator ? valueComparator(value) : value;

export const selectedKeysOf = ({ selectedValues }: OptionSelectorConfiguration): readonly unknown[] =>
  typeof selectedValues === 'string' ? [selectedValues] : (selectedValues ?? []);

export const isOptionSelected = (config: OptionSelectorConfiguration, option: SelectorOption): boolean =>
  selectedKeysOf(config).includes(keyOf(config, option));

export const isCancel = ({ role }: SelectorAction): boolean => role === SelectorActionRole.Cancel;

/** What takes the choice. */
export const applyOf = ({ actions }: OptionSelectorConfiguration): SelectorAction | undefined =>
  actions?.find(action => action.isPrimary) ?? actions?.find(action => !isCancel(action));

/** A fixed list wins over a source. */
export function sourceOf({ options, optionsSource }: OptionSelectorConfiguration): OptionsSource {
  if (optionsSource && !options) return optionsSource;
  const no = () => of(false);
  return { items: () => of(options ?? []), loading: no, hasMore: no, error: no, loadMore: no, refreshData: no };
}
