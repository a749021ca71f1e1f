/*
 * Shows the latest news and the summary on one page, and opens a single item over it when the
 * articleId query value is set. The value is cleared when the item is hidden, so that query and
 * display stay in step. The page itself dispatches loads only on a pull to refresh or when the
 * summary asks for a reload.
 */
import { Component, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { injectQuery } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { PlaSharedModule } from '@tovira/ui';
import { NewsInfoDownloadDialogComponent } from './news-info-download-dialog.component';
import { NewsInformationService } from './news-information.service';
import { NewsInformationSearchLauncher } from './news-search';
import { NewsInformationLatestComponent, NewsInformationSummaryComponent } from './news-sections.component';
import { NewsActions } from './news.slice';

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

  /** The app's search opens this page with the id of the item that it has found. */
  private readonly articleId = injectQuery('articleId');

  /**
   * Setting a signal to the value it already has doesn't run the effect again. Clearing articleId
   * in between makes the sequence 42, null, 42, so that item 42 opens both times.
   */
  constructor() {
    effect(() => {
      const id = this.articleId();
      // The null set on hiding also runs this effect and must open nothing. Untracked keeps
      // signals that are read during the dispatch from becoming further triggers.
      if (id) untracked(() => this.news.showContentItem(id));
    });
    // The search may find the same item again.
    inject(Actions)
      .pipe(ofType(NewsActions.hideCurrentItem), takeUntilDestroyed())
      .subscribe(() => this.articleId() && this.articleId.set(null));
  }

  /**
   * Starts both loads without waiting for either; the loading state of the content area follows
   * the summary alone.
   */
  protected refresh(): void {
    this.news.loadLatest();
    this.news.loadSummary();
  }
}
