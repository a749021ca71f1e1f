import { Component, computed, inject } from '@angular/core';
import { AddButtonComponent, PlaSharedModule } from '@tovira/ui';
import { combineLatest, map, switchMap } from 'rxjs';
import { MeetingPair } from '../checkins/meeting-pair';
import { PagedQuery } from '../core';
import { PerformanceFullNamePipe } from '../shared/performance.pipes';
import { ActionItemActions } from './action-item-actions.service';
import { ActionItemRowComponent } from './action-item-row.component';
import { ActionItemService } from './action-item.service';
import { DUE_FIRST, LAST_COMPLETED_FIRST, type ActionItem, type ActionItemsVariables } from './action-items-api';

/** What the user and one other person have agreed to do. */
@Component({
  imports: [ActionItemRowComponent, AddButtonComponent, PerformanceFullNamePipe, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar [defaultHref]="meetingsHref" [pageTitle]="'mobile.perf.actionItems' | translate">
        @if (pair.participant(); as participant) {
          <p>{{ 'mobile.perf.actionItems.list.subtitle' | translate: { name: participant | performanceFullName } }}</p>
        }
      </pla-app-bar>
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.perf.actionItems.noActionItems"
        emptyIcon="checkbox-checked"
        [wrapInCard]="false"
        [items]="hasItems()"
        [loading]="loading$ | async"
        [error]="error()"
        [hasMore]="hasMore$ | async"
        (loadMore)="loadMore()"
        (refreshData)="refresh()">
        @for (section of sections(); track section.label) {
          @if (section.list.rows().length) {
            <pla-section-heading [label]="section.label | translate" />
            <div class="pla-surface pla-divided" role="list">
              @for (item of section.list.rows(); track item.id) {
                <pla-action-item-row
                  [actionItem]="item"
                  [people]="section.list.people()"
                  [participantId]="pair.participantId"
                  [hasMenu]="pair.participantHasPermissions()" />
              }
            </div>
          }
        }
      </pla-infinite-list>
      @if (pair.participantHasPermissions()) {
        <pla-add-button [label]="'mobile.perf.actionItems.addActionItem' | translate" (pressed)="add()" />
      }
    </ion-content>
  `,
})
export class MyActionItemsWithPersonPage {
  private readonly actionItemService = inject(ActionItemService);
  private readonly actions = inject(ActionItemActions);

  protected readonly pair = new MeetingPair();
  protected readonly meetingsHref = `/my-meetings/person/${encodeURIComponent(this.pair.participantId)}`;
  private readonly DEFAULT_ACTION_ITEM_QUERY_VARS = { assigneeOrSubject: this.pair.participantId, page: 0, size: 25 };
  private readonly open = this.items({ completed: false, sort: DUE_FIRST });
  private readonly completed = this.items({ completed: true, sort: LAST_COMPLETED_FIRST });
  private readonly lists = [this.open, this.completed];

  /** Completed items are listed only after all open ones have been loaded. */
  protected readonly sections = computed(() => [
    { label: 'mobile.perf.actionItems.section.open', list: this.open },
    ...(this.open.hasMore() ? [] : [{ label: 'mobile.perf.actionItems.section.completed', list: this.completed }]),
  ]);
  protected readonly loading$ = combineLatest([this.pair.loading$, this.open.loading$, this.completed.loading$]).pipe(
    map(all => all.includes(true)),
  );
  protected readonly hasMore$ = combineLatest([this.open.hasMore$, this.completed.hasMore$]).pipe(
    map(all => all.includes(true)),
  );
  protected readonly error = computed(() => [this.pair, ...this.lists].map(list => list.error()).find(Boolean));
  protected readonly hasItems = computed(
    () =>
      !this.pair.error() && this.lists.every(list => list.isLoaded()) && this.lists.some(list => list.rows().length),
  );

  ionViewWillEnter(): void {
    this.refresh();
  }

  protected refresh(): void {
    this.pair.load();
    for (const list of this.lists) list.load();
  }

  protected loadMore(): void {
    this.lists.find(list => list.hasMore())?.loadMore();
  }

  protected add(): void {
    void this.actions.add(this.pair.currentPersonId()!, this.pair.participant()!);
  }

  private items(variables: ActionItemsVariables): PagedQuery<ActionItem> {
    return new PagedQuery(page =>
      this.pair.currentPersonId$.pipe(
        switchMap(() => this.actionItemService.watch({ ...this.DEFAULT_ACTION_ITEM_QUERY_VARS, ...variables, page })),
      ),
    );
  }
}
