/*
 * Sends the manager's requests to the gateway and gives callers the contents of the answers
 * without their envelope. The two loads that use a POST ask for retries. The approval doesn't; it
 * is paired with a check that loads the timesheets again and looks at their status. The service
 * keeps no state of its own.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { unlessDone } from '@tovira/core/http/record-writes';
import { itemPageFrom } from '@tovira/time';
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
  type PtmTeamSummariesAnswer,
  type PtmTeamSummariesRequest,
  type PtmTimesheetManagerSettings,
} from '@tovira/time/ptm';
import { forkJoin, map, type Observable } from 'rxjs';
import { PtmTimesheetService } from '../ptm-timesheet.service';

const unwrap = <T>(answer: Observable<PtmAnswer<T>>) => answer.pipe(map(({ responses }) => responses));

@Injectable({ providedIn: 'root' })
export class TeamTimesheetService {
  private readonly gateway = inject(GatewayClient);
  private readonly timesheets = inject(PtmTimesheetService);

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
    const answer$ = this.gateway.post<PtmAnswer<PtmTeamSummariesAnswer>>(PtmTimesheetPath.teamSummaries, request, {
      retry: true,
    });
    // The paging fields come last, so they win over fields of the same name in the answer. They
    // are based on the size requested, which for a reload can cover several of the list's pages.
    return unwrap(answer$).pipe(map(answer => ({ ...answer, ...itemPageFrom(answer, request.pageSize) })));
  }

  /** Returns why timesheets couldn't be approved. */
  approve(request: PtmApprovalRequest): Observable<string[]> {
    const { timesheets, approvalStatusId } = request;
    const answer$ = this.gateway.post<Partial<PtmAnswer<PtmApprovalResult | null>> | null>(
      PtmTimesheetPath.approve,
      request,
    );
    // One timesheet with another status is enough to make this false.
    const areApproved$ = forkJoin(timesheets.map(key => this.timesheets.getTimesheet(key))).pipe(
      map(latest => latest.every(({ statusId }) => statusId === approvalStatusId)),
    );
    // A null answer, or one without a result, gives an empty list, which the approval effect takes
    // as success.
    return unlessDone(answer$, areApproved$).pipe(
      map(answer => (answer?.responses?.failures ?? []).map(({ description }) => description)),
    );
  }

  addSelectedGroupOptionsToRequest(
    request: PtmTeamSummariesRequest,
    selected: readonly PtmSelectedGroupOptions[],
  ): PtmTeamSummariesRequest {
    // If group 2 has the options 5 and 8 and group 3 has none, the request gets only group 2, with
    // [5, 8].
    const groups = selected
      .filter(({ options }) => options.length)
      .map(({ groupNumber, options }) => [groupNumber, options.map(({ id }) => id)] as const);
    return { ...request, groups: Object.fromEntries(groups) };
  }
}
