/*
 * Puts the drafts, open and closed requests into three tabs and starts their first load. The lists
 * inside the tabs only read the store, so the single action dispatched here is what fills them.
 */
import { Component, inject, signal, type OnInit } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { RequestsPageEntered } from '../store/knowledge-base.actions';
import {
  HrsdClosedRequestsComponent,
  HrsdOpenRequestsComponent,
  HrsdRequestDraftsComponent,
} from './request-lists.component';

@Component({
  selector: 'hrsd-knowledge-base-requests-page',
  imports: [HrsdClosedRequestsComponent, HrsdOpenRequestsComponent, HrsdRequestDraftsComponent, PlaSharedModule],
  template: `
    <ion-header
      ><pla-app-bar defaultHref="/knowledge-base" [pageTitle]="'hrsd.hr.helpRequests' | translate"
    /></ion-header>
    <pla-tabs fill idPrefix="request-status" [(selectedIndex)]="selectedViewIndex">
      <pla-tab daKey="request-status-button-0" labelDaKey="view-config-0" [label]="'hrsd.drafts' | translate">
        <ion-content><hrsd-request-drafts /></ion-content>
      </pla-tab>
      <pla-tab daKey="request-status-button-1" labelDaKey="view-config-1" [label]="'hrsd.open' | translate">
        <ion-content><hrsd-open-requests /></ion-content>
      </pla-tab>
      <pla-tab daKey="request-status-button-2" labelDaKey="view-config-2" [label]="'hrsd.closed' | translate">
        <ion-content><hrsd-closed-requests /></ion-content>
      </pla-tab>
    </pla-tabs>
  `,
})
export class HrsdKnowledgeBaseRequestsPage implements OnInit {
  private readonly store = inject(Store);
  /**
   * Starts on the open requests. Tabs count from 0, so drafts are 0, open 1 and closed 2; moving a
   * tab in the template means changing this number. The tabs write the user's choice back through
   * the two-way binding.
   */
  protected readonly selectedViewIndex = signal(1);

  /**
   * Loads only once: a user who comes back from a request keeps their place, and every write reloads the lists anyway.
   */
  ngOnInit(): void {
    // An effect answers this with the loads for all three lists, so switching tabs needs no
    // further dispatch.
    this.store.dispatch(RequestsPageEntered());
  }
}
