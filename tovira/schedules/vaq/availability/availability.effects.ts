/*
 * Carries out the requests for availabilities: loading the list with its configuration, and saving
 * a new or changed one. Either outcome of a save dispatches `LoadAvailabilities`, which starts the
 * load effect again, so the store catches up with the server after each attempt.
 */
import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { successToast } from '@tovira/time';
import {
  CreateAvailability,
  LoadAvailabilities,
  LoadAvailabilitiesFailure,
  LoadAvailabilitiesSuccess,
  LoadAvailabilityConfigurationFailure,
  LoadAvailabilityConfigurationSuccess,
  SaveAvailabilityFailure,
  SaveAvailabilitySuccess,
  UpdateAvailability,
} from '@tovira/time/vaq';
import { merge, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { VaqAvailabilityService } from '../core/schedule.services';

@Injectable()
export class VaqAvailabilityEffects extends ScheduleEffectsBase {
  private readonly queueWrites = injectWriteQueue();
  private readonly availabilities = inject(VaqAvailabilityService);

  /**
   * `switchMap` drops the answers of an earlier load, so a late one can't overwrite newer data.
   * The two requests are merged because each reports its own success or failure, and one failing
   * doesn't hold back the other.
   */
  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadAvailabilities),
      switchMap(() =>
        merge(
          this.settle(
            this.availabilities.getAvailabilities(),
            availabilities => LoadAvailabilitiesSuccess({ availabilities }),
            error => LoadAvailabilitiesFailure({ error }),
            'Unable to load the availabilities',
          ),
          this.settle(
            this.availabilities.getConfiguration(),
            config => LoadAvailabilityConfigurationSuccess({ config }),
            error => LoadAvailabilityConfigurationFailure({ error }),
            'Unable to load the availability configuration',
          ),
        ),
      ),
    ),
  );

  /**
   * Creating and updating share one queue; with `switchMap`, a second save would discard the
   * outcome of the first. Both outcomes carry `write`, the action they answer.
   */
  readonly save$ = createEffect(() =>
    this.actions.pipe(
      ofType(CreateAvailability, UpdateAvailability),
      this.queueWrites(write =>
        this.settle(
          write.type === UpdateAvailability.type
            ? this.availabilities.update(write.payload.id, write.payload.availabilityRequest, write.payload.shown)
            : this.availabilities.create(write.payload.availabilityRequest),
          () => [
            SaveAvailabilitySuccess({ write }),
            successToast('vaq.sched.mobile.page.availability.saved'),
            LoadAvailabilities(),
          ],
          // The change may have been saved anyway, so the list must show what the server has.
          error => [SaveAvailabilityFailure({ write, error }), LoadAvailabilities()],
          'Unable to save the availability',
        ),
      ),
    ),
  );
}
