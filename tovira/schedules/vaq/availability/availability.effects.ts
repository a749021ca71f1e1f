import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import * as Time from '@tovira/time';
import { merge, mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { VaqAvailabilityService } from '../core/schedule.services';

@Injectable()
export class VaqAvailabilityEffects extends ScheduleEffectsBase {
  private readonly availabilities = inject(VaqAvailabilityService);

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadAvailabilities),
      switchMap(() =>
        merge(
          this.load(
            this.availabilities.getAvailabilities(),
            availabilities => Time.LoadAvailabilitiesSuccess({ availabilities }),
            'Unable to load the availabilities',
            Time.LoadAvailabilitiesFailure,
          ),
          this.load(
            this.availabilities.getConfiguration(),
            config => Time.LoadAvailabilityConfigurationSuccess({ config }),
            'Unable to load the availability configuration',
            Time.LoadAvailabilityConfigurationFailure,
          ),
        ),
      ),
    ),
  );

  readonly save$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.CreateAvailability, Time.UpdateAvailability),
      mergeMap(action =>
        this.write(
          action.type === Time.UpdateAvailability.type
            ? this.availabilities.update(action.payload.id, action.payload.availabilityRequest)
            : this.availabilities.create(action.payload.availabilityRequest),
          () => [
            Time.SaveAvailabilitySuccess(),
            Time.successToast('vaq.sched.mobile.page.availability.saved'),
            Time.LoadAvailabilities(),
          ],
          'Unable to save the availability',
          Time.SaveAvailabilityFailure,
        ),
      ),
    ),
  );
}
