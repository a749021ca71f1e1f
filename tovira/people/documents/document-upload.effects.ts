/*
 * Loads the document categories of an employee into the store. A request to load them if needed
 * becomes a real load only when none are stored, and the load ends in a success or a failure
 * action for that same employee.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, mergeMap } from 'rxjs';
import { DocumentUploadService } from './document-upload.service';
import {
  GetDocumentCategory,
  GetDocumentCategoryFail,
  GetDocumentCategoryIfNotLoaded,
  GetDocumentCategorySuccess,
  documentUploadFeature,
} from './document-upload.slice';

@Injectable()
export class DocumentUploadEffects {
  private readonly actions = inject(Actions);
  private readonly documents = inject(DocumentUploadService);
  private readonly known = inject(Store).selectSignal(documentUploadFeature.selectDocumentCategories);
  /**
   * `mergeMap` lets loads for different employees run side by side; with `switchMap`, a second
   * employee would cancel the first.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));

  /**
   * An entry that has no value, for instance after a failure, passes the filter. An empty list
   * counts as loaded, because an array is truthy.
   */
  readonly getIfNotLoaded$ = createEffect(() =>
    this.actions.pipe(
      ofType(GetDocumentCategoryIfNotLoaded),
      filter(({ payload }) => !this.known()[payload.employeeId]?.value),
      map(({ payload }) => GetDocumentCategory(payload)),
    ),
  );

  readonly get$ = this.loadEachOn(
    GetDocumentCategory,
    ({ payload: { employeeId } }) => this.documents.getCategories(employeeId),
    (categories, { payload: { employeeId } }) => GetDocumentCategorySuccess({ employeeId, categories }),
    (error, { payload: { employeeId } }) => GetDocumentCategoryFail({ employeeId, error }),
  );
}
