/*
 * Reads timesheets from the gateway and posts the changes to them. Each answer goes through
 * completed, so that other code finds every day of the period, a list of entries for each and
 * codes in capitals. The methods that write take timesheet$, a reading of the same timesheet, and
 * derive from it whether the change is already there or what the entry looks like now. The caller
 * must make timesheet$ for the employee and date of the change, or these tests look at the wrong
 * timesheet.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { isSame } from '@tovira/core/http/is-same';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import {
  PtmTimesheetPath,
  PtmTimesheetStatus,
  type PtmAnswer,
  type PtmDayPart,
  type PtmEntryChange,
  type PtmEntryDeletion,
  type PtmEntryRequest,
  type PtmNotesChange,
  type PtmNotesRequest,
  type PtmSubmitRequest,
  type PtmTimesheet,
  type PtmTimesheetAnswer,
  type PtmTimesheetGroup,
  type PtmTimesheetKey,
  type PtmTimesheetSettings,
} from '@tovira/time/ptm';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { countDaysInRange, dayAfter } from '@tovira/ui/formats/local-days';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { PlaDurationPipe, PlaTimeRangePipe, withoutOffset } from '@tovira/ui/formats/time.pipes';
import { map, type Observable } from 'rxjs';
import { changeEntry, ENTRY_NOTES } from './day/entry-changes';
import { enteredHoursOf, hoursOfEntry } from './day/entry-hours';
import { nameOfCode } from './ptm-timesheet-formats';

/**
 * The cast keeps the literal type, which toUpperCase would widen to string.
 */
const inCapitals = <Text extends string>(text: Text) => text.toUpperCase() as Text;

/**
 * Gives missing lists as empty ones and a missing view as 'NONE', so that readers can loop and
 * compare without checks.
 */
const settingsOf = (settings: PtmTimesheetSettings): PtmTimesheetSettings => ({
  ...settings,
  timesheetView: inCapitals(settings.timesheetView ?? 'NONE'),
  paycodes: settings.paycodes ?? [],
  reasonCodes: settings.reasonCodes ?? [],
  overtime: settings.overtime ?? [],
});

const groupsOf = (groups: PtmTimesheetGroup[]) =>
  groups.map(group => ({ ...group, groupType: inCapitals(group.groupType), options: group.options ?? [] }));

/**
 * The server may leave out days without entries. On most timesheets, all entries are of one kind, and only the day has a
 * date.
 */
function completed({ days, settings, employeeGroups, managerGroups, ...timesheet }: PtmTimesheetAnswer): PtmTimesheet {
  const view = settings && settingsOf(settings);
  // Any view other than HOURLY, and also missing settings, makes DETAIL the kind of the entries
  // that name none.
  const usualKind = view?.timesheetView === 'HOURLY' ? 'HOURLY' : 'DETAIL';
  // The first ten characters are the day without a time, the same form that the generated dates
  // have. If a day is listed twice, the later one counts.
  const listed = new Map((days ?? []).map(day => [day.date.slice(0, 10), day]));
  const { start, end } = timesheet;
  // Index 0 is the start itself: a count of 14 gives the start and the 13 days after it.
  const dates = Array.from({ length: countDaysInRange(start, end, true) }, (_, index) => dayAfter(start, index));
  // Joins the generated days with the listed ones, so a listed day outside the period isn't lost,
  // and the Set removes doubles. The date follows the spread in order to replace the server's
  // longer form. Groups without a chosen option are dropped, and a missing duration is filled in
  // from the entry's own hours.
  return {
    ...timesheet,
    ...(view && { settings: view }),
    ...(employeeGroups && { employeeGroups: groupsOf(employeeGroups) }),
    ...(managerGroups && { managerGroups: groupsOf(managerGroups) }),
    days: [...new Set([...dates, ...listed.keys()])].sort().map(date => ({
      ...listed.get(date),
      date,
      entries: (listed.get(date)?.entries ?? []).map(entry => ({
        ...entry,
        date: entry.date ?? date,
        kind: inCapitals(entry.kind ?? usualKind),
        duration: entry.duration ?? enteredHoursOf(entry),
        groups: Object.fromEntries(Object.entries(entry.groups ?? {}).filter(([, option]) => option)),
      })),
    })),
  };
}

/**
 * A day that isn't in the timesheet gives an empty list, the same as a day without entries.
 */
const entriesOf = ({ days }: PtmTimesheet, day: string): PtmDayPart[] =>
  days.find(({ date }) => date === day)?.entries ?? [];

/**
 * Takes the key first and the timesheet later, which makes it fit for map. Gives undefined if the
 * entry is no longer on that day.
 */
const latestOf =
  ({ date, id }: Pick<PtmEntryRequest, 'date' | 'id'>) =>
  (timesheet: PtmTimesheet) =>
    entriesOf(timesheet, date).find(entry => entry.id === id);

/**
 * Tells whether an entry could be the result of this request. The id isn't compared, as a new
 * entry has none when it is sent. Times are compared by hours and minutes, such as 08:00, which
 * stand at characters 11 to 15 of the entry's timestamps. Only the groups in the request count, so
 * further groups of the entry don't matter.
 */
function isMadeFrom({ groups, startTime, endTime, ...sent }: PtmEntryRequest, entry: PtmDayPart): boolean {
  const { kind, payCodeId, reasonCode, notes, duration, amount, quantityGoods } = sent;
  return (
    isSame({ kind, payCodeId, reasonCode, notes, duration, amount, quantityGoods }, entry) &&
    isSame([startTime, endTime], [entry.timeIn?.slice(11, 16), entry.timeOut?.slice(11, 16)]) &&
    Object.entries(groups).every(([group, id]) => isSame(id, entry.groups[Number(group)]?.id))
  );
}

