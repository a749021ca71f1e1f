/*
 * Turns dispatched team time-off actions into service calls and answers them with success or
 * failure actions. One class loads counts, pages, a single request and the balances of its
 * employee; the other sends approvals and denials through a write queue, then shows a toast. Every
 * answer to a decision, good or bad, also reloads page 1 of each list in the store, and the open
 * request if it was among those decided. The reducer's `lists` and `detail` are therefore both an
 * input of these effects and what their follow-up loads change.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxChanged } from '@tovira/communication';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';
import { groupBy, map, mergeMap, switchMap } from 'rxjs';
import { changeFailedToast, successToast, withHeader } from '../../pages/notices';
import { PTM_PAGE_SIZE } from '../../ptm/ptm-constants';
import type { PtmDecision, PtmTeamRequest } from '../ptm/ptm-time-off-api';
import { PtmTimeOffService } from '../ptm/ptm-time-off.service';
import { SUMMARY_ROWS } from '../view-all';
import * as Team from './ptm-team-time-off.slice';

/** Loads what a manager sees of the team's requests. */
@Injectable()
export class PtmTeamRequestsEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(PtmTimeOffService);
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();

  /**
   * A decision that succeeds changes the counts, so they are fetched again without the page
   * asking. A newer trigger replaces a fetch that is still running, and its late answer is
   * dropped.
   */
  readonly loadCounts$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmPendingRequestCount, Team.ApprovePtmRequestsSuccess, Team.DenyPtmRequestsSuccess),
      switchMap(() =>
        this.settle(
          this.service.getTeamCounts(),
          Team.LoadPtmPendingRequestCountSuccess,
          Team.LoadPtmPendingRequestCountFail,
        ),
      ),
    ),
  );

  /**
   * Loads are grouped by list: a newer query cancels only the older one of the same list, while
   * different lists load side by side. With a single `switchMap`, the reload after a decision,
   * which dispatches one load for each list in a row, would finish only the last of them.
   */
  readonly loadRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmTeamRequests),
      groupBy(({ payload }) => payload.list),
      mergeMap(loads => loads.pipe(switchMap(({ payload }) => this.loadPage(payload)))),
    ),
  );

  readonly loadRequest$ = this.loadOn(
    Team.LoadPtmTeamRequest,
    ({ payload }) => this.service.getTeamRequest(payload.id),
    Team.LoadPtmTeamRequestSuccess,
    Team.LoadPtmTeamRequestFail,
  );

  /**
   * Balances can't be asked for until the request is here, because the employee's id comes with
   * it. A reload of the request passes through here too, so the balances are refreshed after a
   * decision on the open request.
   */
  readonly requestLoaded$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.LoadPtmTeamRequestSuccess),
      map(({ payload }) => Team.LoadPtmAccrualBalance({ empId: payload.employeeInfo.empId })),
    ),
  );

  readonly loadBalances$ = this.loadOn(
    Team.LoadPtmAccrualBalance,
    ({ payload }) => this.service.getBalancesOf(payload.empId),
    Team.LoadPtmAccrualBalanceSuccess,
    Team.LoadPtmAccrualBalanceFail,
  );

  private loadPage(query: Team.PtmTeamListQuery) {
    const { list, type, name, page } = query;
    // The full page and the short lists differ only in the number of rows asked for. The success
    // action repeats the query because the reducer needs `list`, `type`, `name` and `page` to file
    // the rows; a failure needs only the list.
    return this.settle(
      this.service.getTeamRequests(type, name, page, list === 'list' ? PTM_PAGE_SIZE : SUMMARY_ROWS),
      answer => Team.LoadPtmTeamRequestsSuccess({ ...query, ...answer }),
      error => Team.LoadPtmTeamRequestsFail({ list, error }),
    );
  }
}

