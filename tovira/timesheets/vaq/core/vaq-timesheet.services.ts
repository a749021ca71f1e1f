import { Injectable } from '@angular/core';
import { SecondTries } from '@tovira/core/http/second-tries';
import type * as Api from '@tovira/time';
import { MY_PERSONA, VaqApiServiceBase, VaqTimesheetPath as Path } from '@tovira/time';
import type { Observable } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class VaqTimesheetService extends VaqApiServiceBase {
  private readonly tries = new SecondTries<Api.VaqTimesheet>();

  getTimesheet(date: string, personaId: string) {
    return this.get<Api.VaqTimesheet>('ta', Path.timesheet, { params: { personaId, date } });
  }

  /** A form that adds to a timesheet says when it opens: what it sends a second time must not be there twice. */
  beginAdding(date: string, personaId: string): void {
    this.tries.begin(this.getTimesheet(date, personaId));
  }

  addOnce(
    input: object,
    add$: Observable<unknown>,
    alikeIn: (timesheet: Api.VaqTimesheet) => { id: string }[],
  ): Observable<unknown> {
    return this.tries.make(input, add$, alikeIn);
  }

  getIssueTypes() {
    return this.get<Api.VaqIssueType[]>('ta', Path.issueTypes);
  }

  getResolutionTypes() {
    return this.get<Api.VaqResolutionType[]>('ta', Path.resolutionTypes);
  }

  addTimesheetEdit(date: string, dayPartIndex: number, body: Api.VaqTimeEditBody, personaId: string) {
    return this.send('ta', 'POST', Path.edits, { params: { personaId, date, dayPartIndex }, body });
  }

  cancelTimesheetEdit(date: string, dayPartIndex: number, editId: string, personaId: string) {
    return this.send('ta', 'DELETE', Path.edit, { params: { personaId, date, dayPartIndex, editId }, body: {} });
  }

  savePunch(body: Api.VaqPunchRequest, personaId: string) {
    return this.send('ta', 'POST', Path.punches, { params: { personaId }, body });
  }

  submitTimesheet(date: string, personaId: string, days: Api.VaqAggregateDay[]) {
    return this.send('ta', 'POST', Path.submit, { params: { personaId, date }, body: { days } });
  }

  setStatus(date: string, personaId: string, body: Api.VaqStatusChange) {
    return this.send('ta', 'PUT', Path.status, { params: { personaId, date }, body });
  }

  copyFrom(fromDate: string, date: string, personaId: string) {
    return this.send('ta', 'POST', Path.copy, { params: { personaId, date }, body: { fromDate } });
  }

  processPunches(date: string, personaId: string) {
    return this.send('ta', 'POST', Path.processPunches, { params: { personaId, date }, body: {} });
  }

  resolveIssue(body: Api.VaqIssueResolution, personaId: string) {
    return this.send('ta', 'POST', Path.resolutions, { params: { personaId }, body });
  }

  setScheduledShift(date: string, body: Api.VaqScheduledShift, personaId: string) {
    return this.send('ta', 'PUT', Path.scheduledShift, { params: { personaId, date }, body });
  }

  getTeamTimesheet(filters: Api.VaqTeamFilters) {
    return this.get<Api.VaqTeamTimesheet>('ta', Path.teamTimesheet, { query: { ...filters } });
  }

  approveTeamTimesheets(startDate: string, personaIds: string[]) {
    return this.send('ta', 'POST', Path.teamApproval, { body: { startDate, personaIds } });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTimesheetEditService extends VaqApiServiceBase {
  getTimesheetHistoryForPersona(startDate: string, endDate: string, personaId: string) {
    return this.get<Api.VaqTimesheetChange[]>('ta', Path.history, {
      params: { personaId },
      query: { startDate, endDate },
    });
  }

  getMyTimesheetHistory(startDate: string, endDate: string) {
    return this.getTimesheetHistoryForPersona(startDate, endDate, MY_PERSONA);
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTimesheetConfigGroupService extends VaqApiServiceBase {
  getTimesheetConfigGroupForPersona(date: string, personaId: string) {
    return this.get<Api.VaqTimesheetConfigGroup>('ta', Path.configGroup, { params: { personaId, date } });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTimesheetMessageService extends VaqApiServiceBase {
  saveNoteToTimesheetDay = (note: Api.VaqNewNote, personaId: string) => this.save('day', note, personaId);
  saveNoteToTimesheetEdit = (note: Api.VaqNewNote, personaId: string) => this.save('edit', note, personaId);
  saveNoteToTimesheetPunch = (note: Api.VaqNewNote, personaId: string) => this.save('punch', note, personaId);
  saveNoteToMyTimesheetDay = (note: Api.VaqNewNote) => this.save('day', note, MY_PERSONA);
  saveNoteToMyTimesheetEdit = (note: Api.VaqNewNote) => this.save('edit', note, MY_PERSONA);
  saveNoteToMyTimesheetPunch = (note: Api.VaqNewNote) => this.save('punch', note, MY_PERSONA);

  private save(kind: Api.VaqNoteKind, body: Api.VaqNewNote, personaId: string) {
    return this.send('ta', 'POST', Path.notes, { params: { personaId, kind }, body });
  }
}
