import { HttpClient, HttpContext, type HttpResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { apiBaseUrl$ } from '@frame/contracts';
import { FAILS_WHEN_OUTDATED, acceptText, joinUrl, requiredBody, toItsEnd } from '@frame/http';
import { catchError, filter, map, switchMap, take, type Observable } from 'rxjs';

const context = () => new HttpContext().set(FAILS_WHEN_OUTDATED, true);

/** An address that has only a path is at the gateway, whose own address may have a path, too. */
function complete(href: string, gateway: string): URL {
  const { pathname } = new URL(gateway);
  const isPath = href.startsWith('/') && !href.startsWith('//') && (pathname === '/' || !href.startsWith(pathname));
  return new URL(isPath ? joinUrl(gateway, href) : href, gateway);
}

/**
 * Follows the links in records. An item's link comes from the page's address, where anybody can put one, and an item from
 * another host could name any gateway path as its action: only links to the gateway's origin are followed.
 */
@Injectable({ providedIn: 'root' })
export class GatewayLinksService {
  private readonly http = inject(HttpClient);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  get<T>(href: string): Observable<T> {
    return this.checked(href).pipe(
      switchMap(url => this.http.get<T>(url, { context: context(), observe: 'response' })),
      map(requiredBody),
    );
  }

  getBlob(href: string): Observable<Blob> {
    return this.checked(href).pipe(switchMap(url => this.http.get(url, { context: context(), responseType: 'blob' })));
  }

  /** Once sent, the request runs to its end, even if the caller unsubscribes. */
  post<T>(href: string, body: object | null): Observable<T> {
    const headers = { 'Content-Type': 'application/json' };
    return this.checked(href).pipe(
      switchMap(url => {
        const answer = this.http.post<T>(url, body, { headers, context: context(), observe: 'response' });
        return toItsEnd<HttpResponse<T>>(answer.pipe(catchError(acceptText)));
      }),
      map(answer => answer.body as T),
    );
  }

  private checked(href: string): Observable<string> {
    return this.apiBaseUrl$.pipe(
      filter(Boolean),
      take(1),
      map(gateway => {
        const url = complete(href, gateway);
        if (url.origin !== new URL(gateway).origin) throw new Error('The link does not lead to the gateway.');
        return url.href;
      }),
    );
  }
}
