/*
 * Sends the schedule's requests through the gateway and evens out the answers where needed.
 * `getWeek` fills in missing lists and dates, and `claimBillboardShift` builds on it to find out
 * whether a claim with a lost response went through after all.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectPageSize } from '@tovira/core/page-size';
import {
  getPtaPage,
  PtaSchedulePath,
  type PtaBillboardShift,
  type PtaCalendarLink,
  type PtaDateRange,
  type PtaEmployeeSchedule,
  type PtaGroupQuery,
  type PtaScheduleDay,
  type PtaScheduleDayAnswer,
  type PtaScheduleGroup,
  type PtaTeam,
} from '@tovira/time/pta';
import { dayAfter } from '@tovira/ui/formats/local-days';
import { acceptedAnswer, type ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { map } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class PtaScheduleService {
  private readonly gateway = inject(GatewayClient);
  private readonly claims = new SecondTries<PtaScheduleDay[]>();
  private readonly max = injectPageSize();

  /** Days come in order, and may not say which ones they are. */
  getWeek(range: PtaDateRange) {
    return this.gateway.getList<PtaScheduleDayAnswer>(PtaSchedulePath.myWeek, { query: { ...range } }).pipe(
      map(days =>
        days.map((day, index): PtaScheduleDay => {
          // The server may send null here. Later code, such as the `flatMap` in
          // `claimBillboardShift`, relies on an array.
          const schedules = day.schedules ?? [];
          // Takes the first date found: the day's own, then that of its shifts, then that of its
          // open shifts.
          const known = [day, ...schedules, ...(day.billboardShifts ?? [])].find(({ workDate }) => workDate);
          // The position decides only if no date was found. In a week from 2031-03-03, the third
          // day has index 2 and becomes 2031-03-05. This works only as long as the server leaves
          // no day out.
          return { ...day, schedules, workDate: known?.workDate ?? dayAfter(range.startDate, index) };
        }),
      ),
    );
  }

  getGroupSchedules(group: PtaScheduleGroup, query: PtaGroupQuery, index: number) {
    return getPtaPage<PtaEmployeeSchedule>(this.gateway, PtaSchedulePath[group], { ...query, index, max: this.max });
  }

  getTeams() {
    return this.gateway.get<{ entities: PtaTeam[] }>(PtaSchedulePath.teams);
  }

  getCalendarLink() {
    return this.gateway.get<PtaCalendarLink>(PtaSchedulePath.calendarLink);
  }

  /** After a lost response, the shift is among the user's own. */
  claimBillboardShift({ id, workDate, startTime, endTime }: PtaBillboardShift) {
    // Cuts "2031-03-07T00:00:00Z" to "2031-03-07", which serves as both start and end, so the
    // lookup covers just that day.
    const day = workDate.slice(0, 10);
    // The lookup compares start and end times, not the `id` of the open shift. Both must be
    // exactly equal, and a match is turned into an accepted answer.
    return this.claims.make(
      { id },
      this.gateway.post<ValidationAnswer>(PtaSchedulePath.claim, {}, { params: { id } }).pipe(map(acceptedAnswer)),
      days =>
        days
          .flatMap(({ schedules }) => schedules)
          .filter(shift => shift.startTime === startTime && shift.endTime === endTime)
          .map(shift => ({ ...acceptedAnswer(null), id: shift.startTime })),
      this.getWeek({ startDate: day, endDate: day }),
    );
  }
}
