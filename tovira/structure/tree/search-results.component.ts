/*
 * Lists the search hits within one structure and leaves it to the parent to act on the chosen one.
 * New search text or another page starts a request through TreeSearchService, whose streams bring
 * back the results, the loading state and errors. The current page and page size are kept here, so
 * that a reload after an error repeats the same request.
 */
import {
  Component,
  computed,
  inject,
  input,
  output,
  viewChild,
  type OnChanges,
  type SimpleChanges,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvPaginator } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import {
  DEFAULT_PER_PAGE_COUNT,
  SortOrder,
  TreeSearchService,
  type NotificationStatus,
  type TreeSearchHit,
} from '../core';
import { ErrorBannerComponent, notificationMessageOf, reloadWhenOutdated } from '../shared';

/** The nodes of a structure that match the search text, page by page. */
@Component({
  selector: 'bs-pa-search-results',
  imports: [ErrorBannerComponent, PlaSharedModule, ZuvPaginator],
  template: `
    @if (hasError()) {
      <bs-pa-error-banner (refreshClickEvent)="handleReload()" />
    }
    <bs-pa-error-banner
      [message]="notificationMessage()"
      [isNotificationBanner]="notificationStatusOnSearchDto()?.showNotification" />
    @if (!hasError()) {
      <div class="pla-divided" [attr.role]="results()?.data?.length ? 'list' : null" [attr.aria-busy]="isLoading()">
        @for (hit of results()?.data; track hit.id) {
          <zuv-list-item (zuvListItemClicked)="hitChosen.emit(hit)">
            <p class="zuv-line-primary">{{ hit.name }}</p>
            <p class="zuv-line-tertiary">{{ hit.type }} · {{ hit.path }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        } @empty {
          @if (isLoading()) {
            <pla-list-spinner />
          } @else {
            <pla-list-placeholder icon="search">{{
              'cxhr.positionStructure.structuresTree.noSearchResults' | translate
            }}</pla-list-placeholder>
          }
        }
      </div>
    }
    <zuv-paginator
      [style.display]="searchDataCount() ? null : 'none'"
      [totalItems]="searchDataCount()"
      [rowsPerPage]="perPageCount"
      (zuvPageChanged)="handlePageChanged($event)" />
  `,
})
export class SearchResultsComponent implements OnChanges {
  private readonly treeSearchService = inject(TreeSearchService);

  readonly structureId = input.required<string>();
  readonly searchValue = input.required<string>();
  readonly isCurrentStructureDraft = input(false);
  readonly notificationStatusOnSearchDto = input<NotificationStatus>();
  readonly hitChosen = output<TreeSearchHit>();

  private readonly paginator = viewChild(ZuvPaginator);
  /**
   * This and the next two signals can be undefined until their streams emit, hence the optional
   * chaining and the `!!` below.
   */
  protected readonly results = toSignal(this.treeSearchService.getSearchResults$());
  protected readonly isLoading = toSignal(this.treeSearchService.getSearchLoading$());
  protected readonly hasError = toSignal(this.treeSearchService.getSearchErrors$());
  /**
   * A count of 0 hides the paginator by style instead of removing it, so `setPage` can still reach
   * it.
   */
  protected readonly searchDataCount = computed(() => this.results()?.count || 0);
  protected readonly notificationMessage = computed(() => notificationMessageOf(this.isCurrentStructureDraft()));
  protected perPageCount = DEFAULT_PER_PAGE_COUNT;
  /**
   * The page that was last requested. It is no signal, because the template doesn't read it.
   */
  private pageNumber = 1;

  constructor() {
    reloadWhenOutdated(
      () => !!this.hasError(),
      () => this.handleReload(),
      () => !!this.isLoading(),
    );
  }

  ngOnChanges({ searchValue }: SimpleChanges): void {
    // The first binding counts as a change, too, so the search starts when the component appears.
    // A new `structureId` alone starts nothing.
    if (!searchValue) return;
    // New text begins at page 1, as the old page may not exist in the new results. An event for
    // page 1 that arrives after the field is reset has no effect in `handlePageChanged`, which
    // avoids a second request.
    if (this.pageNumber > 1) void this.paginator()?.setPage(1);
    this.pageNumber = 1;
    this.handleReload();
  }

  protected handlePageChanged({
    detail: { pageInfo },
  }: CustomEvent<{ pageInfo: { currentPage: number; rowsPerPage: number | string } }>): void {
    // The row count may arrive as text, and the strict comparison below needs a number: '20'
    // becomes 20. A missing or zero page counts as 1.
    const [pageNumber, perPageCount] = [pageInfo.currentPage || 1, Number(pageInfo.rowsPerPage)];
    // Goes on only if something differs. On page 1, an event for page 2 searches, and a repeated
    // event for page 2 with the same row count stops here.
    if (pageNumber === this.pageNumber && perPageCount === this.perPageCount) return;
    // Both fields must be stored before the reload, which reads them from the component.
    Object.assign(this, { pageNumber, perPageCount });
    this.handleReload();
  }

  protected handleReload(): void {
    const { pageNumber, perPageCount } = this;
    this.treeSearchService.search({
      id: this.structureId(),
      searchValue: this.searchValue(),
      pageNumber,
      perPageCount,
      sortField: 'name',
      sortOrder: SortOrder.asc,
    });
  }
}
