/*
 * Turns time-off actions into service calls, and their outcomes into success or failure actions
 * for the store. Reads replace one another when a newer one of the same kind starts in the streams
 * built here with switchMap, while new requests pass through a write queue. List loads take their
 * filter and next page from the store, not from the action. A created request triggers a toast and
 * fresh loads of the summary and the recent requests.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { groupBy, mergeMap, switchMap, type Observable } from 'rxjs';
import { successToast } from '../../pages/notices';
import { selectCoreTimeOffState } from '../../store/time.selectors';
import { SUMMARY_ROWS } from '../view-all';
import { CorePtoService } from './core-pto.service';
import type { ItemPage } from '../../item-page';
import * as Core from './core-time-off.slice';

/** Shows a new request on the hub, also one that may have been saved although its response was lost. */
const RELOADS = [Core.LoadCorePtoSummary({ noCache: true }), Core.LoadCoreList({ list: 'recentRequests' })];

@Injectable()
export class CorePtoEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(CorePtoService);
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  private readonly pageSize = injectPageSize();
  /**
   * NgRx runs reducers before effects, so a read of this signal inside an effect sees the state
   * after the triggering action.
   */
  private readonly state = inject(Store).selectSignal(selectCoreTimeOffState);

  readonly loadSummary$ = this.loadOn(
    Core.LoadCorePtoSummary,
    ({ payload }) => this.service.getSummary(payload.noCache),
    Core.LoadCorePtoSummarySuccess,
    Core.LoadCorePtoSummaryFail,
  );

  /**
   * One summary answer also fills the pending count and the plans, so the parts of the state that
   * hold these need no call of their own.
   */
  readonly loadSummarySuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Core.LoadCorePtoSummarySuccess),
      mergeMap(({ payload }) => [
        Core.LoadCorePtoPendingCountSuccess(payload.pendingRequests),
        Core.LoadCorePtoPlansSuccess(payload.plans),
      ]),
    ),
  );

  /**
   * The plans come out of the summary answer; its pending count is not used here. Unlike the
   * summary load, this one never asks to bypass the cache.
   */
  readonly loadPlans$ = this.loadOn(
    Core.LoadCorePtoPlans,
    () => this.service.getSummary(false),
    ({ plans }) => Core.LoadCorePtoPlansSuccess(plans),
    Core.LoadCorePtoPlansFail,
  );

  /**
   * Opening the request form and loading the plans directly share one stream, so whichever action
   * comes last drops the answer still awaited by the other.
   */
  readonly loadRequestablePlans$ = createEffect(() =>
    this.actions.pipe(
      ofType(Core.LoadCoreRequestablePlans, Core.InitCoreTimeOffRequest),
      switchMap(() =>
        this.settle(
          this.service.getRequestablePlans(),
          Core.LoadCoreRequestablePlansSuccess,
          Core.LoadCoreRequestablePlansFail,
        ),
      ),
    ),
  );

  /**
   * Grouping by list confines switchMap to one list: a reload of 'requests' drops its own pending
   * page but leaves 'accruals' running. Without the groups, lists loaded together would cancel
   * each other. LoadCoreList asks for page 1; LoadMoreOfCoreList asks for the stored next page, so
   * 3 if `next` is 3, and 1 if there is none.
   */
  readonly loadList$ = createEffect(() =>
    this.actions.pipe(
      ofType(Core.LoadCoreList, Core.LoadMoreOfCoreList),
      groupBy(({ payload }) => payload.list),
      mergeMap(loads =>
        loads.pipe(
          switchMap(({ type, payload: { list } }) =>
            this.loadPage(list, type === Core.LoadCoreList.type ? 1 : (this.state()[list].next ?? 1)),
          ),
        ),
      ),
    ),
  );

  /**
   * Both outcomes carry the original write, so the state can tell which request they belong to.
   * The success action comes first, then the toast, then the reloads.
   */
  readonly createTimeOffRequest$ = createEffect(() =>
    this.actions.pipe(
      ofType(Core.CreateCoreTimeOffRequest),
      this.queueWrites(write =>
        this.settle(
          this.service.createRequest(write.payload),
          () => [
            Core.CreateCoreTimeOffRequestSuccess({ write }),
            successToast('mobile.core.successfullySubmittedRequest'),
            ...RELOADS,
          ],
          error => Core.CreateCoreTimeOffRequestFail({ write, error }),
        ),
      ),
    ),
  );

  private loadPage(list: Core.CoreListName, page: number) {
    const isRecent = list === 'recentRequests' || list === 'recentAccruals';
    // The filter is spread first so that page and size cannot be overridden by it. The recent
    // lists ask for a fixed few rows, the full lists for the page size.
    const query = { ...this.state()[list].filter, page, pageSize: isRecent ? SUMMARY_ROWS : this.pageSize };
    const rows: Observable<ItemPage<unknown>> =
      list === 'requests' || list === 'recentRequests'
        ? this.service.getRequests(query)
        : this.service.getAccruals(query);
    // List and page travel with the answer, because one pair of actions serves all the lists.
    return this.settle(
      rows,
      answer => Core.LoadCoreListSuccess({ list, page, answer }),
      error => Core.LoadCoreListFail({ list, error }),
    );
  }
}
