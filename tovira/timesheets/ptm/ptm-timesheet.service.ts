import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import {
  PtmTimesheetPath,
  type PtmAnswer,
  type PtmDayPart,
  type PtmEntryChange,
  type PtmEntryKey,
  type PtmEntryRequest,
  type PtmNotesRequest,
  type PtmSubmitRequest,
  type PtmTimesheet,
  type PtmTimesheetKey,
} from '@tovira/time/ptm';
import { map, switchMap, type Observable } from 'rxjs';
import { changeEntry, entryIn } from './day/entry-changes';

function isMadeFrom(sent: PtmEntryRequest, entry: PtmDayPart): boolean {
  const amounts = ['duration', 'amount', 'quantityGoods'] as const;
  return (
    entry.kind === sent.kind &&
    entry.payCodeId === sent.payCodeId &&
    amounts.every(field => sent[field] === undefined || sent[field] === entry[field]) &&
    (!sent.startTime || sent.startTime === entry.timeIn?.slice(11, 16)) &&
    (!sent.endTime || sent.endTime === entry.timeOut?.slice(11, 16))
  );
}

@Injectable({ providedIn: 'root' })
export class PtmTimesheetService {
  private readonly gateway = inject(GatewayClient);
  private readonly tries = new SecondTries<PtmTimesheet>();

  /** Without `empId`, the user's own. */
  getTimesheet(query: { date: string; empId?: number }): Observable<PtmTimesheet> {
    return this.gateway
      .get<PtmAnswer<PtmTimesheet>>(PtmTimesheetPath.timesheet, { query: { ...query } })
      .pipe(map(({ responses }) => responses));
  }

  /** Called when the form for a new entry opens, which `saveEntry` then sends. Takes the query for its timesheet. */
  beginEntry(query: { date: string; empId?: number }): void {
    this.tries.begin(this.getTimesheet(query));
  }

  saveEntry({ shown, isManager, ...entry }: PtmEntryChange): Observable<unknown> {
    const save = (request: PtmEntryRequest) => this.gateway.post(PtmTimesheetPath.saveEntry, request);
    if (shown) {
      return this.getTimesheetWith(entry, isManager).pipe(
        map(timesheet => entryIn(timesheet, entry)),
        switchMap(latest => save(latest ? changeEntry(latest, shown, entry) : entry)),
      );
    }
    return this.tries.make(
      entry,
      save(entry),
      ({ days }) => days.find(({ date }) => date === entry.date)?.entries.filter(one => isMadeFrom(entry, one)) ?? [],
    );
  }

  saveNotes(request: PtmNotesRequest): Observable<unknown> {
    return this.gateway.post(PtmTimesheetPath.saveNotes, request);
  }

  deleteEntry(key: PtmEntryKey): Observable<unknown> {
    return this.gateway.post(PtmTimesheetPath.deleteEntry, key);
  }

  submit(request: PtmSubmitRequest): Observable<unknown> {
    return this.gateway.post(PtmTimesheetPath.submit, request);
  }

  open(key: PtmTimesheetKey): Observable<unknown> {
    return this.gateway.post(PtmTimesheetPath.open, key);
  }

  private getTimesheetWith({ empId, date }: PtmTimesheetKey, isManager: boolean): Observable<PtmTimesheet> {
    return this.getTimesheet({ date, ...(isManager && { empId }) });
  }
}
