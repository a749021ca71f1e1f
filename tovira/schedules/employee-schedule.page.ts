import { NgComponentOutlet } from '@angular/common';
import { Component } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { productView } from '@tovira/core/root/product-view';
import { LoadingPage, PageLoads } from '@tovira/time';
import { employeeScheduleViews } from './schedule-views';

/** The user's own schedule and their co-workers'. */
@Component({
  selector: 'pla-employee-schedule-page',
  imports: [NgComponentOutlet],
  providers: [PageLoads],
  template: '<ng-container [ngComponentOutlet]="view() ?? null" />',
})
export class EmployeeSchedulePage extends LoadingPage {
  protected readonly view = toSignal(productView(employeeScheduleViews));
}
