/*
 * Shows the full history of the person whose id injectPersonId supplies. Items and load state are
 * two separate signals for the same id: the list takes loading and error from the state and its
 * entries from the items. A click on an entry and the refresh event both go to the service, which
 * navigates or dispatches the load.
 */
import { Component, inject } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { follow } from '../follow';
import { hubHrefOf, injectPersonId } from '../page-route';
import { EmploymentHistoryService } from './employment-history.service';
import { EmploymentTimelineComponent } from './employment-timeline.component';

@Component({
  selector: 'pla-employment-history-page',
  imports: [EmploymentTimelineComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="hubHref()"
        [employeeId]="id()"
        [pageTitle]="'mobile.people.employmentHistory' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.people.noHistory"
        emptyIcon="history"
        [items]="items()"
        [loading]="state()?.loading ?? true"
        [error]="state()?.error"
        (refreshData)="history.load(id())">
        <pla-employment-timeline
          [employmentHistory]="items()"
          (empHistoryItemClicked)="history.openRecord(id(), $event)" />
      </pla-infinite-list>
    </ion-content>
  `,
})
export class EmploymentHistoryPage {
  protected readonly history = inject(EmploymentHistoryService);

  /**
   * Must stay above hubHref, items and state, whose initialisers use it.
   */
  protected readonly id = injectPersonId();
  protected readonly hubHref = hubHrefOf(this.id);
  protected readonly items = follow(this.id, id => this.history.getEmploymentHistoryByEmployeeId(id));
  protected readonly state = follow(this.id, id => this.history.getLoad(id));
}
