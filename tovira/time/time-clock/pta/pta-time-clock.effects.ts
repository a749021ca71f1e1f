/*
 * Turns the actions of the time clock into requests, and the answers into store actions and
 * toasts. A `PtaClock` becomes a `PtaTransferClock` with a definite type, which then waits in the
 * write queue and is sent by `send`. After a success or a failure the status and the lists are
 * loaded again, because the type of the next punch follows from the status. The state is read from
 * signals at the time of use, so a clock that had to wait is sent with the current coordinates and
 * types.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { unlessDone } from '@tovira/core/http/record-writes';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { formatValidationIssues } from '@tovira/ui/forms/validation-issues';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { map, merge, mergeMap, switchMap, throwError } from 'rxjs';
import { selectCoordinates } from '../../geolocation/geolocation.slice';
import { dangerToast, punchFailureKey, successToast, withHeader } from '../../pages/notices';
import { LOCATION_ERROR_CODE, clockStatuses, type PtaClockType } from '../../pta/clock-statuses';
import {
  LoadPtaTransactionTypes,
  selectPtaTransactionTypesByName,
} from '../../pta/timesheets/pta-timesheet-tables.slice';
import { ptaTimesheetsOf } from '../../pta/timesheets/pta-timesheets.slice';
import { selectPtaUserName } from '../../pta/user-context/pta-user-context.slice';
import { hasIssues, validationToast, warningToast } from '../../pta/validation-toast';
import { FIELD_NAMES, type PtaClockRequest, type PtaTransferType } from './pta-time-clock-api';
import { PtaTimeClockApi } from './pta-time-clock-api.service';
import * as Clock from './pta-time-clock.slice';

/** After the other types, the employee is still clocked in. */
const RECORDED_KEYS: Partial<Record<PtaClockType, string>> = {
  ON: 'pta.time_clock.clocked_on',
  OFF: 'pta.time_clock.clocked_off',
};
/**
 * Recognized by identity in `failureKeyOf`, so `send` must throw this very object and not a copy.
 */
const LOCATION_ERROR = { code: LOCATION_ERROR_CODE, message: 'Geolocation is enforced but missing coordinates!' };

function failureKeyOf(error: unknown): string {
  if (error === LOCATION_ERROR) return 'pta.time_clock.location_error_message';
  return punchFailureKey(error, 'pta.mob_unknown_system_error');
}

