/*
 * Holds the news state, with the loading states, keyed entries and paging left to shared helpers.
 * A load action passes the present part through `loading`, and its API action answers with
 * `loaded` or with `failed`, which also receives the error. Content boxes are changed one at a
 * time under their id. Files follow their own rule, in which a new entry pushes out the finished
 * ones.
 */
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { createActionGroup, createFeature, createReducer, emptyProps, on, props } from '@ngrx/store';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { noPages, withPage, type Paged } from '@tovira/core/state/paged';
import type { ContentBoxPage, NewsInfoItem } from './news-api';
import type { DownloadedFile, FileReference, NewsInfoFileErrorType } from './news-model';

/**
 * The source and the event text form the action type, '[News] Load latest', and the text alone
 * gives the creator loadLatest. Effects and reducer cases are tied to these names.
 */
export const NewsActions = createActionGroup({
  source: 'News',
  events: {
    'Load latest': emptyProps(),
    'Load summary': emptyProps(),
    'Load content box': props<{ contentBoxId: string; page: number }>(),
    'Select content box': props<{ contentBoxId: string }>(),
    'Select item': props<{ itemId: number }>(),
    'Load item': props<{ itemId: number }>(),
    'Content rendered': emptyProps(),
    'Hide current item': emptyProps(),
    'Load file': props<FileReference & { isQuiet: boolean; filename: string }>(),
    'Cancel download': props<{ itemId: number }>(),
    'File failed': props<FileReference & { errorType: NewsInfoFileErrorType; error: unknown }>(),
  },
});

/**
 * Results for boxes and files name what they belong to, so several requests can be under way at
 * once. A content box result also repeats the page, from which the reducer works out the next one.
 */
export const NewsApiActions = createActionGroup({
  source: 'News API',
  events: {
    'Latest loaded': props<{ items: NewsInfoItem[] }>(),
    'Latest failed': props<{ error: unknown }>(),
    'Summary loaded': props<{ summary: ContentBoxPage[] }>(),
    'Summary failed': props<{ error: unknown }>(),
    'Content box loaded': props<{ contentBoxId: string; page: number; answer: ContentBoxPage }>(),
    'Content box failed': props<{ contentBoxId: string; error: unknown }>(),
    'Item loaded': props<{ item: NewsInfoItem }>(),
    'Item failed': props<{ error: unknown }>(),
    'File loaded': props<FileReference & { file: DownloadedFile }>(),
  },
});

/**
 * One download, replaced as a whole at each step: first with loading true, then with loading false
 * and either the file or an errorType.
 */
export interface FileLoad extends FileReference {
  loading: boolean;
  /** Downloads without showing the progress. */
  isQuiet?: boolean;
  /**
   * Known from the request and kept only while loading, since the entries for success and failure
   * do not copy it.
   */
  filename?: string;
  file?: DownloadedFile;
  errorType?: NewsInfoFileErrorType;
}

/**
 * The paged rows with the title of the box, which is absent until a page has loaded and is
 * overwritten by each page that does.
 */
interface ContentBox extends Paged<NewsInfoItem> {
  title?: string;
}

interface NewsState {
  /**
   * The value type includes undefined because the state starts from NOTHING, before there is a
   * list.
   */
  latest: Loadable<NewsInfoItem[] | undefined>;
  summary: Loadable<ContentBoxPage[] | undefined>;
  /**
   * Starts empty and gets an entry when a box is first loaded, so readers must expect an id
   * without one.
   */
  contentBoxes: ByKey<ContentBox>;
  /**
   * Loading another item starts from NOTHING instead of the present item, so the previous text is
   * not shown under the new one.
   */
  currentItem: Loadable<NewsInfoItem | undefined>;
  /** The current item's text and pictures are on the screen. */
  isRendered: boolean;
  /**
   * If A fails while B is loading, the array becomes [B, A with its errorType]. When B finishes, A
   * is dropped and only B is left.
   */
  files: FileLoad[];
}

/**
 * Both ids must match: a file id alone is not taken to be unique across items.
 */
