/*
 * Offers the "add document" action, fetches document categories and uploads files, and caches the
 * categories per employee in NgRx state. The service talks to the gateway and hands uploads to the
 * record changes service, which also gets the toast ids. The effects connect the service to the
 * store: a conditional request becomes a plain one if nothing is cached, and the plain one ends in
 * a success or fail action. The reducer stores successful answers, which the selector and the
 * conditional effect then read.
 */
import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { type Code, type EmployeeId } from '@tovira/core/people';
import { injectSettle } from '@tovira/core/state/settle';
import { WorkflowJobCode } from '@tovira/core/workflow';
import type { AppBarAction } from '@tovira/ui';
import { filter, map, mergeMap, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { RecordChangesService } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import { DocumentPath, DocumentUploadRequestFields, type EmployeeDocumentInfo } from './documents-api';

/** The ids of the toasts. */
export enum DocumentUploadResult {
  Success = 'DocumentUploadSuccess',
  Pending = 'DocumentUploadPending',
  Error = 'DocumentUploadError',
  MaxSizeFileError = 'MaxSizeFileError',
}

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
export const GetDocumentCategoryIfNotLoaded = createAction(
  '[Document upload] Get document category if not loaded',
  withPayload<OfEmployee>(),
);

/**
 * A success replaces the employee's list and leaves the others alone. Loading and failure are not
 * recorded here, so an id without a list says nothing about whether a request was made.
 */
export const documentUploadFeature = createFeature({
  name: 'documentUpload',
  reducer: createReducer(
    { documentCategories: {} as Record<EmployeeId, Code[] | undefined> },
    on(GetDocumentCategorySuccess, (state, { payload }) => ({
      documentCategories: { ...state.documentCategories, [payload.employeeId]: payload.categories },
    })),
  ),
});

export const selectDocumentCategoriesByEmployee = ({ employeeId }: OfEmployee) =>
  createSelector(documentUploadFeature.selectDocumentCategories, categories => categories[employeeId]);

@Injectable({ providedIn: 'root' })
export class DocumentUploadService {
  private readonly gateway = inject(GatewayClient);
  private readonly rights = inject(EmployeeRightsService);
  private readonly changes = inject(RecordChangesService);

  /** For the app bar of a person's hub. */
  getActions(employeeId: EmployeeId): Observable<AppBarAction[]> {
    // Passed on as a function, so the modal's code is fetched when the form is asked for and not
    // when the app bar is drawn.
    const form = async () => (await import('./add-document-modal.component')).AddDocumentModalComponent;
    const add = {
      icon: 'upload',
      label: { translationKey: 'mobile.people.document.add' },
      handler: () => this.changes.openForm(employeeId, form, { employeeId }),
    };
    // For the user's own record the profile edit flag decides, for somebody else's the team flag.
    // Without the right the stream gives an empty list, so the app bar can bind to it without a
    // null check.
    return this.rights
      .may(employeeId, { own: ['CORE_MYSELF_PROFILE_EDIT'], team: ['CORE_TEAM_VIEW'] })
      .pipe(map(mayAdd => (mayAdd ? [add] : [])));
  }

  getCategories(id: EmployeeId): Observable<Code[]> {
    return this.gateway.get(DocumentPath.categories, addressOf(id));
  }

  /**
   * Hands the change to `RecordChangesService.submit`, which is given the data, the way to send it
   * and the toasts for a saved and a pending result.
   */
  upload(id: EmployeeId, file: File, info: EmployeeDocumentInfo): Promise<void> {
    return this.changes.submit({
      id,
      jobCode: WorkflowJobCode.Document,
      data: { ...info, file },
      // The body is built in here because the approvers are known only as the argument of this
      // callback. Form data carries text or files, so the info and the approvers go in as JSON
      // strings while the file is appended as it is.
      send: approvers => {
        const body = new FormData();
        body.append(DocumentUploadRequestFields.File, file);
        body.append(DocumentUploadRequestFields.EmployeeDocumentInfo, JSON.stringify(info));
        body.append(DocumentUploadRequestFields.Approvers, JSON.stringify(approvers));
        return this.gateway.post(DocumentPath.upload, body, addressOf(id));
      },
      saved: { id: DocumentUploadResult.Success, translationKey: 'mobile.people.document.uploaded' },
      pending: { id: DocumentUploadResult.Pending },
    });
  }
}

@Injectable()
export class DocumentUploadEffects {
  private readonly actions = inject(Actions);
  private readonly documents = inject(DocumentUploadService);
  /**
   * A signal, so that the filter below can read the current cache synchronously for each action.
   */
  private readonly known = inject(Store).selectSignal(documentUploadFeature.selectDocumentCategories);
  private readonly settle = injectSettle();

  /**
   * An empty list is truthy and counts as loaded, so an employee without categories isn't asked
   * for again. An id whose request failed has no list, so the next conditional action asks once
   * more.
   */
  readonly getIfNotLoaded$ = createEffect(() =>
    this.actions.pipe(
      ofType(GetDocumentCategoryIfNotLoaded),
      filter(({ payload }) => !this.known()[payload.employeeId]),
      map(({ payload }) => GetDocumentCategory(payload)),
    ),
  );

  /**
   * `mergeMap` lets requests for different employees run side by side; `switchMap` would drop the
   * first employee's answer when a second is asked for. Both outcomes carry the `employeeId`,
   * which tells the reducer whose list it is.
   */
  readonly get$ = createEffect(() =>
    this.actions.pipe(
      ofType(GetDocumentCategory),
      mergeMap(({ payload: { employeeId } }) =>
        this.settle(
          this.documents.getCategories(employeeId),
          categories => GetDocumentCategorySuccess({ employeeId, categories }),
          error => GetDocumentCategoryFail({ employeeId, error }),
        ),
      ),
    ),
  );
}
