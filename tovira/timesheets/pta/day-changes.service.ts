import { Injectable, inject } from '@angular/core';
import { ExplainedError } from '@frame/http/explained-error';
import { changeRecord, readIfPossible, unlessDone } from '@tovira/core/http/record-writes';
import {
  PTA_CODE_FIELDS,
  PtaTimesheetsApiService,
  type DeletePtaEntry,
  type PtaChangedDay,
  type PtaClockEntry,
  type PtaCodeNames,
  type PtaCodes,
  type PtaDetail,
  type PtaDetailRequest,
  type PtaDetailType,
  type PtaElapsedTime,
  type PtaElapsedTimeEntry,
  type PtaElapsedTimeRequest,
  type SavePtaClocks,
  type SavePtaDetail,
  type SavePtaElapsedTimes,
  type PtaWorkSummary,
  type UpdatePtaWorkSummaryComments,
} from '@tovira/time/pta';
import { PlaDurationPipe, PlaTimeRangePipe } from '@tovira/ui/formats/time.pipes';
import { map, switchMap, type Observable } from 'rxjs';

type Payload<Create extends (...parts: never[]) => { payload: unknown }> = ReturnType<Create>['payload'];

const codeNamesOf = (entry: PtaCodes) =>
  Object.fromEntries(PTA_CODE_FIELDS.map(field => [field, entry[field]?.name ?? null])) as PtaCodeNames;

const instantOf = (time: string | null | undefined) => (time ? new Date(time).toISOString() : null);

/** One value, because the duration follows from the times. */
const timesOf = ({ startTime, endTime, minutes }: PtaDetail | PtaDetailRequest) =>
  [instantOf(startTime), instantOf(endTime), minutes] as const;

/**
 * The day's only elapsed time, if it has no `ovrId`. A new entry has to be sent together with it, or it would replace
 * it.
 */
export function primaryElapsedTimeOf({ elapsedTimes }: PtaWorkSummary): PtaElapsedTime | null {
  return elapsedTimes?.length === 1 && !elapsedTimes[0].ovrId ? elapsedTimes[0] : null;
}

const elapsedValuesOf = ({ ovrId = null, minutes, ...codes }: PtaElapsedTime) => ({
  ovrId,
  minutes,
  ...codeNamesOf(codes),
});

const idsIn = ({ workDetails, premiums, elapsedTimes }: PtaWorkSummary, type: PtaDetailType) =>
  type === 'ElapsedDetails'
    ? (elapsedTimes ?? []).map(({ ovrId }) => ovrId ?? null)
    : ((type === 'Premiums' ? premiums : workDetails) ?? []).map(({ id }) => id);

/** Clocks have no id, and their `index` changes with the others, so they are recognised by their contents. */
export const clockKey = ({ type, time, data }: PtaClockEntry) =>
  [type.name, +new Date(time), data].filter(Boolean).join(' ');

/** The clocks of a list that another one doesn't have. Two equal clocks count as two. */
function clocksWithout(clocks: readonly PtaClockEntry[], others: readonly PtaClockEntry[]): PtaClockEntry[] {
  const keys = others.map(clockKey);
  return clocks.filter(clock => {
    const position = keys.indexOf(clockKey(clock));
    if (position >= 0) keys.splice(position, 1);
    return position < 0;
  });
}

const haveSameClocks = (one: readonly PtaClockEntry[], other: readonly PtaClockEntry[]) =>
  one.length === other.length && !clocksWithout(one, other).length;

/**
 * Puts the clock that the user has added, changed or deleted onto the latest list. If a first try has already saved it,
 * although its response was lost, the list stays as it is.
 */
function withChangedClock(latest: PtaClockEntry[], shown: PtaClockEntry[], entered: PtaClockEntry[]): PtaClockEntry[] {
  const [removed] = clocksWithout(shown, entered);
  const [added] = clocksWithout(clocksWithout(entered, shown), clocksWithout(latest, shown));
  const position = removed ? latest.findIndex(clock => clockKey(clock) === clockKey(removed)) : -1;
  if (position >= 0) return latest.flatMap((clock, index) => (index === position ? (added ?? []) : clock));
  if (removed && added)
    throw new ExplainedError('Somebody else has changed this clock meanwhile.', 'mobile.common.noLongerExists');
  return added ? [...latest, added] : latest;
}

/**
 * Saves what the user has changed on a work day. The server takes complete lists and entries, so each change is put onto
 * the day as it is right before. Otherwise it would undo what others have changed since the page loaded, such as a punch
 * on the phone or a manager's correction.
 */
@Injectable({ providedIn: 'root' })
export class PtaDayChangesService {
  private readonly api = inject(PtaTimesheetsApiService);
  private readonly ranges = inject(PlaTimeRangePipe);
  private readonly durations = inject(PlaDurationPipe);

