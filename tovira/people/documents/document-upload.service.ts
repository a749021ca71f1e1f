import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import { type Code, type EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode, type WorkflowAnswer } from '@tovira/core/workflow';
import type { AppBarAction } from '@tovira/ui';
import { map, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { RecordChangesService } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import {
  DocumentPath,
  DocumentUploadRequestFields,
  type EmployeeDocument,
  type EmployeeDocumentInfo,
} from './documents-api';

/** The ids of the toasts. */
export enum DocumentUploadResult {
  Success = 'DocumentUploadSuccess',
  Pending = 'DocumentUploadPending',
  Error = 'DocumentUploadError',
  MaxSizeFileError = 'MaxSizeFileError',
}

@Injectable({ providedIn: 'root' })
export class DocumentUploadService {
  private readonly gateway = inject(GatewayClient);
  private readonly rights = inject(EmployeeRightsService);
  private readonly changes = inject(RecordChangesService);
  private readonly tries = new SecondTries<EmployeeDocument[]>();

  /** For the app bar of a person's hub. */
  getActions(employeeId: EmployeeId): Observable<AppBarAction[]> {
    const form = async () => (await import('./add-document-modal.component')).AddDocumentModalComponent;
    const add = {
      icon: 'upload',
      label: { translationKey: 'mobile.people.document.add' },
      handler: () => this.changes.openForm(employeeId, form, { employeeId }),
    };
    return this.rights
      .may(employeeId, { own: ['CORE_MYSELF_PROFILE_EDIT'], team: ['CORE_TEAM_VIEW'] })
      .pipe(map(mayAdd => (mayAdd ? [add] : [])));
  }

  getCategories(id: EmployeeId): Observable<Code[]> {
    return this.gateway.getList(DocumentPath.categories, addressOf(id));
  }

  /** Call this when the form opens whose document `upload` will send. */
  beginToUpload(id: EmployeeId): void {
    this.tries.begin(this.gateway.getList(DocumentPath.list, addressOf(id)));
  }

  upload(id: EmployeeId, file: File, info: EmployeeDocumentInfo): Promise<void> {
    const data = { ...info, file };
    const alikeIn = (documents: EmployeeDocument[]) =>
      documents
        .filter(
          ({ documentTitle, documentCategory, fileName }) =>
            documentTitle === info.documentTitle &&
            documentCategory === info.documentCategory &&
            fileName === file.name,
        )
        .map(({ documentId }) => ({ id: documentId, workflowStatus: 'applied' as const }));
    return this.changes.submit({
      id,
      jobCode: WorkflowJobCode.Document,
      data,
      send: approvers => {
        const body = new FormData();
        body.append(DocumentUploadRequestFields.File, file);
        body.append(DocumentUploadRequestFields.EmployeeDocumentInfo, JSON.stringify(info));
        body.append(DocumentUploadRequestFields.Approvers, JSON.stringify(approvers));
        const upload$ = this.gateway.post<WorkflowAnswer>(DocumentPath.upload, body, addressOf(id));
        return this.tries.make(data, upload$, alikeIn);
      },
      saved: { id: DocumentUploadResult.Success, translationKey: 'mobile.people.document.uploaded' },
      pending: { id: DocumentUploadResult.Pending },
    });
  }
}
