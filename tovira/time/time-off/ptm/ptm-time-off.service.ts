/*
 * Reads and writes ptm time off through the gateway and brings the answers into the shape that the
 * app's types promise. Reads go through get, which takes the payload out of `responses`; getPage
 * and getList build on it for lists, and readRequest, readTeamRequest and readPolicy then fill in
 * what an answer lacks. The writes, submitRequest and decide, also hand over a read of the
 * server's present state, from which it can be told whether a write took effect although its
 * response failed.
 */
import { Injectable, inject } from '@angular/core';
import {
  GatewayClient,
  memberOf,
  type GatewayOptions,
  type GatewayPath,
  type MaybeEmpty,
  type QueryValues,
} from '@frame/http';
import { isSame } from '@tovira/core/http/is-same';
import { unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { forkJoin, map } from 'rxjs';
import { itemPageFrom, type ItemPage, type ItemPageAnswer } from '../../item-page';
import type { PtmAnswer } from '../../ptm/ptm-api';
import { PTM_PAGE_SIZE } from '../../ptm/ptm-constants';
import * as Api from './ptm-time-off-api';

const { PtmTimeOffPath: Path } = Api;

/**
 * The statuses that still wait for a manager. The others have no entry on purpose, so that
 * readTeamRequest files them under HISTORY.
 */
const KINDS: Partial<Record<Api.PtmRequestStatus, Api.PtmRequestKind>> = {
  Pending: Api.REQUEST_TYPES.NEW,
  Modified: Api.REQUEST_TYPES.MODIFIED_PENDING,
  'Cancellation pending': Api.REQUEST_TYPES.CANCEL_PENDING,
};

/** The status of a request of each kind after the manager has approved or denied it. */
const APPROVED = { new: 'Approved', 'modified-pending': 'Approved', 'cancel-pending': 'Cancelled' } as const;
/**
 * Denying a cancellation leaves the time off in force, so the request goes back to Approved,
 * whereas approving it ends in Cancelled.
 */
const DENIED = { new: 'Denied', 'modified-pending': 'Denied', 'cancel-pending': 'Approved' } as const;

/**
 * A status that memberOf doesn't find among the known ones stays as the server sent it. Missing
 * details become an empty list, because submitRequest maps over them. The type parameter lets team
 * requests keep their additional fields.
 */
function readRequest<Request extends Api.PtmTimeOffRequest>(request: Request): Request {
  const requestStatus = memberOf(Api.PTM_REQUEST_STATUSES, request.requestStatus) ?? request.requestStatus;
  return { ...request, requestStatus, requestDetails: request.requestDetails ?? [] };
}

/** The server needn't say what kind a request is of: it follows from the status. */
function readTeamRequest<Request extends Api.PtmTeamRequest>(answer: Request): Request {
  // This has to come first: the keys of KINDS are spelled like the known statuses, so the lookup
  // below needs the status that readRequest has already matched.
  const request = readRequest(answer);
  // A known kind in the answer wins, then the one that follows from the status. Without a kind,
  // Modified gives MODIFIED_PENDING, and Approved, which KINDS lacks, gives HISTORY.
  const kind = memberOf(Api.REQUEST_TYPES, request.kind) ?? KINDS[request.requestStatus] ?? Api.REQUEST_TYPES.HISTORY;
  return { ...request, kind, policyRule: readPolicy(request.policyRule) };
}

/** Without hours per day, nobody can tell how many days an amount is. */
function readPolicy(policy: MaybeEmpty<Api.PtmPolicyRule> | null | undefined): Api.PtmPolicyRule {
  const ptoBalanceWorkDayHours = policy?.ptoBalanceWorkDayHours ?? 0;
  const scheduleRequestHours = policy?.scheduleRequestHours ?? 0;
  // One of the two hour figures is enough. With the flag set, 0 and 8 hours give true, 0 and 0
  // give false; a missing policy gives false and two zeros.
  const showPtoInDays = !!policy?.showPtoInDays && (ptoBalanceWorkDayHours > 0 || scheduleRequestHours > 0);
  return { showPtoInDays, ptoBalanceWorkDayHours, scheduleRequestHours };
}

/** The user's time off, and that of a manager's team. */
@Injectable({ providedIn: 'root' })
export class PtmTimeOffService {
  private readonly gateway = inject(GatewayClient);
  private readonly tries = new SecondTries<ItemPage<Api.PtmTimeOffRequest>>();

  getSummary() {
    return this.get<MaybeEmpty<Api.PtmTimeOffSummary> | null>(Path.summary, { mayBeEmpty: true }).pipe(
      map((summary): Api.PtmTimeOffSummary => ({
        policyRule: readPolicy(summary?.policyRule),
        balances: summary?.balances ?? [],
      })),
    );
  }

  getWorkDays(startDate: string, endDate: string) {
    return this.getList<Api.PtmWorkDay>(Path.workDays, { startDate, endDate });
  }

  getRequests(page: number) {
    return this.getPage(Path.requests, { page, pageSize: PTM_PAGE_SIZE }, readRequest<Api.PtmTimeOffRequest>);
  }

  getRequest(id: string) {
    return this.get<Api.PtmTimeOffRequest>(Path.request, { params: { id } }).pipe(map(readRequest));
  }

  /**
   * An item of the first page matches if its pay code, days and comment equal those sent. The
   * filter rebuilds the shape of the sent request from each item, so requestedHours becomes hours:
   * 8 requested hours on a date match a sent day with that date and hours 8. A field added to the
   * request must be added here too, or isSame compares unlike objects.
   */
  submitRequest(request: Api.PtmNewTimeOffRequest) {
    return this.tries.make(
      request,
      this.gateway.post(Path.requests, request),
      ({ items }) =>
        items.filter(({ requestType, requestDetails, comment }) =>
          isSame(request, {
            payCodeId: requestType.payCodeId,
            days: requestDetails.map(({ date, requestedHours: hours }) => ({ date, hours })),
            comment,
          }),
        ),
      this.getRequests(1),
    );
  }

  getTeamCounts() {
    return this.get<Api.PtmTeamRequestCounts>(Path.teamCounts);
  }

  getTeamRequests(type: Api.PtmRequestKind, name: string, page: number, pageSize: number) {
    // An empty search text goes into the query as null, not as an empty string.
    const query = { type, name: name || null, page, pageSize };
    return this.getPage(Path.teamRequests, query, readTeamRequest<Api.PtmTeamRequest>);
  }

  getTeamRequest(id: string) {
    return this.get<Api.PtmTeamRequestDetail>(Path.teamRequest, { params: { id } }).pipe(map(readTeamRequest));
  }

  getBalancesOf(empId: number) {
    return this.getList<Api.PtmBalance>(Path.teamBalances, { empId });
  }

  /** @param shown the requests as the manager saw them */
  approve(decision: Api.PtmDecision, shown: readonly Api.PtmTeamRequest[]) {
    return this.decide(Path.approve, decision, shown, APPROVED);
  }

  deny(decision: Api.PtmDecision, shown: readonly Api.PtmTeamRequest[]) {
    return this.decide(Path.deny, decision, shown, DENIED);
  }

  /**
   * Sends the decision together with a check that reads each request again. `outcomes` says which
   * status a request of each kind has once this decision has been carried out.
   */
  private decide(
    path: GatewayPath,
    decision: Api.PtmDecision,
    shown: readonly Api.PtmTeamRequest[],
    outcomes: Partial<Record<Api.PtmRequestKind, Api.PtmRequestStatus>>,
  ) {
    // Emits once, after the last of the requests has been read; if one read fails, the check fails
    // too.
    const areDecided$ = forkJoin(decision.requestIds.map(id => this.getTeamRequest(String(id)))).pipe(
      map(requests =>
        requests.every(({ id, requestStatus }) => {
          // The kind must be the one from before the decision, because a decided request no longer
          // has a pending status to derive it from. A request shown as cancel-pending and then
          // denied has to read Approved now. One that isn't among those shown counts as not
          // decided.
          const before = shown.find(request => request.id === id);
          return !!before && requestStatus === outcomes[before.kind];
        }),
      ),
    );
    return unlessDone(this.gateway.post(path, decision), areDecided$);
  }

  /**
   * The page size serves twice: as part of the query and for itemPageFrom, which turns the answer
   * into a page. `read` then runs on each row.
   */
  private getPage<T>(path: GatewayPath, query: QueryValues & { pageSize: number }, read: (row: T) => T) {
    return this.get<ItemPageAnswer<T> | null>(path, { query, mayBeEmpty: true }).pipe(
      map(answer => itemPageFrom(answer, query.pageSize)),
      map((page): ItemPage<T> => ({ ...page, items: page.items.map(read) })),
    );
  }

  private getList<T>(path: GatewayPath, query: QueryValues) {
    return this.get<T[] | null>(path, { query, mayBeEmpty: true }).pipe(map(list => list ?? []));
  }

  /** With `mayBeEmpty`, an empty response gives null. */
  private get<T>(path: GatewayPath, options?: GatewayOptions) {
    // The cast hides that the result can be null, so callers that allow an empty response put null
    // into T or replace it themselves.
    return this.gateway
      .get<Partial<PtmAnswer<T>> | null>(path, options)
      .pipe(map(answer => (answer?.responses ?? null) as T));
  }
}
