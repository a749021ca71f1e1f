import { HttpClient, HttpContext } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { apiBaseUrl$ } from '@frame/contracts';
import { FAILS_WHEN_OUTDATED, requiredBody, toItsEnd } from '@frame/http';
import { filter, map, switchMap, take, type Observable } from 'rxjs';

const context = () => new HttpContext().set(FAILS_WHEN_OUTDATED, true);

/**
 * Follows complete addresses. An item's link comes from the page's address, where anybody can put one, and an item from
 * another host could name any gateway path as its action: only links to the gateway's origin are followed.
 */
@Injectable({ providedIn: 'root' })
export class GatewayLinksService {
  private readonly http = inject(HttpClient);
  private readonly apiBaseUrl$ = inject(apiBaseUrl$);

  get<T>(href: string): Observable<T> {
    return this.checked(href).pipe(
      switchMap(() => this.http.get<T>(href, { context: context(), observe: 'response' })),
      map(requiredBody),
    );
  }

  getBlob(href: string): Observable<Blob> {
    return this.checked(href).pipe(switchMap(() => this.http.get(href, { context: context(), responseType: 'blob' })));
  }

  /** Once sent, the request runs to its end, even if the caller unsubscribes. */
  post<T>(href: string, body: object | null): Observable<T> {
    const headers = { 'Content-Type': 'application/json' };
    return this.checked(href).pipe(
      switchMap(() => toItsEnd(this.http.post<T>(href, body, { headers, context: context() }))),
    );
  }

  private checked(href: string): Observable<void> {
    return this.apiBaseUrl$.pipe(
      filter(Boolean),
      take(1),
      map(gateway => {
        if (new URL(href).origin !== new URL(gateway).origin) throw new Error('The link does not lead to the gateway.');
      }),
    );
  }
}
