/*
 * Hands out employee pictures as object URLs, keyed by an id of the form "eeid|coid". A request
 * looks in the cache of finished URLs, then among the running downloads, and then asks the
 * gateway. A finished picture enters the cache, and the end of its download removes the running
 * entry. Signing out empties the cache and ends running downloads.
 */
import { HttpClient } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { AuthActions, EMPLOYEES_PATH, apiBaseUrl$, employeePhotoPath } from '@frame/contracts';
import { joinUrl, pathSegment, query } from '@frame/http';
import { Actions, ofType } from '@ngrx/effects';
import { catchError, defer, filter, finalize, map, of, share, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { EmployeePhotoProvider } from '../../ui/person-avatar/employee-photo-provider';

/** The pictures of employees, each downloaded once while the user is signed in. */
@Injectable({ providedIn: 'root' })
export class EmployeePhotoService extends EmployeePhotoProvider {
  private readonly http = inject(HttpClient);
  /**
   * Without `take(1)` the stream would stay open after the picture arrives, and the entry in
   * `activePhotoRequests` would outlive its download.
   */
  private readonly gatewayUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean), take(1));
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));

  private readonly photoUrlCache = new Map<string, string>();
  private readonly activePhotoRequests = new Map<string, Observable<string | null>>();

  constructor() {
    super();
    this.signedOut$.subscribe(() => {
      // An object URL keeps its blob in memory until revoked, so this has to happen before the map
      // forgets the URLs.
      for (const url of this.photoUrlCache.values()) URL.revokeObjectURL(url);
      this.photoUrlCache.clear();
    });
  }

  getEmployeePhoto(id: string): Observable<string | null> {
    return defer(() => {
      const known = this.photoUrlCache.get(id);
      if (known) return of(known);
      const request = this.activePhotoRequests.get(id) ?? this.download(id);
      this.activePhotoRequests.set(id, request);
      return request;
    });
  }

  private download(id: string): Observable<string | null> {
    const [eeid, coid] = id.split('|');
    return this.gatewayUrl$.pipe(
      switchMap(gateway => {
        const address = joinUrl(gateway, EMPLOYEES_PATH, employeePhotoPath(pathSegment(eeid)));
        return this.http.get(address + query({ coid }), { responseType: 'blob' });
      }),
      takeUntil(this.signedOut$),
      map((photo: Blob | null) => {
        // A null body or a type such as "text/html" gives null and is not cached, so the next
        // request downloads again.
        if (!photo?.type.startsWith('image/')) return null;
        const url = URL.createObjectURL(photo);
        this.photoUrlCache.set(id, url);
        return url;
      }),
      // Who has no picture is shown by the initials, and so is whose picture does not come.
      catchError(() => of(null)),
      finalize(() => this.activePhotoRequests.delete(id)),
      share(),
    );
  }
}
