/*
 * Opens the punch form as a modal when `vaqEditPunch` is dispatched, adding the day's date, time
 * zone and configuration group from the store to the action's payload.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { injectOpenModal, vaqEditPunch } from '@tovira/time';
import { tap } from 'rxjs';
import { selectConfigGroup, selectCurrentDay } from '../core/vaq-timesheet.selectors';

/** The punch detail is shared with the clock, and knows nothing of the day on which its punch stands. */
@Injectable()
export class VaqPunchFormEffects {
  private readonly actions = inject(Actions);
  private readonly openModal = injectOpenModal();
  private readonly day = inject(Store).selectSignal(selectCurrentDay);
  private readonly configGroup = inject(Store).selectSignal(selectConfigGroup);

  /**
   * With `dispatch: false` the stream's output is dropped. Otherwise `vaqEditPunch` would be
   * dispatched again and open the form without end.
   */
  readonly openPunchForm$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(vaqEditPunch),
        tap(({ payload }) => {
          const [day, timesheetConfigGroup] = [this.day(), this.configGroup()];
          // The form requires these inputs, so without a day or a configuration the action has no
          // effect here.
          if (!day || !timesheetConfigGroup) return;
          // The form's code is loaded on demand. The day's values come after the payload and win
          // over equal names in it.
          void this.openModal(
            import('./vaq-punch-form.component').then(file => file.VaqPunchFormComponent),
            { ...payload, date: day.date, timeZone: day.timeZone, timesheetConfigGroup },
          );
        }),
      ),
    { dispatch: false },
  );
}
