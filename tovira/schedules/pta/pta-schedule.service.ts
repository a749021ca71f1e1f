import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectPageSize } from '@tovira/core/page-size';
import {
  PtaSchedulePath,
  type PtaBillboardShift,
  type PtaCalendarLink,
  type PtaDateRange,
  type PtaEmployeeSchedule,
  type PtaGroupQuery,
  type PtaPage,
  type PtaScheduleDay,
  type PtaScheduleGroup,
  type PtaTeam,
} from '@tovira/time/pta';
import { acceptedAnswer, type ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { map } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class PtaScheduleService {
  private readonly gateway = inject(GatewayClient);
  private readonly claims = new SecondTries<PtaScheduleDay[]>();
  private readonly max = injectPageSize();

  getWeek(range: PtaDateRange) {
    return this.gateway.getList<PtaScheduleDay>(PtaSchedulePath.myWeek, { query: { ...range } });
  }

  getGroupSchedules(group: PtaScheduleGroup, query: PtaGroupQuery, index: number) {
    return this.gateway.get<PtaPage<PtaEmployeeSchedule>>(PtaSchedulePath[group], {
      query: { ...query, index, max: this.max },
    });
  }

  getTeams() {
    return this.gateway.get<{ entities: PtaTeam[] }>(PtaSchedulePath.teams);
  }

  getCalendarLink() {
    return this.gateway.get<PtaCalendarLink>(PtaSchedulePath.calendarLink);
  }

  /** After a lost response, the shift is among the user's own. */
  claimBillboardShift({ id, workDate, startTime, endTime }: PtaBillboardShift) {
    const day = workDate.slice(0, 10);
    return this.claims.make(
      { id },
      this.gateway.post<ValidationAnswer>(PtaSchedulePath.claim, {}, { params: { id } }).pipe(map(acceptedAnswer)),
      days =>
        days
          .flatMap(({ schedules }) => schedules)
          .filter(shift => shift.startTime === startTime && shift.endTime === endTime)
          .map(shift => ({ ...acceptedAnswer(null), id: shift.id })),
      this.getWeek({ startDate: day, endDate: day }),
    );
  }
}
