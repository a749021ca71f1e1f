/*
 * Defines the messages by which HR help's pages, effects and reducer work together. A page asks
 * for a load or a write, an effect sends it, and the outcome returns as another action that the
 * reducer or a toast effect picks up. Loads of lists and records share a few general reports,
 * which carry the address of the data so that the reducer can file it without knowing which load
 * was asked for. The type strings must stay unique, since effects and reducer match on them; those
 * marked `API` report what became of a request.
 */
import { withPayload } from '@frame/contracts';
import { createAction, type Action } from '@ngrx/store';
import type { Page } from '@tovira/core/state/paged';
import type {
  Attachment,
  HelpRequest,
  NewComment,
  RequestBody,
  RequestForm,
  RequestStatus,
} from '../knowledge-base-api';
import type { ArticlesQuery, ListAddress, RecordAddress } from './knowledge-base-addresses';

type Embedding = { embed: readonly string[] };
type Paging = { perPage: number };

// Pages
export const LandingPageEntered = createAction('[Knowledge Base] Landing Page Entered');
/**
 * The reducer has no case for the page-entered actions, so they leave this feature's state as it
 * is and matter only to effects.
 */
export const CategoryPageEntered = createAction(
  '[Knowledge Base] Category Page Entered',
  withPayload<{ categoryId: string }>(),
);
export const ArticlePageEntered = createAction(
  '[Knowledge Base] Article Page Entered',
  withPayload<{ articleId: string }>(),
);
export const RequestsPageEntered = createAction('[Knowledge Base] Requests Page Entered');
export const RequestDetailPageEntered = createAction(
  '[Knowledge Base] Request Detail Page Entered',
  withPayload<{ requestId: string; status: string | null }>(),
);

// Single records
export const LoadClientSettings = createAction('[Knowledge Base] Load Client Settings');
/**
 * The reducer spreads this payload straight into the state, so `settings` must keep the same name
 * as the state's field. `SearchTextChanged` depends on its field name in the same way.
 */
export const LoadClientSettingsSuccess = createAction(
  '[Knowledge Base API] Load Client Settings Success',
  withPayload<{ settings: unknown }>(),
);
/**
 * The reducer ignores this, so settings loaded earlier stay in place. The toast for it has a fixed
 * text and doesn't use `error`.
 */
export const LoadClientSettingsFail = createAction(
  '[Knowledge Base API] Load Client Settings Fail',
  withPayload<{ error: unknown }>(),
);
export const LoadCategoryDetail = createAction(
  '[Knowledge Base] Load Category Detail',
  withPayload<{ categoryId: string }>(),
);
export const LoadArticle = createAction('[Knowledge Base] Load Article', withPayload<{ id: string }>());
export const LoadFormDetails = createAction('[Knowledge Base] Load Form Details', withPayload<{ formId: string }>());
export const LoadRequestDetail = createAction(
  '[Knowledge Base] Load Request Detail',
  withPayload<Embedding & { id: string; status?: string | null }>(),
);
export const LoadRequestFormDefinition = createAction(
  '[Knowledge Base] Load Request Form Definition',
  withPayload<{ id: string }>(),
);
/**
 * Empties the current form in the store at once, so the form opened before doesn't show while this
 * one loads. `LoadDraftDetails` takes the same payload but leaves the current form alone.
 */
export const LoadDraftForm = createAction(
  '[Knowledge Base] Load Draft Form',
  withPayload<Embedding & { draftId: string }>(),
);
export const LoadDraftDetails = createAction(
  '[Knowledge Base] Load Draft Details',
  withPayload<Embedding & { draftId: string }>(),
);
/**
 * Carries the whole request, not just its id, and empties the current form as `LoadDraftForm`
 * does.
 */
export const LoadRequestForEditing = createAction(
  '[Knowledge Base] Load Request For Editing',
  withPayload<{ request: HelpRequest }>(),
);
export const LoadDatasetDetail = createAction(
  '[Knowledge Base] Load Dataset Detail',
  withPayload<{ datasetId: string }>(),
);

// Lists
export const LoadCategories = createAction('[Knowledge Base] Load Categories', withPayload<Paging>());
export const LoadMoreCategories = createAction('[Knowledge Base] Load More Categories', withPayload<Paging>());
export const LoadCategoryForms = createAction(
  '[Knowledge Base] Load Category Forms',
  withPayload<{ categoryId: string; isDefault: boolean }>(),
);
export const LoadArticles = createAction('[Knowledge Base] Load Articles', withPayload<Paging & ArticlesQuery>());
export const LoadMoreArticles = createAction('[Knowledge Base] Load More Articles', withPayload<ArticlesQuery>());
export const LoadRequests = createAction(
  '[Knowledge Base] Load Requests',
  withPayload<Paging & Embedding & { status: readonly RequestStatus[] }>(),
);
export const LoadMoreOpenRequests = createAction(
  '[Knowledge Base] Load More Open Requests',
  withPayload<Paging & Embedding>(),
);
export const LoadMoreClosedRequests = createAction(
  '[Knowledge Base] Load More Closed Requests',
  withPayload<Paging & Embedding>(),
);
export const LoadDrafts = createAction('[Knowledge Base] Load Drafts', withPayload<Paging & Embedding>());
export const LoadMoreDrafts = createAction('[Knowledge Base] Load More Drafts', withPayload<Paging & Embedding>());
export const LoadRequestComments = createAction(
  '[Knowledge Base] Load Request Comments',
  withPayload<Paging & { requestId: string }>(),
);
export const LoadMoreRequestComments = createAction(
  '[Knowledge Base] Load More Request Comments',
  withPayload<Paging & { requestId: string }>(),
);
/**
 * The store has one place for dataset values, whatever the dataset or dimension. Opening another
 * select therefore replaces the rows of the previous one, and the first load must come before any
 * further page.
 */
