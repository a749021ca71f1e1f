import { Component, computed, inject } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import { catchError, combineLatest, map, of, switchMap } from 'rxjs';
import { injectCheckinsUserId } from '../checkins/checkins-access';
import { CHECK_IN_PERMISSION, PagedQuery, PerformancePermissionService } from '../core';
import { ActionItemRowComponent } from './action-item-row.component';
import { ActionItemService } from './action-item.service';
import {
  ActionItemDueSectionLabel,
  DUE_FIRST,
  OPEN_SECTIONS,
  type ActionItem,
  type ActionItemsVariables,
} from './action-items-api';
import { dueBoundsOf } from './due-days';

const PAGE_SIZE = 25;

/** What the user has to do, by when. */
@Component({
  imports: [ActionItemRowComponent, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/my-meetings" [pageTitle]="'mobile.perf.actionItems' | translate">
        <p>{{ 'mobile.perf.actionItems.myActionItems.subtitle' | translate }}</p>
      </pla-app-bar>
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.perf.actionItems.open.none"
        emptyIcon="checkbox-checked"
        [wrapInCard]="false"
        [items]="hasItems()"
        [loading]="actionItemLoading$ | async"
        [error]="error()"
        (refreshData)="refresh()">
        @for (section of sections; track section.statusType) {
          @if (section.list.rows().length) {
            <section [attr.data-automation]="section.statusType">
              <pla-section-heading [label]="section.sectionLabel | translate" />
              <div class="pla-surface pla-divided" role="list">
                @for (item of section.list.rows(); track item.id) {
                  <pla-action-item-row
                    [actionItem]="item"
                    [people]="section.list.people()"
                    [hasMenu]="peopleWithPermission().includes(item.subject)" />
                }
              </div>
              @if (section.list.hasMore()) {
                <div class="pla-buttons">
                  @if (section.list.error()) {
                    <p role="alert">{{ 'mobile.common.loadMoreFailed' | translate }}</p>
                  }
                  <zuv-button emphasis="low" (zuvMenuTrigger)="section.list.loadMore()">{{
                    (section.list.error() ? 'mobile.common.tryAgain' : 'mobile.perf.actionItems.showMore') | translate
                  }}</zuv-button>
                </div>
              }
            </section>
          }
        }
      </pla-infinite-list>
      @if ((completedActionItemListIsEmpty$ | async) === false || hasTickedItems()) {
        <pla-content-area>
          <div class="pla-buttons">
            <zuv-button emphasis="low" (zuvMenuTrigger)="gotoCompletedSection()">
              {{ 'mobile.perf.actionItems.myActionItems.completedSectionHyperlink' | translate }}
            </zuv-button>
          </div>
        </pla-content-area>
      }
    </ion-content>
  `,
})
export class MyActionItemsPage {
  private readonly actionItemService = inject(ActionItemService);
  private readonly performancePermissionService = inject(PerformancePermissionService);
  private readonly nav = inject(NavigationDataService);
  private readonly currentPersonId$ = injectCheckinsUserId();

  protected readonly sections = OPEN_SECTIONS.map(statusType => ({
    statusType,
    sectionLabel: ActionItemDueSectionLabel[statusType],
    list: this.myItems(page => ({
      ...dueBoundsOf(statusType),
      completed: false,
      page,
      size: PAGE_SIZE,
      sort: DUE_FIRST,
    })),
  }));
  private readonly completed = this.myItems(() => ({ completed: true, size: 1 }));
  private readonly lists = [...this.sections.map(({ list }) => list), this.completed];
  private readonly shownItems = computed(() => this.sections.flatMap(({ list }) => list.rows()));

  protected readonly actionItemLoading$ = combineLatest(this.lists.map(list => list.loading$)).pipe(
    map(all => all.includes(true)),
  );
  protected readonly completedActionItemListIsEmpty$ = this.completed.isEmpty$;
  protected readonly error = computed(() => this.lists.map(list => list.error()).find(Boolean));
  protected readonly hasItems = computed(
    () => this.lists.every(list => list.isLoaded()) && this.shownItems().length > 0,
  );
  protected readonly hasTickedItems = computed(() => this.shownItems().some(item => item.completedAt));

  private readonly subjects = computed(() => [...new Set(this.shownItems().map(item => item.subject))].sort(), {
    equal: (a, b) => a.join() === b.join(),
  });
  /** If the permissions can't be loaded, the menus are shown and the gateway decides. */
  protected readonly peopleWithPermission = toSignal(
    toObservable(this.subjects).pipe(
      switchMap(ids =>
        this.performancePermissionService
          .getPeopleWithPermission(ids, CHECK_IN_PERMISSION)
          .pipe(catchError(() => of(ids))),
      ),
    ),
    { initialValue: [] as string[] },
  );

  ionViewWillEnter(): void {
    this.refresh();
  }

  protected refresh(): void {
    for (const list of this.lists) list.load();
  }

  protected gotoCompletedSection(): void {
    this.nav.forward('CompletedActionItemsPage');
  }

  private myItems(variables: (page: number) => ActionItemsVariables): PagedQuery<ActionItem> {
    return new PagedQuery(page =>
      this.currentPersonId$.pipe(switchMap(assignee => this.actionItemService.watch({ assignee, ...variables(page) }))),
    );
  }
}
