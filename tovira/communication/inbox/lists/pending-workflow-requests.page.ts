/*
 * Loads and lists the pending items for the person and job code in the address. Both values form
 * one query, which serves to request the items and to select them from the store, so the list
 * shown always belongs to the current address. A change of the query loads anew, as does pulling
 * to refresh.
 */
import { Component, computed, effect, inject, untracked } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { injectSelection } from '@tovira/core/state/inject-selection';
import { MYSELF } from '@tovira/core/people';
import { PlaSharedModule } from '@tovira/ui';
import { InboxStatus } from '../inbox-api';
import { LoadPendingInboxItemsById } from '../inbox.actions';
import { getInboxPendingList } from '../inbox.slice';
import { InboxRowComponent } from './inbox-row.component';

/** Lists the changes that wait for approval; the query names `employeeId` and `jobCode`. */
@Component({
  selector: 'pell-pending-workflow-requests',
  imports: [InboxRowComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/inbox" [pageTitle]="'mobile.time.teamTimeOff.pendingRequestsTitle' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lines="full"
        lblEmptyToken="mobile.inbox.noPendingChanges"
        [state]="list()"
        (refreshData)="load()">
        @for (item of list()?.value; track item._links.self.href) {
          <pla-inbox-row [item]="item" [status]="waiting" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class PendingWorkflowRequestsPage {
  private readonly store = inject(Store);
  /**
   * Gives the template access to the enum value; the rows pass it on when an item is opened.
   */
  protected readonly waiting = InboxStatus.Waiting;
  private readonly employeeId = injectQuery('employeeId');
  private readonly jobCode = injectQuery('jobCode');
  /**
   * Without an `employeeId` the query is about the user, and a missing `jobCode` becomes undefined
   * instead of null.
   */
  private readonly query = computed(() => ({
    employeeId: this.employeeId() ?? MYSELF,
    jobCode: this.jobCode() ?? undefined,
  }));
  /**
   * Takes a function so that another query leads to another selector. The result can be undefined,
   * hence the `?.` in the template.
   */
  protected readonly list = injectSelection(() => getInboxPendingList(this.query()));

  constructor() {
    effect(() => {
      // Read here just to make the effect depend on it, since the read inside `load` is untracked.
      this.query();
      // Keeps signals that are read during the dispatch from becoming dependencies; otherwise the
      // load could set off the effect again.
      untracked(() => this.load());
    });
  }

  protected load(): void {
    this.store.dispatch(LoadPendingInboxItemsById(this.query()));
  }
}
