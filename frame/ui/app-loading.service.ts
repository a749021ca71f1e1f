/*
 * Shows a single loading overlay while at least one watched stream is waiting for its first value
 * and no reauthentication is going on. Each subscription adds an ID to a shared list and takes it
 * out when it's done. The list and the pause together give one on/off signal, which opens or
 * closes the overlay. Opening takes time and closing is delayed, so both look at the latest state
 * again before they act.
 */
import { DestroyRef, Injectable, InjectionToken, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import {
  BehaviorSubject,
  combineLatest,
  defer,
  distinctUntilChanged,
  finalize,
  map,
  merge,
  of,
  startWith,
  take,
  tap,
  type Observable,
} from 'rxjs';
import { LoadingController } from './overlays';

/** The types of the actions between which the overlay is hidden, because the user is confirming their identity. */
export const REAUTHENTICATION_ATTEMPT_COMPLETED = new InjectionToken<string>('REAUTHENTICATION_ATTEMPT_COMPLETED');
export const REAUTHENTICATION_BROWSER_SIGNIN = new InjectionToken<string>('REAUTHENTICATION_BROWSER_SIGNIN');
/**
 * This action starts the pause. Either of the other two ends it.
 */
export const USER_INITIATE_REAUTHENTICATION = new InjectionToken<string>('USER_INITIATE_REAUTHENTICATION');

/** The overlay stays open if more work follows within this time, in milliseconds. */
const HIDE_DELAY = 100;

/** One loading overlay for all work that the user waits for. */
@Injectable({ providedIn: 'root' })
export class AppLoadingService {
  private readonly loadingController = inject(LoadingController);
  private readonly logger = inject(LoggerService);
  private readonly translation = inject(TranslationService);
  private readonly actions = inject(Actions);
  private readonly destroyRef = inject(DestroyRef);
  private readonly reAuthAtemptCompletedAction = inject(REAUTHENTICATION_ATTEMPT_COMPLETED, { optional: true });
  private readonly reauthBroswerSigninAction = inject(REAUTHENTICATION_BROWSER_SIGNIN, { optional: true });
  private readonly userInitReauthAction = inject(USER_INITIATE_REAUTHENTICATION, { optional: true });

  /**
   * IDs instead of a counter, so that removing the same one twice does no harm.
   */
  private readonly activeIndicatorIds$ = new BehaviorSubject<string[]>([]);
  /**
   * Reads `actions` and the three action types at once, so it must stay below them.
   */
  private readonly isPaused$ = this.followReauthentication();
  /**
   * Emits only when the answer changes: a second ID added while the first is active causes no
   * update.
   */
  private readonly showSpinnerUpdated$ = combineLatest([this.activeIndicatorIds$, this.isPaused$]).pipe(
    map(([ids, isPaused]) => ids.length > 0 && !isPaused),
    distinctUntilChanged(),
  );
  private showSpinner = false;
  private indicatorComponent?: HTMLIonLoadingElement;

  constructor() {
    const updates = this.showSpinnerUpdated$.subscribe(showSpinner => {
      // Must be set before the calls below, because both methods read it after a wait.
      this.showSpinner = showSpinner;
      if (showSpinner) void this.showAppSpinner();
      else this.hideAppSpiner();
    });
    this.destroyRef.onDestroy(() => updates.unsubscribe());
  }

  /**
   * Emits the first value of the stream, and shows the overlay until then. Ignores later values.
   * @param name the caller in the log: "LoginPage.isTenantDependencyLoading$"
   */
  watchObservable<T>(stream: Observable<T>, name: string): Observable<T> {
    // Gives each subscription its own ID, and shows nothing until someone subscribes.
    return defer(() => {
      const id = randomUuid();
      const remove = () => {
        const ids = this.activeIndicatorIds$.value;
        if (ids.includes(id)) this.activeIndicatorIds$.next(ids.filter(other => other !== id));
      };
      this.logger.debug(`AppLoadingService: Add Active Indicator from ${name}. ID: ${id}`);
      this.activeIndicatorIds$.next([...this.activeIndicatorIds$.value, id]);
      return stream.pipe(
        tap({
          next: () => {
            this.logger.debug(`AppLoadingService: Indicator from ${name}(${id}) is completed.`);
            remove();
          },
          error: () => {
            this.logger.debug(`AppLoadingService: Indicator from ${name}(${id}) is completed (ERROR).`);
            remove();
          },
        }),
        take(1),
        finalize(() => {
          this.logger.debug(`AppLoadingService: Indicator from ${name}(${id}) is unsubscribed.`);
          remove();
        }),
      );
    });
  }

  private followReauthentication(): Observable<boolean> {
    const { userInitReauthAction, reauthBroswerSigninAction, reAuthAtemptCompletedAction } = this;
    // Without all three action types the overlay is never paused.
    if (!userInitReauthAction || !reauthBroswerSigninAction || !reAuthAtemptCompletedAction) return of(false);
    // Starts with false, because `combineLatest` emits nothing until both of its streams have a
    // value.
    return merge(
      this.actions.pipe(
        ofType(userInitReauthAction),
        map(() => true),
      ),
      this.actions.pipe(
        ofType(reauthBroswerSigninAction, reAuthAtemptCompletedAction),
        map(() => false),
      ),
    ).pipe(startWith(false), distinctUntilChanged());
  }

  private async showAppSpinner(): Promise<void> {
    if (this.indicatorComponent) return;
    const overlay = await this.loadingController.create({
      htmlAttributes: { 'aria-label': this.translation.instant('mobile.app.loading') },
    });
    if (this.destroyRef.destroyed) return;
    // Much can happen while the overlay is being created. The work may be over, or a quick off and
    // on may have started a second call. The first to get here while the overlay is still wanted
    // keeps its own, and the other one is closed again.
    if (!this.indicatorComponent && this.showSpinner) {
      // Set before presenting, so that another call doesn't show a second overlay meanwhile.
      this.indicatorComponent = overlay;
      this.logger.debug('AppLoadingService: the overlay is created and shown.');
      await overlay.present();
    } else {
      // It's no longer needed. Fading in and out, it would take the user's next tap.
      overlay.animated = false;
      await overlay.present();
      await overlay.dismiss();
    }
  }

  private hideAppSpiner(): void {
    // If work ends at 0 ms and more begins at 60 ms, `showSpinner` is true again when this runs at
    // 100 ms, and the same overlay stays open without flickering.
    setTimeout(() => {
      if (!this.indicatorComponent || this.showSpinner || this.destroyRef.destroyed) return;
      this.logger.debug('AppLoadingService: the overlay is removed and hidden.');
      void this.indicatorComponent.dismiss();
      // Cleared without waiting for the overlay to close, so that new work creates another one
      // instead of relying on one that is disappearing.
      this.indicatorComponent = undefined;
    }, HIDE_DELAY);
  }
}
