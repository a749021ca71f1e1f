import { HttpErrorResponse } from '@angular/common/http';
import { toProblemDetail } from '@frame/http';
import { EDIT_NOT_ALLOWED } from './giving-api';

/** The type is an address on a domain that differs between installations: only its path counts. */
export function isEditNotAllowed(error: unknown): boolean {
  const type = error instanceof HttpErrorResponse ? toProblemDetail(error)?.type : undefined;
  return type?.replace(/^https?:\/\/[^/]+/i, '') === EDIT_NOT_ALLOWED;
}
