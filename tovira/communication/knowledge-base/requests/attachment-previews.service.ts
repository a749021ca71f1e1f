/*
 * Fetches an attachment's page images one by one and turns them into data URLs. The page count
 * comes first and decides how many images are requested.
 */
import { Injectable, inject } from '@angular/core';
import { concatMap, range, switchMap, type Observable } from 'rxjs';
import { HrsdRequestsService } from '../hrsd-api.services';
import type { Attachment, DocumentType } from '../knowledge-base-api';

/** An attachment, and the record that it belongs to. */
interface AttachmentPlace {
  requestId: string;
  attachment: Attachment;
  docType: DocumentType;
  commentId?: string;
}

@Injectable({ providedIn: 'root' })
export class AttachmentPreviewsService {
  private readonly requests = inject(HrsdRequestsService);

  /** The attachment's pages as data URLs, in order; empty if it has no preview. */
  pagesOf({ requestId, attachment, docType, commentId }: AttachmentPlace, limit = Infinity): Observable<string> {
    // With 5 pages and a limit of 1, `range(1, 1)` gives page 1 only; without a limit it gives 1
    // to 5, and a count of 0 completes without a value. `concatMap` waits for each page before it
    // requests the next, which keeps the order.
    return this.requests.getRequestAttachmentPageCount(requestId, attachment.id, docType, commentId).pipe(
      switchMap(({ page_count }) => range(1, Math.min(page_count, limit))),
      concatMap(page => this.requests.getRequestAttachmentPreview(requestId, attachment.id, page, docType, commentId)),
      concatMap(dataUrlOf),
    );
  }
}

function dataUrlOf(image: Blob): Promise<string> {
  // Wraps the reader's callbacks in a promise, so that a read error fails the whole page stream.
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(image);
  });
}
