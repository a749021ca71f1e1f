/*
 * Shows the org chart around one employee and follows the user as they move through it. The id
 * comes from the `employeeId` query signal, and the swiper writes each newly focused person back
 * into that signal. While no id is known, a list component stands in for the chart and shows
 * loading, or the error with a way to reload.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectQuery } from '@frame/navigation';
import { EmployeeDataService, MYSELF } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { OrgChartSwiper } from './org-chart-swiper.component';

@Component({
  selector: 'pla-org-chart-page',
  imports: [OrgChartSwiper, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home" [pageTitle]="'mobile.home.orgChart' | translate" />
    </ion-header>
    <ion-content [scrollY]="false">
      @if (employeeId(); as id) {
        <pla-org-chart-swiper [employeeId]="id" (focused)="wantedId.set($event)" />
      } @else {
        <pla-infinite-list [loading]="!myError()" [error]="myError()" (reload)="loadMyself()" />
      }
    </ion-content>
  `,
})
export class OrgChartPage {
  private readonly employees = inject(EmployeeDataService);
  private readonly myId = toSignal(this.employees.getMyDefaultEmployeeId());
  protected readonly wantedId = injectQuery('employeeId');
  protected readonly employeeId = computed(() => {
    // An empty query and MYSELF both lead to the user's own id, which is undefined until it
    // arrives.
    const id = this.wantedId() || MYSELF;
    return id === MYSELF ? this.myId() : id;
  });
  protected readonly myError = toSignal(this.employees.getEmployeeError(MYSELF));

  protected loadMyself(): void {
    this.employees.loadEmployee(MYSELF);
  }
}
