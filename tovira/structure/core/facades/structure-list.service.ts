/*
 * Serves the structure pages: it loads, checks, deletes and deactivates structures through request
 * slices, and follows the import of positions through the store. The import part keeps state of
 * its own, the stream being watched, which decides when polling is requested and stopped. A second
 * service holds values that the pages share, for as long as the application runs.
 */
import { Injectable, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import {
  BehaviorSubject,
  defer,
  distinctUntilChanged,
  filter,
  finalize,
  map,
  shareReplay,
  type Observable,
} from 'rxjs';
import type { ImportProgress, NotificationStatus, Structure } from '../structure-api';
import { ImportPageActions, importPositionsFeature } from '../store/import-positions.slice';
import { Requests } from '../store/requests';
import * as slices from '../store/requests.slice';

const selectImport = importPositionsFeature['selectImport-positionsState'];

@Injectable({ providedIn: 'root' })
export class BusinessStructureListService {
  private readonly requests = inject(Requests);
  private readonly store = inject(Store);
  /**
   * The stream that owns the polling. Each new progress stream takes it over, and it is undefined
   * once the owner has lost its last subscriber.
   */
  private watchedImport?: Observable<ImportProgress>;

  getBsTreeByStructureId$(structureId: string, isLocalised = false): Observable<Structure> {
    return this.requests.load(slices.structureRecord, { structureId, isLocalised });
  }

  /** Whether the structure is loading. @public */
  getBsTreeListLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.structureRecord);
  }

  getBsTreeListErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.structureRecord);
  }

  refreshBsListStore(): void {
    this.requests.repeat(slices.structureRecord);
  }

  invalidateStructureCache(): void {
    this.requests.reset(slices.structureRecord);
  }

  resetBsStructureData$(): void {
    this.invalidateStructureCache();
  }

  /** For a form, which needs its own answer. */
  checkCreation(): Promise<{ isValid: boolean }> {
    return this.requests.answerTo(slices.creationCheck, {});
  }

  /** Whether the company may create another structure. @public */
  getValidationForStructureCreation$(): Observable<{ isValid: boolean }> {
    return this.requests.ask(slices.creationCheck, {});
  }

  getNotificationStatus$(structureId: string): Observable<NotificationStatus> {
    return this.requests.load(slices.notificationStatus, { structureId });
  }

  getNotificationStatusErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.notificationStatus);
  }

  // The writes of the list page. Each resolves to its own response, or rejects with its error.

  deleteStructure(structureId: string): Promise<object> {
    return this.requests.answerTo(slices.deleteStructure, { structureId });
  }

  deactivateStructure(structureId: string): Promise<object> {
    return this.requests.answerTo(slices.deactivateStructure, { structureId });
  }

  getDeleteStructureErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.deleteStructure);
  }

  getDeactivateStructureErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.deactivateStructure);
  }

  /**
   * Both slices are reset together, so the error streams of deletion and deactivation start afresh
   * at the same time.
   */
  resetStructureChanges(): void {
    this.requests.reset(slices.deleteStructure, slices.deactivateStructure);
  }

  resetUploadProgressState$(structureId: string): void {
    this.store.dispatch(ImportPageActions.resettingPositionsUploadProgressState({ structureId }));
  }

  /** Polls while an import is running and the stream has subscribers. */
  getImportPositionsUploadProgresStatus$(structureId: string): Observable<ImportProgress> {
    const progress$: Observable<ImportProgress> = defer(() => {
      // The call below has already requested polling, so the first subscription skips this. It
      // matters when somebody subscribes again after all have left: the cleanup has cleared the
      // field, and polling must be requested anew.
      if (!this.watchedImport) this.watchImport(structureId, progress$);
      return this.store.select(selectImport);
    }).pipe(
      map(state => state.structureId === structureId && state.progress),
      filter(Boolean),
      distinctUntilChanged(),
      finalize(() => {
        // Runs when the last subscriber leaves, because the sharing comes after it. If a stream
        // for structure A ends after one for B was opened, B owns the polling, and A must not stop
        // it.
        if (this.watchedImport !== progress$) return;
        // Cleared so that a later subscription to this same stream starts polling again.
        this.watchedImport = undefined;
        this.store.dispatch(ImportPageActions.pollForPositionsUploadProgressStop());
      }),
      shareReplay({ bufferSize: 1, refCount: true }),
    );
    // Requests polling at once, without waiting for a subscriber. The stream stays silent while
    // the store holds the progress of another structure or none.
    this.watchImport(structureId, progress$);
    return progress$;
  }

  /** Call this after an upload: the page's progress stream then shows the new import. */
  followUpload(structureId: string): void {
    // Without a watched stream nothing is dispatched; a stream opened later sends its own request.
    if (this.watchedImport)
      this.store.dispatch(ImportPageActions.pollForPositionsUploadProgressRequest({ structureId }));
  }

  getImportPositionsUploadProgressErrors$(): Observable<boolean> {
    // Reduced to a boolean, so one error replacing another doesn't emit again.
    return this.store.select(createSelector(importPositionsFeature.selectError, error => !!error));
  }

  private watchImport(structureId: string, progress$: Observable<ImportProgress>): void {
    // Must come before the next call, which dispatches nothing while the field is unset.
    this.watchedImport = progress$;
    this.followUpload(structureId);
  }
}

/** State that the structure pages share. */
@Injectable({ providedIn: 'root' })
export class BsListApiService {
  /** Whether the settings were opened from the tree. */
  readonly settingButtonClicked$ = new BehaviorSubject(false);
  /**
   * Late subscribers get the latest title at once, so a page may subscribe after another has set
   * it.
   */
  readonly structureTitle$ = new BehaviorSubject('');

  settingButtonClicked(isClicked: boolean): void {
    this.settingButtonClicked$.next(isClicked);
  }

  updateStructureTitle(title: string): void {
    this.structureTitle$.next(title);
  }
}
