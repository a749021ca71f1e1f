import { Injectable, inject } from '@angular/core';
import { environment } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { Store } from '@ngrx/store';
import {
  PtaDateHelperApi,
  PtaSchedulePath,
  selectShiftSwapById,
  type PtaEmployeeSchedule,
  type PtaNamedRecord,
  type PtaPage,
  type PtaShiftSwap,
  type PtaShiftSwapDecision,
  type PtaShiftSwapRequest,
  type PtaShiftSwapScheduleQuery,
  type PtaSubstituteEmployee,
  type PtaSubstituteSearch,
  type PtaSwapFilterType,
} from '@tovira/time/pta';
import { formatValidationIssues, type ValidationAnswer } from '@tovira/ui/forms/validation-issues';
import { map } from 'rxjs';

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

/** The other requests for swaps, and the store's data about the swap under review. */
@Injectable({ providedIn: 'root' })
export class PtaScheduleShiftSwapApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly max = inject(environment).defaultPageSize ?? 30;
  private readonly byId$ = inject(Store).select(selectShiftSwapById);

  getSubstituteEmployees(search: PtaSubstituteSearch, index: number) {
    return this.gateway.get<PtaPage<PtaSubstituteEmployee>>(PtaSchedulePath.substitutes, {
      query: { ...search, index, max: this.max },
    });
  }

  getSchedule(query: PtaShiftSwapScheduleQuery) {
    return this.gateway.getList<PtaEmployeeSchedule>(PtaSchedulePath.employeeSchedule, { query: { ...query } });
  }

  getShiftSwap(busObjId: number) {
    return this.gateway.get<PtaShiftSwap>(PtaSchedulePath.swap, { params: { busObjId } });
  }

  postShiftSwap(shiftSwap: PtaShiftSwapRequest) {
    return this.gateway.post<ValidationAnswer>(PtaSchedulePath.swaps, shiftSwap).pipe(map(formatValidationIssues));
  }

  postDecision(decision: PtaShiftSwapDecision) {
    return this.gateway.post<ValidationAnswer>(PtaSchedulePath.decision, decision).pipe(map(formatValidationIssues));
  }

  getShiftSwapById$() {
    return this.byId$.pipe(map(({ value }) => value));
  }

  getShiftSwapByIdLoading$() {
    return this.byId$.pipe(map(({ loading }) => loading));
  }

  /** For screens that show something only after the first load. */
  getShiftSwapByIdLoaded$() {
    return this.byId$.pipe(map(({ loaded }) => loaded));
  }

  getShiftSwapByIdErrors$() {
    return this.byId$.pipe(map(({ error }) => error));
  }
}
