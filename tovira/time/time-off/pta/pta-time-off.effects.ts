/*
 * Carries time off between the store and the server: actions from the slice become API calls, and
 * what comes back is dispatched as success or failure actions for the reducer. Loads are grouped
 * so that a newer one replaces an older one for the same employee, list or request without
 * touching the others. Writes pass through a queue and carry the original action along in their
 * answer. Cancellations and decisions take two steps: the answer is dispatched first, then a
 * second effect turns it into a toast and loads the request again. Toast titles come from the
 * stored request, so they are built before that load starts.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxChanged } from '@tovira/communication';
import { isRefusal } from '@tovira/core/http/record-writes';
import { injectPageSize } from '@tovira/core/page-size';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { DateRangePipe } from '@tovira/ui/formats/date.pipe';
import { exhaustMap, groupBy, map, mergeMap, switchMap } from 'rxjs';
import { changeFailedToast, successToast, withHeader } from '../../pages/notices';
import { AddPtaEmployees, selectPtaEmployeeFullName } from '../../pta/employees/pta-employees.slice';
import { hasIssues, injectOutcomeToast, validationToast, warningToast } from '../../pta/validation-toast';
import type { PtaTimeOffDay } from './pta-time-off-api';
import { PtaTimeOffApi } from './pta-time-off-api.service';
import * as Pta from './pta-time-off.slice';

/**
 * The two writes that concern chosen days. Answers hold their write as a plain `Action`, so the
 * effects cast it back to this before asking `nameOf` for a title.
 */
type DaysWrite = ReturnType<typeof Pta.CancelPtaTimeOffDays | typeof Pta.DecidePtaTimeOffDays>;

/** The first and the last day of each run of chosen days. */
function rangesOf(days: PtaTimeOffDay[], ids: number[]): [string, string][] {
  // Days count as neighbours by their position in `days`, not by the calendar, so the list has to
  // be in date order. With ids 1 to 4 on the 5th to the 8th and 1, 2 and 4 chosen, the result is
  // 5th to 6th and 8th to 8th.
  const ranges: [string, string][] = [];
  days.forEach(({ id, date }, index) => {
    if (!ids.includes(id)) return;
    // `index &&` keeps the first day from looking at position -1. If the day before is chosen too,
    // its turn has already opened or extended a range, so `at(-1)` can't be undefined here.
    if (index && ids.includes(days[index - 1].id)) ranges.at(-1)![1] = date;
    else ranges.push([date, date]);
  });
  return ranges;
}

@Injectable()
export class PtaTimeOffEffects {
  private readonly actions = inject(Actions);
  private readonly outcomeToast = injectOutcomeToast();
  private readonly store = inject(Store);
  private readonly api = inject(PtaTimeOffApi);
  private readonly settle = injectSettle();
  /**
   * `mergeMap` lets balances for several types or days load side by side; none cancels another.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));
  /**
   * `exhaustMap` drops a further request for the types while one is still running.
   */
  private readonly loadOnceOn = injectLoadOn(run => exhaustMap(run));
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  private readonly ranges = inject(DateRangePipe);
  private readonly pageSize = injectPageSize();

  readonly loadTypes$ = this.loadOnceOn(
    Pta.LoadPtaTimeOffTypes,
    () => this.api.getTypes(),
    types => Pta.LoadPtaTimeOffTypesSuccess({ types }),
    error => Pta.LoadPtaTimeOffTypesFail({ error }),
  );

  readonly loadReasons$ = this.loadOn(
    Pta.LoadPtaTypeReasons,
    ({ payload: { typeName } }) => this.api.getReasons(typeName),
    (reasons, { payload: { typeName } }) => Pta.LoadPtaTypeReasonsSuccess({ typeName, reasons }),
    error => Pta.LoadPtaTypeReasonsFail({ error }),
  );

  /**
   * The payload is sent back with both outcomes because the reducer builds the balance's key from
   * its type and start.
   */
  readonly loadTypeBalance$ = this.loadEachOn(
    Pta.LoadPtaTypeBalance,
    ({ payload }) => this.api.getTypeBalance(payload.type.name, payload.start),
    (balance, { payload }) => Pta.LoadPtaTypeBalanceSuccess({ ...payload, balance }),
    (error, { payload }) => Pta.LoadPtaTypeBalanceFail({ ...payload, error }),
  );

