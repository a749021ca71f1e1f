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
    @let box = load()?.value;
    <wr2-page
      parentRoute="/news"
      toolbarTopPaddingSize="s"
      surfaceStyle="light-darker"
      [pageTitle]="box?.contentBox?.title ?? 'mobile.news.header'"
      [pageActions]="pageActions()">
      <news-info-download-dialog slot="toolbar" [download]="news.runningDownload | async" />
      <wr2-content-area
        [contentLoaded]="box"
        [hasMoreContent]="box?.hasMore"
        [hasNoContent]="!box?.items?.length"
        [noContentMessage]="'mobile.news.noNewsMsg' | translate"
        [isLoading]="load()?.loading"
        [hasError]="load()?.failed"
        [errorMessage]="'mobile.news.categoryError' | translate"
        (infiniteScroll)="news.loadContentBox(id(), (box?.page ?? 0) + 1)"
        (pullToRefresh)="news.loadContentBox(id())"
        (errorRetry)="news.loadContentBox(id())">
        <news-info-items [items]="box?.items" />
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
  protected readonly load = toSignal(this.id$.pipe(switchMap(id => this.news.contentBoxById(id))));
  protected readonly pageActions = computed(() => [this.search.searchAction(this.id())]);

  constructor() {
    this.id$.pipe(takeUntilDestroyed()).subscribe(id => this.news.loadContentBox(id));
  }
}
