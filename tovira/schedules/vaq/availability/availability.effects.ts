import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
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
import { merge, mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { VaqAvailabilityService } from '../core/schedule.services';

@Injectable()
export class VaqAvailabilityEffects extends ScheduleEffectsBase {
  private readonly availabilities = inject(VaqAvailabilityService);

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadAvailabilities),
      switchMap(() =>
        merge(
          this.load(
            this.availabilities.getAvailabilities(),
            availabilities => LoadAvailabilitiesSuccess({ availabilities }),
            'Unable to load the availabilities',
            LoadAvailabilitiesFailure,
          ),
          this.load(
            this.availabilities.getConfiguration(),
            config => LoadAvailabilityConfigurationSuccess({ config }),
            'Unable to load the availability configuration',
            LoadAvailabilityConfigurationFailure,
          ),
        ),
      ),
    ),
  );

  readonly save$ = createEffect(() =>
    this.actions.pipe(
      ofType(CreateAvailability, UpdateAvailability),
      mergeMap(action =>
        this.write(
          action.type === UpdateAvailability.type
            ? this.availabilities.update(action.payload.id, action.payload.availabilityRequest)
            : this.availabilities.create(action.payload.availabilityRequest),
          () => [
            SaveAvailabilitySuccess(),
            successToast('vaq.sched.mobile.page.availability.saved'),
            LoadAvailabilities(),
          ],
          'Unable to save the availability',
          SaveAvailabilityFailure,
        ),
      ),
    ),
  );
}
