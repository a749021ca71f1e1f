/*
 * Shows the inbox list of one status from the store and asks for its pages. The store keeps the
 * lists by status, and the component only picks its own, so several instances can stand side by
 * side on the tabs. Scrolling, reloading and refreshing dispatch actions, and the rows change once
 * the store does.
 */
import { Component, computed, inject, input } from '@angular/core';
import { Store } from '@ngrx/store';
import { noPages } from '@tovira/core/state/paged';
import { PlaSharedModule } from '@tovira/ui';
import { InboxStatus, type InboxItem } from '../inbox-api';
import { LoadInboxItems } from '../inbox.actions';
import { inboxFeature, loadAgain } from '../inbox.slice';
import { InboxRowComponent } from './inbox-row.component';

/**
 * Typed as a full record, so a new status won't compile until it has a message.
 */
const EMPTY_MESSAGES: Record<InboxStatus, string> = {
  [InboxStatus.Todo]: 'mobile.inbox.toDoEmptyMessage',
  [InboxStatus.Waiting]: 'mobile.inbox.waitingEmptyMessage',
  [InboxStatus.Done]: 'mobile.inbox.doneEmptyMessage',
};

@Component({
  selector: 'pla-inbox-list',
  imports: [InboxRowComponent, PlaSharedModule],
  template: `
    <pla-infinite-list
      lines="full"
      keepsPages
      [items]="list().value"
      [loading]="list().loading || !hasBeenAsked()"
      [hasMore]="list().next"
      [error]="list().error"
      [lblEmptyToken]="emptyMessage()"
      [useEmptyTemplate]="isTodo()"
      (loadMore)="load(list().next!)"
      (reload)="loadAgain()"
      (refreshData)="load(1)">
      @for (item of list().value; track item._links.self.href) {
        <pla-inbox-row [item]="item" [status]="status()" />
      }
      <pla-list-placeholder slot="empty-template" icon="checkmark-circle-sharp">
        {{ 'mobile.inbox.todoEmpty.line1' | translate }}<br />{{ 'mobile.inbox.todoEmpty.line2' | translate }}
      </pla-list-placeholder>
    </pla-infinite-list>
  `,
})
export class InboxListComponent {
  private readonly store = inject(Store);
  private readonly lists = this.store.selectSignal(inboxFeature.selectSummaries);

  readonly status = input.required<InboxStatus>();

  /**
   * Before the first load there is no entry for the status, and an empty list stands in so that
   * the template can read its fields.
   */
  protected readonly list = computed(() => this.lists()[this.status()] ?? noPages<InboxItem>());
  /**
   * Tells a list that was never asked for from one that came back empty. Without it, the empty
   * message would show before the first request.
   */
  protected readonly hasBeenAsked = computed(() => this.status() in this.lists());
  protected readonly isTodo = computed(() => this.status() === InboxStatus.Todo);
  protected readonly emptyMessage = computed(() => EMPTY_MESSAGES[this.status()]);

  /**
   * Called with `next` to add a page and with 1 to refresh.
   */
  protected load(page: number): void {
    this.store.dispatch(LoadInboxItems({ status: this.status(), page }));
  }

  protected loadAgain(): void {
    // Inside the method the bare name means the imported function, which builds the action from
    // the pages that the list has so far.
    this.store.dispatch(loadAgain(this.status(), this.list()));
  }
}
