/*
 * Lists document categories and turns uploads into workflow requests. The details and approvers
 * arrive as JSON parts beside the file and are checked before submission. The document joins the
 * personnel file only when the apply callback runs.
 */
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import {
  DocumentLimits,
  DocumentPath,
  DocumentUploadRequestFields,
  type EmployeeDocumentInfo,
} from '@tovira/people/documents/documents-api';
import type { MakeGatewayArea } from '../area';
import { submitChange } from '../workflow';
import { personnelFile } from './personnel-file';
import { changesBetween, check, codes, describe, isText, ownOrManaged, partsOf, withUploads } from './record-rules';

const CATEGORIES = codes({
  CERT: 'Certificate',
  CONT: 'Contract',
  ID: 'Identification',
  MED: 'Medical note',
  REV: 'Review',
});

export const documentsArea: MakeGatewayArea = ({ inbox }) => ({
  routes(gateway) {
    // The subject is resolved for the sake of its access rules; the answer is the same for
    // everyone.
    gateway.get(DocumentPath.categories, request => ownOrManaged(request) && CATEGORIES);
    withUploads(gateway, uploads =>
      uploads.post(DocumentPath.upload, request => {
        const { company, person, isSelf } = ownOrManaged(request);
        const { file, json } = partsOf(request);
        const info = json(DocumentUploadRequestFields.EmployeeDocumentInfo) as EmployeeDocumentInfo | null;
        const category = describe(CATEGORIES, info?.documentCategory);
        // This also rules out a null info, so the lines below can use it without question marks.
        check(
          info && category && isText(info.documentTitle, DocumentLimits.docTitleMaxLength),
          'A document needs a category and a title.',
        );
        // The limit is inclusive: a file of exactly that many bytes passes.
        check(file.size <= DocumentLimits.megabytes * 1024 * 1024, 'The file is too large.');
        // People's own uploads need the manager's approval, while those made for somebody else
        // need none.
        return submitChange(inbox, request, {
          jobCode: WorkflowJobCode.Document,
          approvers: json(DocumentUploadRequestFields.Approvers),
          approval: isSelf ? 'manager' : 'none',
          about: person,
          description: 'Document for {name}',
          changeGroups: [
            {
              name: 'Document',
              changes: changesBetween(
                {},
                { Title: info.documentTitle, Category: category, File: file.name, Notes: info.notes },
              ),
            },
          ],
          apply: () => void personnelFile(company, person).documents.push({ ...info, file }),
        });
      }),
    );
  },
});
