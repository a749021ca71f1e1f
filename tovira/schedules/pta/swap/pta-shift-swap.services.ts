/*
 * Sends the requests for shift swaps and shapes the answers for the effects. Each of the two
 * writes is paired with a read that finds out whether the server carried it out although the
 * answer was lost or failed. Both checks go through `getShiftSwap`, which evens out the spelling
 * that the comparisons rely on. The remaining getters pass on parts of the store's state of a
 * single swap.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { Store } from '@ngrx/store';
import {
  INBOX_ITEMS_PATH,
  INBOX_PAGE_SIZE,
  InboxStatus,
  PTA_SHIFT_SWAP_SOURCE,
  type InboxItemPage,
} from '@tovira/communication';
import { unlessDone } from '@tovira/core/http/record-writes';
import { injectPageSize } from '@tovira/core/page-size';
import {
  PtaDateHelperApi,
  getPtaPage,
  PtaSchedulePath,
  selectShiftSwapById,
  type PtaEmployeeSchedule,
  type PtaNamedRecord,
  type PtaShiftSwap,
  type PtaShiftSwapDecision,
  type PtaShiftSwapRequest,
  type PtaShiftSwapScheduleQuery,
  type PtaSubstituteEmployee,
  type PtaSubstituteSearch,
  type PtaSwapFilterType,
  type PtaTimeSpan,
} from '@tovira/time/pta';
import { acceptedAnswer, type ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { map, mergeMap, toArray } from 'rxjs';

/**
 * Compares clock times up to the minute, as text: '2031-03-07T07:00:00Z' from the server and
 * '2031-03-07T07:00' as sent both become '2031-03-07T07:00'. No time zone is converted.
 */
const timesOf = ({ startTime, endTime }: PtaTimeSpan) => [startTime, endTime].map(time => time.slice(0, 16)).join();

/**
 * The co-worker and both shifts identify a request. Comments and type play no part.
 */
const isSameSwap = (swap: PtaShiftSwap, sent: PtaShiftSwapRequest) =>
  swap.substitute.id === sent.substitute.id &&
  timesOf(swap.myShift) === timesOf(sent.myShift) &&
  timesOf(swap.otherShift) === timesOf(sent.otherShift);

/** Finds the values of a swap filter. */
@Injectable({ providedIn: 'root' })
export class PtaScheduleShiftSwapService {
  private readonly gateway = inject(GatewayClient);
  private readonly dates = inject(PtaDateHelperApi);

  getLookupData(searchTokens: string, workDate: string, filterType: PtaSwapFilterType) {
    return this.gateway.get<{ entities: PtaNamedRecord[] }>(PtaSchedulePath.lookup, {
      query: { searchTokens, workDate: this.dates.toIsoDateString(workDate, true), filterType },
    });
  }
}

/**
 * The cast keeps the literal type, which is right only for types whose values are written in
 * capitals. The compiler doesn't check that.
 */
const inCapitals = <Text extends string>(text: Text) => text.toUpperCase() as Text;

/** The other requests for swaps, and the store's data about the swap under review. */
@Injectable({ providedIn: 'root' })
export class PtaScheduleShiftSwapApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly max = injectPageSize();
  private readonly byId$ = inject(Store).select(selectShiftSwapById);

  getSubstituteEmployees(search: PtaSubstituteSearch, index: number) {
    return getPtaPage<PtaSubstituteEmployee>(this.gateway, PtaSchedulePath.substitutes, {
      ...search,
      index,
      max: this.max,
    });
  }

  getSchedule(query: PtaShiftSwapScheduleQuery) {
    return this.gateway.getList<PtaEmployeeSchedule>(PtaSchedulePath.employeeSchedule, { query: { ...query } });
  }

  /**
   * Capitals make 'Rejected' and 'REJECTED' equal for code that compares the status, such as
   * `postDecision`. Absent violations become an empty list, so readers needn't test for them.
   */
  getShiftSwap(busObjId: number) {
    return this.gateway.get<PtaShiftSwap>(PtaSchedulePath.swap, { params: { busObjId } }).pipe(
      map(({ status, violations, ...swap }): PtaShiftSwap => ({
        ...swap,
        status: inCapitals(status),
        violations: (violations ?? []).map(rule => ({ ...rule, severity: inCapitals(rule.severity) })),
      })),
    );
  }

  /**
   * If the post fails, a matching swap among the waiting ones counts as proof that it was sent.
   * There is no answer to show then, so an accepted answer without content stands in.
   */
  postShiftSwap(shiftSwap: PtaShiftSwapRequest) {
    return unlessDone(
      this.gateway.post<ValidationAnswer>(PtaSchedulePath.swaps, shiftSwap).pipe(map(acceptedAnswer)),
      this.getWaitingSwaps().pipe(map(swaps => swaps.some(swap => isSameSwap(swap, shiftSwap)))),
    ).pipe(map(response => response ?? acceptedAnswer(null)));
  }

  /**
   * A decision counts as made once the swap has left the node it was made at and its status fits.
   * After an approval at node 2, 'PENDING' without a node is a success, 'REJECTED' is not, and
   * neither is a swap still at node 2.
   */
  postDecision(decision: PtaShiftSwapDecision, isApproval: boolean) {
    // A swap that was withdrawn in the meantime is rejected, too: there is nothing left to deny.
    const isDecided = ({ status, workflowNode }: PtaShiftSwap) =>
      (status !== 'REJECTED') === isApproval && workflowNode?.nodeId !== decision.nodeId;
    return unlessDone(
      this.gateway.post<ValidationAnswer>(PtaSchedulePath.decision, decision).pipe(map(acceptedAnswer)),
      this.getShiftSwap(decision.busobjId).pipe(map(isDecided)),
    ).pipe(map(response => response ?? acceptedAnswer(null)));
  }

  /** The swaps that wait for somebody else's decision. Only the inbox lists them. */
  private getWaitingSwaps() {
    // Reads one page of the inbox, then loads each swap in it side by side, so the result's order
    // isn't fixed. `toArray` emits an empty list when nothing waits, which lets the caller's
    // `some` answer false. One failed load fails the whole lookup.
    return this.gateway
      .get<InboxItemPage>(INBOX_ITEMS_PATH, {
        query: { status: InboxStatus.Waiting, page: 1, limit: INBOX_PAGE_SIZE },
      })
      .pipe(
        map(({ items }) => items.filter(({ source }) => source === PTA_SHIFT_SWAP_SOURCE)),
        mergeMap(items => items),
        mergeMap(({ businessObjectId }) => this.getShiftSwap(Number(businessObjectId))),
        toArray(),
      );
  }

  /**
   * May repeat a value, because it emits on changes to the other fields of the load state, too.
   */
  getShiftSwapById$() {
    return this.byId$.pipe(map(({ value }) => value));
  }

  getShiftSwapByIdLoading$() {
    return this.byId$.pipe(map(({ loading }) => loading));
  }

  /** Whether the shift swap has loaded. @public */
  getShiftSwapByIdLoaded$() {
    return this.byId$.pipe(map(({ loaded }) => loaded));
  }

  getShiftSwapByIdErrors$() {
    return this.byId$.pipe(map(({ error }) => error));
  }
}
