import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { PlaSharedModule } from '@tovira/ui';
import { distinctUntilChanged, filter, map } from 'rxjs';
import { NewsInfoDownloadDialogComponent } from './news-info-download-dialog.component';
import { NewsInformationService } from './news-information.service';
import { NewsInformationSearchLauncher } from './news-search';
import { NewsInformationLatestComponent, NewsInformationSummaryComponent } from './news-sections.component';

@Component({
  selector: 'news-information-hub',
  imports: [
    NewsInfoDownloadDialogComponent,
    NewsInformationLatestComponent,
    NewsInformationSummaryComponent,
    PlaSharedModule,
  ],
  template: `
    <wr2-page
      pageTitle="mobile.news.header"
      toolbarTopPaddingSize="s"
      surfaceStyle="light-darker"
      [pageActions]="pageActions">
      <news-info-download-dialog slot="toolbar" [download]="news.runningDownload | async" />
      <wr2-content-area [contentLoaded]="true" [isLoading]="news.summaryIsLoading | async" (pullToRefresh)="refresh()">
        <news-information-latest />
        <news-information-summary (reload)="news.loadSummary()" />
      </wr2-content-area>
    </wr2-page>
  `,
})
export class NewsInformationHubPage {
  protected readonly news = inject(NewsInformationService);
  protected readonly pageActions = [inject(NewsInformationSearchLauncher).searchAction()];

  constructor() {
    // The app's search opens this page with the id of the item that it has found.
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        map(query => query.get('articleId')),
        distinctUntilChanged(),
        filter(Boolean),
        takeUntilDestroyed(),
      )
      .subscribe(articleId => this.news.showContentItem(articleId));
  }

  protected refresh(): void {
    this.news.loadLatest();
    this.news.loadSummary();
  }
}
