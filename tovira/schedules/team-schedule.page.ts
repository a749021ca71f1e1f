import { Component, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { FeatureFlagsService } from '@frame/feature-flags';
import type { ScrollCustomEvent } from '@ionic/core/components';
import { Store } from '@ngrx/store';
import { SetTimeProductFlags } from '@tovira/core/state/app.actions';
import { LoadingPage, PageLoads, TeamSchedulePageInit } from '@tovira/time';
import { switchMap } from 'rxjs';
import { ScheduleFeatureModule } from './schedule-feature.module';
import { injectScheduleProduct, productFlagsOf, type ScheduleFlags } from './schedule-product';
import { VaqTeamScheduleHeaderComponent } from './vaq/manager/team-schedule-header.component';
import { VaqTeamScheduleComponent } from './vaq/manager/team-schedule.component';

/** The schedule of a manager's team. */
@Component({
  selector: 'pla-team-schedule-page',
  imports: [ScheduleFeatureModule, VaqTeamScheduleComponent, VaqTeamScheduleHeaderComponent],
  providers: [PageLoads],
  template: `
    @switch (product()) {
      @case ('PTA') {
        <pta-error-detection>
          <ion-header><pta-team-schedule-header /></ion-header>
          <ion-content><pta-team-schedule /></ion-content>
        </pta-error-detection>
      }

      @case ('VAQ') {
        <ion-header><vaq-team-schedule-header /></ion-header>
        <ion-content [scrollEvents]="true" (ionScroll)="scrolling($event)"><vaq-team-schedule /></ion-content>
      }
    }
  `,
})
export class TeamSchedulePage extends LoadingPage {
  private readonly flags: ScheduleFlags = {
    pta: 'PTA_TEAM_SCHEDULE_VIEW',
    vaq: ['VAQ_MYSELF_TEAM_SCHEDULE_VIEW', 'VAQ_TEAM_SCHEDULE_VIEW'],
  };
  private readonly vaqTeamSchedule = viewChild(VaqTeamScheduleComponent);

  protected readonly product = injectScheduleProduct(this.flags);

  constructor() {
    super();
    const store = inject(Store);
    store.dispatch(TeamSchedulePageInit({ params: null }));
    const products$ = productFlagsOf(inject(FeatureFlagsService), this.flags);
    inject(ActivatedRoute)
      .queryParams.pipe(
        switchMap(() => products$),
        takeUntilDestroyed(),
      )
      .subscribe(products => store.dispatch(SetTimeProductFlags(products)));
  }

  protected scrolling(event: Event): void {
    this.vaqTeamSchedule()?.scrolling(event as ScrollCustomEvent);
  }
}
