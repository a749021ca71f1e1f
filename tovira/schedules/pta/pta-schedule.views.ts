import { Component } from '@angular/core';
import { ScheduleFeatureModule } from '../schedule-feature.module';

@Component({
  selector: 'pta-employee-schedule-view',
  imports: [ScheduleFeatureModule],
  template: `
    <pta-error-detection>
      <ion-header><pta-schedule-header /></ion-header>
      <ion-content><pta-schedule-lists /></ion-content>
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaEmployeeScheduleView {}

@Component({
  selector: 'pta-team-schedule-view',
  imports: [ScheduleFeatureModule],
  template: `
    <pta-error-detection>
      <ion-header><pta-team-schedule-header /></ion-header>
      <ion-content><pta-team-schedule /></ion-content>
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaTeamScheduleView {}