/**
 * The status alone isn't enough: the timesheet may have been submitted with another answer.
 * Without an attestation, agree is undefined on both sides. A missing comment equals an empty one.
 */
function isSubmittedWith({ attestation }: PtmSubmitRequest, { statusId, attestationDetail }: PtmTimesheet): boolean {
  const answer = attestationDetail?.answer;
  return (
    statusId === PtmTimesheetStatus.SUBMITTED &&
    answer?.agree === attestation?.agree &&
    (answer?.comment ?? '') === (attestation?.comment ?? '')
  );
}

@Injectable({ providedIn: 'root' })
export class PtmTimesheetService {
  private readonly gateway = inject(GatewayClient);
  /**
   * Lives as long as the root service, so the same instance meets a repeated attempt even after
   * the user has left the page.
   */
  private readonly tries = new SecondTries<PtmTimesheet>();
  private readonly ranges = inject(PlaTimeRangePipe);
  private readonly durations = inject(PlaDurationPipe);
  private readonly numbers = inject(PlaNumberPipe);

  /** Without `empId`, the user's own. */
  getTimesheet(query: { date: string; empId?: number }): Observable<PtmTimesheet> {
    return this.gateway
      .get<PtmAnswer<PtmTimesheetAnswer>>(PtmTimesheetPath.timesheet, { query: { ...query } })
      .pipe(map(({ responses }) => completed(responses)));
  }

  /** @param timesheet$ requests the timesheet with the entry */
  saveEntry({ shown, ...entry }: PtmEntryChange, timesheet$: Observable<PtmTimesheet>): Observable<unknown> {
    const save = (request: PtmEntryRequest) => this.gateway.post(PtmTimesheetPath.saveEntry, request);
    // An entry with shown already exists and is changed from what the form displayed. Without it,
    // the entry is new.
    if (shown) {
      return changeEntry(timesheet$.pipe(map(latestOf(entry))), shown, entry, save, one => this.textOf(one));
    }
    // Passes a way to find entries like the new one on its day. Two such entries without ids are
    // numbered 0 and 1, so a further one shows up as 2.
    return this.tries.make(
      entry,
      save(entry),
      timesheet =>
        entriesOf(timesheet, entry.date)
          .filter(one => isMadeFrom(entry, one))
          // Without ids, entries that are alike are told apart by their number.
          .map(({ id }, index) => ({ id: id ?? index })),
      timesheet$,
    );
  }

  saveNotes({ shown, notes, ...key }: PtmNotesChange, timesheet$: Observable<PtmTimesheet>): Observable<unknown> {
    // Missing notes count as '', so that an entry without notes equals an emptied field.
    return changeRecord(
      timesheet$.pipe(map(latestOf(key))),
      shown,
      { notes },
      changed => this.gateway.post(PtmTimesheetPath.saveNotes, { ...key, ...changed } satisfies PtmNotesRequest),
      entry => ({ notes: entry.notes ?? '' }),
      [ENTRY_NOTES],
    );
  }

  /** An entry that isn't among `otherIds` may be this one, changed by somebody else, under a new id. */
  deleteEntry({ otherIds, ...key }: PtmEntryDeletion, timesheet$: Observable<PtmTimesheet>): Observable<unknown> {
    // If 4 and 6 were the other entries, a day with 4 and 6 means that the entry is gone, as does
    // an empty day. With 4, 6 and 9 it doesn't, because 9 is unknown, and neither does it with an
    // entry that has no id.
    const isGone$ = timesheet$.pipe(
      map(timesheet => entriesOf(timesheet, key.date).every(({ id }) => !!id && otherIds.includes(id))),
    );
    return unlessDone(this.gateway.post(PtmTimesheetPath.deleteEntry, key), isGone$);
  }

  submit(request: PtmSubmitRequest, timesheet$: Observable<PtmTimesheet>): Observable<unknown> {
    // Compares the answer as well as the status, so somebody's different submission isn't taken
    // for this one.
    const isSubmitted$ = timesheet$.pipe(map(timesheet => isSubmittedWith(request, timesheet)));
    return unlessDone(this.gateway.post(PtmTimesheetPath.submit, request), isSubmitted$);
  }

  open(key: PtmTimesheetKey, timesheet$: Observable<PtmTimesheet>): Observable<unknown> {
    // Here the status is enough, since opening carries no further data that could differ.
    const isOpen$ = timesheet$.pipe(map(({ statusId }) => statusId === PtmTimesheetStatus.OPEN));
    return unlessDone(this.gateway.post(PtmTimesheetPath.open, key), isOpen$);
  }

  /** Such as "Regular, 8:00 AM – 4:00 PM". The times are those at the place of work. */
  private textOf(entry: PtmDayPart): string {
    const { payCodeId, payCodeDescription, timeIn, timeOut, amount, quantityGoods } = entry;
    // A missing time is passed on as it is, because withoutOffset is called only for times that
    // exist.
    const times = this.ranges.transform([timeIn && withoutOffset(timeIn), timeOut && withoutOffset(timeOut)]);
    const hours = hoursOfEntry(entry);
    // Hours come first: 7.33 hours are 439.8 minutes, rounded to 440. If the hours are 0 or
    // missing, the amount is used, even when it is 0, and the quantity only if there is no amount.
    const number = hours
      ? this.durations.transform(Math.round(hours * 60))
      : this.numbers.transform(amount ?? quantityGoods);
    // The number appears only if the range gives an empty text, as for entries without times.
    return titleLine(nameOfCode(payCodeId, payCodeDescription), times || number);
  }
}