  saveClocks({ clocks, shown, ...changed }: Payload<typeof SavePtaClocks>): Observable<unknown> {
    const { workSummaryId } = clocks;
    return readIfPossible(this.latest(changed, workSummaryId), undefined).pipe(
      switchMap(day => {
        // A day without clocks has no list. If the day itself is missing, nothing is known about its clocks.
        const merged = day ? withChangedClock(day.clocks?.clocks ?? [], shown.clocks, clocks.clocks) : clocks.clocks;
        const request = { workSummaryId, clocks: merged.map((clock, index) => ({ ...clock, index })) };
        const isSaved$ = this.latest(changed, workSummaryId).pipe(
          map(now => !!now && haveSameClocks(now.clocks?.clocks ?? [], merged)),
        );
        return unlessDone(this.api.saveClocks(request), isSaved$);
      }),
    );
  }

  saveElapsedTimes({
    workSummaryId,
    elapsedTimes,
    shown,
    ...changed
  }: Payload<typeof SavePtaElapsedTimes>): Observable<unknown> {
    const entry = elapsedTimes.elapsedtimes.at(-1) as PtaElapsedTimeEntry;
    const send = (...elapsedtimes: PtaElapsedTimeRequest['elapsedtimes']) =>
      this.api.saveElapsedTimes({ ...elapsedTimes, elapsedtimes });
    const day$ = this.latest(changed, workSummaryId);
    if (!shown) {
      return day$.pipe(
        switchMap(day => {
          if (!day) return this.api.saveElapsedTimes(elapsedTimes);
          const primary = primaryElapsedTimeOf(day);
          return send(...(primary ? [primary] : []), entry);
        }),
      );
    }
    const latest$ = day$.pipe(
      map(day => day?.elapsedTimes ?? []),
      // The primary entry comes first, and gets an `ovrId` as soon as there is another one.
      map(times => times.find(({ ovrId }) => ovrId === shown.ovrId) ?? (shown.ovrId ? undefined : times[0])),
    );
    const { ovrDate, ...values } = entry;
    return changeRecord(latest$, shown, values, merged => send({ ...merged, ovrDate }), elapsedValuesOf, [
      { fields: ['minutes'], textOf: ({ minutes }) => this.durations.transform(minutes) },
    ]);
  }

  saveDetail({ detail, shown, ...changed }: Payload<typeof SavePtaDetail>): Observable<unknown> {
    if (!shown) return this.api.saveDetail(detail);
    const { workSummaryId, entryType, id, startTime: _, endTime: __, minutes: ___, rate, ...codes } = detail;
    const latest$ = this.latest(changed, workSummaryId).pipe(
      map(day => day?.[entryType === 'Premiums' ? 'premiums' : 'workDetails']?.find(entry => entry.id === id)),
    );
    // The server fills in a missing rate.
    const rateOf = (entry: PtaDetail | PtaDetailRequest) => (rate === null ? null : (entry.rate ?? null));
    return changeRecord(
      latest$,
      shown,
      { times: timesOf(detail), rate, ...codes },
      ({ times: [startTime, endTime, minutes], ...values }) =>
        this.api.saveDetail({ workSummaryId, entryType, id, startTime, endTime, minutes, ...values }),
      entry => ({ times: timesOf(entry), rate: rateOf(entry), ...codeNamesOf(entry) }),
      [
        {
          fields: ['times'],
          textOf: ({ startTime, endTime, minutes }) =>
            this.ranges.transform([startTime, endTime], 'UTC') || this.durations.transform(minutes),
        },
      ],
    );
  }

  saveComments({ comments, shown, ...changed }: Payload<typeof UpdatePtaWorkSummaryComments>): Observable<unknown> {
    const commentOf = (day: PtaWorkSummary) => day.comments ?? '';
    return changeRecord(
      this.latest(changed, shown.id),
      shown,
      { comments },
      values => this.api.updateWorkSummaryComments(shown.id, values.comments),
      day => ({ comments: commentOf(day) }),
      [{ fields: ['comments'], textOf: commentOf }],
    );
  }

  deleteEntry({ workSummaryId, entryType, id, ...changed }: Payload<typeof DeletePtaEntry>): Observable<unknown> {
    const ids$ = this.latest(changed, workSummaryId).pipe(map(day => day && idsIn(day, entryType)));
    const remove = (id: number | null) =>
      unlessDone(
        this.api.deleteEntry({ workSummaryId, entryType, id }),
        ids$.pipe(map(ids => !!ids && !ids.includes(id))),
      );
    // Like in `saveElapsedTimes`, the primary entry may have got its `ovrId` since the page loaded.
    return id === null ? ids$.pipe(switchMap(ids => remove(ids?.[0] ?? null))) : remove(id);
  }

  private latest({ empName, day }: PtaChangedDay, id: number): Observable<PtaWorkSummary | undefined> {
    return this.api
      .getEmployeeTimesheets(empName, day, day)
      .pipe(map(({ workSummaries }) => workSummaries.find(summary => summary.id === id)));
  }
}
