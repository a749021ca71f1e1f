/*
 * Lists the completed items that the user had to do, the last completed first, and loads more
 * pages on demand. PagedQuery asks for a page by its number; the callback waits for the user's id
 * and then watches that page through ActionItemService. The rows get no participant, so each names
 * the other person of its meeting.
 */
import { Component, inject } from '@angular/core';
import { injectQuery } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { switchMap } from 'rxjs';
import { injectCheckinsUserId } from '../checkins/checkins-access';
import { PagedQuery } from '../core';
import { ActionItemRowComponent } from './action-item-row.component';
import { ActionItemService } from './action-item.service';
import { LAST_COMPLETED_FIRST } from './action-items-api';

const PAGE_SIZE = 25;

@Component({
  imports: [ActionItemRowComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="navigatedFromCheckinsHub() ? '/my-meetings' : '/my-meetings/action-items'"
        [pageTitle]="'mobile.perf.actionItems.completedActionItems' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        data-automation="people-list-0"
        lines="full"
        lblEmptyToken="mobile.search.noResultsMessage"
        lblErrorToken="mobile.core.error"
        emptyIcon="checkbox-checked"
        [items]="list.rows()"
        [loading]="list.loading()"
        [error]="list.error()"
        [hasMore]="list.hasMore()"
        (loadMore)="list.loadMore()"
        (refreshData)="list.load()">
        @for (item of list.rows(); track item.id) {
          <pla-action-item-row hasMenu [actionItem]="item" [people]="list.people()" />
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class CompletedActionItemsPage {
  private readonly actionItemService = inject(ActionItemService);
  private readonly currentPersonId$ = injectCheckinsUserId();

  /**
   * Decides whether the app bar's default way back is the hub or the action items page.
   */
  protected readonly navigatedFromCheckinsHub = injectQuery('navigatedFromCheckinsHub');
  /**
   * Filters by assignee alone, which leaves out items that others had to do for the user.
   */
  protected readonly list = new PagedQuery(page =>
    this.currentPersonId$.pipe(
      switchMap(assignee =>
        this.actionItemService.watch({ assignee, completed: true, page, size: PAGE_SIZE, sort: LAST_COMPLETED_FIRST }),
      ),
    ),
  );

  /**
   * Ionic calls this each time the page is about to be shown, so the list is also loaded anew when
   * the user returns to a page that was kept.
   */
  ionViewWillEnter(): void {
    this.list.load();
  }
}
