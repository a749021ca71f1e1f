import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { map } from 'rxjs';
import { LoadingPage, PageLoads } from '../pages/page-loads';
import { PtaTimeClockComponent } from './pta/pta-time-clock.component';
import { PtmTimeClockComponent } from './ptm/ptm-time-clock.component';
import { TimeClockPageInit } from './time-clock-page.actions';
import { VaqTimeClockComponent } from './vaq/vaq-time-clock.component';

/** A user who has several clocks gets the first. */
const CLOCK_FLAGS = ['PTA_MYSELF_MOBILE_CLOCK_VIEW', 'PTM_MYSELF_PUNCH_VIEW', 'VAQ_MYSELF_MOBILE_CLOCK_VIEW'] as const;

/** The clock of the user's product. Its component brings its own `ion-header` and `ion-content`. */
@Component({
  selector: 'pla-time-clock-page',
  imports: [PtaTimeClockComponent, PtmTimeClockComponent, VaqTimeClockComponent],
  providers: [PageLoads],
  template: `
    @switch (clock()) {
      @case ('VAQ_MYSELF_MOBILE_CLOCK_VIEW') {
        <vaq-time-clock class="ion-page" />
      }
      @case ('PTA_MYSELF_MOBILE_CLOCK_VIEW') {
        <pta-time-clock class="ion-page" />
      }
      @case ('PTM_MYSELF_PUNCH_VIEW') {
        <ptm-time-clock class="ion-page" />
      }
    }
  `,
})
export class TimeClockPage extends LoadingPage {
  protected readonly clock = toSignal(
    inject(FeatureFlagsService)
      .getEnabledFlags(CLOCK_FLAGS)
      .pipe(map(flags => flags.at(0))),
  );

  constructor() {
    super();
    inject(Store).dispatch(TimeClockPageInit());
  }
}