  /**
   * `switchMap` runs inside a group per employee, so a reload replaces a running "load more" of
   * that employee, while loads for others go on. The signed-in user, who has no `empName`, forms a
   * group too.
   */
  readonly loadBalances$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaTimeOffBalances, Pta.ReloadPtaTimeOffBalances, Pta.LoadMorePtaTimeOffBalances),
      groupBy(({ payload }) => payload.empName),
      mergeMap(
        switchMap(({ type, payload }) => {
          const { empName } = payload;
          // Read when the action arrives, so "load more" continues from the page stored last.
          const { next } = this.store.selectSignal(Pta.selectPtaBalances({ empName }))();
          // The spread comes last so that a reload's own `parameters` win. A reload with index 0
          // and max 40 asks for just that; "load more" with `next` at 20 asks for index 20 and the
          // usual page size. The other two actions have no `parameters`, and spreading undefined
          // adds nothing.
          const { index, max } = {
            index: type === Pta.LoadMorePtaTimeOffBalances.type ? (next ?? 0) : 0,
            max: this.pageSize,
            ...(payload as Partial<ReturnType<typeof Pta.ReloadPtaTimeOffBalances>['payload']>).parameters,
          };
          return this.settle(
            this.api.getBalances(empName, index, max),
            page => Pta.LoadPtaTimeOffBalancesSuccess({ empName, page }),
            error => Pta.LoadPtaTimeOffBalancesFail({ empName, error }),
          );
        }),
      ),
    ),
  );

  /**
   * Grouping by list lets both lists load at once; a newer load cancels an older one of the same
   * list only.
   */
  readonly loadRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaTimeOffRequests),
      groupBy(({ payload }) => payload.list),
      mergeMap(
        switchMap(({ payload: { list, index } }) =>
          this.settle(
            this.api.getRequests(list === 'teamRequests', index, this.pageSize),
            page => Pta.LoadPtaTimeOffRequestsSuccess({ list, page }),
            error => Pta.LoadPtaTimeOffRequestsFail({ list, error }),
          ),
        ),
      ),
    ),
  );

  /** Must happen before the rows are rendered, or each row would request its employee. */
  readonly addEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.LoadPtaTimeOffRequestsSuccess),
      map(({ payload }) =>
        AddPtaEmployees({ employees: payload.page.entities.flatMap(({ value }) => value.employee ?? []) }),
      ),
    ),
  );

  readonly loadRequest$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.OpenPtaTimeOffRequest, Pta.ReloadPtaTimeOffRequest),
      groupBy(({ payload }) => payload.id),
      mergeMap(
        switchMap(({ type, payload: { id } }) => {
          // Opening and reloading fetch the same data and differ in the action that reports
          // success, so listeners can tell them apart. The reducer treats both alike.
          const success =
            type === Pta.OpenPtaTimeOffRequest.type
              ? Pta.OpenPtaTimeOffRequestSuccess
              : Pta.LoadPtaTimeOffRequestSuccess;
          return this.settle(
            this.api.getRequest(id),
            request => success({ request }),
            error => Pta.LoadPtaTimeOffRequestFail({ id, error }),
          );
        }),
      ),
    ),
  );

  /**
   * A response with `hasErrors` arrives on the success path, so it is sorted out here and becomes
   * a refusal, without a toast or reload. Otherwise the user's own list is loaded again from index
   * 0, which brings in the new request.
   */
  readonly create$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.CreatePtaTimeOffRequest),
      this.queueWrites(write =>
        this.settle(
          this.api.create(write.payload),
          response =>
            response.hasErrors
              ? Pta.CreatePtaTimeOffRequestRefused({ write, error: response })
              : [
                  Pta.CreatePtaTimeOffRequestSuccess({ write }),
                  this.outcomeToast(response, 'mobile.core.successfullySubmittedRequest'),
                  Pta.LoadPtaTimeOffRequests({ list: 'nonFilteredRequests', index: 0 }),
                  InboxChanged(),
                ],
          error => Pta.CreatePtaTimeOffRequestFail({ write, error }),
        ),
      ),
    ),
  );

  readonly cancel$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.CancelPtaTimeOffDays),
      this.queueWrites(
        write => {
          // The id addresses the request, and the days to cancel are passed separately. The queue
          // key built from the id equals the one in `decide$`.
          const { id, todIdsToCancel } = write.payload;
          return this.settle(
            this.api.cancel(id, { todIdsToCancel }),
            response => Pta.PtaTimeOffCancelResponse({ write, id, response }),
            error => Pta.PtaTimeOffWriteFail({ write, id, error }),
          );
        },
        ({ payload }) => `pta time off ${payload.id}`,
      ),
    ),
  );

  /**
   * A response with errors also ends up here, as `cancel$` doesn't tell them apart; the toast is
   * made from the response itself.
   */
  readonly cancelled$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.PtaTimeOffCancelResponse),
      mergeMap(({ payload: { write, id, response } }) => [
        withHeader(this.nameOf(write as DaysWrite), this.outcomeToast(response, 'pta.pto.cancellation_sent')),
        Pta.OpenPtaTimeOffRequest({ id }),
        InboxChanged(),
      ]),
    ),
  );

  readonly decide$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.DecidePtaTimeOffDays),
      this.queueWrites(
        write => {
          const { id, approveRequest } = write.payload;
          // The days as stored when the write runs, or an empty list if the request isn't in the
          // store.
          const shown = this.store.selectSignal(Pta.selectPtaRequestById({ id }))()?.value.days ?? [];
          return this.settle(
            this.api.decide(id, approveRequest, shown),
            response => Pta.PtaTimeOffDecisionResponse({ write, id, approveRequest, response }),
            error => Pta.PtaTimeOffWriteFail({ write, id, error }),
          );
        },
        ({ payload }) => `pta time off ${payload.id}`,
      ),
    ),
  );

  readonly decided$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.PtaTimeOffDecisionResponse),
      mergeMap(({ payload: { write, id, response, approveRequest } }) => {
        // Taken before the reload below can replace the stored days it is built from.
        const header = this.nameOf(write as DaysWrite);
        // Somebody else may have decided these days first, so the page must not offer them again.
        if (response.hasErrors)
          return [withHeader(header, validationToast(response)), Pta.OpenPtaTimeOffRequest({ id }), InboxChanged()];
        // Issues come before success. If two days are approved and one is denied, the toast speaks
        // of approval; if neither list has entries, there is no toast, but the request is still
        // reloaded.
        const done = hasIssues(response)
          ? [withHeader(header, warningToast(response))]
          : approveRequest.todIdsToApprove.length
            ? [withHeader(header, successToast('pta.pto.days_approved'))]
            : approveRequest.todIdsToDeny.length
              ? [withHeader(header, successToast('pta.pto.days_denied'))]
              : [];
        const empName = this.store.selectSignal(Pta.selectPtaRequestById({ id }))()?.value.employee?.name;
        return [...done, Pta.ReloadPtaTimeOffRequest({ source: 'Component', empName, id })];
      }),
    ),
  );

  /**
   * Serves both cancellations and decisions. Failures other than a refusal leave the request as it
   * is on the page.
   */
  readonly writeFailed$ = createEffect(() =>
    this.actions.pipe(
      ofType(Pta.PtaTimeOffWriteFail),
      mergeMap(({ payload: { write, id, error } }) => [
        withHeader(this.nameOf(write as DaysWrite), changeFailedToast(error, 'pta.mob_unknown_system_error')),
        // The days may have been decided or cancelled since the page loaded.
        ...(isRefusal(error) ? [Pta.OpenPtaTimeOffRequest({ id }), InboxChanged()] : []),
      ]),
    ),
  );

  /** The days that were cancelled or decided, after the employee's name if it is one of the team. */
  private nameOf({ payload }: DaysWrite): string | undefined {
    const request = this.store.selectSignal(Pta.selectPtaRequestById({ id: payload.id }))()?.value;
    // Without the stored request the ids can't be turned into dates, so the toast gets no title.
    if (!request) return undefined;
    // Only a decision has `approveRequest`, and decisions concern the team; a cancellation
    // therefore passes null as the employee.
    const isOfTeam = 'approveRequest' in payload;
    const ids = isOfTeam
      ? [...payload.approveRequest.todIdsToApprove, ...payload.approveRequest.todIdsToDeny]
      : payload.todIdsToCancel;
    const employee = this.store.selectSignal(
      selectPtaEmployeeFullName({ empName: isOfTeam ? request.employee?.name : null }),
    )();
    // `rangesOf` joins neighbouring days first, so three days in a row give one range in the
    // title, not three dates.
    return titleLine(employee, ...rangesOf(request.days, ids).map(range => this.ranges.transform(range)));
  }
}
