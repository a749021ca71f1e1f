/*
 * Sends the timesheet requests and evens out their responses. Reads fill in lists that a response
 * leaves out, so that selectors and views can go through them unchecked. Changes to an existing
 * edit, punch or shift hand `changeRecord` three things: the entry as the server has it now, the
 * entry as the form showed it, and the new values. Additions and other changes can be wrapped in
 * `addOnce` or `changeOnce`, which read the timesheet again to find out whether a write has
 * already been made. The user's own data goes through the same requests, with `MY_PERSONA` as the
 * persona id.
 */
import { Injectable, inject } from '@angular/core';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import {
  MY_PERSONA,
  VaqApiServiceBase,
  VaqTimesheetPath as Path,
  type VaqAggregateDay,
  type VaqIssueResolution,
  type VaqIssueType,
  type VaqNewNote,
  type VaqNoteKind,
  type VaqPunchRequest,
  type VaqResolutionType,
  type VaqScheduledShift,
  type VaqStatusChange,
  type VaqTeamFilters,
  type VaqTeamTimesheet,
  type VaqTimeEdit,
  type VaqTimeEditBody,
  type VaqTimesheet,
  type VaqTimesheetChange,
  type VaqTimesheetConfigGroup,
  type VaqTimesheetDay,
  type VaqTimesheetPunch,
  type VaqTimesheetRecord,
  type VaqTimesheetRef,
} from '@tovira/time/vaq';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { isoDay } from '@tovira/ui/formats/local-days';
import { map, type Observable } from 'rxjs';
import { editsIn, punchesIn } from './already-saved';
import { editBodyOf, scheduledShiftOf, valuesOfEdit, valuesOfPunch } from './entry-values';
import { readTimesheet } from './read-timesheet';
import { VaqEntryTextsService } from './vaq-entry-texts.service';

@Injectable({ providedIn: 'root' })
export class VaqTimesheetService extends VaqApiServiceBase {
  /**
   * One instance serves all `addOnce` calls, as the service itself is provided in root.
   */
  private readonly tries = new SecondTries<VaqTimesheet>();
  private readonly texts = inject(VaqEntryTextsService);

  /**
   * `date` picks the pay period and needn't be its first day: the callers pass a start date, the
   * end date of the period before, or a day in between.
   */
  getTimesheet(date: string, personaId: string) {
    return this.get<VaqTimesheetRecord>('ta', Path.timesheet, { params: { personaId, date } }).pipe(
      map(record => readTimesheet(record, date)),
    );
  }

  /**
   * Adds an entry, a punch or a note. If the response is lost, saving it again doesn't add it twice.
   *
   * @param date a day of the pay period that will list it
   */
  addOnce(
    write: { payload: { timesheet: VaqTimesheetRef } },
    add$: Observable<unknown>,
    alikeIn: (timesheet: VaqTimesheet) => { id: unknown }[],
    date = write.payload.timesheet.startDate,
  ): Observable<unknown> {
    // Reads the timesheet at `date`, not always at the start of the one on screen, because an
    // entry may be listed in a different period. Looking in the wrong one would miss an entry that
    // was saved.
    return this.tries.make(write, add$, alikeIn, this.getTimesheet(date, write.payload.timesheet.personaId));
  }

  /** Makes a change, unless the server has made it already at a try whose response was lost. */
  changeOnce(
    timesheet: VaqTimesheetRef,
    change$: Observable<unknown>,
    isDone: (timesheet: VaqTimesheet) => boolean,
  ): Observable<unknown> {
    return unlessDone(change$, this.getShown(timesheet).pipe(map(isDone)));
  }

  /**
   * Requests the timesheet from the server again instead of using the copy in the store. The
   * change methods look up their entry in it, so they see what others have saved since the form
   * opened.
   */
  private getShown({ startDate, personaId }: VaqTimesheetRef): Observable<VaqTimesheet> {
    return this.getTimesheet(startDate, personaId);
  }

  getIssueTypes(personaId?: string) {
    return this.getList<VaqIssueType>('ta', Path.issueTypes, { personaId });
  }

  getResolutionTypes(personaId?: string) {
    // A type without a code gets its `nameKey` as the code; an existing code is kept.
    return this.getList<VaqResolutionType>('ta', Path.resolutionTypes, { personaId }).pipe(
      map(types => types.map(type => ({ ...type, code: type.code ?? type.nameKey }))),
    );
  }

