import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import {
  PtmTimesheetPath,
  type PtmAnswer,
  type PtmApprovalRequest,
  type PtmApprovalResult,
  type PtmPayCycleRequest,
  type PtmPayCycleSummary,
  type PtmSelectedGroupOptions,
  type PtmTeamMember,
  type PtmTeamSummaries,
  type PtmTeamSummariesRequest,
  type PtmTimesheetManagerSettings,
} from '@tovira/time/ptm';
import { map, type Observable } from 'rxjs';

const unwrap = <T>(answer: Observable<PtmAnswer<T>>) => answer.pipe(map(({ responses }) => responses));

@Injectable({ providedIn: 'root' })
export class TeamTimesheetService {
  private readonly gateway = inject(GatewayClient);

  getManagerSettings(): Observable<PtmTimesheetManagerSettings> {
    return unwrap(this.gateway.get(PtmTimesheetPath.managerSettings));
  }

  getTeamMembers(): Observable<PtmTeamMember[]> {
    return unwrap(this.gateway.get(PtmTimesheetPath.teamMembers));
  }

  getPayCycleSummary(request: PtmPayCycleRequest): Observable<PtmPayCycleSummary> {
    return unwrap(this.gateway.post(PtmTimesheetPath.payCycleSummary, request, { retry: true }));
  }

  getTeamSummaries(request: PtmTeamSummariesRequest): Observable<PtmTeamSummaries> {
    return unwrap(this.gateway.post(PtmTimesheetPath.teamSummaries, request, { retry: true }));
  }

  approve(request: PtmApprovalRequest): Observable<PtmApprovalResult> {
    return unwrap(this.gateway.post(PtmTimesheetPath.approve, request));
  }

  addSelectedGroupOptionsToRequest(
    request: PtmTeamSummariesRequest,
    selected: readonly PtmSelectedGroupOptions[],
  ): PtmTeamSummariesRequest {
    const groups = selected
      .filter(({ options }) => options.length)
      .map(({ groupNumber, options }) => [groupNumber, options.map(({ id }) => id)] as const);
    return { ...request, groups: Object.fromEntries(groups) };
  }
}
