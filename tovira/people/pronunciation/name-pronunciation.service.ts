import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { EmployeeId } from '@tovira/core/people';
import type { Observable } from 'rxjs';
import { addressOf } from '../records/record-page';
import { RecordPath, type NamePronunciation } from '../records/records-api';

/** Plays only audio that is embedded in the record, never a URL. */
export const playableOf = (recording: string | null | undefined) =>
  recording?.startsWith('data:audio/') ? recording : null;

@Injectable({ providedIn: 'root' })
export class NamePronunciationService {
  private readonly gateway = inject(GatewayClient);

  getNamePronunciation(eeid: EmployeeId): Observable<NamePronunciation> {
    return this.gateway.get(RecordPath.pronunciation, addressOf(eeid));
  }

  save(eeid: EmployeeId, pronunciation: NamePronunciation): Observable<NamePronunciation> {
    return this.gateway.put(RecordPath.pronunciation, pronunciation, addressOf(eeid));
  }
}
