import { Component, computed, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { distinctUntilChanged, map, switchMap } from 'rxjs';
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
        (infiniteScroll)="news.loadContentBox(id(), list!.next!)"
        (pullToRefresh)="news.loadContentBox(id())"
        (errorRetry)="news.loadContentBox(id())">
        <news-info-items [items]="list?.value" />
      </wr2-content-area>
    </wr2-page>
  `,
})
export class NewsInformationCategoryPage {
  protected readonly news = inject(NewsInformationService);
  private readonly search = inject(NewsInformationSearchLauncher);
  private readonly id$ = inject(ActivatedRoute).paramMap.pipe(
    map(params => params.get('categoryId')!),
    distinctUntilChanged(),
  );

  protected readonly id = toSignal(this.id$, { initialValue: '' });
  protected readonly box = toSignal(this.id$.pipe(switchMap(id => this.news.contentBoxById(id))));
  protected readonly pageActions = computed(() => [this.search.searchAction(this.id())]);

  constructor() {
    this.id$.pipe(takeUntilDestroyed()).subscribe(id => this.news.loadContentBox(id));
  }
}