  /**
   * Also saves changes: `changeTimesheetEdit` calls it with a body rebuilt from the values to be
   * saved.
   */
  addTimesheetEdit(date: string, dayPartIndex: number, body: VaqTimeEditBody, personaId: string) {
    return this.send('ta', 'POST', Path.edits, { params: { personaId, date, dayPartIndex }, body });
  }

  /** @param shown the entry as it was when the form opened */
  changeTimesheetEdit(
    date: string,
    dayPartIndex: number,
    body: VaqTimeEditBody,
    shown: VaqTimeEdit,
    timesheet: VaqTimesheetRef,
  ) {
    // The lookup by id gives undefined if the edit has been removed since the form opened. The
    // save callback builds its body from the values it is handed, not from `body`, so it must not
    // be shortened to send the form's body directly.
    return changeRecord(
      this.getShown(timesheet).pipe(map(sheet => editsIn(sheet).find(({ id }) => id === shown.id))),
      shown,
      valuesOfEdit(body),
      values => this.addTimesheetEdit(date, dayPartIndex, editBodyOf(values), timesheet.personaId),
      // The form takes the time code from the configuration, which may say more about it.
      edit => valuesOfEdit(edit.timeCode.code === body.timeCode.code ? { ...edit, timeCode: body.timeCode } : edit),
      [
        {
          fields: ['timeEditType', 'timeCode', 'startTime', 'endTime', 'duration', 'currency', 'numeric'],
          // Names the edit in one line, with a time range if both times are there and the amount
          // otherwise. An edit from 09:00 to 17:00 shows its times; one with just a duration shows
          // that.
          textOf: edit => {
            const { startTime, endTime, timeCode } = edit;
            const amount = startTime && endTime ? this.texts.timesOnDay(startTime, endTime) : this.texts.amountOf(edit);
            return titleLine(this.texts.timeCodeLabel(timeCode), amount);
          },
        },
      ],
    );
  }

  cancelTimesheetEdit(date: string, dayPartIndex: number, editId: string, personaId: string) {
    return this.send('ta', 'DELETE', Path.edit, { params: { personaId, date, dayPartIndex, editId }, body: {} });
  }

  savePunch(body: VaqPunchRequest, personaId: string) {
    return this.send('ta', 'POST', Path.punches, { params: { personaId }, body });
  }

  /** @param shown the punch as it was when the form opened */
  changePunch(body: VaqPunchRequest, shown: VaqTimesheetPunch, timesheet: VaqTimesheetRef) {
    // In the save callback `values` are spread after `body`, so they replace what the form held.
    // `timestampUser` comes last and is taken from the same values; otherwise it would keep the
    // form's time while `timestamp` had another.
    return changeRecord(
      this.getShown(timesheet).pipe(map(sheet => punchesIn(sheet).find(({ id }) => id === shown.id))),
      shown,
      valuesOfPunch(body),
      values => this.savePunch({ ...body, ...values, timestampUser: values.timestamp }, timesheet.personaId),
      valuesOfPunch,
      [{ fields: ['type', 'timestamp'], textOf: punch => this.texts.punchTitle(punch) }],
    );
  }

  submitTimesheet(date: string, personaId: string, days: VaqAggregateDay[]) {
    return this.send('ta', 'POST', Path.submit, { params: { personaId, date }, body: { days } });
  }

  setStatus(date: string, personaId: string, body: VaqStatusChange) {
    return this.send('ta', 'PUT', Path.status, { params: { personaId, date }, body });
  }

  /**
   * `fromDate` is the source and goes in the body; `date` is the target and goes in the
   * parameters. Both are strings, so the compiler won't notice if a caller swaps them.
   */
  copyFrom(fromDate: string, date: string, personaId: string) {
    return this.send('ta', 'POST', Path.copy, { params: { personaId, date }, body: { fromDate } });
  }

  processPunches(date: string, personaId: string) {
    return this.send('ta', 'POST', Path.processPunches, { params: { personaId, date }, body: {} });
  }

  resolveIssue(body: VaqIssueResolution, personaId: string) {
    return this.send('ta', 'POST', Path.resolutions, { params: { personaId }, body });
  }

