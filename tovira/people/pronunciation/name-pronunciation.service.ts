/*
 * Reads and writes a person's pronunciation record through the gateway. Reading fills the gaps of
 * the answer, so callers get a complete record. Saving combines a read and a PUT into one change
 * and hands it to the write queue under the key of that person's record.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { changeRecord } from '@tovira/core/http/record-writes';
import type { EmployeeId } from '@tovira/core/people';
import { WriteQueue } from '@tovira/core/state/write-queue';
import { firstValueFrom, map, type Observable } from 'rxjs';
import { RecordChangesService } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import { RecordPath, type NamePronunciation } from '../records/records-api';

const NONE: NamePronunciation = { phoneticFirstName: '', phoneticLastName: '', recording: null };

/** Plays only audio that is embedded in the record, never a URL. */
export const playableOf = (recording: string | null | undefined) =>
  recording?.startsWith('data:audio/') ? recording : null;

@Injectable({ providedIn: 'root' })
export class NamePronunciationService {
  private readonly gateway = inject(GatewayClient);
  private readonly changes = inject(RecordChangesService);
  private readonly queue = inject(WriteQueue);

  getNamePronunciation(eeid: EmployeeId): Observable<NamePronunciation> {
    // Spreading null adds nothing, so an empty answer becomes NONE. An answer with just a first
    // name keeps '' as the last name and null as the recording.
    return this.gateway
      .get<Partial<NamePronunciation> | null>(RecordPath.pronunciation, { ...addressOf(eeid), mayBeEmpty: true })
      .pipe(map(stored => ({ ...NONE, ...stored })));
  }

  /**
   * Emits what was saved.
   *
   * @param shown the values with which the form opened
   */
  save(eeid: EmployeeId, entered: NamePronunciation, shown: NamePronunciation): Promise<NamePronunciation> {
    // The answer to the PUT is dropped and replaced by the values that were sent, because the
    // gateway may answer with nothing.
    const save$ = changeRecord(this.getNamePronunciation(eeid), shown, entered, changed =>
      this.gateway.put(RecordPath.pronunciation, changed, addressOf(eeid)).pipe(map(() => changed)),
    );
    // If the change yields no value, the entered values are the result.
    return firstValueFrom(this.queue.inTurn(this.changes.recordOf(eeid), save$.pipe(map(saved => saved ?? entered))));
  }
}
