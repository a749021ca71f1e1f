/*
 * Builds HR help's HTTP calls on one base class: `respond` waits for the token, sends through the
 * gateway and removes nulls from the body, and `ask` narrows the result to that body. Methods
 * whose callers need the whole response, such as the paged lists, use `respond`. Writes that could
 * be repeated after a lost response are paired with a read that shows whether the first try got
 * through. The helpers at the top and `answersIn` bring records into one shape, so that stored and
 * sent data can be compared.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { accessToken$ } from '@frame/contracts';
import { GatewayClient, memberOf, withoutNulls, type GatewayPath, type GatewayRequest } from '@frame/http';
import { TranslationService } from '@frame/language';
import { haveSameContents } from '@tovira/core/http/contents-of';
import { isSame } from '@tovira/core/http/is-same';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { catchError, filter, map, of, switchMap, take, throwError, type Observable } from 'rxjs';
import { saveInitialFormData } from './form/request-form-helper';
import {
  EMBED,
  FieldType,
  HRSD_AUTHORIZATION,
  HrsdPath,
  OPEN_GROUP,
  RequestStatus,
  type Article,
  type ArticleFilters,
  type Category,
  type DatasetLevel,
  type DatasetValue,
  type DocumentType,
  type Draft,
  type FieldAnswer,
  type FormField,
  type HelpRequest,
  type NewComment,
  type RequestBody,
  type RequestComment,
  type RequestForm,
  type SearchResult,
  type UploadResult,
} from './knowledge-base-api';

type Cursor = string | null | undefined;
type Options = { headers: Record<string, string> };

/** How many records a retry looks through for the one that the first try may have created. */
const RECENT = 100;

/**
 * A status that `memberOf` finds no member for is passed on as it came, so an unknown one doesn't
 * get lost.
 */
const requestOf = (request: HelpRequest): HelpRequest => ({
  ...request,
  status: memberOf(RequestStatus, request.status) ?? request.status,
});

/**
 * Empty entries would count as answers, so ['', 'a', null] becomes ['a']. A field without `values`
 * stays without them.
 */
const fieldOf = (field: FormField): FormField => ({
  ...field,
  type_id: memberOf(FieldType, field.type_id) ?? field.type_id,
  values: field.values?.filter(value => value !== null && value !== ''),
});

/**
 * Gives null for a missing form and for one without a definition, so whoever gets a form may read
 * `form_definition` unchecked. Its `fields` can still be undefined.
 */
const formOf = (form: RequestForm | null): RequestForm | null =>
  form?.form_definition
    ? {
        ...form,
        form_definition: { ...form.form_definition, fields: form.form_definition.fields?.map(fieldOf) },
      }
    : null;

/** HR help takes the access token a second time, without "Bearer", in a header of its own. */
export abstract class HrsdBaseApiService {
  private readonly gateway = inject(GatewayClient);
  // Renews the token if it has expired.
  private readonly token$ = inject(accessToken$).pipe(
    map(token => token?.value),
    filter(Boolean),
    take(1),
  );

  /**
   * Waits until there is a non-empty token and then emits once; without `take(1)`, a later token
   * would send the same request again. There is no content type here, for calls that don't send
   * JSON.
   */
  mobileGatewayAndPreviewHeaders(): Observable<Options> {
    return this.token$.pipe(map(token => ({ headers: { [HRSD_AUTHORIZATION]: token } })));
  }

  mobileGatewayAndHeaders(): Observable<Options> {
    return this.mobileGatewayAndPreviewHeaders().pipe(
      map(({ headers }) => ({ headers: { 'Content-Type': 'application/json', ...headers } })),
    );
  }

  protected respond<T>(
    method: string,
    path: GatewayPath,
    request: GatewayRequest,
    options$ = this.mobileGatewayAndHeaders(),
  ) {
    // The token is read on subscription, not when the method is called, so subscribing again takes
    // the token of that moment. The call's own headers are spread last and win over the shared
    // ones.
    return options$.pipe(
      switchMap(({ headers }) =>
        this.gateway.request<T>(method, path, { ...request, headers: { ...headers, ...request.headers } }),
      ),
      map(answer => answer.clone({ body: withoutNulls(answer.body) })),
    );
  }