type DatasetQuery = Paging & { datasetId: string; dimensionId: string | null };
/** The user has opened a select: its list starts empty. */
export const LoadDatasetValues = createAction('[Knowledge Base] Load Dataset Values', withPayload<DatasetQuery>());
export const LoadMoreDatasetValues = createAction(
  '[Knowledge Base] Load More Dataset Values',
  withPayload<DatasetQuery>(),
);

// What the loads report
export const PageRequested = createAction(
  '[Knowledge Base API] Page Requested',
  withPayload<ListAddress & { isFirst: boolean }>(),
);
/**
 * `next` is null when the answer has no cursor header. That marks the end of the list, as
 * `nextPage` sends nothing without a cursor.
 */
export const PageLoaded = createAction(
  '[Knowledge Base API] Page Loaded',
  withPayload<ListAddress & Page<unknown, string>>(),
);
/**
 * Reports first and further pages alike; the payload doesn't say which of them failed.
 */
export const PageFailed = createAction(
  '[Knowledge Base API] Page Failed',
  withPayload<ListAddress & { error: unknown }>(),
);
/**
 * Only the flags change in the store: a value loaded earlier stays visible during the reload.
 */
export const RecordRequested = createAction('[Knowledge Base API] Record Requested', withPayload<RecordAddress>());
export const RecordLoaded = createAction(
  '[Knowledge Base API] Record Loaded',
  withPayload<RecordAddress & { value: unknown }>(),
);
/**
 * The error travels with the action, but the store keeps only the fact that the load failed.
 */
export const RecordFailed = createAction(
  '[Knowledge Base API] Record Failed',
  withPayload<RecordAddress & { error: unknown }>(),
);

// Search
export const SearchTextChanged = createAction(
  '[Knowledge Base] Search Text Changed',
  withPayload<{ searchText: string }>(),
);
/**
 * The reducer doesn't react to this one. The old results are already gone by then, because
 * `SearchTextChanged` empties them as soon as the text changes.
 */
export const Search = createAction(
  '[Knowledge Base] Search',
  withPayload<{ languageCode: string; searchText: string }>(),
);
/**
 * An empty query is dropped by the reducer, and a repeated one moves to the front.
 */
export const AddRecentSearch = createAction('[Knowledge Base] Add Recent Search', withPayload<{ query: string }>());

// Files
/** A form opens: forgets the files of the last one. */
export const ResetUploadedFiles = createAction('[Knowledge Base] Reset Uploaded Files');
/**
 * Raises the count of running uploads by one, so each must end in exactly one success or failure
 * unless a reset comes first.
 */
export const UploadFile = createAction('[Knowledge Base] Upload File', withPayload<{ file: File }>());
export const UploadFileSuccess = createAction('[Knowledge Base API] Upload File Success', withPayload<Attachment>());
export const UploadFileFail = createAction('[Knowledge Base API] Upload File Fail', withPayload<{ error: unknown }>());
/**
 * Takes the file out of the store's list only; it isn't one of the queued writes.
 */
export const RemoveUploadedFile = createAction('[Knowledge Base] Remove Uploaded File', withPayload<{ id: string }>());

// Writes
export const SubmitRequest = createAction('[Knowledge Base] Submit Request', withPayload<{ request: RequestBody }>());
export const PatchRequest = createAction(
  '[Knowledge Base] Patch Request',
  withPayload<{ request: RequestBody; id: string }>(),
);
export const CreateDraft = createAction('[Knowledge Base] Create Draft', withPayload<{ request: RequestBody }>());
export const UpdateDraft = createAction(
  '[Knowledge Base] Update Draft',
  withPayload<{ draftId: string; draft: RequestBody; shown: RequestForm }>(),
);
export const DeleteDraft = createAction('[Knowledge Base] Delete Draft', withPayload<{ draftId: string }>());
export const DeleteDraftAttachment = createAction(
  '[Knowledge Base] Delete Draft Attachment',
  withPayload<{ file: Attachment; draftId: string }>(),
);
export const AddMessage = createAction(
  '[Knowledge Base] Add Message',
  withPayload<{ requestId: string; message: NewComment }>(),
);
export const ReopenRequest = createAction('[Knowledge Base] Reopen Request', withPayload<{ id: string }>());
/**
 * Holds the complete original action, so a listener can tell by `write.type` what succeeded and
 * read its payload.
 */
export const WriteSucceeded = createAction('[Knowledge Base API] Write Succeeded', withPayload<{ write: Action }>());
/**
 * `requestId` is set for patching, replying and reopening. For submissions and draft writes it is
 * undefined.
 */
export const WriteFailed = createAction(
  '[Knowledge Base API] Write Failed',
  withPayload<{ write: Action; requestId?: string; error: unknown }>(),
);
