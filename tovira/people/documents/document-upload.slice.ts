/*
 * Keeps the document categories of each employee in NgRx state, one `Loadable` per employee id. A
 * request marks the employee's entry as loading, and a success or failure action for the same id
 * then settles it. The reducer cases share one helper, so a change for one employee is addressed
 * by id, and the two selector factories read the value or the error back out.
 */
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import type { Code, EmployeeId } from '@tovira/core/people';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';

type OfEmployee<More = unknown> = { employeeId: EmployeeId } & More;
export const GetDocumentCategory = createAction('[Document upload] Get document category', withPayload<OfEmployee>());
export const GetDocumentCategorySuccess = createAction(
  '[Document upload] Get document category success',
  withPayload<OfEmployee<{ categories: Code[] }>>(),
);
export const GetDocumentCategoryFail = createAction(
  '[Document upload] Get document category fail',
  withPayload<OfEmployee<{ error: unknown }>>(),
);
/**
 * No reducer case answers this action, so dispatching it leaves the state as it is. The entry
 * turns to loading with `GetDocumentCategory`.
 */
export const GetDocumentCategoryIfNotLoaded = createAction(
  '[Document upload] Get document category if not loaded',
  withPayload<OfEmployee>(),
);

type Categories = Loadable<Code[] | undefined>;

/**
 * `change` maps the employee's entry to its next state. `notLoaded(undefined)` is passed as the
 * entry for an id that has none yet, so the first request for an employee needs no setup.
 */
const withCategories = (
  state: { documentCategories: ByKey<Categories> },
  employeeId: EmployeeId,
  change: (categories: Categories) => Categories,
) => ({ documentCategories: withEntry(state.documentCategories, employeeId, notLoaded(undefined), change) });

export const documentUploadFeature = createFeature({
  name: 'documentUpload',
  reducer: createReducer<{ documentCategories: ByKey<Categories> }>(
    { documentCategories: {} },
    on(GetDocumentCategory, (state, { payload }) => withCategories(state, payload.employeeId, loading)),
    on(GetDocumentCategorySuccess, (state, { payload }) =>
      withCategories(state, payload.employeeId, () => loaded(payload.categories)),
    ),
    on(GetDocumentCategoryFail, (state, { payload }) =>
      withCategories(state, payload.employeeId, categories => failed(categories, payload.error)),
    ),
  ),
});

/**
 * Gives undefined while the employee has no entry, so callers must tell that apart from an empty
 * list of categories.
 */
export const selectDocumentCategoriesByEmployee = ({ employeeId }: OfEmployee) =>
  createSelector(documentUploadFeature.selectDocumentCategories, categories => categories[employeeId]?.value);
export const selectDocumentCategoriesError = ({ employeeId }: OfEmployee) =>
  createSelector(documentUploadFeature.selectDocumentCategories, categories => categories[employeeId]?.error);