  protected ask<T = unknown>(
    method: string,
    path: GatewayPath,
    request: GatewayRequest = {},
    options$?: Observable<Options>,
  ) {
    // The cast checks nothing: `T` is what the caller expects, and by its type the body can also
    // be null.
    return this.respond<T>(method, path, request, options$).pipe(map(({ body }) => body as T));
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdClientService extends HrsdBaseApiService {
  getClientSettings() {
    return this.ask('GET', HrsdPath.clientSettings);
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdFileUploadService extends HrsdBaseApiService {
  fileUpload(file: File) {
    const body = new FormData();
    body.append('file', file);
    // A multipart body needs a content type with its own boundary, which a fixed
    // 'application/json' would contradict. Hence the headers without a content type, passed as the
    // last argument.
    const request: GatewayRequest = { body, headers: { 'Auto-Content-Type': 'true' } };
    return this.ask<UploadResult>('POST', HrsdPath.upload, request, this.mobileGatewayAndPreviewHeaders());
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdDatasetService extends HrsdBaseApiService {
  getDatasetDetail(id: string) {
    return this.ask<DatasetLevel[]>('GET', HrsdPath.dataset, { params: { id } });
  }

  getDatasetValues(perPage: number | null, id: string, dimensionId?: string | null, cursor?: Cursor) {
    const query = { perPage, cursor, dimensionId };
    return this.respond<DatasetValue[]>('GET', HrsdPath.datasetValues, { params: { id }, query });
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdCategoriesService extends HrsdBaseApiService {
  getCategories(perPage?: number, cursor?: Cursor) {
    return this.respond<Category[]>('GET', HrsdPath.categories, { query: { perPage, cursor } });
  }

  getCategoryDetail(id: string) {
    return this.ask<Category>('GET', HrsdPath.category, { params: { id } });
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdArticlesService extends HrsdBaseApiService {
  getArticles(perPage: number, filters: ArticleFilters, cursor?: Cursor) {
    // `cursor` comes after the filters, so that a filter of the same name can't displace the
    // position in the list.
    return this.respond<Article[]>('GET', HrsdPath.articles, { query: { perPage, ...filters, cursor } });
  }

  getArticle(id: string) {
    return this.ask<Article>('GET', HrsdPath.article, { params: { id } });
  }

  search(languageCode: string, searchText: string) {
    return this.respond<SearchResult[]>('GET', HrsdPath.search, { query: { languageCode, searchText } });
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdFormsService extends HrsdBaseApiService {
  getForms(categorySlug: string, isDefault: boolean) {
    return this.respond<RequestForm[]>('GET', HrsdPath.forms, { query: { categorySlug, isDefault } });
  }

  /**
   * Unlike the entries of `getForms`, this form has passed through `formOf`, so its field types
   * are matched to the enum and empty values are gone. Emits null if it has no definition.
   */
  getFormDetails(id: string) {
    return this.ask<RequestForm>('GET', HrsdPath.form, { params: { id } }).pipe(map(formOf));
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdRequestsService extends HrsdBaseApiService {
  /**
   * Kept by a root service, so the same two instances also serve a second try from a form that has
   * been opened anew.
   */
  private readonly requestTries = new SecondTries<HelpRequest[]>();
  private readonly messageTries = new SecondTries<RequestComment[]>();

  getRequests(perPage: number, cursor: Cursor, status: readonly RequestStatus[], embed: readonly string[]) {
    // Responses are immutable, so the mapped list goes into a clone. A response without a body
    // stays without one.
    return this.respond<HelpRequest[]>('GET', HrsdPath.requests, { query: { perPage, cursor, status, embed } }).pipe(
      map(answer => answer.clone({ body: answer.body && answer.body.map(requestOf) })),
    );
  }

  getRequest(id: string, embed: readonly string[] = EMBED) {
    return this.ask<HelpRequest>('GET', HrsdPath.request, { params: { id }, query: { embed } }).pipe(map(requestOf));
  }

  /** The request's form, with its answers in the fields. Null if HR has removed it, or opened the request without one. */
  getRequestForm(id: string) {
    // Only a 404 turns into null. Other failures, such as a 500, are thrown on, so that they
    // aren't mistaken for a request without a form.
    return this.ask<RequestForm>('GET', HrsdPath.requestForm, { params: { id } }).pipe(
      map(formOf),
      catchError((error: HttpErrorResponse) => (error.status === 404 ? of(null) : throwError(() => error))),
    );
  }

  getRequestComments(perPage: number, id: string, cursor?: Cursor) {
    return this.respond<RequestComment[]>('GET', HrsdPath.comments, { params: { id }, query: { perPage, cursor } });
  }

  getRequestAttachmentPageCount(id: string, attachmentId: string, docType: DocumentType, commentId?: string) {
    const request = { params: { id, attachmentId }, query: { docType, commentId } };
    return this.ask<{ page_count: number }>('GET', HrsdPath.pageCount, request);
  }

  /** @param page from 1 */
  getRequestAttachmentPreview(
    id: string,
    attachmentId: string,
    page: number,
    docType: DocumentType,
    commentId?: string,
  ) {
    // `as const` keeps the literal type 'blob', which would widen to `string` in this variable.
    const request = {
      params: { id, attachmentId, page },
      query: { docType, commentId },
      responseType: 'blob' as const,
    };
    return this.ask<Blob>('GET', HrsdPath.preview, request, this.mobileGatewayAndPreviewHeaders());
  }

  /**
   * With a `draft_id`, the request replaces that draft. The list doesn't tell what a request is about, so any new one
   * counts as made by the first try.
   */
  submitRequest(body: RequestBody) {
    // Looks at no more than 100 requests with a status from `OPEN_GROUP`, read without embedded
    // data. `latest => latest` leaves that list unfiltered, and a missing body counts as an empty
    // list.
    return this.requestTries.make(
      body,
      this.ask('POST', HrsdPath.requests, { body }),
      latest => latest,
      this.getRequests(RECENT, null, OPEN_GROUP, []).pipe(map(answer => answer.body ?? [])),
    );
  }

  /**
   * After a lost response, looks for the changed answers. New files alone can't be found, because the server gives them
   * other ids.
   */
  patchRequest(id: string, body: RequestBody) {
    // Only describes the check; nothing is read before something subscribes to it.
    const isDone$ = this.getRequestForm(id).pipe(
      map(form => {
        // A request without a form has no stored answers, so the change then counts as not done.
        const stored = form ? answersIn(form).form_data : [];
        const hasAnswer = ({ field_id, values }: FieldAnswer) =>
          stored.some(answer => answer.field_id === field_id && haveSameContents(answer.values, values));
        // `every` is true for an empty list, so without the length check a change of files alone
        // would count as done. If a=['x'] and b=['y'] were sent but b is stored as ['z'], the
        // result is false.
        return body.form_data.length > 0 && body.form_data.every(hasAnswer);
      }),
    );
    return unlessDone(this.ask('PATCH', HrsdPath.request, { params: { id }, body }), isDone$);
  }

  addMessage(id: string, body: NewComment) {
    // The request's id is part of the key, because the same words sent to two requests are two
    // different messages.
    return this.messageTries.make(
      { id, ...body },
      this.ask('POST', HrsdPath.comments, { params: { id }, body }),
      latest => latest.filter(({ content }) => isSame(body.content, content)),
      this.getRequestComments(RECENT, id).pipe(map(answer => answer.body ?? [])),
    );
  }

  reopenRequest(id: string) {
    // Counts as done once the request's status is in `OPEN_GROUP`. The read asks for no embedded
    // data, since only the status matters.
    return unlessDone(
      this.ask('POST', HrsdPath.reopen, { params: { id }, body: {} }),
      this.getRequest(id, []).pipe(map(({ status }) => OPEN_GROUP.some(open => open === status))),
    );
  }
}

/**
 * Brings a stored form into the shape in which answers are sent; a field without values gives an
 * empty list. It may stand below the class that uses it, because the methods read it only when
 * they run.
 */
const answersIn = ({ form_definition }: RequestForm): Pick<RequestBody, 'form_data'> => ({
  form_data: saveInitialFormData(form_definition.fields).map(({ slug, values = [] }) => ({ field_id: slug, values })),
});

/** Whether a record no longer exists: reading it fails with HTTP 404. */
const isGone = (read$: Observable<unknown>): Observable<boolean> =>
  read$.pipe(
    map(() => false),
    catchError(({ status }: HttpErrorResponse) => of(status === 404)),
  );

@Injectable({ providedIn: 'root' })
export class HrsdRequestDraftService extends HrsdBaseApiService {
  private readonly tries = new SecondTries<Draft[]>();
  /**
   * The initialiser may call `getDrafts` because the base class has set up its fields by then. No
   * request goes out until this is subscribed to, and each subscription reads the list afresh.
   */
  private readonly latest$ = this.getDrafts(RECENT, null, []).pipe(map(({ body }) => body ?? []));

  getDrafts(perPage: number, cursor: Cursor, embed: readonly string[]) {
    return this.respond<Draft[]>('GET', HrsdPath.drafts, { query: { perPage, cursor, embed } });
  }

  getDraft(id: string, embed: readonly string[]) {
    return this.ask<Draft>('GET', HrsdPath.draft, { params: { id }, query: { embed } });
  }

  getDraftForm(id: string, embed: readonly string[]) {
    return this.ask<RequestForm>('GET', HrsdPath.draftForm, { params: { id }, query: { embed } }).pipe(map(formOf));
  }

  /** As for a request, any new draft counts as made by the first try. */
  createDraft(body: RequestBody) {
    return this.tries.make(body, this.ask('POST', HrsdPath.drafts, { body }), drafts => drafts, this.latest$);
  }

  /** Keeps the answers that another device has saved since the form opened with `shown`. */
  updateDraft(id: string, body: RequestBody, shown?: RequestForm) {
    // The callback's `form_data` is spread over that of `body`, so the answers passed to it are
    // the ones sent, along with the rest of `body`. Answers are told apart by their `field_id`.
    return changeRecord(
      this.getDraftForm(id, []),
      shown,
      { form_data: body.form_data },
      ({ form_data }) => this.ask('PUT', HrsdPath.draft, { params: { id }, body: { ...body, form_data } }),
      answersIn,
      [],
      { form_data: 'field_id' },
    );
  }

  deleteDraft(id: string) {
    // Only a 404 on reading the draft proves the deletion. A draft that can be read, or a read
    // that fails in another way, counts as not deleted.
    return unlessDone(this.ask('DELETE', HrsdPath.draft, { params: { id } }), isGone(this.getDraft(id, [])));
  }

  deleteDraftAttachment(id: string, attachmentId: string) {
    // An empty list counts as deleted, since `every` holds for it; a missing list becomes false.
    return unlessDone(
      this.ask('DELETE', HrsdPath.draftAttachment, { params: { id, attachmentId } }),
      this.getDraft(id, []).pipe(map(({ attachments }) => !!attachments?.every(file => file.id !== attachmentId))),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class HrsdSharedService {
  private readonly translation = inject(TranslationService);

  /** One line for a toast: what failed, the status, and the server's reason, or that there is no connection. */
  getFailureAsString(
    { error }: { error: unknown },
    messageKey: string,
    fallbackKey = 'hrsd.error.reasonUnknown',
  ): string {
    const { status: code, statusText, error: body } = (error ?? {}) as Partial<HttpErrorResponse>;
    const what = this.translation.instant(messageKey);
    // `HttpClient` reports status 0 when no response came, so there is no reason to look for. A
    // final full stop is cut because a colon follows: 'Not saved.' becomes 'Not saved: ' and the
    // connection text.
    if (code === 0)
      return `${what.replace(/\.$/, '')}: ${this.translation.instant('mobile.common.communicationHiccup')}`;
    // From the most to the least specific: the refusal a form would show, the title in the
    // response body, then the translated fallback.
    const reason =
      this.refusalText(error) ??
      reasonIn((body as { title?: string } | null)?.title) ??
      this.translation.instant(fallbackKey);
    // HTTP/2 has no status texts, and `HttpClient` puts this one in their place.
    const status = statusText && statusText !== 'Unknown Error' ? `[${statusText}] ` : '';
    // Example: 'Not saved', status text 'Forbidden' and reason 'Closed' give 'Not saved:
    // [Forbidden] Closed'.
    return `${what}: ${status}${reason}`;
  }

  /** What a form shows when the server refuses it; null if the server gives no reason that the user could act on. */
  refusalText(error: unknown): string | null {
    return reasonIn(refusalOf(error)) ?? null;
  }
}

/**
 * The title can itself be JSON: '{"message":"Closed"}' gives 'Closed', and '{}' gives undefined,
 * so that the caller can try its next source. An empty title fails to parse and ends as undefined
 * too.
 */
function reasonIn(title: string | undefined): string | undefined {
  try {
    const { message, error_description, error } = JSON.parse(title ?? '{}') as Record<string, string | undefined>;
    return message ?? error_description ?? error;
  } catch {
    // The gateway's own refusals have a plain title.
    return title || undefined;
  }
}
