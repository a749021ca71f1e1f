import { Injectable, inject } from '@angular/core';
import { GatewayClient, type GatewayOptions, type GatewayPath, type QueryValues } from '@frame/http';
import { contentsOf } from '@tovira/core/http/contents-of';
import { SecondTries } from '@tovira/core/http/second-tries';
import { map } from 'rxjs';
import { itemPageFrom, type ItemPage, type ItemPageAnswer } from '../../item-page';
import type { PtmAnswer } from '../../ptm/ptm-api';
import { PTM_PAGE_SIZE } from '../../ptm/ptm-constants';
import * as Api from './ptm-time-off-api';

const { PtmTimeOffPath: Path } = Api;

/** The user's time off, and that of a manager's team. */
@Injectable({ providedIn: 'root' })
export class PtmTimeOffService {
  private readonly gateway = inject(GatewayClient);
  private readonly tries = new SecondTries<ItemPage<Api.PtmTimeOffRequest>>();

  getSummary() {
    return this.get<Api.PtmTimeOffSummary>(Path.summary);
  }

  getWorkDays(startDate: string, endDate: string) {
    return this.get<Api.PtmWorkDay[]>(Path.workDays, { query: { startDate, endDate } });
  }

  getRequests(page: number) {
    return this.getPage<Api.PtmTimeOffRequest>(Path.requests, { page, pageSize: PTM_PAGE_SIZE });
  }

  getRequest(id: string) {
    return this.get<Api.PtmTimeOffRequest>(Path.request, { params: { id } });
  }

  submitRequest(request: Api.PtmNewTimeOffRequest) {
    return this.tries.make(
      request,
      this.gateway.post(Path.requests, request),
      ({ items }) =>
        items.filter(
          ({ requestType, requestDetails, comment }) =>
            requestType.payCodeId === request.payCodeId &&
            contentsOf(requestDetails.map(({ date, requestedHours: hours }) => ({ date, hours }))) ===
              contentsOf(request.days) &&
            (comment ?? '') === (request.comment ?? ''),
        ),
      this.getRequests(1),
    );
  }

  getTeamCounts() {
    return this.get<Api.PtmTeamRequestCounts>(Path.teamCounts);
  }

  getTeamRequests(type: Api.PtmRequestKind, name: string, page: number, pageSize: number) {
    return this.getPage<Api.PtmTeamRequest>(Path.teamRequests, { type, name: name || null, page, pageSize });
  }

  getTeamRequest(id: string) {
    return this.get<Api.PtmTeamRequestDetail>(Path.teamRequest, { params: { id } });
  }

  getBalancesOf(empId: number) {
    return this.get<Api.PtmBalance[]>(Path.teamBalances, { query: { empId } });
  }

  approve(decision: Api.PtmDecision) {
    return this.gateway.post(Path.approve, decision);
  }

  deny(decision: Api.PtmDecision) {
    return this.gateway.post(Path.deny, decision);
  }

  private getPage<T>(path: GatewayPath, query: QueryValues & { pageSize: number }) {
    return this.get<ItemPageAnswer<T>>(path, { query }).pipe(map(answer => itemPageFrom(answer, query.pageSize)));
  }

  private get<T>(path: GatewayPath, options?: GatewayOptions) {
    return this.gateway.get<PtmAnswer<T>>(path, options).pipe(map(({ responses }) => responses));
  }
}
