import { DestroyRef, computed, inject, signal, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isGone } from '@frame/state/loadable';
import { Store, createSelector } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import type { OptionSelectorConfiguration } from '@tovira/ui';
import { HrsdDatasetService } from '../hrsd-api.services';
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
const getOptionalDatasetOptions = createSelector(getDatasetOptions, options =>
  options.length ? [{ value: { name: '' }, label: { translationKey: 'pellora.None' } }, ...options] : [],
);

/**
 * A dataset field has a select for each level of its dataset, such as country and city. This loads the levels of a
 * form's fields and the values to choose from. Create it in a field of the form's component.
 */
export class DatasetLevels {
  private readonly store = inject(Store);
  private readonly service = inject(HrsdDatasetService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly ids = computed(() =>
    this.fields().flatMap(({ type_id, dataset_id }) => (type_id === FieldType.DATASET_DROPDOWN && dataset_id) || []),
  );
  private readonly datasets = injectSelection(() => {
    const ids = this.ids();
    return state => new Map(ids.map(id => [id, getDatasetDetailById(id)(state)]));
  });
  /** A dataset that HR has removed has no levels, but doesn't keep the user from the other questions. */
  readonly haveFailed = computed(() => [...this.datasets().values()].some(({ error }) => error && !isGone(error)));
  readonly areLoaded = computed(() =>
    [...this.datasets().values()].every(({ value, error }) => value || isGone(error)),
  );
  /** Ids of values that have none below them, because the branches of their dataset differ in depth. */
  readonly lastIds = signal<readonly string[]>([]);

  constructor(private readonly fields: Signal<readonly FormField[]>) {}

  load(): void {
    for (const datasetId of this.ids()) this.store.dispatch(LoadDatasetDetail({ datasetId }));
  }

  of({ dataset_id }: FormField): readonly DatasetLevel[] {
    return this.datasets().get(dataset_id ?? '')?.value ?? [];
  }

  isLast({ id }: DatasetValue): boolean {
    return this.lastIds().includes(id ?? '');
  }

  /** Asks whether there is anything to choose below a value. */
  lookBelow({ dataset_id }: FormField, { id }: DatasetValue): void {
    if (!id || this.lastIds().includes(id)) return;
    this.service
      .getDatasetValues(1, dataset_id!, id)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: ({ body }) => body?.length || this.lastIds.update(ids => [...ids, id]),
        // The form calls this again when the next select opens, which also shows the failure.
        error: () => undefined,
      });
  }

  /** Loads the values of a level for its select: those that belong to the value that is chosen one level up. */
  loadValues({ dataset_id, required }: FormField, parent?: DatasetValue): OptionSelectorConfiguration['optionsSource'] {
    const query = { perPage: PAGE_SIZE, datasetId: dataset_id!, dimensionId: parent?.id ?? null };
    const refreshData = () => this.store.dispatch(LoadDatasetValues(query));
    refreshData();
    return {
      items: () => this.store.select(required ? getDatasetOptions : getOptionalDatasetOptions),
      loading: () => this.store.select(getDatasetValuesLoading),
      hasMore: () => this.store.select(getDatasetValuesHasMore),
      error: () => this.store.select(getDatasetValuesError),
      loadMore: () => this.store.dispatch(LoadMoreDatasetValues(query)),
      refreshData,
    };
  }
}
