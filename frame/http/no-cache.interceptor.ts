import type { HttpEvent, HttpHandler, HttpInterceptor, HttpRequest } from '@angular/common/http';
import { Injectable, InjectionToken, inject } from '@angular/core';
import type { Observable } from 'rxjs';

/** Parts of addresses whose responses must not come from the browser's cache. An app can provide them; none needs to yet. */
export const NoCachePaths = new InjectionToken<string[]>('NoCachePaths', { providedIn: 'root', factory: () => [] });

/** Makes the browser load the addresses in `NoCachePaths` from the server each time. */
@Injectable()
export class NoCacheInterceptor implements HttpInterceptor {
  private readonly noCachePaths = inject(NoCachePaths);

  intercept(request: HttpRequest<unknown>, next: HttpHandler): Observable<HttpEvent<unknown>> {
    const isMarked = request.method === 'GET' && this.noCachePaths.some(path => request.url.includes(path));
    return next.handle(
      isMarked ? request.clone({ setHeaders: { 'Cache-Control': 'no-cache', Pragma: 'no-cache' } }) : request,
    );
  }
}
