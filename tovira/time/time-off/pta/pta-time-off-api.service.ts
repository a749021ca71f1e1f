/*
 * Reads and writes PTA time off through the gateway and brings the answers into one form. Requests
 * are normalised as they come in, so ids and statuses can be compared directly. The writes share
 * one helper, and create, cancel and decide each pair it with a read that recognises the write's
 * effect in the server's data: create looks for a matching request, the other two check the days.
 * Where unlessDone yields no response, callers get the formatted answer for null instead.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, type GatewayPath } from '@frame/http';
import { isSame } from '@tovira/core/http/is-same';
import { unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { formatValidationIssues } from '@tovira/ui/forms/validation-issues';
import { map } from 'rxjs';
import type { PtaPage } from '../../pta/pta-api';
import { getPtaPage } from '../../pta/pta-page';
import * as Api from './pta-time-off-api';
import { PtaTimeOffPath } from './pta-time-off-api';

/**
 * The server leaves out the days on which nobody works, such as a weekend at the beginning. It need not list the reason,
 * so only another reason tells two requests apart.
 */
function isMadeFrom(sent: Api.PtaNewTimeOffRequest, { days }: Api.PtaTimeOffRequest): boolean {
  // The days of a new request are built alike except for the date, so the first stands for all in
  // type, times, reason and comment.
  const [asked] = sent.days;
  // Each listed day has to be among those sent, but not the other way round: Friday to Monday
  // still matches if the server lists just Friday and Monday. Times are compared as numbers, so
  // "0905" equals 905.
  return days.every(
    ({ date, type, from, to, reason, empComment }) =>
      sent.days.some(day => day.date === date) &&
      type.name === asked.type.name &&
      (asked.fullDay || (Number(from) === Number(asked.from) && Number(to) === Number(asked.to))) &&
      isSame({ reason: asked.reason.name, empComment: asked.empComment }, { reason: reason?.name, empComment }),
  );
}

/** The id may come as a text, and the statuses in small letters. */
const readRequest = (request: Api.PtaTimeOffRequest): Api.PtaTimeOffRequest => ({
  ...request,
  id: Number(request.id),
  days: request.days.map(day => ({ ...day, status: day.status.toUpperCase() as Api.PtaTimeOffStatus })),
});

/** By the status of a day: what it becomes when the manager approves, and when they deny. */
const OUTCOMES: Record<string, [Api.PtaTimeOffStatus, Api.PtaTimeOffStatus] | undefined> = {
  PENDING: ['APPROVED', 'DENIED'],
  CANCEL_PENDING: ['CANCELLED', 'APPROVED'],
};

@Injectable({ providedIn: 'root' })
export class PtaTimeOffApi {
  private readonly gateway = inject(GatewayClient);
  private readonly tries = new SecondTries<PtaPage<Api.PtaRequestEntry>>();

  getTypes() {
    return this.gateway.getList<Api.PtaTimeOffType>(PtaTimeOffPath.types);
  }

  getReasons(typeName: string) {
    return this.gateway.getList<Api.PtaTimeOffReason>(PtaTimeOffPath.reasons, { params: { typeName } });
  }

  getTypeBalance(typeName: string, start: string) {
    // The balance may be empty, so callers have to expect null.
    return this.gateway.get<Api.PtaTypeBalance | null>(PtaTimeOffPath.typeBalance, {
      params: { typeName },
      query: { start },
      mayBeEmpty: true,
    });
  }

  getBalances(empName: string | undefined, index: number, max: number) {
    return getPtaPage<Api.PtaBalance, Pick<Api.PtaBalancesAnswer, 'canViewYearEnd'>>(
      this.gateway,
      PtaTimeOffPath.balances,
      {
        empName: empName || null,
        index,
        max,
      },
    );
  }

  getRequests(ofTeam: boolean, index: number, max: number) {
    const path = ofTeam ? PtaTimeOffPath.teamRequests : PtaTimeOffPath.requests;
    // Rows without days are dropped first, since readRequest and the status functions need them.
    return getPtaPage<{ value: Api.PtaTimeOffRequest }>(this.gateway, path, { index, max }).pipe(
      map((page): PtaPage<Api.PtaRequestEntry> => ({
        ...page,
        entities: page.entities
          .filter(({ value }) => value.days?.length)
          .map(row => readRequest(row.value))
          .map(value => ({ id: value.id, value })),
      })),
    );
  }

  getRequest(id: number) {
    return this.gateway
      .get<{ timeOffRequestDto: Api.PtaTimeOffRequest }>(PtaTimeOffPath.request, { params: { id } })
      .pipe(map(({ timeOffRequestDto }) => ({ timeOffRequestDto: readRequest(timeOffRequestDto) })));
  }

  create(request: Api.PtaNewTimeOffRequest) {
    // The search for a match covers the first 30 of the user's own requests and gives the id of
    // what it finds, together with the answer for null.
    return this.tries.make(
      request,
      this.write(PtaTimeOffPath.requests, request),
      ({ entities }) =>
        entities
          .filter(({ value }) => isMadeFrom(request, value))
          .map(({ id }) => ({ id, ...formatValidationIssues(null) })),
      this.getRequests(false, 0, 30),
    );
  }

  cancel(id: number, request: Api.PtaCancelRequest) {
    // Looks just at the days that were to be cancelled. Both statuses count as done, because a
    // cancellation may still wait for the manager.
    const isCancelled$ = this.getRequest(id).pipe(
      map(({ timeOffRequestDto: { days } }) =>
        days
          .filter(day => request.todIdsToCancel.includes(day.id))
          .every(({ status }) => status === 'CANCELLED' || status === 'CANCEL_PENDING'),
      ),
    );
    return unlessDone(this.write(PtaTimeOffPath.cancellation, request, { id }), isCancelled$).pipe(
      map(response => response ?? formatValidationIssues(null)),
    );
  }

  /** @param shown the days as the manager saw them */
  decide(id: number, request: Api.PtaApproveRequest, shown: readonly Api.PtaTimeOffDay[]) {
    const decidedIds = [...request.todIdsToApprove, ...request.todIdsToDeny];
    // Approving day 7, which is PENDING, leads to APPROVED. Denying day 8, which is
    // CANCEL_PENDING, leads to APPROVED too, as the time off stays. A status outside OUTCOMES
    // gives undefined, which no day's status equals, so the decision isn't recognised as done.
    const outcomes = decidedIds.map(dayId => {
      const [approved, denied] = OUTCOMES[shown.find(day => day.id === dayId)?.status ?? ''] ?? [];
      return { dayId, outcome: request.todIdsToApprove.includes(dayId) ? approved : denied };
    });
    // A decided day that is missing from the answer counts as undecided. The comment is compared
    // as well, so the same status with another comment isn't taken for this decision.
    const isDecided$ = this.getRequest(id).pipe(
      map(({ timeOffRequestDto: { days } }) =>
        outcomes.every(({ dayId, outcome }) =>
          days.some(
            ({ id, status, conclusionComment }) =>
              id === dayId && status === outcome && isSame(request.comments, conclusionComment),
          ),
        ),
      ),
    );
    return unlessDone(this.write(PtaTimeOffPath.decision, request, { id }), isDecided$).pipe(
      map(response => response ?? formatValidationIssues(null)),
    );
  }

  private write(path: GatewayPath, body: object, params?: { id: number }) {
    return this.gateway.post<Api.PtaTimeOffAnswer>(path, body, { params }).pipe(map(formatValidationIssues));
  }
}
