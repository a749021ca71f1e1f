import { Component, computed, inject, input } from '@angular/core';
import { ZuvBanner } from '@bindings/generated/elements';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { InboxStatus } from '../inbox-api';
import { LoadInboxItems } from '../inbox.actions';
import { EMPTY_LIST } from '../inbox.reducer';
import { getInboxLists } from '../inbox.selectors';
import { InboxRowComponent } from './inbox-row.component';

const EMPTY_MESSAGES: Record<InboxStatus, string> = {
  [InboxStatus.Todo]: 'mobile.inbox.toDoEmptyMessage',
  [InboxStatus.Waiting]: 'mobile.inbox.waitingEmptyMessage',
  [InboxStatus.Done]: 'mobile.inbox.doneEmptyMessage',
};

@Component({
  selector: 'pla-inbox-list',
  imports: [InboxRowComponent, PlaSharedModule, ZuvBanner],
  template: `
    @if (list().error && list().items.length) {
      <zuv-banner inline noMaxWidth type="warning">{{ 'mobile.inbox.outdated' | translate }}</zuv-banner>
    }
    <pla-infinite-list
      lines="full"
      [items]="list().items"
      [loading]="list().loading || !hasBeenAsked()"
      [hasMore]="list().hasMore"
      [error]="list().error"
      [lblEmptyToken]="emptyMessage()"
      [useEmptyTemplate]="isTodo()"
      (loadMore)="load(list().page + 1)"
      (reload)="load(1)"
      (refreshData)="load(1)">
      @for (item of list().items; track item._links.self.href) {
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
  private readonly lists = this.store.selectSignal(getInboxLists);

  readonly status = input.required<InboxStatus>();

  protected readonly list = computed(() => this.lists()[this.status()] ?? EMPTY_LIST);
  protected readonly hasBeenAsked = computed(() => this.status() in this.lists());
  protected readonly isTodo = computed(() => this.status() === InboxStatus.Todo);
  protected readonly emptyMessage = computed(() => EMPTY_MESSAGES[this.status()]);

  protected load(page: number): void {
    this.store.dispatch(LoadInboxItems({ status: this.status(), page }));
  }
}
