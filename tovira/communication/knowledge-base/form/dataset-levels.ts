import { computed, inject, type Signal } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import type { OptionSelectorConfiguration } from '@tovira/ui';
import { FieldType, PAGE_SIZE, type DatasetLevel, type DatasetValue, type FormField } from '../knowledge-base-api';
import { LoadDatasetDetail, LoadDatasetValues, LoadMoreDatasetValues } from '../store/knowledge-base.actions';
import {
  getDatasetDetailById,
  getDatasetValues,
  getDatasetValuesError,
  getDatasetValuesHasMore,
  getDatasetValuesLoading,
} from '../store/knowledge-base.slice';
import { datasetOption } from './request-form-helper';

const getDatasetOptions = createSelector(getDatasetValues, values => values.map(datasetOption));

/**
 * A dataset field has a select for each level of its dataset, such as country and city. This loads the levels of a
 * form's fields and the values to choose from. Create it in a field of the form's component.
 */
export class DatasetLevels {
  private readonly store = inject(Store);
  private readonly ids = computed(() =>
    this.fields().flatMap(({ type_id, dataset_id }) => (type_id === FieldType.DATASET_DROPDOWN && dataset_id) || []),
  );
  private readonly datasets = injectSelection(() => {
    const ids = this.ids();
    return state => new Map(ids.map(id => [id, getDatasetDetailById(id)(state)]));
  });
  readonly haveFailed = computed(() => [...this.datasets().values()].some(({ error }) => error));
  readonly areLoaded = computed(() => [...this.datasets().values()].every(({ value }) => value));

  constructor(private readonly fields: Signal<readonly FormField[]>) {}

  load(): void {
    for (const datasetId of this.ids()) this.store.dispatch(LoadDatasetDetail({ datasetId }));
  }

  of({ dataset_id }: FormField): readonly DatasetLevel[] {
    return this.datasets().get(dataset_id ?? '')?.value ?? [];
  }

  /** Loads the values of a level for its select: those that belong to the value that is chosen one level up. */
  loadValues({ dataset_id }: FormField, parent?: DatasetValue): OptionSelectorConfiguration['optionsSource'] {
    const query = { perPage: PAGE_SIZE, datasetId: dataset_id!, dimensionId: parent?.id ?? null };
    const refreshData = () => this.store.dispatch(LoadDatasetValues(query));
    refreshData();
    return {
      items: () => this.store.select(getDatasetOptions),
      loading: () => this.store.select(getDatasetValuesLoading),
      hasMore: () => this.store.select(getDatasetValuesHasMore),
      error: () => this.store.select(getDatasetValuesError),
      loadMore: () => this.store.dispatch(LoadMoreDatasetValues(query)),
      refreshData,
    };
  }
}
