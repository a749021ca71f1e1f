/*
 * Shows one content box as a list that grows while the user scrolls. The box id comes from the
 * route, the constructor requests the first page, and the template follows the store's entry for
 * that id. Scrolling, pulling and retrying dispatch further loads, whose results come back through
 * the same entry.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { NewsInfoDownloadDialogComponent } from './news-info-download-dialog.component';
import { NewsInfoItemsComponent } from './news-info-items.component';
import { NewsInformationService } from './news-information.service';
import { NewsInformationSearchLauncher } from './news-search';

@Component({
  selector: 'news-information-category',
  imports: [NewsInfoDownloadDialogComponent, NewsInfoItemsComponent, PlaSharedModule],
  template: `
    @let list = box();
    <wr2-page
      parentRoute="/news"
      toolbarTopPaddingSize="s"
      surfaceStyle="light-darker"
      [pageTitle]="list?.title ?? 'mobile.news.header'"
      [pageActions]="pageActions()">
      <news-info-download-dialog slot="toolbar" [download]="news.runningDownload | async" />
      <wr2-content-area
        [contentLoaded]="list?.loaded"
        [hasMoreContent]="list?.next"
        [hasNoContent]="!list?.value?.length"
        [noContentMessage]="'mobile.news.noNewsMsg' | translate"
        [isLoading]="list?.loading"
        [hasError]="list?.error"
        [errorMessage]="'mobile.news.categoryError' | translate"
        (infiniteScroll)="news.loadContentBox(id, list!.next!)"
        (pullToRefresh)="news.loadContentBox(id)"
        (errorRetry)="news.loadContentBox(id)">
        <news-info-items [items]="list?.value" />
      </wr2-content-area>
    </wr2-page>
  `,
})
export class NewsInformationCategoryPage {
  protected readonly news = inject(NewsInformationService);
  private readonly search = inject(NewsInformationSearchLauncher);

  /**
   * Read once from the snapshot, so it stays the same for the component's life. The box field
   * below uses it during initialisation and has to come after it.
   */
  protected readonly id = inject(ActivatedRoute).snapshot.paramMap.get('categoryId') ?? '';
  /**
   * Undefined as long as the store has no entry for this box, hence the optional reads in the
   * template.
   */
  protected readonly box = toSignal(this.news.contentBoxById(this.id));
  protected readonly pageActions = computed(() => [this.search.searchAction(this.id)]);

  constructor() {
    // Without a page argument this asks for page 1, and it does so whenever the page is created,
    // even if the store already holds the box.
    this.news.loadContentBox(this.id);
  }
}
