/*
 * Puts together the employee's and the manager's schedule page, each with a header above scrolling
 * content. Header and body pass nothing to each other directly: the header writes to the address,
 * the body reads it, and both follow the store.
 */
import { Component } from '@angular/core';
import { PtaSharedModule } from '@tovira/time/pta';
import { PlaSharedModule } from '@tovira/ui';
import { PtaScheduleHeaderComponent } from './pta-schedule-header.component';
import { PtaScheduleListsComponent } from './pta-schedule-lists.component';
import { PtaTeamScheduleComponent, PtaTeamScheduleHeaderComponent } from './pta-team-schedule.components';

/**
 * With `display: contents` the host has no box of its own, so it doesn't come between the page's
 * container and the layout of its content.
 */
@Component({
  selector: 'pta-employee-schedule-view',
  imports: [PlaSharedModule, PtaScheduleHeaderComponent, PtaScheduleListsComponent, PtaSharedModule],
  template: `
    <pta-error-detection>
      <ion-header><pta-schedule-header /></ion-header>
      <ion-content><pta-schedule-lists /></ion-content>
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaEmployeeScheduleView {}

/**
 * Uses the team's own header and body, which work with the store's `manager` range instead of the
 * `employee` one.
 */
@Component({
  selector: 'pta-team-schedule-view',
  imports: [PlaSharedModule, PtaSharedModule, PtaTeamScheduleComponent, PtaTeamScheduleHeaderComponent],
  template: `
    <pta-error-detection>
      <ion-header><pta-team-schedule-header /></ion-header>
      <ion-content><pta-team-schedule /></ion-content>
    </pta-error-detection>
  `,
  styles: ':host { display: contents; }',
})
export class PtaTeamScheduleView {}
