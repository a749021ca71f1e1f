/*
 * Renders the lists of drafts, open requests and closed requests, each as its own component. They
 * share one pattern: a store signal feeds an infinite list, whose events dispatch either a load of
 * the first page or a load of the next one. The components don't load anything when they are
 * created, so the page around them has to dispatch the first load. Rows lead on through the
 * navigation service.
 */
import { Component, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { HrsdTextsService } from '../hrsd-texts.service';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import { CLOSED_GROUP, EMBED, OPEN_GROUP, PAGE_SIZE } from '../knowledge-base-api';
import * as Hrsd from '../store/knowledge-base.actions';
import { getDrafts, getRequests } from '../store/knowledge-base.slice';

/**
 * Shared by first and further pages, so that both ask for the same page size and the same embedded
 * data. A row from page 2 would otherwise differ from one on page 1.
 */
const PAGE = { perPage: PAGE_SIZE, embed: EMBED };

/**
 * An empty name gets the text for a missing subject just like an absent one, because the template
 * uses `||`. Tapping a row resumes the draft by its id.
 */
@Component({
  selector: 'hrsd-request-drafts',
  imports: [PlaSharedModule],
  template: `
    <pla-infinite-list
      lines="full"
      lblEmptyToken="hrsd.drafts.noneFound"
      lblErrorToken="hrsd.error.failedToLoadDrafts"
      [state]="list()"
      [hasMore]="list().next"
      (loadMore)="loadMoreDrafts()"
      (refreshData)="reloadDrafts()"
      (reload)="reloadDrafts()">
      @for (draft of list().value; track draft.id) {
        <zuv-list-item (zuvListItemClicked)="navigation.openDraft(draft.id)">
          <p class="zuv-line-primary">{{ draft.name || ('hrsd.draft.noSubject' | translate) }}</p>
          <p class="zuv-line-tertiary">{{ 'hrsd.lastUpdated' | translate }} {{ draft.updated_at | plaDate }}</p>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </pla-infinite-list>
  `,
})
export class HrsdRequestDraftsComponent {
  private readonly store = inject(Store);
  protected readonly navigation = inject(HrsdNavigationService);
  /**
   * The whole list entry, not just its rows: the infinite list takes loading and failure from it,
   * and `next` tells whether there is more to fetch.
   */
  protected readonly list = this.store.selectSignal(getDrafts);

  loadMoreDrafts(): void {
    // Carries no cursor. The effect for this action supplies it, so the component doesn't need to
    // know how far the list has got.
    this.store.dispatch(Hrsd.LoadMoreDrafts(PAGE));
  }

  reloadDrafts(): void {
    // Serves both pulling to refresh and the retry after a failure, and asks for the first page
    // again.
    this.store.dispatch(Hrsd.LoadDrafts(PAGE));
  }
}

@Component({
  selector: 'hrsd-open-requests',
  imports: [PlaSharedModule],
  template: `
    <pla-infinite-list
      lines="full"
      lblEmptyToken="hrsd.requests.open.noneFound"
      lblErrorToken="hrsd.error.failedToLoadRequests"
      [state]="list()"
      [hasMore]="list().next"
      (loadMore)="loadMoreOpenRequests()"
      (refreshData)="reloadOpenRequests()"
      (reload)="reloadOpenRequests()">
      @for (request of list().value; track request.id) {
        @let status = helperService.getStatus(request.status);
        <zuv-list-item (zuvListItemClicked)="navigation.goToRequestDetail(request.id, 'open')">
          <p class="zuv-line-primary">{{ request.name || ('hrsd.unnamed' | translate) }}</p>
          <p class="zuv-line-tertiary">
            {{ 'hrsd.requestNumber' | translate: { number: request.request_number ?? '–' } }}
          </p>
          <pla-status slot="right" [tone]="status.tone">{{ status.label | translate }}</pla-status>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </pla-infinite-list>
  `,
})
export class HrsdOpenRequestsComponent {
  private readonly store = inject(Store);
  protected readonly navigation = inject(HrsdNavigationService);
  protected readonly helperService = inject(HrsdTextsService);
  /**
   * Requests are stored by their group of statuses. The group here must be the one that
   * `reloadOpenRequests` sends, or the reload would fill a list that isn't shown.
   */
  protected readonly list = this.store.selectSignal(getRequests(OPEN_GROUP));

  loadMoreOpenRequests(): void {
    // Needs no status: this action belongs to the open list alone, and its effect adds
    // `OPEN_GROUP` itself.
    this.store.dispatch(Hrsd.LoadMoreOpenRequests(PAGE));
  }

  reloadOpenRequests(): void {
    this.store.dispatch(Hrsd.LoadRequests({ ...PAGE, status: OPEN_GROUP }));
  }
}

/**
 * Rows show the closing date in place of a number and status. They pass "closed" on to the
 * navigation, as the detail page falls back on the chosen list until it knows the request's real
 * status.
 */
@Component({
  selector: 'hrsd-closed-requests',
  imports: [PlaSharedModule],
  template: `
    <pla-infinite-list
      lines="full"
      lblEmptyToken="hrsd.requests.closed.noneFound"
      lblErrorToken="hrsd.error.failedToLoadRequests"
      [state]="list()"
      [hasMore]="list().next"
      (loadMore)="loadMoreClosedRequests()"
      (refreshData)="reloadClosedRequests()"
      (reload)="reloadClosedRequests()">
      @for (request of list().value; track request.id) {
        <zuv-list-item (zuvListItemClicked)="navigation.goToRequestDetail(request.id, 'closed')">
          <p class="zuv-line-primary">{{ request.name || ('hrsd.unnamed' | translate) }}</p>
          <p class="zuv-line-tertiary">{{ 'hrsd.requests.closedOn' | translate }} {{ request.closed_at | plaDate }}</p>
          <zuv-icon slot="right" name="menu-caret-right" flipRtl />
        </zuv-list-item>
      }
    </pla-infinite-list>
  `,
})
export class HrsdClosedRequestsComponent {
  private readonly store = inject(Store);
  protected readonly navigation = inject(HrsdNavigationService);
  /**
   * Same kind of list as the open requests but under another key, so loading one group leaves the
   * rows of the other alone.
   */
  protected readonly list = this.store.selectSignal(getRequests(CLOSED_GROUP));

  loadMoreClosedRequests(): void {
    // Has its own action instead of a status parameter, so that open and closed lists page
    // independently, each with its own cursor.
    this.store.dispatch(Hrsd.LoadMoreClosedRequests(PAGE));
  }

  reloadClosedRequests(): void {
    // The status names the group twice over: it filters on the server and it selects the list in
    // the store that receives the rows.
    this.store.dispatch(Hrsd.LoadRequests({ ...PAGE, status: CLOSED_GROUP }));
  }
}
