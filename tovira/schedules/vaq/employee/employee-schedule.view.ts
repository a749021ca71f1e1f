/*
 * Lays out the employee's schedule page, with the week's header above the scrolling content. The
 * host makes no box of its own, so both parts are laid out directly in its parent.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { VaqEmployeeScheduleHeaderComponent } from './employee-schedule-header.component';
import { VaqEmployeeScheduleComponent } from './employee-schedule.component';

@Component({
  selector: 'vaq-employee-schedule-view',
  imports: [PlaSharedModule, VaqEmployeeScheduleComponent, VaqEmployeeScheduleHeaderComponent],
  template: `
    <ion-header><vaq-employee-schedule-header /></ion-header>
    <ion-content><vaq-employee-schedule /></ion-content>
  `,
  styles: ':host { display: contents; }',
})
export class VaqEmployeeScheduleView {}
