/*
 * Routes to the team's timesheets view that `productView` picks from `teamTimesheetViews`, and
 * shows it through `pla-loaded-view`. Until `productView` first emits, `view()` is undefined. The
 * id passed to `super` has to name this page, because the base class looks up flags and
 * navigations by it.
 */
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LoadedViewComponent } from '@tovira/core/root/loaded-view.component';
import { productView } from '@tovira/core/root/product-view';
import { PageLoads } from '@tovira/time';
import { teamTimesheetViews } from './timesheet-views';
import { TimesheetsPageBase } from './timesheets-page-base';

/** The timesheets of a manager's team. */
@Component({
  selector: 'pla-team-timesheets-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class TeamTimesheetsPage extends TimesheetsPageBase {
  protected readonly view = toSignal(productView(teamTimesheetViews));

  constructor() {
    super('TeamTimesheetsPage');
  }
}
