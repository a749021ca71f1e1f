/*
 * Keeps the news state in the store. A load action marks its part of the state as loading, and the
 * matching API action later puts in the value or marks a failure. Lists and content boxes keep
 * their old value meanwhile, whereas the current item starts empty on each load. Downloads live in
 * one array, where an entry is found by its content id and file id together.
 */
import { createActionGroup, createFeature, createReducer, emptyProps, on, props } from '@ngrx/store';
import type { ContentBoxPage, NewsInfoItem } from './news-api';
import type { DownloadedFile, FileReference, NewsInfoFileErrorType } from './news-model';

/**
 * NgRx derives the creators from these texts: 'Load latest' becomes loadLatest, so changing a text
 * renames the method that callers use. The two select events have no case in the reducer below and
 * leave this state as it is.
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
 * Content box and file results repeat the ids of their request, because answers can arrive in
 * another order and the reducer must find the right entry.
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
 * An empty object means never requested. The value can stand beside loading or failed, so its
 * presence does not tell that the last request succeeded.
 */
export interface Loaded<Value> {
  value?: Value;
  loading?: boolean;
  failed?: boolean;
}

/**
 * While loading is true there is neither file nor errorType; afterwards the entry has the one that
 * fits the outcome.
 */
export interface FileLoad extends FileReference {
  loading: boolean;
  /** Shows no progress. */
  isQuiet?: boolean;
  /**
   * Present only while the file loads: the entry for a result or a failure replaces the whole
   * object and is built without filename and isQuiet.
   */
  filename?: string;
  file?: DownloadedFile;
  errorType?: NewsInfoFileErrorType;
}

interface NewsState {
  latest: Loaded<NewsInfoItem[]>;
  summary: Loaded<ContentBoxPage[]>;
  /**
   * An id that was never requested gives undefined, which is why the helpers below accept a
   * missing earlier state.
   */
  contentBoxes: Record<string, Loaded<ContentBoxPage & { page: number }> | undefined>;
  /**
   * Loading or receiving an item replaces this object, so rendered disappears with it and has to
   * be set again after the item has come.
   */
  currentItem: Loaded<NewsInfoItem> & { rendered?: boolean };
  /**
   * With A loading and B finished, starting C gives [A, C]. When A then finishes, C stays only if
   * it is still loading.
   */
  files: FileLoad[];
}

export const isSameFile = (a: FileReference, b: FileReference) => a.contentId === b.contentId && a.fileId === b.fileId;

/**
 * Keeps the old value on show and drops an earlier failure.
 */
const loading = <Value>(before?: Loaded<Value>): Loaded<Value> => ({ value: before?.value, loading: true });
/**
 * The old value survives a failed reload. The error itself is not stored, only the fact.
 */
const failed = <Value>(before?: Loaded<Value>): Loaded<Value> => ({ value: before?.value, failed: true });

/**
 * Copies the state and the record, so other boxes keep their object identity and their selectors
 * do not fire.
 */
const withBox = (state: NewsState, id: string, box: NewsState['contentBoxes'][string]): NewsState => ({
  ...state,
  contentBoxes: { ...state.contentBoxes, [id]: box },
});

/** Files are big and fetched anew each time: besides those on their way, only the last one is kept. */
const withFile = (state: NewsState, load: FileLoad): NewsState => ({
  ...state,
  files: [...state.files.filter(other => other.loading && !isSameFile(other, load)), load],
});

/**
 * The name is the key of this state in the store. Cancelling a download removes every entry of
 * that item, finished ones included.
 */
export const newsFeature = createFeature({
  name: 'newsInformation',
  reducer: createReducer<NewsState>(
    { latest: {}, summary: {}, contentBoxes: {}, currentItem: {}, files: [] },
    on(NewsActions.loadLatest, state => ({ ...state, latest: loading(state.latest) })),
    on(NewsApiActions.latestLoaded, (state, { items }) => ({ ...state, latest: { value: items } })),
    on(NewsApiActions.latestFailed, state => ({ ...state, latest: failed(state.latest) })),
    on(NewsActions.loadSummary, state => ({ ...state, summary: loading(state.summary) })),
    on(NewsApiActions.summaryLoaded, (state, { summary }) => ({ ...state, summary: { value: summary } })),
    on(NewsApiActions.summaryFailed, state => ({ ...state, summary: failed(state.summary) })),

    on(NewsActions.loadContentBox, (state, { contentBoxId: id }) =>
      withBox(state, id, loading(state.contentBoxes[id])),
    ),
    on(NewsApiActions.contentBoxLoaded, (state, { contentBoxId: id, page, answer }) => {
      // Page 1 starts the list afresh, so a reload also removes items that are gone; later pages
      // are added to what is there.
      const before = page === 1 ? [] : (state.contentBoxes[id]?.value?.items ?? []);
      // Items can move across a page border between two requests. With 1, 2, 3 in the list and a
      // page of 3, 4, only 4 is added and the earlier 3 stays. Repeats within one answer are not
      // looked for.
      const fresh = answer.items.filter(item => !before.some(({ contentId }) => contentId === item.contentId));
      return withBox(state, id, { value: { ...answer, page, items: [...before, ...fresh] } });
    }),
    on(NewsApiActions.contentBoxFailed, (state, { contentBoxId: id }) =>
      withBox(state, id, failed(state.contentBoxes[id])),
    ),

    on(NewsActions.loadItem, state => ({ ...state, currentItem: { loading: true } })),
    on(NewsApiActions.itemLoaded, (state, { item }) => ({ ...state, currentItem: { value: item } })),
    on(NewsApiActions.itemFailed, state => ({ ...state, currentItem: { failed: true } })),
    on(NewsActions.contentRendered, state => ({ ...state, currentItem: { ...state.currentItem, rendered: true } })),
    on(NewsActions.hideCurrentItem, state => ({ ...state, currentItem: {} })),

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
