import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import {
  PtmTimesheetPath,
  type PtmAnswer,
  type PtmEntryKey,
  type PtmEntryRequest,
  type PtmNotesRequest,
  type PtmSubmitRequest,
  type PtmTimesheet,
  type PtmTimesheetKey,
} from '@tovira/time';
import { map, type Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class PtmTimesheetService {
  private readonly gateway = inject(GatewayClient);

  /** Without `empId`, the user's own. */
  getTimesheet(query: { date: string; empId?: number }): Observable<PtmTimesheet> {
    return this.gateway
      .get<PtmAnswer<PtmTimesheet>>(PtmTimesheetPath.timesheet, { query: { ...query } })
      .pipe(map(({ responses }) => responses));
  }

  saveEntry(entry: PtmEntryRequest): Observable<unknown> {
    return this.gateway.post(PtmTimesheetPath.saveEntry, entry);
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
}
