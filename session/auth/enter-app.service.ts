import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService, REDIRECT_STATE_KEY, pageSession, type RedirectState } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { AppLoadingService } from '@frame/ui';
import { Actions, ofType } from '@ngrx/effects';
import { catchError, map, of, takeUntil } from 'rxjs';

/** The last steps into the app, which a sign-in and an unlock have in common. */
@Injectable({ providedIn: 'root' })
export class EnterAppService {
  private readonly actions = inject(Actions);
  private readonly logger = inject(LoggerService);
  private readonly appLoading = inject(AppLoadingService);
  private readonly featureFlags = inject(FeatureFlagsService);
  private readonly navigation = inject(NavigationDataService);
  private readonly session = inject(pageSession);

  /**
   * Loads what the user may see, under the loading overlay.
   * @param name names the caller in the log
   */
  loadFeatureFlags(name: string) {
    return this.appLoading.watchObservable(this.featureFlags.loadPostLoginFeatureFlags(), name).pipe(
      map(() => AuthActions.PostLoginFeatureFlagsLoaded()),
      catchError((error: unknown) => of(AuthActions.PostLoginFeatureFlagsFailure(error))),
      // A user who has signed out meanwhile must not be signed in again, nor see an error.
      takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
    );
  }

  /** Opens the page that the user wanted before they had to sign in. Returns false if there is none. */
  openWantedPage(): boolean {
    const text = this.session.getItem(REDIRECT_STATE_KEY);
    if (!text) return false;
    let wanted: Partial<RedirectState> | null;
    try {
      wanted = JSON.parse(text) as Partial<RedirectState> | null;
    } catch (error) {
      this.logger.warn(`Error parsing the redirect state from "${text}"`, { error });
      return false;
    }
    const { component, ...options } = wanted ?? {};
    if (!component || !this.navigation.getRoute(component)) return false;
    this.navigation.setRootPage(component, options);
    this.session.removeItem(REDIRECT_STATE_KEY);
    return true;
  }
}