  /** @param shown the day as it was when the form opened */
  setScheduledShift(shift: VaqScheduledShift, shown: VaqTimesheetDay, timesheet: VaqTimesheetRef) {
    const { date } = shown;
    const { personaId } = timesheet;
    // A day has at most one scheduled shift here, so the record is found by its date instead of an
    // id. The records compared are whole days, and `scheduledShiftOf` takes the shift out of them.
    return changeRecord(
      this.getShown(timesheet).pipe(map(({ days }) => days.find(day => day.date === date))),
      shown,
      shift,
      body => this.send('ta', 'PUT', Path.scheduledShift, { params: { personaId, date }, body }),
      scheduledShiftOf,
      [
        {
          fields: ['startTime', 'endTime'],
          textOf: day => {
            // The text is empty unless both times are set, as on a day without a shift.
            const { startTime, endTime } = scheduledShiftOf(day);
            return startTime && endTime ? this.texts.timesOnDay(startTime, endTime) : '';
          },
        },
      ],
    );
  }

  getTeamTimesheet(filters: VaqTeamFilters) {
    return this.get<Partial<VaqTeamTimesheet>>('ta', Path.teamTimesheet, { query: { ...filters } }).pipe(
      map(({ bucketSummary, details = [], laborMetricChoices = {}, ...sheet }): VaqTeamTimesheet => {
        // Stands in for the period if the response has no dates. With a filter on the 5th, the
        // period then runs from the 5th to the 5th. `...sheet` follows these two in the result, so
        // dates that the server does send win.
        const date = filters.date ?? isoDay();
        // `??` covers a summary that is null as well as one that is missing. The defaults for the
        // two lists apply to undefined only.
        const { buckets = [], employeeTimesheetSummaryRows = [] } = bucketSummary ?? {};
        return {
          startDate: date,
          endDate: date,
          ...sheet,
          bucketSummary: { buckets, employeeTimesheetSummaryRows },
          details,
          laborMetricChoices,
        };
      }),
    );
  }

  approveTeamTimesheets(startDate: string, personaIds: string[]) {
    return this.send('ta', 'POST', Path.teamApproval, { body: { startDate, personaIds } });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTimesheetEditService extends VaqApiServiceBase {
  /**
   * `changedValues` is filled in because `selectChangedFields` maps over it for each change and
   * would throw without a list.
   */
  getTimesheetHistoryForPersona(startDate: string, endDate: string, personaId: string) {
    return this.getList<VaqTimesheetChange>('ta', Path.history, {
      params: { personaId },
      query: { startDate, endDate },
    }).pipe(map(history => history.map(({ changedValues = [], ...change }) => ({ ...change, changedValues }))));
  }

  getMyTimesheetHistory(startDate: string, endDate: string) {
    return this.getTimesheetHistoryForPersona(startDate, endDate, MY_PERSONA);
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTimesheetConfigGroupService extends VaqApiServiceBase {
  /**
   * Gives both settings lists a value even if the group has none, and passes its other properties
   * on as they are.
   */
  getTimesheetConfigGroupForPersona(date: string, personaId: string) {
    return this.get<VaqTimesheetConfigGroup>('ta', Path.configGroup, { params: { personaId, date } }).pipe(
      map(({ timeCodeSettings = [], laborMetricSettings = [], ...group }): VaqTimesheetConfigGroup => ({
        ...group,
        timeCodeSettings,
        laborMetricSettings,
      })),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTimesheetMessageService extends VaqApiServiceBase {
  /**
   * These are arrow functions held in fields, so they keep their `this` when a caller picks one
   * and passes it on as a plain function.
   */
  saveNoteToTimesheetDay = (note: VaqNewNote, personaId: string) => this.save('day', note, personaId);
  saveNoteToTimesheetEdit = (note: VaqNewNote, personaId: string) => this.save('edit', note, personaId);
  saveNoteToTimesheetPunch = (note: VaqNewNote, personaId: string) => this.save('punch', note, personaId);
  saveNoteToMyTimesheetDay = (note: VaqNewNote) => this.save('day', note, MY_PERSONA);
  saveNoteToMyTimesheetEdit = (note: VaqNewNote) => this.save('edit', note, MY_PERSONA);
  saveNoteToMyTimesheetPunch = (note: VaqNewNote) => this.save('punch', note, MY_PERSONA);

  /**
   * One path serves all three kinds of note; `kind` in the parameters tells them apart.
   */
  private save(kind: VaqNoteKind, body: VaqNewNote, personaId: string) {
    return this.send('ta', 'POST', Path.notes, { params: { personaId, kind }, body });
  }
}
