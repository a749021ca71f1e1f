import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { createEffect } from '@ngrx/effects';
import type { EmployeeId } from '@tovira/core/people';
import type { Observable } from 'rxjs';
import { loadRecords, personRecords } from '../records/person-records';
import { addressOf } from '../records/record-page';
import { RecordPath, type NamePronunciation } from '../records/records-api';

export const pronunciationRecords = personRecords<NamePronunciation>('Name Pronunciation', 'namePronunciation');

/** Only audio that came with the record is played, never an address. */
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

@Injectable()
export class NamePronunciationEffects {
  private readonly namePronunciationService = inject(NamePronunciationService);

  readonly getNamePronunciation$ = createEffect(() =>
    loadRecords(pronunciationRecords, eeid => this.namePronunciationService.getNamePronunciation(eeid)),
  );
}
