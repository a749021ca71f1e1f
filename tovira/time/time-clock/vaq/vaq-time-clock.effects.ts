/*
 * Connects the actions of the time clock with its requests and announces the outcomes. Each load
 * ends in its own success or failure action. A punch passes through the write queue first, and its
 * result then leads to the toasts and to a reload of the clock and the first page of punches. That
 * reload is skipped if the state has moved on to another persona in the meantime.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { isoDay } from '@tovira/ui/formats/local-days';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { filter, map, mergeMap } from 'rxjs';
import { dangerToast, punchFailureKey, successToast } from '../../pages/notices';
import { vaqClockPunchesOf } from '../../vaq/timesheets/vaq-timesheets.actions';
import { vaqErrorText } from '../../vaq/vaq-error-text';
import { VaqTimeClockService } from './vaq-time-clock.service';
import * as Clock from './vaq-time-clock.slice';

@Injectable()
export class VaqTimeClockEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(VaqTimeClockService);
  private readonly translation = inject(TranslationService);
  private readonly per_page = injectPageSize();
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  /**
   * A signal, read at the moment of use: a punch is compared with the list as it is when the punch
   * is sent, and its result with the persona shown when the result arrives.
   */
  private readonly state = inject(Store).selectSignal(Clock.selectVaqTimeClockState);

  readonly loadTimeClock$ = this.loadOn(
    Clock.LoadVaqTimeClock,
    ({ payload }) => this.api.getTimeClock(payload.personaId),
    Clock.LoadVaqTimeClockSuccess,
    error => Clock.LoadVaqTimeClockFail({ error }),
  );

  /**
   * The success action repeats `page` and `per_page` because the reducer otherwise sees only rows:
   * it needs the first to recognise page 1 and the second to recognise the last page.
   */
  readonly loadPunches$ = this.loadOn(
    Clock.LoadVaqPunches,
    ({ payload: { personaId, date, page } }) => this.api.getPunches(personaId, date, page, this.per_page),
    (punches, { payload: { page } }) => Clock.LoadVaqPunchesSuccess({ punches, page, per_page: this.per_page }),
    error => Clock.LoadVaqPunchesFail({ error }),
  );

  /**
   * The queue gets two functions: one sends the punch, the other names the data it changes. A
   * success yields two actions, one for the slice and one for the toast. A failure yields a single
   * action, which carries the type of the punch so that `tellFailure$` can leave transfers to
   * their form.
   */
  readonly createPunch$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.CreateVaqPunch),
      this.queueWrites(
        write => {
          const { personaId, punch } = write.payload;
          // Only `punchOnce` needs the listed punches, since it recognises a saved punch by an id
          // that is not among them. In the success callback `punch` is the server's answer and
          // hides the one that was sent; the failure callback still refers to the sent one.
          return this.settle(
            punch.type === 'TRANSFER'
              ? this.api.transfer(personaId, punch)
              : this.api.punchOnce(personaId, punch, this.state().punches),
            punch => [
              Clock.CreateVaqPunchSuccess({ write, personaId, punch }),
              successToast('vaq.ta.page.employee.punchClock.recorded'),
            ],
            error => Clock.CreateVaqPunchFail({ write, personaId, type: punch.type, error }),
          );
        },
        // The timesheet must not be submitted without it.
        ({ payload }) => vaqClockPunchesOf(payload.personaId),
      ),
    ),
  );

  /** A transfer has a form, which shows the error itself. */
  readonly tellFailure$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.CreateVaqPunchFail),
      filter(({ payload }) => payload.type !== 'TRANSFER'),
      map(({ payload: { error } }) =>
        dangerToast(vaqErrorText(this.translation, error, 'ta') ?? refusalOf(error), punchFailureKey(error)),
      ),
    ),
  );

  /** Also after a failure: if the response was lost, the server may have saved the punch. */
  readonly reloadAfterPunch$ = createEffect(() =>
    this.actions.pipe(
      ofType(Clock.CreateVaqPunchSuccess, Clock.CreateVaqPunchFail),
      filter(({ payload }) => payload.personaId === this.state().personaId),
      mergeMap(({ payload: { personaId } }) => [
        Clock.LoadVaqPunches({ personaId, date: isoDay(), page: 1 }),
        Clock.LoadVaqTimeClock({ personaId }),
      ]),
    ),
  );
}
