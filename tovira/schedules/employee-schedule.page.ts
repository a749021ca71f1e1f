/*
 * Chooses the schedule view through `productView` and hands it to the component that displays it.
 */
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LoadedViewComponent } from '@tovira/core/root/loaded-view.component';
import { productView } from '@tovira/core/root/product-view';
import { LoadingPage, PageLoads } from '@tovira/time';
import { employeeScheduleViews } from './schedule-views';

/** The user's own schedule and their co-workers'. */
@Component({
  selector: 'pla-employee-schedule-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class EmployeeSchedulePage extends LoadingPage {
  /**
   * Holds `undefined` until a view arrives. Being a field initializer, it runs in the injection
   * context that `toSignal` needs.
   */
  protected readonly view = toSignal(productView(employeeScheduleViews));
}
