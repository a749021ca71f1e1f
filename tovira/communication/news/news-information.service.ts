/*
 * Stands between the news screens and the store: loading, selecting and recording dispatch an
 * action and return at once, and results arrive through the selected streams. Thumbnails and
 * pictures take another path, straight from the API to the caller. File records are found by
 * content id and optional file id, so one list holds attachments and embedded files.
 */
import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import { catchError, map, of, type Observable } from 'rxjs';
import type { NewsInfoItem } from './news-api';
import { NewsInformationApiService } from './news-information-api.service';
import { NewsInfoFileErrorType, type DownloadedFile, type FileReference, type NewsDownload } from './news-model';
import { NewsActions, isSameFile, newsFeature, type FileLoad } from './news.slice';

const { selectLatest, selectSummary, selectContentBoxes, selectCurrentItem, selectIsRendered, selectFiles } =
  newsFeature;
const { downloadError, storageError, fileSupportError } = NewsInfoFileErrorType;

/** Loads the news and reads them from the store, for screens and services. */
@Injectable({ providedIn: 'root' })
export class NewsInformationService {
  private readonly store = inject(Store);
  private readonly api = inject(NewsInformationApiService);

  readonly latestItems = this.store.select(createSelector(selectLatest, ({ value }) => value));
  /**
   * An empty array is truthy, so a load that found no news still counts as loaded.
   */
  readonly latestItemsLoaded = this.latestItems.pipe(map(Boolean));
  readonly latestIsLoading = this.store.select(createSelector(selectLatest, ({ loading }) => loading));
  readonly latestHasError = this.store.select(createSelector(selectLatest, ({ error }) => error));
  readonly summary = this.store.select(createSelector(selectSummary, ({ value }) => value));
  readonly summaryLoaded = this.summary.pipe(map(Boolean));
  readonly summaryIsLoading = this.store.select(createSelector(selectSummary, ({ loading }) => loading));
  readonly summaryHasError = this.store.select(createSelector(selectSummary, ({ error }) => error));
  readonly currentItemError = this.store.select(createSelector(selectCurrentItem, ({ error }) => error));

  /**
   * Gives the first file that is loading and not quiet. With a quiet file and two others under
   * way, the first of those two is reported, and the second takes its place once the first has
   * ended.
   */
  readonly runningDownload = this.store.select(
    createSelector(selectFiles, (files): NewsDownload | undefined => {
      const running = files.find(({ loading, isQuiet }) => loading && !isQuiet);
      return running && { itemId: running.contentId, filename: running.filename ?? '' };
    }),
  );

  loadLatest(): void {
    this.store.dispatch(NewsActions.loadLatest());
  }

  loadSummary(): void {
    this.store.dispatch(NewsActions.loadSummary());
  }

  /**
   * Each call builds a new selector and stream, so callers should keep the result and not call
   * this from a template. It gives undefined while the box has no entry.
   */
  contentBoxById(contentBoxId: string) {
    return this.store.select(createSelector(selectContentBoxes, boxes => boxes[contentBoxId]));
  }

  /**
   * Refreshing and retrying rely on the default to start again at page 1; further pages are
   * requested with the box's next value.
   */
  loadContentBox(contentBoxId: string, page = 1): void {
    this.store.dispatch(NewsActions.loadContentBox({ contentBoxId, page }));
  }

  navigateToCategoryPage(contentBoxId: string): void {
    this.store.dispatch(NewsActions.selectContentBox({ contentBoxId }));
  }

  /**
   * Takes text as well, because ids from the query or the search arrive that way: "42" selects
   * item 42. Text that isn't a number becomes NaN, which newsInfoItemById can't match with any
   * item.
   */
  showContentItem(contentId: number | string): void {
    this.store.dispatch(NewsActions.selectItem({ itemId: Number(contentId) }));
  }

  loadContentItem(itemId: number): void {
    this.store.dispatch(NewsActions.loadItem({ itemId }));
  }

