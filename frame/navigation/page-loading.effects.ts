import { Location } from '@angular/common';
import { Injectable, inject } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { NavigationCancel, NavigationEnd, NavigationError, NavigationStart, Router } from '@angular/router';
import { isFormInUse } from '@bindings/open-overlays';
import { pageWindow } from '@frame/contracts/injection-tokens';
import { ShowToastLocalized, ToastType } from '@frame/contracts/toast.actions';
import { Writes } from '@frame/http/writes';
import { AppLoadingService } from '@frame/ui/app-loading.service';
import { loadOverlays } from '@frame/ui/overlays';
import { importTimeoutDialog } from '@frame/ui/timeout-dialog';
import { createEffect } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import {
  EMPTY,
  Subject,
  concat,
  debounceTime,
  delay,
  exhaustMap,
  filter,
  first,
  from,
  fromEvent,
  ignoreElements,
  map,
  merge,
  of,
  switchMap,
  take,
  takeUntil,
  tap,
  timer,
  type Observable,
} from 'rxjs';

/** Error messages of Chromium, Firefox and Safari for a failed `import()`. */
const LOAD_FAILURE = /dynamically imported module|Importing a module script failed/;
/** How long a page may load before the overlay says that it does, in milliseconds. */
const OVERLAY_DELAY = 500;
/** Toasts come after the response, so the app loads its new version only when nothing has been sent for this time, in ms. */
const QUIET_TIME = 300;
/** How long to wait for the server when a file couldn't be loaded, in milliseconds. */
const SERVER_TIMEOUT = 10_000;

/** The first page is tried again after this time, then after twice as long, and so on. In milliseconds. */
const RETRY_STEP = 1000;
/** How long after the first page the overlays' code is loaded, if the user hasn't done anything yet. In milliseconds. */
const OVERLAYS_DELAY = 3000;

/** Why a file couldn't be loaded. */
const TEXTS = {
  noNetwork: 'mobile.common.communicationHiccup',
  /** The server has a newer version of the app, whose files have other names. */
  isOutdated: 'mobile.common.restartAfterUpdate',
  other: 'mobile.core.error',
};
type Cause = keyof typeof TEXTS;

/** What the user sees while the files of a page are loading, and what happens if they can't be loaded. */
@Injectable()
export class PageLoadingEffects {
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly page = inject(pageWindow);
  private readonly appLoading = inject(AppLoadingService);
  private readonly areWritesRunning$ = toObservable(inject(Writes).areRunning);
  private failedStarts = 0;
  /** The router's promise rejects with the same error. */
  private lastError: unknown;

  private readonly starts$ = this.router.events.pipe(filter(event => event instanceof NavigationStart));
  private readonly opened$ = this.router.events.pipe(filter(event => event instanceof NavigationEnd));
  /** The router counts a page that a guard has refused, too. */
  private readonly hasOpenedPage = toSignal(this.opened$.pipe(map(() => true)), { initialValue: false });
  private readonly failureShown$ = new Subject<void>();

  /** The app's first page has a spinner of its own. */
  readonly showSlowNavigation$ = createEffect(
    () =>
      this.starts$.pipe(
        filter(() => this.hasOpenedPage()),
        switchMap(({ id }) => {
          const end$ = merge(
            this.router.events.pipe(
              filter(event => event instanceof NavigationEnd || event instanceof NavigationCancel),
              filter(event => event.id === id),
            ),
            this.failureShown$,
          );
          return timer(OVERLAY_DELAY).pipe(
            takeUntil(end$),
            switchMap(() => this.appLoading.watchObservable(end$, 'PageLoadingEffects.showSlowNavigation$')),
          );
        }),
      ),
    { dispatch: false },
  );

  readonly pageFailed$ = createEffect(() =>
    this.router.events.pipe(
      filter(event => event instanceof NavigationError),
      switchMap(({ url, error }) => {
        this.lastError = error;
        const isFirst = !this.hasOpenedPage();
        // The router has already put back the address of the open page.
        const isReplaced = isFirst || this.router.currentNavigation()?.trigger === 'popstate';
        return from(this.causeOf(error)).pipe(
          switchMap(cause =>
            cause === 'isOutdated' && !isFormInUse()
              ? this.loadNewVersion(url, isReplaced)
              : this.stay(url, cause, isFirst),
          ),
          // Before the first page, a guard may end a navigation without opening anything.
          takeUntil(isFirst ? this.opened$ : this.starts$),
        );
      }),
    ),
  );

  /** Loads the code of toasts and spinners in advance: it may be too late when the network is slow or gone. */
  readonly loadOverlays$ = createEffect(
    () =>
      merge(
        ...['pointerdown', 'keydown'].map(name => fromEvent(this.page, name, { capture: true, passive: true })),
        this.opened$.pipe(delay(OVERLAYS_DELAY)),
      ).pipe(
        take(1),
        tap(() => void Promise.allSettled([loadOverlays(), importTimeoutDialog()])),
      ),
    { dispatch: false },
  );

  readonly dialogFailed$ = createEffect(() =>
    fromEvent<PromiseRejectionEvent>(this.page, 'unhandledrejection').pipe(
      map(({ reason }): unknown => reason),
      filter(reason => reason !== this.lastError && LOAD_FAILURE.test(String(reason))),
      exhaustMap(reason => this.causeOf(reason)),
      map(showError),
    ),
  );

  private async causeOf(error: unknown): Promise<Cause> {
    if (!LOAD_FAILURE.test(String(error))) return 'other';
    const { document, location } = this.page;
    const ownScript = document.querySelector('script[type=module][src]')?.getAttribute('src') ?? '';
    try {
      // Without this option, the browser might still have the old page when the app is loaded again.
      const options: RequestInit = { cache: 'reload', signal: AbortSignal.timeout(SERVER_TIMEOUT) };
      const response = await this.page.fetch(location.href, options);
      if (!response.ok) return 'noNetwork';
      return (await response.text()).includes(ownScript) ? 'other' : 'isOutdated';
    } catch {
      return 'noNetwork';
    }
  }

  /** Loads the app again at the wanted page, once all changes have been sent and the user has read how they went. */
  private loadNewVersion(url: string, isReplaced: boolean): Observable<never> {
    return this.areWritesRunning$.pipe(
      debounceTime(QUIET_TIME),
      first(areRunning => !areRunning),
      tap(() => {
        if (isReplaced) this.location.replaceState(url);
        else this.location.go(url);
        this.page.location.reload();
      }),
      ignoreElements(),
    );
  }

  /** Says why the page can't be opened. If it is the app's first page, opens the home page instead, or tries again. */
  private stay(url: string, cause: Cause, isFirst: boolean): Observable<Action> {
    this.failureShown$.next();
    if (!isFirst) return of(showError(cause));
    const failures = ++this.failedStarts;
    const mustWait = cause === 'noNetwork' || failures > 1;
    return concat(
      failures > 1 ? EMPTY : of(showError(cause)),
      timer(mustWait ? failures * RETRY_STEP : 0).pipe(
        tap(() => void this.router.navigateByUrl(mustWait ? url : '/home').catch(() => undefined)),
        ignoreElements(),
      ),
    );
  }
}

const showError = (cause: Cause) =>
  ShowToastLocalized({ id: 'NOT_LOADED', translationKey: TEXTS[cause], type: ToastType.Danger });