/** Sends a manager's decisions. */
@Injectable()
export class PtmTeamTimeOffEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(PtmTimeOffService);
  /**
   * Signals are read at the moment a decision is handled, so a change of the lists or of the
   * detail doesn't start an effect by itself.
   */
  private readonly lists = inject(Store).selectSignal(Team.selectPtmTeamLists);
  private readonly detail = inject(Store).selectSignal(Team.selectPtmTeamRequestDetail);
  private readonly ranges = inject(DateRangePipe);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();

  /**
   * The second argument of `queueWrites` gives one key for each request, such as "ptm time off 7".
   * Denying builds the same text for the same id, so keep the two in step.
   */
  readonly approveTimeOffRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.ApprovePtmRequests),
      this.queueWrites(
        write => {
          // The name is looked up before the call is made. Once the answer is in,
          // `updateRequests$` reloads the lists, and the request may no longer be in the store
          // under which to find a name for the toast.
          const answer = { write, ...write.payload, about: this.nameOf(write.payload) };
          // Success and failure both carry the payload's `requestIds`. The reducer needs them to
          // end the deciding state, and `updateRequests$` to see whether the open request is
          // affected.
          return this.settle(
            this.service.approve(write.payload, this.shown()),
            () => Team.ApprovePtmRequestsSuccess(answer),
            error => Team.ApprovePtmRequestsFail({ ...answer, error }),
          );
        },
        ({ payload }) => payload.requestIds.map(id => `ptm time off ${id}`),
      ),
    ),
  );

  /**
   * The plural text goes with more than one id. That is the same limit at which `nameOf` gives no
   * name, so a toast for several requests has no employee in `about`.
   */
  readonly approveTimeOffRequestsSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.ApprovePtmRequestsSuccess),
      map(({ payload }) =>
        withHeader(
          payload.about,
          successToast(
            payload.requestIds.length > 1
              ? 'mobile.time.teamTimeOff.approvedSeveral'
              : 'mobile.time.teamTimeOff.approvedOne',
          ),
        ),
      ),
    ),
  );

  readonly approveTimeOffRequestsFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.ApprovePtmRequestsFail),
      map(({ payload }) =>
        withHeader(payload.about, changeFailedToast(payload.error, 'mobile.time.teamTimeOff.approveFailed')),
      ),
    ),
  );

  /**
   * Works like the approval above, with the other service call and its own pair of answers.
   */
  readonly declinePtoRequest = createEffect(() =>
    this.actions.pipe(
      ofType(Team.DenyPtmRequests),
      this.queueWrites(
        write => {
          const answer = { write, ...write.payload, about: this.nameOf(write.payload) };
          return this.settle(
            this.service.deny(write.payload, this.shown()),
            () => Team.DenyPtmRequestsSuccess(answer),
            error => Team.DenyPtmRequestsFail({ ...answer, error }),
          );
        },
        ({ payload }) => payload.requestIds.map(id => `ptm time off ${id}`),
      ),
    ),
  );

  readonly denyTimeOffRequestsSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.DenyPtmRequestsSuccess),
      map(({ payload }) =>
        withHeader(
          payload.about,
          successToast(
            payload.requestIds.length > 1
              ? 'mobile.time.teamTimeOff.deniedSeveral'
              : 'mobile.time.teamTimeOff.deniedOne',
          ),
        ),
      ),
    ),
  );

  /**
   * `about` was fixed when the denial was sent, so the message still names the request even if the
   * reload has already changed the lists.
   */
  readonly denyTimeOffRequestsFail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Team.DenyPtmRequestsFail),
      map(({ payload }) =>
        withHeader(payload.about, changeFailedToast(payload.error, 'mobile.time.teamTimeOff.denyFailed')),
      ),
    ),
  );

  /**
   * The inbox has the same requests, and the user may have opened one of them in the meantime. After a failure, another
   * manager may have been first.
   */
  readonly updateRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        Team.ApprovePtmRequestsSuccess,
        Team.ApprovePtmRequestsFail,
        Team.DenyPtmRequestsSuccess,
        Team.DenyPtmRequestsFail,
      ),
      mergeMap(({ payload: { requestIds } }) => [
        InboxChanged(),
        ...requestIds
          .filter(id => id === this.detail().value?.id)
          .map(id => Team.LoadPtmTeamRequest({ id: String(id) })),
        ...Object.entries(this.lists()).map(([list, { type, name }]) =>
          Team.LoadPtmTeamRequests({ list: list as Team.PtmTeamListName, type, name, page: 1 }),
        ),
      ]),
    ),
  );

  /**
   * Everything the store currently holds, the open request first and then the rows of each list.
   * The detail is null until one is loaded, which is why the result is filtered. A request can
   * occur more than once, in the detail and in a list.
   */
  private shown(): PtmTeamRequest[] {
    return [this.detail().value, ...Object.values(this.lists()).flatMap(({ value }) => value)].filter(
      request => !!request,
    );
  }

  /**
   * Gives a text for exactly one known request. Several ids, no id, or an id that isn't in the
   * store give undefined.
   */
  private nameOf({ requestIds }: PtmDecision): string | undefined {
    if (requestIds.length > 1) return undefined;
    // If the request is both open and in a list, the open one is found first.
    const request = this.shown().find(request => request.id === requestIds[0]);
    if (!request) return undefined;
    return `${request.employeeInfo.employeeName}, ${this.ranges.transform([request.fromDate, request.toDate])}`;
  }
}
