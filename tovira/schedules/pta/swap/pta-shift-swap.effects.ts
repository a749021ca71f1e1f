import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxChanged } from '@tovira/communication';
import { injectSettle } from '@tovira/core/state/settle';
import * as Time from '@tovira/time';
import { exhaustMap, filter, groupBy, map, mergeMap, switchMap } from 'rxjs';
import { PtaScheduleShiftSwapApiService, PtaScheduleShiftSwapService } from './pta-shift-swap.services';

@Injectable()
export class PtaScheduleShiftSwapEffects {
  private readonly actions = inject(Actions);
  private readonly lookups = inject(PtaScheduleShiftSwapService);
  private readonly api = inject(PtaScheduleShiftSwapApiService);
  private readonly settle = injectSettle();
  private readonly substitutes = inject(Store).selectSignal(Time.selectSubstitutes);

  /** Looks up the values by which the substitutes can be filtered. */
  readonly loadSubstituteEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadFilterOptions),
      mergeMap(({ payload }) =>
        this.settle(
          this.lookups.getLookupData(payload.searchTokens, payload.workDate, payload.filterType),
          ({ entities }) => Time.LoadFilterOptionsSuccess({ ...payload, filterOptions: entities }),
          error => Time.LoadFilterOptionsFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly loadSubstitutePage$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ReloadSubstituteEmployees, Time.LoadMoreSubstituteEmployees),
      switchMap(({ type, payload }) =>
        this.settle(
          this.api.getSubstituteEmployees(
            payload,
            type === Time.ReloadSubstituteEmployees.type ? 0 : (this.substitutes().next ?? 0),
          ),
          page => Time.LoadSubstituteEmployeesSuccess({ page }),
          error => Time.LoadSubstituteEmployeesFail({ error }),
        ),
      ),
    ),
  );

  readonly loadSchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadShiftSwapSchedule),
      mergeMap(({ payload }) =>
        this.settle(
          this.api.getSchedule(payload),
          schedule => Time.LoadShiftSwapScheduleSuccess({ ...payload, schedule }),
          error => Time.LoadShiftSwapScheduleFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly postShiftSwap$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.PostShiftSwap),
      mergeMap(({ payload }) =>
        this.settle(
          this.api.postShiftSwap(payload.shiftSwap),
          response =>
            response.hasErrors ? Time.PostShiftSwapFail({ error: response }) : Time.PostShiftSwapSuccess({ response }),
          error => Time.PostShiftSwapFail({ error }),
        ),
      ),
    ),
  );

  readonly tellSent$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.PostShiftSwapSuccess),
      map(({ payload: { response } }) =>
        Time.hasIssues(response)
          ? Time.validationToast(response)
          : Time.successToast('pta.schedule.shift_swap_success'),
      ),
    ),
  );

  readonly tellInbox$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.PostShiftSwapSuccess),
      map(() => InboxChanged()),
    ),
  );

  readonly loadShiftSwapById$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadShiftSwapById),
      switchMap(({ payload }) =>
        this.settle(
          this.api.getShiftSwap(payload.busObjId),
          shiftSwap => Time.LoadShiftSwapByIdSuccess({ shiftSwap }),
          error => Time.LoadShiftSwapByIdFail({ error }),
        ),
      ),
    ),
  );

  /** One decision at a time for each swap. */
  readonly postDecision$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.PostShiftSwapDecision),
      map(({ payload }) => payload.decisionRequest),
      groupBy(({ busobjId }) => busobjId),
      mergeMap(
        exhaustMap(decision =>
          this.settle(
            this.api.postDecision(decision),
            response =>
              response.hasErrors
                ? Time.PostShiftSwapDecisionFail({ error: response, busObjId: decision.busobjId })
                : Time.PostShiftSwapDecisionSuccess({ response, busObjId: decision.busobjId }),
            error => Time.PostShiftSwapDecisionFail({ error, busObjId: decision.busobjId }),
          ),
        ),
      ),
    ),
  );
  /** It may have arrived, or somebody else was first: then the page below the form offers no decision any more. */
  readonly reloadAfterFailure$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.PostShiftSwapDecisionFail),
      filter(() => navigator.onLine),
      map(({ payload: { busObjId } }) => Time.LoadShiftSwapById({ busObjId })),
    ),
  );
}
