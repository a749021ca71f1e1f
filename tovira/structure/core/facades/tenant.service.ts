/*
 * Activates a tenant on two sides, and gives streams of the tenant's status, its structures and
 * the locales. Each side's activation state sits in its own subject, which `activate` and the
 * reset write and the success, error and step streams read. The other calls go through `Requests`,
 * where methods that name the same slice work on the same state. `finishActivation` watches both
 * subjects to decide whether the user may leave the page.
 */
import { Injectable, inject } from '@angular/core';
import { BehaviorSubject, combineLatest, distinctUntilChanged, filter, map, type Observable } from 'rxjs';
import { BsPaTenantApiService } from '../clients/structures-api.service';
import type { ActivationAnswer, ActivationRequest, Structure, SupportedLocale, TenantStatus } from '../structure-api';
import { toRequestError, type RequestError } from '../store/request-slice';
import { Requests } from '../store/requests';
import * as slices from '../store/requests.slice';

/**
 * Empty when idle, then `loading`, then either `request` with `answer`, or `error`. Each step
 * replaces the whole object, so a new run drops the earlier result.
 */
type Activation = BehaviorSubject<{
  request?: WeakRef<ActivationRequest>;
  loading?: boolean;
  answer?: ActivationAnswer;
  error?: RequestError;
}>;

/**
 * Matches by object identity: callers must pass the very instance they activated with, as an equal
 * copy never matches. Late subscribers still get the answer, because the subject replays its
 * state.
 */
const answerOf = (side: Activation, request: ActivationRequest) =>
  side.pipe(
    map(state => state.request?.deref() === request && state.answer),
    filter(Boolean),
  );
/**
 * Starts with the current error or null. A failed run that is retried and fails again gives error,
 * null, error, since the loading state in between has no error.
 */
const errorOf = (side: Activation) =>
  side.pipe(
    map(({ error }) => error ?? null),
    distinctUntilChanged(),
  );

@Injectable({ providedIn: 'root' })
export class BsPaTenantService {
  private readonly requests = inject(Requests);
  private readonly api = inject(BsPaTenantApiService);
  // The request contains a password, so it must not get into the store or its log, and is not kept here either.
  private readonly paSide: Activation = new BehaviorSubject({});
  private readonly bsSide: Activation = new BehaviorSubject({});

  activateTenantPaSide(request: ActivationRequest): void {
    this.activate(this.paSide, request);
  }

  getPaActivationSuccess$(request: ActivationRequest): Observable<ActivationAnswer> {
    return answerOf(this.paSide, request);
  }

  getTenantActivationErrorsPaSide$(): Observable<RequestError | null> {
    return errorOf(this.paSide);
  }

  activateTenantBsSide(request: ActivationRequest): void {
    this.activate(this.bsSide, request);
  }

  getBsActivationSuccess$(request: ActivationRequest): Observable<ActivationAnswer> {
    return answerOf(this.bsSide, request);
  }

  getTenantActivationErrorsBsSide$(): Observable<RequestError | null> {
    return errorOf(this.bsSide);
  }

  getActivationSteps$(): Observable<{ loading?: boolean; error?: RequestError }[]> {
    return combineLatest([this.paSide, this.bsSide]);
  }

  resetActivation(): void {
    this.paSide.next({});
    this.bsSide.next({});
  }

  /** Loads the status again. */
  getTenantStatusData(): Observable<TenantStatus> {
    return this.requests.load(slices.tenantStatus, {});
  }

  /** The status that the hub has loaded. */
  getTenantStatusSuccess$(): Observable<TenantStatus> {
    return this.requests.loadOnce(slices.tenantStatus);
  }

  /** Whether the company's status is loading. @public */
  getTenantStatusLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.tenantStatus);
  }

  getTenantStatusErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.tenantStatus);
  }

  refreshTenantStatus(): void {
    this.requests.send(slices.tenantStatus, {});
  }

  /** Polling stops automatically when no structure is being generated. */
  pollBsTree(isOn: boolean, isPaSide = true): void {
    if (isOn) this.requests.send(slices.polledStructureList, { isPaSide });
    else this.requests.reset(slices.polledStructureList);
  }

  /**
   * One row of the other side holds back the whole list, so a list polled for that side isn't
   * shown here. With `isPaSide` true, rows whose `isBsStructure` is false pass; an empty list
   * passes for both sides.
   */
  getStructureListData$(isPaSide: boolean): Observable<Structure[]> {
    return this.requests
      .data$(slices.polledStructureList)
      .pipe(filter(list => list.every(({ isBsStructure }) => isBsStructure !== isPaSide)));
  }

  getLoadingStructureList$(): Observable<boolean> {
    return this.requests.loading$(slices.polledStructureList);
  }

  /**
   * True while the polled list or the plain list has failed.
   */
  getErrorStructureList$(): Observable<boolean> {
    return combineLatest([this.getPollingErrors$(), this.getStructuresDataError$()]).pipe(
      map(errors => errors.some(Boolean)),
    );
  }

  getPollingErrors$(): Observable<boolean> {
    return this.requests.failed$(slices.polledStructureList);
  }

  getStructuresData$(): Observable<Structure[]> {
    return this.requests.load(slices.structureList, {});
  }

  getStructuresDataLoading$(): Observable<boolean> {
    return this.requests.loading$(slices.structureList);
  }

  getStructuresDataError$(): Observable<boolean> {
    return this.requests.failed$(slices.structureList);
  }

  /**
   * The request is sent by the call itself, not by subscribing to the result.
   */
  getStructureDataPostError$(): Observable<Structure[]> {
    this.fetchStructureData();
    return this.requests.data$(slices.structureList);
  }

  fetchStructureData(): void {
    this.requests.send(slices.structureList, {});
  }

  getLocaleData$(): Observable<SupportedLocale[]> {
    return this.requests.loadOnce(slices.locales);
  }

  getLocaleDataError$(): Observable<boolean> {
    return this.requests.failed$(slices.locales);
  }

  fetchLocaleData(): void {
    this.requests.send(slices.locales, {});
  }

  private activate(side: Activation, request: ActivationRequest): void {
    // Set before the call starts, so that `finishActivation` sees a run in progress.
    side.next({ loading: true });
    this.api.activateTenant(request, side === this.paSide).subscribe({
      // A response without `data` takes the status code from the request, so the answer always has
      // the same shape.
      next: ({ data = { statusCode: request.data.statusCode } }) =>
        side.next({ request: new WeakRef(request), answer: { data } }),
      // Without `loading`, this state counts as ended, and its error keeps the page open.
      error: (error: unknown) => side.next({ error: toRequestError(error) }),
    });
  }
}
