import { Injectable, inject } from '@angular/core';
import { environment } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import {
  PtaSchedulePath,
  type PtaCalendarLink,
  type PtaDateRange,
  type PtaEmployeeSchedule,
  type PtaGroupQuery,
  type PtaPage,
  type PtaScheduleDay,
  type PtaScheduleGroup,
  type PtaTeam,
} from '@tovira/time/pta';
import { formatValidationIssues, type ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { map } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class PtaScheduleService {
  private readonly gateway = inject(GatewayClient);
  private readonly max = inject(environment).defaultPageSize ?? 30;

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

  claimBillboardShift(id: number) {
    return this.gateway
      .post<ValidationAnswer>(PtaSchedulePath.claim, {}, { params: { id } })
      .pipe(map(formatValidationIssues));
  }
}
