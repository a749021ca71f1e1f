import type { LocalizedString } from '@frame/contracts';
import type { Observable } from 'rxjs';
import type {
  OptionValue,
  OptionsSource,
  SelectorMode,
  SelectorOption,
} from '../option-selector/selector-configuration';

export interface Filter {
  name: string;
  label: LocalizedString;
  type: SelectorMode;
  /** Whether the user can clear the filter. */
  clearable?: boolean;
  options?: readonly SelectorOption[];
  dataSource?: OptionsSource;
}

/** The selected values by filter name. */
export type FilterValues = Record<string, OptionValue[]>;

interface FilterDefinition {
  filters: readonly Filter[];
  currentValues: Record<string, { fromObservable: Observable<readonly OptionValue[] | null | undefined> }>;
}

export interface FilterBarConfig extends FilterDefinition {
  /**
   * Called with the values of all filters when one changes. The bar shows the new values once `currentValues` emits
   * them.
   */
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
