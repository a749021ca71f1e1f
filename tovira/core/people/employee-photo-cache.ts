/*
 * Downloads employee pictures and keeps them as object URLs for as long as the user is signed in.
 * A request first looks at what is known, then joins a running download, and only then starts a
 * new one. New URLs are also reported to the store in batches, which puts them into the employee
 * records. Object URLs hold memory until they are revoked, so entries leave the cache only through
 * `releasePhotos`.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthActions, LoggerService } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  Subject,
  buffer,
  catchError,
  debounceTime,
  defer,
  finalize,
  map,
  of,
  share,
  takeUntil,
  type Observable,
} from 'rxjs';
import type { EmployeePhotoProvider } from '../../ui/person-avatar/employee-photo-provider';
import { employeeDataFeature } from './employee-data.slice';
import { extractIds, isSamePersonById, type EmployeeId } from './employee-id';
import { EmployeePath } from './employees-api';
import { EmployeePhotoRemoved, EmployeePhotosCached, type CachedPhoto } from './people.actions';

/** Debounce time for telling the store about new pictures, in ms. */
const PHOTO_BATCH_DEBOUNCE = 1000;

/**
 * Employee "7|A" with picture "55" gives "7|A:55". A new picture id makes a new key, so a changed
 * picture is downloaded instead of taken from the cache.
 */
const photoKey = (id: EmployeeId, photoId?: string | null) => (photoId ? `${id}:${photoId}` : id);

/** Downloads the employees' pictures, each once per sign-in, and keeps their object URLs. */
@Injectable({ providedIn: 'root' })
export class EmployeePhotoCache implements EmployeePhotoProvider {
  private readonly gateway = inject(GatewayClient);
  private readonly store = inject(Store);
  private readonly logger = inject(LoggerService);
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  private readonly storedEmployees = this.store.selectSignal(employeeDataFeature.selectEmployees);

  private readonly photoUrlCache = new Map<string, string>();
  /** Photo keys of employees who have no picture. */
  private readonly withoutPhoto = new Set<string>();
  /**
   * Running downloads by photo key, so that several avatars of one person share a request.
   */
  private readonly activePhotoRequests = new Map<string, Observable<string | null>>();
  private readonly photoCached$ = new Subject<CachedPhoto>();

  /**
   * Collects new pictures until none has arrived for a second, then sends them in one action, so
   * that a long list doesn't update the store for each picture.
   */
  constructor() {
    this.photoCached$
      .pipe(buffer(this.photoCached$.pipe(debounceTime(PHOTO_BATCH_DEBOUNCE))), takeUntilDestroyed())
      .subscribe(photos => {
        // A picture may have been released while its batch was waiting. Its URL is revoked then
        // and must not get into the store.
        const kept = new Set(this.photoUrlCache.values());
        const cachedPhotos = photos.filter(({ photoUrl }) => kept.has(photoUrl));
        if (cachedPhotos.length) this.store.dispatch(EmployeePhotosCached({ cachedPhotos }));
      });
    this.signedOut$.pipe(takeUntilDestroyed()).subscribe(() => this.releasePhotos(() => true));
  }

  /**
   * The picture's object URL, downloaded once per sign-in. Null if there is none or the download fails.
   * @param photoId null for an employee without a picture; defaults to the one in the store
   */
  getEmployeePhoto(id: EmployeeId, photoId = this.storedEmployees()[id]?.photoId): Observable<string | null> {
    // Deferred so that the cache is checked on subscribing, not on calling: a caller who
    // subscribes later still gets a picture that has arrived in between.
    return defer(() => {
      const known = this.getKnownPhoto(id, photoId);
      // Null is an answer too, namely that there is no picture. Only undefined leads to a
      // download.
      if (known !== undefined) return of(known);
      const key = photoKey(id, photoId);
      const request = this.activePhotoRequests.get(key) ?? this.downloadPhoto(id, photoId);
      this.activePhotoRequests.set(key, request);
      return request;
    });
  }

  /**
   * Null means there is no picture, undefined that it isn't known yet. A `photoId` of null settles
   * it without a request.
   */
  getKnownPhoto(id: EmployeeId, photoId = this.storedEmployees()[id]?.photoId): string | null | undefined {
    const key = photoKey(id, photoId);
    return photoId === null || this.withoutPhoto.has(key) ? null : this.photoUrlCache.get(key);
  }

  /** The picture's object URL, if it has been downloaded. */
  getDownloadedPhoto(id: EmployeeId, photoId?: string | null): string | null {
    // Unlike `getKnownPhoto`, this doesn't look up a missing `photoId` in the store; it then
    // searches under the employee id alone.
    return this.photoUrlCache.get(photoKey(id, photoId)) ?? null;
  }

  removeEmployeePhotoFromCache(id: EmployeeId): void {
    // The records give up the URL before it is revoked below.
    this.store.dispatch(EmployeePhotoRemoved({ id }));
    // Compares only the `eeid`, which comes first in each photo key, so the person's pictures go
    // for all companies and picture ids.
    this.releasePhotos(key => {
      if (!isSamePersonById(key, id)) return false;
      this.logger.debug(`PLEmployeeService: Photo for employee ${id} removed from cache.`);
      return true;
    });
  }

  /**
   * Subscribers share one request, and its entry in `activePhotoRequests` goes when it ends or the
   * last of them leaves. Signing out ends it without a value, before a URL is created that nobody
   * would release.
   */
  private downloadPhoto(id: EmployeeId, photoId?: string | null): Observable<string | null> {
    const { eeid, coid } = extractIds(id);
    const key = photoKey(id, photoId);
    return this.gateway
      .getBlob(EmployeePath.photo, { params: { eeid }, query: { coid: coid || null, photoId }, retry: false })
      .pipe(
        takeUntil(this.signedOut$),
        map((photo: Blob | null) => {
          // An answer that isn't an image counts as no picture, but isn't remembered, so the next
          // call asks again.
          if (!photo?.type.startsWith('image/')) return null;
          const photoUrl = URL.createObjectURL(photo);
          this.photoUrlCache.set(key, photoUrl);
          this.photoCached$.next({ id, photoUrl });
          return photoUrl;
        }),
        catchError(({ status }: HttpErrorResponse) => {
          // Only a 404 says that there is no picture. After other errors, such as a lost
          // connection, a later call tries again.
          if (status === 404) this.withoutPhoto.add(key);
          return of(null);
        }),
        finalize(() => this.activePhotoRequests.delete(key)),
        share(),
      );
  }

  /**
   * Also forgets who has no picture, so that a newly added one can be found. Deleting from a map
   * or set while looping over it is allowed in JavaScript.
   */
  private releasePhotos(isReleased: (key: string) => boolean): void {
    for (const [key, url] of this.photoUrlCache) {
      if (!isReleased(key)) continue;
      URL.revokeObjectURL(url);
      this.photoUrlCache.delete(key);
    }
    for (const key of this.withoutPhoto) if (isReleased(key)) this.withoutPhoto.delete(key);
  }
}
