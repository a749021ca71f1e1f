/*
 * Connects the news actions with what happens outside the store: server calls, navigation, the
 * item's modal and the error dialogs. A load effect turns the answer or the failure into another
 * action, which carries the result to the store. Overlapping requests are treated by kind: a newer
 * request for a box or item replaces the older one, while repeating a file request has no effect
 * until the first has ended.
 */
import { Injectable, inject } from '@angular/core';
import { NavPushPage } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { DialogService } from '@frame/ui/dialog.service';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import { exhaustMap, filter, groupBy, map, mergeMap, switchMap, takeUntil, tap } from 'rxjs';
import { NewsInformationApiService } from './news-information-api.service';
import { NewsInfoFileErrorType } from './news-model';
import { NewsActions, NewsApiActions } from './news.slice';

/**
 * Typed over the whole enum, so that adding an error type without a message doesn't compile.
 */
const FILE_MESSAGES: Record<NewsInfoFileErrorType, string> = {
  downloadError: 'mobile.news.fileDownloadError',
  storageError: 'mobile.news.fileStorageError',
  fileSupportError: 'mobile.news.fileSupportError',
};

@Injectable()
export class NewsInformationEffects {
  private readonly actions = inject(Actions);
  private readonly api = inject(NewsInformationApiService);
  private readonly forms = inject(FormOpener);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly settle = injectSettle();
  /**
   * The effects below use this and the fields above while they are being initialised, so these
   * fields have to stay ahead of them.
   */
  private readonly loadOn = injectLoadOn();

  readonly loadLatest$ = this.loadOn(
    NewsActions.loadLatest,
    () => this.api.getLatest(),
    items => NewsApiActions.latestLoaded({ items }),
    error => NewsApiActions.latestFailed({ error }),
  );

  readonly loadSummary$ = this.loadOn(
    NewsActions.loadSummary,
    () => this.api.getSummary(),
    summary => NewsApiActions.summaryLoaded({ summary }),
    error => NewsApiActions.summaryFailed({ error }),
  );

  /**
   * Grouping by box lets a new request replace a running one for the same box only. If page 2 of
   * box a is still loading when page 1 is requested, page 2 is dropped, while box b carries on
   * loading.
   */
  readonly loadContentBox$ = createEffect(() =>
    this.actions.pipe(
      ofType(NewsActions.loadContentBox),
      groupBy(({ contentBoxId }) => contentBoxId),
      mergeMap(
        switchMap(({ contentBoxId, page }) =>
          this.settle(
            this.api.getContentBox(contentBoxId, page),
            answer => NewsApiActions.contentBoxLoaded({ contentBoxId, page, answer }),
            error => NewsApiActions.contentBoxFailed({ contentBoxId, error }),
          ),
        ),
      ),
    ),
  );

  /**
   * Only navigates; the category page takes the id from the route and loads the box itself.
   */
  readonly openContentBox$ = createEffect(() =>
    this.actions.pipe(
      ofType(NewsActions.selectContentBox),
      map(({ contentBoxId }) =>
        NavPushPage({ page: 'NewsInformationCategoryPage', options: { params: { categoryId: contentBoxId } } }),
      ),
    ),
  );

  /**
   * Opens the modal without loading the item, since the component does that with the itemId it is
   * given. No action results from this, hence dispatch: false.
   */
  readonly showItem$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(NewsActions.selectItem),
        tap(({ itemId }) => {
          // The import sits inside a function, so the component's code is fetched when the opener
          // calls it and not together with the effects.
          const load = () =>
            import('./news-information-item-detail.component').then(file => file.NewsInformationItemDetailComponent);
          void this.forms.open(load, { itemId }, 'mobile.news.header');
        }),
      ),
    { dispatch: false },
  );

  /**
   * With one current item, a request for another makes the running one pointless. Hiding the item
   * ends the request too; otherwise a late answer would still dispatch itemLoaded after the modal
   * has closed.
   */
  readonly loadItem$ = createEffect(() =>
    this.actions.pipe(
      ofType(NewsActions.loadItem),
      switchMap(({ itemId }) =>
        this.settle(
          this.api.getItem(itemId),
          item => NewsApiActions.itemLoaded({ item }),
          error => NewsApiActions.itemFailed({ error }),
        ).pipe(takeUntil(this.actions.pipe(ofType(NewsActions.hideCurrentItem)))),
      ),
    ),
  );

  /**
   * Different files load side by side, and a repeat of the same file is ignored while it loads.
   * The key keeps the two ids apart: [1,"23"] and [12,"3"] differ, where joined text would be 123
   * for both. An attachment of item 42 gets [42,null]. Cancelling goes by content id alone, so it
   * stops the attachment and the embedded files of that item together.
   */
  readonly loadFile$ = createEffect(() =>
    this.actions.pipe(
      ofType(NewsActions.loadFile),
      groupBy(({ contentId, fileId }) => JSON.stringify([contentId, fileId])),
      mergeMap(
        exhaustMap(({ contentId, fileId }) =>
          this.settle(
            this.api.getFile({ contentId, fileId }),
            file => NewsApiActions.fileLoaded({ contentId, fileId, file }),
            error =>
              NewsActions.fileFailed({ contentId, fileId, error, errorType: NewsInfoFileErrorType.downloadError }),
          ).pipe(
            takeUntil(
              this.actions.pipe(
                ofType(NewsActions.cancelDownload),
                filter(({ itemId }) => itemId === contentId),
              ),
            ),
          ),
        ),
      ),
    ),
  );

  /**
   * Listens to the action and not to the request, so it covers failures from loadFile$ as well as
   * those that NewsInformationService records for storing and previewing.
   */
  readonly tellFileFailure$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(NewsActions.fileFailed),
        tap(({ errorType }) => this.dialogs.show(this.translation.instant(FILE_MESSAGES[errorType]))),
      ),
    { dispatch: false },
  );
}
