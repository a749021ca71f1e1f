import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import { unlessMade } from '@tovira/core/http/second-tries';
import * as Time from '@tovira/time';
import { merge, mergeMap, switchMap } from 'rxjs';
import { ScheduleEffectsBase } from '../core/schedule-effects-base';
import { VaqAvailabilityService } from '../core/schedule.services';
import { selectAvailabilities } from './availability.selectors';

@Injectable()
export class VaqAvailabilityEffects extends ScheduleEffectsBase {
  private readonly availabilities = inject(VaqAvailabilityService);
  private readonly shown = this.store.selectSignal(selectAvailabilities);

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
          () =>
            (action.type === Time.UpdateAvailability.type
              ? this.availabilities.update(action.payload.id, action.payload.availabilityRequest)
              : this.create(action)
            ).pipe(this.sentForms.follow(action)),
          () => [Time.successToast('vaq.sched.mobile.page.availability.saved'), Time.LoadAvailabilities()],
          'Unable to save the availability',
          Time.SaveAvailabilityFailure,
        ),
      ),
    ),
  );

  private create(action: ReturnType<typeof Time.CreateAvailability>) {
    const { availabilityRequest: sent } = action.payload;
    return unlessMade(
      this.availabilities.create(sent),
      list => list.filter(one => one.name === sent.name && one.validFrom === sent.validFrom),
      this.sentForms.stateBefore(action, this.shown()),
      this.availabilities.getAvailabilities(),
    );
  }
}
