import type { LocalizedString } from '@frame/contracts';
import type { Observable } from 'rxjs';
import type {
  OptionValue,
  OptionsSource,
  SelectorMode,
  SelectorOption,
} from '../option-selector/selector-configuration';

export { SelectorMode as FilterType } from '../option-selector/selector-configuration';

export interface Filter {
  name: string;
  label: LocalizedString;
  type: SelectorMode;
  /** The user may take the choice away. */
  clearable?: boolean;
  options?: readonly SelectorOption[];
  dataSource?: OptionsSource;
}

/** The chosen values by the name of their filter. */
export type FilterValues = Record<string, OptionValue[]>;

export interface FilterDefinition {
  filters: readonly Filter[];
  currentValues: Record<string, { fromObservable: Observable<readonly OptionValue[] | null | undefined> }>;
}

export interface FilterBarConfig extends FilterDefinition {
  /** Gets the values of all filters with each change; the bar shows them once `currentValues` gives them back. */
  save(values: FilterValues): unknown;
}

export abstract class FilterDefinitionBase implements FilterBarConfig {
  readonly filters: FilterDefinition['filters'];
  readonly currentValues: FilterDefinition['currentValues'];

  constructor({ filters, currentValues }: FilterDefinition) {
    this.filters = filters;
    this.currentValues = currentValues;
  }

  abstract save(values: FilterValues): unknown;
}