  /**
   * There is one current item in the store, so the id is checked to keep a caller from getting
   * somebody else's item. Number makes an id that arrives as text comparable with itemId.
   */
  newsInfoItemById(itemId: number): Observable<NewsInfoItem | undefined> {
    return this.store.select(
      createSelector(selectCurrentItem, ({ value }) => (Number(value?.contentId) === itemId ? value : undefined)),
    );
  }

  /**
   * The action names no item, so the flag speaks for whichever item is being shown.
   */
  setContentRendered(): void {
    this.store.dispatch(NewsActions.contentRendered());
  }

  isContentRendered(): Observable<boolean> {
    return this.store.select(selectIsRendered);
  }

  /**
   * More than the store depends on this action: loadItem$ stops its request on it, and the hub
   * page clears its articleId.
   */
  hideCurrentContentItem(): void {
    this.store.dispatch(NewsActions.hideCurrentItem());
  }

  /**
   * Leaving out fileId makes this a request for the attachment. The title is what the progress
   * shows, since the file's own name is known only once the answer is there.
   */
  loadContentAttachment({ contentId, title }: NewsInfoItem): void {
    this.store.dispatch(NewsActions.loadFile({ contentId, isQuiet: false, filename: title }));
  }

  /** Whether this attachment is loading. @public */
  isContentAttachmentLoading(contentId: number): Observable<boolean> {
    // A file without a record counts as not loading.
    return this.fileLoad({ contentId }).pipe(map(load => !!load?.loading));
  }

  /** @param isQuiet shows no progress @param filename what the progress calls the file */
  loadContentEmbeddedFile(contentId: number | string, fileId: string, isQuiet = false, filename = ''): void {
    this.store.dispatch(NewsActions.loadFile({ contentId: Number(contentId), fileId, isQuiet, filename }));
  }

  /**
   * Undefined means that there is no record for the file, which the download service takes as the
   * end of its wait.
   */
  fileLoad(reference: FileReference): Observable<FileLoad | undefined> {
    return this.store.select(createSelector(selectFiles, files => files.find(load => isSameFile(load, reference))));
  }

  /**
   * This method and the five after it differ only in the reference and error type that they hand
   * to recordError.
   */
  setContentAttachmentDownloadError(contentId: number, error: Error): void {
    this.recordError({ contentId }, downloadError, error);
  }

  setContentfileStorageError(contentId: number, error: Error): void {
    this.recordError({ contentId }, storageError, error);
  }

  setContentAttachmentFileSupportError(contentId: number, error: Error): void {
    this.recordError({ contentId }, fileSupportError, error);
  }

  setContentEmbeddedFileDownloadError(contentId: number, fileId: string, error: Error): void {
    this.recordError({ contentId, fileId }, downloadError, error);
  }

  setContentEmbeddedFileStorageError(contentId: number, fileId: string, error: Error): void {
    this.recordError({ contentId, fileId }, storageError, error);
  }

  setContentEmbeddedFileSupportError(contentId: number, fileId: string, error: Error): void {
    this.recordError({ contentId, fileId }, fileSupportError, error);
  }

  /** Null if the picture can't be loaded. */
  getContentThumbnail(contentId: string, thumbnailUrl: string): Observable<DownloadedFile | null> {
    // The failure becomes an ordinary value and isn't recorded, so no error dialog appears for a
    // missing thumbnail.
    return this.api.getThumbnail(contentId, thumbnailUrl).pipe(catchError(() => of(null)));
  }

  /**
   * Makes the same request as an embedded file's download but doesn't pass through loadFile$, so
   * it leaves no record, shows no progress and can't be cancelled with cancelDownload.
   */
  getContentPicture(contentId: number, fileId: string): Observable<DownloadedFile | null> {
    return this.api.getFile({ contentId, fileId }).pipe(catchError(() => of(null)));
  }

  /**
   * Recording an error also tells the user, because tellFileFailure$ shows a dialog for each
   * fileFailed action.
   */
  private recordError(reference: FileReference, errorType: NewsInfoFileErrorType, error: Error): void {
    this.store.dispatch(NewsActions.fileFailed({ ...reference, errorType, error }));
  }
}
