import { Injectable, Pipe, type PipeTransform } from '@angular/core';

const CONTENT_REMOVED = [1, 2, 3];

/** Whether a record's content has been removed for compliance. */
@Injectable({ providedIn: 'root' })
@Pipe({ name: 'performanceIsComplianceErased' })
export class PerformanceIsComplianceErasedPipe implements PipeTransform {
  transform(record: { erasure?: { type: number } | null } | null | undefined): boolean {
    return CONTENT_REMOVED.includes(record?.erasure?.type ?? 0);
  }
}
