/** Paths and records of an employee's documents. Plain data: the stand-in gateway imports this file. */
export const DocumentPath = {
  /** GET returns a list of codes. */
  categories: '/api/v1/employees/:eeid/document-categories',
  /** POST of the parts `DocumentUploadRequestFields`, through the workflow. All but the file are JSON. */
  upload: '/api/v1/employees/:eeid/documents',
} as const;

export enum DocumentUploadRequestFields {
  File = 'file',
  EmployeeDocumentInfo = 'employeeDocumentInfo',
  Approvers = 'approvers',
}

export const DocumentLimits = { notesMaxLength: 4000, docTitleMaxLength: 50, megabytes: 10, years: 5 } as const;

export interface EmployeeDocumentInfo {
  documentCategory: string;
  documentTitle: string;
  expirationDate: string | null;
  notes: string;
  isViewableByEmployee: boolean;
}