@Injectable()
export class PtaTimeClockTransferEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(PtaTimeClockApi);
  private readonly translation = inject(TranslationService);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();
  private readonly clock = this.store.selectSignal(Clock.selectPtaClock);
  private readonly userName = this.store.selectSignal(selectPtaUserName);
  private readonly types = this.store.selectSignal(selectPtaTransactionTypesByName);
  private readonly coordinates = this.store.selectSignal(selectCoordinates);

  /**
   * A new load cancels one that is still running, so an older answer can't overwrite a newer one.
   * The three requests run side by side, with a fail action for the status and one for the lists,
   * which names the list.
   */
  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.LoadPtaClockTransactions),
      switchMap(() =>
        merge(
          this.settle(this.api.getStatus(), Clock.LoadPtaClockStatusSuccess, error =>
            Clock.LoadPtaClockStatusFail({ error }),
          ),
          this.loadClocks('processed'),
          this.loadClocks('pending'),
        ),
      ),
    ),
  );

  /**
   * A forced type from the action sheet wins. Otherwise 'ON' leads to OFF, and any other status to
   * ON, including the 'OFF' of somebody who has not clocked yet.
   */
  readonly clock$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.PtaClock),
      map(({ payload }) =>
        Clock.PtaTransferClock({
          clockType: payload?.forcedClockType ?? (this.clock().status === 'ON' ? 'OFF' : 'ON'),
        }),
      ),
    ),
  );

  /**
   * Both ways of clocking end here, as `clock$` dispatches the same action that a transfer does.
   */
  readonly send$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.PtaTransferClock),
      this.queueWrites(
        write => {
          const { clockType, value } = write.payload;
          // An answer with validation errors takes the success path, too, as the request itself
          // was answered. The slice gets the whole response, and `hasErrors` decides between the
          // error toast and the warning. Without issues, ON and OFF have their own message and the
          // other types share one.
          return this.settle(
            this.send(clockType, value).pipe(map(formatValidationIssues)),
            validationResponse => [
              Clock.SendPtaClockSuccess({ write, clockType, validationResponse }),
              Clock.LoadPtaClockTransactions(),
              hasIssues(validationResponse)
                ? withHeader(
                    this.transferName(clockType),
                    validationResponse.hasErrors
                      ? validationToast(validationResponse)
                      : warningToast(validationResponse),
                  )
                : successToast(RECORDED_KEYS[clockType] ?? 'mobile.punch.transferred'),
            ],
            err => [
              Clock.SendPtaClockFail({ write, err }),
              withHeader(this.transferName(clockType), dangerToast(refusalOf(err), failureKeyOf(err))),
            ],
            'PtaTimeClockTransferEffects: Error sending transfer clock',
          );
        },
        // On the timesheet, users may be changing the same clocks.
        () => ptaTimesheetsOf(this.userName() ?? ''),
      ),
    ),
  );

  /**
   * Clocks can't be sent without their types, so load those if they are missing. If the response was lost, the server
   * may have saved the clock: the button is hidden until the status has reloaded.
   */
  readonly reloadAfterFailure$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.SendPtaClockFail),
      mergeMap(() => [LoadPtaTransactionTypes(), Clock.LoadPtaClockTransactions()]),
    ),
  );

  private loadClocks(list: Clock.PtaClockList) {
    return this.settle(
      this.api.getClocks(list === 'pending'),
      clocks => Clock.LoadPtaClocksSuccess({ list, clocks }),
      error => Clock.LoadPtaClocksFail({ list, error }),
    );
  }

  /**
   * Gives undefined for a type without a `changeLabel`, and the toast is then built without a
   * name.
   */
  private transferName(clockType: PtaClockType): string | undefined {
    const label = clockStatuses.find(({ type }) => type === clockType)?.changeLabel;
    return label && this.translation.instant(label);
  }

  /**
   * Fails through the returned observable instead of throwing directly, so a missing type or
   * position ends in `SendPtaClockFail` like a refused request.
   */
  private send(clockType: PtaClockType, value: string | undefined) {
    const { timeZone, isLocationEnforced } = this.clock();
    const { latitude, longitude } = this.coordinates();
    const type = this.types()[clockType];
    // The failure makes `reloadAfterFailure$` load the types, so a second try can succeed.
    if (!type) return throwError(() => new Error(`The transaction type ${clockType} is not loaded.`));

    const request: PtaClockRequest = { timeZone, type };
    // ON and OFF have no field, and a value is sent just for the five transfer types: JOB with the
    // value 'A1' sets `jobName` to 'A1'.
    if (clockType in FIELD_NAMES) request[FIELD_NAMES[clockType as PtaTransferType]] = value;
    // Compares with null because 0 is a valid coordinate. A known position is sent even if it
    // isn't enforced; 47.1 and -122.3 become "47.1,-122.3".
    if (latitude !== null && longitude !== null) request.location = `${latitude},${longitude}`;
    else if (isLocationEnforced) return throwError(() => LOCATION_ERROR);
    const clock$ = this.api.sendClock(request);
    // The check below compares the status with ON or OFF, so transfers are sent without it.
    if (clockType !== 'ON' && clockType !== 'OFF') return clock$;
    // After an OFF, a status of 'OFF' counts as done. The status is requested when `isDone$` is
    // subscribed to, not when it is built here.
    const isDone$ = this.api.getStatus().pipe(map(({ status }) => status === clockType));
    // A missing answer becomes an empty object, so `formatValidationIssues` still gets something
    // to read.
    return unlessDone(clock$, isDone$).pipe(map(answer => answer ?? {}));
  }
}
