import { HttpClient, HttpContext, HttpErrorResponse, HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { apiBaseUrl$ } from '@frame/contracts';
import { ReplaySubject, catchError, filter, map, of, switchMap, take, throwError, type Observable } from 'rxjs';
import { FAILS_WHEN_OUTDATED } from './failure.interceptors';
import { CHANGES_NOTHING } from './not-sent';
import { fillPath, joinUrl, query, type GatewayPath, type PathParams, type QueryValues } from './paths';
import { REQUEST_TIMEOUT_HEADER } from './request-timeout.interceptor';
import { RetriedReads, type RetryOptions } from './retry-strategy';

export interface GatewayAddress {
  /** Values for the path's ":name" segments. The client encodes them. */
  params?: PathParams;
  /** Null and undefined are left out. An array repeats the name for each value. */
  query?: QueryValues;
}

export interface GatewayOptions extends GatewayAddress {
  headers?: Record<string, string>;
  /**
   * Whether to retry after a temporary failure, or options that override `defaultRetryOptions`. On for GET: a read is
   * tried up to four times. Turn it on for another method only if the request changes nothing, such as a search by POST.
   */
  retry?: boolean | RetryOptions;
  /** Allows a read to return nothing ("204 No Content" or null). Without this, it fails then. */
  mayBeEmpty?: boolean;
}

export interface GatewayRequest extends GatewayOptions {
  body?: unknown;
  responseType?: 'json' | 'text' | 'blob' | 'arraybuffer';
}

/**
 * If the caller unsubscribes, the response is ignored. Otherwise the browser would abort the request, and the change
 * might be lost.
 */
export function toItsEnd<T>(write: Observable<T>): Observable<T> {
  const answer = new ReplaySubject<T>(1);
  write.subscribe(answer);
  return answer;
}

/** Fails if the response has no body ("204 No Content" or null). */
export function requiredBody<T>(response: HttpResponse<T>): T {
  if (response.body === null) throw unusable(response, 'The answer is empty.');
  return response.body;
}

/** Fails if the response is anything else than a list. Without a body, the list is empty. */
export function requiredList<Row>(response: HttpResponse<Row[]>): Row[] {
  if (response.body === null) return [];
  if (!Array.isArray(response.body)) throw unusable(response, 'The answer is not a list.');
  return response.body;
}

const unusable = ({ status, url }: HttpResponse<unknown>, reason: string) =>
  new HttpErrorResponse({ status, url: url ?? undefined, error: new Error(reason) });

/**
 * `HttpClient` fails if the body isn't JSON. A write is done all the same if its status says so, and has no body then. A
 * web page, though, doesn't come from the gateway, but from something that stands before it.
 */
export function acceptText(error: unknown): Observable<HttpResponse<never>> {
  const { status = 0, headers, error: cause } = error as Partial<HttpErrorResponse>;
  const isPage = headers?.get('Content-Type')?.includes('text/html');
  const isDone = cause instanceof SyntaxError && status >= 200 && status < 300 && !isPage;
  return isDone ? of(new HttpResponse<never>({ status, headers })) : throwError(() => error);
}

/**
 * Sends all requests to the company's gateway. Paths are relative to its address, and requests wait until that is
 * known. Each call emits one value or fails, also after HTTP 426 and if a read returns nothing: with an
 * `HttpErrorResponse`, or with a `TimeoutError` if the server doesn't answer. Uploads of files have no timeout. Reads are
 * retried, writes aren't. A write that has been sent isn't aborted if the caller unsubscribes.
 */
@Injectable({ providedIn: 'root' })
export class GatewayClient {
  private readonly http = inject(HttpClient);
  private readonly retriedReads = inject(RetriedReads);
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean), take(1));

  get<T>(path: GatewayPath, options?: GatewayOptions): Observable<T> {
    return this.bodyOf<T>('GET', path, options);
  }

  /** Returns a list of records, which is empty if the response is. Fails if the response is anything else. */
  getList<Row>(path: GatewayPath, options?: GatewayOptions): Observable<Row[]> {
    return this.request<Row[]>('GET', path, options).pipe(map(requiredList));
  }

  getBlob(path: GatewayPath, options?: GatewayOptions): Observable<Blob> {
    return this.bodyOf<Blob>('GET', path, { ...options, responseType: 'blob' });
  }

  post<T = void>(path: GatewayPath, body: unknown, options?: GatewayOptions): Observable<T> {
    return this.bodyOf<T>('POST', path, { ...options, body });
  }

  put<T = void>(path: GatewayPath, body: unknown, options?: GatewayOptions): Observable<T> {
    return this.bodyOf<T>('PUT', path, { ...options, body });
  }

  delete<T = void>(path: GatewayPath, options?: GatewayOptions & { body?: unknown }): Observable<T> {
    return this.bodyOf<T>('DELETE', path, options);
  }

  /** Returns the whole response, for callers that need its status or headers. */
  request<T>(method: string, path: GatewayPath, options: GatewayRequest = {}): Observable<HttpResponse<T>> {
    const { body, responseType = 'json', retry = method === 'GET' } = options;
    // Uploading a file over a mobile network can take minutes, and the browser doesn't tell whether data still flows.
    const headers = { ...options.headers, ...(body instanceof FormData && { [REQUEST_TIMEOUT_HEADER]: 'none' }) };
    const context = new HttpContext().set(FAILS_WHEN_OUTDATED, true).set(CHANGES_NOTHING, !!retry);
    return this.url(path, options).pipe(
      switchMap(url => {
        const request = { body, headers, context, responseType, observe: 'response' } as const;
        const answer = this.http.request(method, url, request) as Observable<HttpResponse<T>>;
        if (retry) return answer.pipe(this.retriedReads.retry(retry === true ? {} : retry));
        return method === 'GET' ? answer : toItsEnd(answer.pipe(catchError(acceptText)));
      }),
    );
  }

  /** The full address of a path, for requests without this client. */
  url(path: GatewayPath, address: GatewayAddress = {}): Observable<string> {
    return this.gatewayUrl$.pipe(
      map(gatewayUrl => {
        const search = query(address.query ?? {});
        const url = joinUrl(gatewayUrl, fillPath(path, address.params));
        return url + (url.includes('?') ? search.replace('?', '&') : search);
      }),
    );
  }

  private bodyOf<T>(method: string, path: GatewayPath, options?: GatewayRequest): Observable<T> {
    const needsBody = (method === 'GET' || !!options?.retry) && !options?.mayBeEmpty;
    return this.request<T>(method, path, options).pipe(map(needsBody ? requiredBody : ({ body }) => body as T));
  }
}
