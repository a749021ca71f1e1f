import { Component } from '@angular/core';
import { LoadingPage, PageLoads } from '@tovira/time';
import { injectScheduleProduct } from './schedule-product';
import { ScheduleFeatureModule } from './schedule-feature.module';
import { VaqEmployeeScheduleHeaderComponent } from './vaq/employee/employee-schedule-header.component';
import { VaqEmployeeScheduleComponent } from './vaq/employee/employee-schedule.component';

/** The user's own schedule and their co-workers'. */
@Component({
  selector: 'pla-employee-schedule-page',
  imports: [ScheduleFeatureModule, VaqEmployeeScheduleComponent, VaqEmployeeScheduleHeaderComponent],
  providers: [PageLoads],
  template: `
    @switch (product()) {
      @case ('PTA') {
        <pta-error-detection>
          <ion-header><pta-schedule-header /></ion-header>
          <ion-content><pta-schedule-lists /></ion-content>
        </pta-error-detection>
      }

      @case ('VAQ') {
        <ion-header><vaq-employee-schedule-header /></ion-header>
        <ion-content><vaq-employee-schedule /></ion-content>
      }
    }
  `,
})
export class EmployeeSchedulePage extends LoadingPage {
  protected readonly product = injectScheduleProduct({
    pta: 'PTA_MYSELF_SCHEDULE_VIEW',
    vaq: ['VAQ_MYSELF_SCHEDULE_VIEW'],
  });
}