export const isSameFile = (a: FileReference, b: FileReference) => a.contentId === b.contentId && a.fileId === b.fileId;

/**
 * One shared object serves as the initial state and for resets, so it must not be changed in
 * place.
 */
const NOTHING = notLoaded(undefined);

/**
 * Callers give a function from old box to new one, so loading and failing can keep the rows that
 * are there. Other boxes are left alone.
 */
const withBox = (state: NewsState, id: string, change: (box: ContentBox) => ContentBox): NewsState => ({
  ...state,
  contentBoxes: withEntry(state.contentBoxes, id, noPages(), change),
});

/**
 * Files are big and are downloaded again each time, so only the last one is kept, besides those that are still loading.
 */
const withFile = (state: NewsState, load: FileLoad): NewsState => ({
  ...state,
  files: [...state.files.filter(other => other.loading && !isSameFile(other, load)), load],
});

/**
 * For a content box, page 2 with more to come gives next = 3, and without more it gives null,
 * which marks the end. Page 1 is passed as the first page, and contentId identifies a row.
 * isRendered is reset when an item starts loading or is hidden, not when it arrives, and
 * cancelling removes all files of the item.
 */
export const newsFeature = createFeature({
  name: 'newsInformation',
  reducer: createReducer<NewsState>(
    { latest: NOTHING, summary: NOTHING, contentBoxes: {}, currentItem: NOTHING, isRendered: false, files: [] },
    on(NewsActions.loadLatest, state => ({ ...state, latest: loading(state.latest) })),
    on(NewsApiActions.latestLoaded, (state, { items }) => ({ ...state, latest: loaded(items) })),
    on(NewsApiActions.latestFailed, (state, { error }) => ({ ...state, latest: failed(state.latest, error) })),
    on(NewsActions.loadSummary, state => ({ ...state, summary: loading(state.summary) })),
    on(NewsApiActions.summaryLoaded, (state, { summary }) => ({ ...state, summary: loaded(summary) })),
    on(NewsApiActions.summaryFailed, (state, { error }) => ({ ...state, summary: failed(state.summary, error) })),

    on(NewsActions.loadContentBox, (state, { contentBoxId }) => withBox(state, contentBoxId, loading)),
    on(NewsApiActions.contentBoxLoaded, (state, { contentBoxId, page, answer: { contentBox, items, hasMore } }) =>
      withBox(state, contentBoxId, box =>
        withPage(
          { ...box, title: contentBox.title },
          { rows: items, next: hasMore ? page + 1 : null, isFirst: page === 1 },
          ({ contentId }) => contentId,
        ),
      ),
    ),
    on(NewsApiActions.contentBoxFailed, (state, { contentBoxId, error }) =>
      withBox(state, contentBoxId, box => failed(box, error)),
    ),

    on(NewsActions.loadItem, state => ({ ...state, currentItem: loading(NOTHING), isRendered: false })),
    on(NewsApiActions.itemLoaded, (state, { item }) => ({ ...state, currentItem: loaded(item) })),
    on(NewsApiActions.itemFailed, (state, { error }) => ({ ...state, currentItem: failed(state.currentItem, error) })),
    on(NewsActions.contentRendered, state => ({ ...state, isRendered: true })),
    on(NewsActions.hideCurrentItem, state => ({ ...state, currentItem: NOTHING, isRendered: false })),

    on(NewsActions.loadFile, (state, { contentId, fileId, isQuiet, filename }) =>
      withFile(state, { contentId, fileId, isQuiet, filename, loading: true }),
    ),
    on(NewsApiActions.fileLoaded, (state, { contentId, fileId, file }) =>
      withFile(state, { contentId, fileId, file, loading: false }),
    ),
    on(NewsActions.fileFailed, (state, { contentId, fileId, errorType }) =>
      withFile(state, { contentId, fileId, errorType, loading: false }),
    ),
    on(NewsActions.cancelDownload, (state, { itemId }) => ({
      ...state,
      files: state.files.filter(({ contentId }) => contentId !== itemId),
    })),
  ),
});
