/*
 * Talks to the server about documents: it fetches the categories and uploads a file with its
 * details. An upload goes through `RecordChangesService`, which calls `send` with the approvers
 * and is given the toasts for a saved and a pending change.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { findable } from '@tovira/core/http/record-writes';
import { type Code, type EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode, type WorkflowAnswer } from '@tovira/core/workflow';
import type { Observable } from 'rxjs';
import { RecordChangesService } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import { DocumentPath, DocumentUploadRequestFields, type EmployeeDocumentInfo } from './documents-api';

/** The ids of the toasts. */
export enum DocumentUploadResult {
  Success = 'DocumentUploadSuccess',
  Pending = 'DocumentUploadPending',
  Error = 'DocumentUploadError',
  /**
   * Used by the modal, which turns the file down before `upload` is called.
   */
  MaxSizeFileError = 'MaxSizeFileError',
}

@Injectable({ providedIn: 'root' })
export class DocumentUploadService {
  private readonly gateway = inject(GatewayClient);
  private readonly changes = inject(RecordChangesService);

  getCategories(id: EmployeeId): Observable<Code[]> {
    return this.gateway.getList(DocumentPath.categories, addressOf(id));
  }

  /**
   * The caller has to check the file and its details first, as nothing is validated here.
   */
  upload(id: EmployeeId, file: File, info: EmployeeDocumentInfo): Promise<void> {
    return this.changes.submit({
      id,
      jobCode: WorkflowJobCode.Document,
      name: info.documentTitle,
      data: { ...info, file },
      // Builds a new body on each call, with the approvers of that call. Form data takes strings
      // and files only, so the details and the approvers are turned into JSON; a plain object
      // would arrive as `[object Object]`.
      send: approvers => {
        const body = new FormData();
        body.append(DocumentUploadRequestFields.File, file);
        body.append(DocumentUploadRequestFields.EmployeeDocumentInfo, JSON.stringify(info));
        body.append(DocumentUploadRequestFields.Approvers, JSON.stringify(approvers));
        return findable(this.gateway.post<WorkflowAnswer>(DocumentPath.upload, body, addressOf(id)));
      },
      saved: { id: DocumentUploadResult.Success, translationKey: 'mobile.people.document.uploaded' },
      pending: { id: DocumentUploadResult.Pending },
    });
  }
}
