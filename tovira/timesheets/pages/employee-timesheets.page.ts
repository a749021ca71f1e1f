/*
 * Shows the view that `productView` picks from `employeeTimesheetViews`; the remaining behaviour
 * comes from `TimesheetsPageBase`. Each page instance has its own `PageLoads`.
 */
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LoadedViewComponent } from '@tovira/core/root/loaded-view.component';
import { productView } from '@tovira/core/root/product-view';
import { PageLoads } from '@tovira/time';
import { employeeTimesheetViews } from './timesheet-views';
import { TimesheetsPageBase } from './timesheets-page-base';

/** The user's own timesheet, or that of one member of their team. */
@Component({
  selector: 'pla-employee-timesheets-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class EmployeeTimesheetsPage extends TimesheetsPageBase {
  /**
   * Undefined until `productView` first emits. `toSignal` needs an injection context, which a
   * field initializer has.
   */
  protected readonly view = toSignal(productView(employeeTimesheetViews));

  constructor() {
    super('EmployeeTimesheetsPage');
  }
}
