/*
 * Shows the news lists: one component renders the latest items, the other a section per content
 * box with its heading, items and an optional "view all" action. Both read streams of
 * NewsInformationService through the async pipe. On init each looks once at the matching "loaded"
 * flag and asks the service to load only if it is false, so coming back to the page shows what is
 * already there.
 */
import { Component, inject, output, type OnInit } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { LabelledPipe } from '@tovira/ui/formats/labelled.pipe';
import { distinctUntilChanged, filter, map, take } from 'rxjs';
import { NewsInfoItemsComponent } from './news-info-items.component';
import { NewsInformationService } from './news-information.service';

/**
 * Compares by JSON text, so two undefined values are equal, a property set to undefined counts as
 * absent, and the same properties in another order count as a change.
 */
const isDeeplyEqual = <Value>(a: Value, b: Value) => JSON.stringify(a) === JSON.stringify(b);

@Component({
  selector: 'news-information-latest',
  imports: [NewsInfoItemsComponent, PlaSharedModule],
  template: `
    @let items = items$ | async;
    <pla-section>
      @if (items?.length !== 0) {
        <pla-section-heading [label]="'mobile.news.latest' | translate" />
      }
      <pla-infinite-list
        messageWrapInCard
        lblErrorToken="mobile.news.latestError"
        [wrapInCard]="false"
        [items]="items"
        [loading]="newsInfoSrv.latestIsLoading | async"
        [error]="newsInfoSrv.latestHasError | async"
        (reload)="newsInfoSrv.loadLatest()">
        <news-info-items [items]="items" />
      </pla-infinite-list>
    </pla-section>
  `,
})
export class NewsInformationLatestComponent implements OnInit {
  protected readonly newsInfoSrv = inject(NewsInformationService);
  /**
   * A reload that brings the same content emits nothing new, so the list keeps its array. The
   * value is undefined until items exist, and the template hides the heading only for a list of
   * length 0, so it stays during the first load.
   */
  protected readonly items$ = this.newsInfoSrv.latestItems.pipe(distinctUntilChanged(isDeeplyEqual));

  ngOnInit(): void {
    // take(1) stands before filter so that only the flag's first value decides. The other way
    // round, the subscription would wait for a later false and load then.
    this.newsInfoSrv.latestItemsLoaded
      .pipe(
        take(1),
        filter(loaded => !loaded),
      )
      .subscribe(() => this.newsInfoSrv.loadLatest());
  }
}

@Component({
  selector: 'news-information-summary',
  imports: [NewsInfoItemsComponent, PlaSharedModule],
  template: `
    @let boxes = summaryItems$ | async;
    <pla-infinite-list
      messageWrapInCard
      useEmptyTemplate
      lblErrorToken="mobile.news.summaryError"
      [wrapInCard]="false"
      [items]="boxes"
      [loading]="newsInfoSrv.summaryIsLoading | async"
      [error]="newsInfoSrv.summaryHasError | async"
      (reload)="reload.emit()">
      @for (box of boxes; track box.contentBox.id) {
        <pla-section-heading [id]="'news-category-heading-' + box.contentBox.id" [actions]="box.actions">
          <button
            type="button"
            [id]="'news-category-heading-button-' + box.contentBox.id"
            (click)="newsInfoSrv.navigateToCategoryPage(box.contentBox.id)">
            {{ box.title }}<zuv-icon name="menu-caret-right" flipRtl />
          </button>
        </pla-section-heading>
        <news-info-items [items]="box.items" />
      }
      <pla-list-placeholder slot="empty-template" icon="newspaper-outline">
        <h2>{{ 'mobile.news.noNews' | translate }}</h2>
        <p>{{ 'mobile.news.noNewsMsg' | translate }}</p>
      </pla-list-placeholder>
    </pla-infinite-list>
  `,
  styles: `
    button {
      display: flex;
      align-items: center;
      margin-block: calc(-1 * var(--zuv_ref_spacing_08));
      min-height: var(--zuv_sys_size_touch);
      padding: 0;
      background: none;
      color: inherit;
      font: inherit;
      text-align: start;
      cursor: pointer;
    }
  `,
})
export class NewsInformationSummaryComponent implements OnInit {
  private readonly labelled = inject(LabelledPipe);
  private readonly translation = inject(TranslationService);
  protected readonly newsInfoSrv = inject(NewsInformationService);
  /**
   * The comparison comes before the mapping, so titles and actions are built again only when the
   * summary's data has changed.
   */
  protected readonly summaryItems$ = this.newsInfoSrv.summary.pipe(
    distinctUntilChanged(isDeeplyEqual),
    map(boxes =>
      boxes?.map(box => {
        // Only a null or undefined title falls back to the general news header. The chosen title
        // also goes into the accessible label below.
        const title = box.contentBox.title ?? this.translation.instant('mobile.news.header');
        const viewAll = {
          ...viewAllAction(() => this.newsInfoSrv.navigateToCategoryPage(box.contentBox.id)),
          accessibleLabel: { value: this.labelled.transform(this.translation.instant('pellora.ViewAll'), title) },
        };
        // The template needs an actions array for each box: without more items it is empty, and
        // the heading gets no action.
        return { ...box, title, actions: box.hasMore ? [viewAll] : [] };
      }),
    ),
  );

  /**
   * Retrying is left to the parent, which must listen to this. The first load is still started in
   * ngOnInit.
   */
  readonly reload = output();

  ngOnInit(): void {
    this.newsInfoSrv.summaryLoaded
      .pipe(
        take(1),
        filter(loaded => !loaded),
      )
      .subscribe(() => this.newsInfoSrv.loadSummary());
  }
}
