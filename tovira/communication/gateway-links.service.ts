import { HttpClient, HttpContext, type HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { apiBaseUrl$ } from '@frame/contracts';
import { FAILS_WHEN_OUTDATED, acceptText, addressAtGateway, requiredBody, toItsEnd } from '@frame/http';
import { catchError, filter, map, switchMap, take, type Observable } from 'rxjs';

const context = () => new HttpContext().set(FAILS_WHEN_OUTDATED, true);

/**
 * Follows the links in records, always at the company's own gateway. An item's link comes from the page's address, where
 * anybody can put one, and an item from another host could name any gateway path as its action.
 */
@Injectable({ providedIn: 'root' })
export class GatewayLinksService {
  private readonly http = inject(HttpClient);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  get<T>(href: string): Observable<T> {
    return this.atGateway(href).pipe(
      switchMap(url => this.http.get<T>(url, { context: context(), observe: 'response' })),
      map(answer => {
        // The link may lead to an uploaded file that contains a made-up record.
        const type = answer.headers.get('Content-Type');
        if (type && !type.includes('json')) throw new Error('The link does not lead to a record.');
        return requiredBody(answer);
      }),
    );
  }

  getBlob(href: string): Observable<Blob> {
    return this.atGateway(href).pipe(
      switchMap(url => this.http.get(url, { context: context(), responseType: 'blob' })),
    );
  }

  /** Once sent, the request runs to its end, even if the caller unsubscribes. */
  post<T>(href: string, body: object | null): Observable<T> {
    const headers = { 'Content-Type': 'application/json' };
    return this.atGateway(href).pipe(
      switchMap(url => {
        const answer = this.http.post<T>(url, body, { headers, context: context(), observe: 'response' });
        return toItsEnd<HttpResponse<T>>(answer.pipe(catchError(acceptText)));
      }),
      map(answer => answer.body as T),
    );
  }

  private atGateway(link: string): Observable<string> {
    return this.apiBaseUrl$.pipe(
      filter(Boolean),
      take(1),
      map(gateway => addressAtGateway(link, gateway)),
    );
  }
}
