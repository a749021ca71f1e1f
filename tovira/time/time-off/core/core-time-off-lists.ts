/*
 * Shows the full lists of requests and of accruals, both driven by a paged list in the store.
 * Scrolling asks for the next page and refreshing starts again at the first. The requests are a
 * bare list to place in a page, whereas the accruals are a page of their own with app bar, filter
 * chips and headings by year.
 */
import { Component, computed } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { LoadingPage, PageLoads } from '../../pages/page-loads';
import { injectCoreList } from './core-list';
import { injectCoreFilter } from './core-time-off-filter';
import { CoreTimeOffAccrualListItemComponent, CoreTimeOffRequestListItemComponent } from './core-time-off-list-items';

/**
 * The number of the next page doubles as the sign that there is more: pages start at 1, so a
 * number is truthy and a missing one ends the scrolling.
 */
@Component({
  selector: 'core-time-off-requests-list',
  imports: [CoreTimeOffRequestListItemComponent, PlaSharedModule],
  template: `
    @let state = list.state();
    <pla-infinite-list
      lines="full"
      lblEmptyToken="mobile.core.noRequestsFound"
      emptyIcon="airplane-sharp"
      [state]="state"
      [hasMore]="state.next"
      (loadMore)="list.loadMore()"
      (refreshData)="list.load()">
      @for (request of state.value; track request.id) {
        <core-time-off-request-list-item [request]="request" />
      }
    </pla-infinite-list>
  `,
})
export class CoreTimeOffRequestsListComponent {
  protected readonly list = injectCoreList('requests');
}

/** The time earned on each plan, year by year. */
@Component({
  selector: 'core-time-off-accruals-page',
  imports: [CoreTimeOffAccrualListItemComponent, PlaSharedModule],
  providers: [PageLoads],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/time-off" [pageTitle]="'pellora.Accruals' | translate" [actions]="[filter.action]" />
    </ion-header>
    <ion-content>
      @if (filter.chips().length) {
        <pla-chip-bar
          [chips]="filter.chips()"
          (chipRemoved)="filter.handleChipRemoval($event)"
          (chipSelected)="filter.showFilterDialog()" />
      }
      @let state = list.state();
      <pla-infinite-list
        lblEmptyToken="mobile.core.pto.noAccruals"
        emptyIcon="airplane-sharp"
        [wrapInCard]="false"
        [state]="state"
        [hasMore]="state.next"
        (loadMore)="list.loadMore()"
        (refreshData)="list.load()">
        @for (group of groups(); track group.year) {
          <pla-section-heading [label]="group.year" />
          <div class="pla-surface pla-divided" role="list">
            @for (accrual of group.items; track accrual.id) {
              <core-time-off-accrual-list-item [accrual]="accrual" />
            }
          </div>
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class CoreTimeOffAccrualsPage extends LoadingPage {
  /**
   * List and filter must name the same list. They meet only in the store: applying a filter
   * reloads 'accruals', and the list shows the outcome through its own signal.
   */
  protected readonly list = injectCoreList('accruals');
  protected readonly filter = injectCoreFilter('accruals');

  /**
   * The year is the first four characters of the date. A Set keeps the order of first appearance,
   * so the years follow the rows, the newest first. Rows dated 2025, 2024 and 2024 give a group of
   * one and a group of two. Everything is regrouped when a page is added, so later rows of a year
   * join its existing heading.
   */
  protected readonly groups = computed(() => {
    const { value: items } = this.list.state();
    const years = new Set(items.map(({ date }) => date.slice(0, 4)));
    return [...years].map(year => ({ year, items: items.filter(({ date }) => date.startsWith(year)) }));
  });
}
