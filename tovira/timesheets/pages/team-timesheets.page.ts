import { NgComponentOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { productView } from '@tovira/core/root/product-view';
import { PageLoads } from '@tovira/time';
import { teamTimesheetFlags, teamTimesheetViews } from './timesheet-views';
import { TimesheetsPageBase } from './timesheets-page-base';

/** The timesheets of a manager's team. */
@Component({
  selector: 'pla-team-timesheets-page',
  imports: [NgComponentOutlet],
  providers: [PageLoads],
  template: '<ng-container [ngComponentOutlet]="view() ?? null" />',
})
export class TeamTimesheetsPage extends TimesheetsPageBase {
  protected readonly view = toSignal(productView(teamTimesheetViews));

  constructor() {
    super(teamTimesheetFlags);
  }
}
