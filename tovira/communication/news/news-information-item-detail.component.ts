/*
 * Requests one item on creation and shows it once the store's current item has the requested id.
 * The store has a single current item, which this component loads in ngOnInit and gives up in
 * ngOnDestroy. Article and header actions are derived from the same stream, and the body gets its
 * rendered class when the store reports that the content has been rendered.
 */
import { Component, Input, inject, type OnDestroy, type OnInit } from '@angular/core';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { filter, map, type Observable } from 'rxjs';
import type { NewsInfoItem } from './news-api';
import { NewsInfoActionsService } from './news-info-actions.service';
import { NewsInfoDownloadDialogComponent } from './news-info-download-dialog.component';
import { NewsInfoItemActionsComponent } from './news-info-item-actions.component';
import { NewsInformationService } from './news-information.service';
import { NewsInfoActionType } from './news-model';
import { NewsInfoContentHtmlPipe, NewsInfoThumbnailSrcPipe } from './news.pipes';

/** One item, in a modal over the current page. */
@Component({
  selector: 'news-information-item-detail',
  imports: [
    NewsInfoContentHtmlPipe,
    NewsInfoDownloadDialogComponent,
    NewsInfoItemActionsComponent,
    NewsInfoThumbnailSrcPipe,
    PlaSharedModule,
  ],
  template: `
    @let item = item$ | async;
    <wr2-page
      isOverlay
      pageTitle="mobile.news.header"
      toolbarTopPaddingSize="none"
      [showMenuButton]="false"
      [pageActions]="headerActions$ | async">
      <news-info-download-dialog slot="toolbar" [download]="news.runningDownload | async" />
      <wr2-content-area
        [contentLoaded]="item"
        [hasError]="news.currentItemError | async"
        (errorRetry)="news.loadContentItem(itemId)">
        @if (item) {
          <article>
            @if (item.thumbnailUrl) {
              <img
                class="cover"
                alt=""
                [src]="item.thumbnailUrl | newsInfoThumbnailSrc: item.contentId : true | async" />
            }
            <h1>{{ item.title }}</h1>
            @if (item.text) {
              <div
                #body
                class="body"
                [class.rendered]="rendered$ | async"
                [innerHTML]="item.text | newsInfoContentHtml: item.contentId : body | async"></div>
            }
            <news-info-item-actions [item]="item" [actionType]="detailActionType" />
          </article>
        }
      </wr2-content-area>
    </wr2-page>
  `,
  styleUrl: './news-information-item-detail.component.css',
})
export class NewsInformationItemDetailComponent implements OnInit, OnDestroy {
  private readonly newsInfoActionsService = inject(NewsInfoActionsService);
  protected readonly news = inject(NewsInformationService);

  /**
   * Has to be set before ngOnInit, which reads it once for the load and the streams; changing it
   * later wouldn't switch to another item.
   */
  @Input({ required: true }) itemId!: number;

  /**
   * Assigned in ngOnInit, because the input has no value yet when the fields are initialised.
   */
  protected item$!: Observable<NewsInfoItem>;
  protected headerActions$!: Observable<AppBarAction[]>;
  /**
   * Lets only true through, so the class stays once it is set, even if the store's flag goes back
   * to false.
   */
  protected readonly rendered$ = this.news.isContentRendered().pipe(filter(Boolean));
  protected readonly detailActionType = NewsInfoActionType.DETAIL;

  ngOnInit(): void {
    this.news.loadContentItem(this.itemId);
    // The store gives undefined while it holds no item or a different one. Dropping that means the
    // template waits for the right item, and keeps showing it should the store's value go away.
    this.item$ = this.news.newsInfoItemById(this.itemId).pipe(filter(Boolean));
    // The template subscribes to this stream and to item$ separately. Both only read the store, so
    // the item isn't requested twice.
    this.headerActions$ = this.item$.pipe(
      map(item => this.newsInfoActionsService.getActions(item, NewsInfoActionType.NAVHEADER)),
    );
  }

  /**
   * Hiding also ends an item request that is still running and makes the hub page clear its
   * articleId.
   */
  ngOnDestroy(): void {
    this.news.hideCurrentContentItem();
  }
}
