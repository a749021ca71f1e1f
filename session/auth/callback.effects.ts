import { Location } from '@angular/common';
import { inject } from '@angular/core';
import {
  AuthActions,
  LoggerService,
  NavPopToLogin,
  ShowToastLocalized,
  ToastType,
  isLoggedIn$,
} from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { NavigationDataService, type PageId } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, catchError, defer, filter, map, of, pipe, switchMap, take, takeUntil, type Observable } from 'rxjs';
import { authFeature } from './auth.slice';
import { callbackLeaver } from './leave-callback';

/**
 * What `OAuthCallbackEffects` and `AuthNCallbackEffects` have in common. An `authorization` is the action that
 * exchanges the returned code, or null if something is missing.
 */
export abstract class CallbackEffects {
  protected readonly actions = inject(Actions);
  protected readonly navigation = inject(NavigationDataService);
  protected readonly isReauthenticating = inject(Store).selectSignal(authFeature.selectIsReauthenticating);
  private readonly logger = inject(LoggerService);
  private readonly location = inject(Location);
  private readonly isLoggedIn$ = inject(isLoggedIn$);
  private readonly leaveCallback = callbackLeaver();

  protected abstract readonly failureText: string;

  handleCallbackError(code: string | null, description?: string | null) {
    this.logger.error(`Identity callback error. Code: ${code}, Description: ${description}`);
    return ShowToastLocalized({
      id: randomUuid(),
      translationKey: 'mobile.login.genericMobileErrorMessage',
      type: ToastType.Danger,
    });
  }

  /** The server that exchanges the code. Stops waiting if the user goes back to the login page. */
  protected firstOf(url$: Observable<string | null | undefined>): Observable<string> {
    return url$.pipe(filter(Boolean), take(1), takeUntil(this.actions.pipe(ofType(NavPopToLogin))));
  }

  /** For the callback page. Without a code, the user is led to another page, and an error is shown. */
  protected authorizeOnPage(path: string, queryParams: Record<string, string>, missing: string) {
    return pipe(
      switchMap((authorization: Action | null) => {
        // A code can be used only once, so going back to this page must not try it again.
        this.location.replaceState(path);
        if (authorization) return of(authorization);
        this.logger.warn(missing);
        return this.isLoggedIn$.pipe(
          take(1),
          map(isLoggedIn => {
            // Ignore the error: it may come from a link that somebody has sent to the user.
            if (isLoggedIn || !('error' in queryParams)) {
              this.leaveCallback();
              return null;
            }
            this.navigation.setRootPage('LoginPage');
            return this.handleCallbackError(queryParams['error'], queryParams['error_description']);
          }),
        );
      }),
      filter(action => action !== null),
      this.endOnError(),
    );
  }

  /** For a re-authentication, which stays on the same page. Without a code, the user has cancelled it. */
  protected authorizeInPlace() {
    return pipe(
      filter((_authorization: Action | null) => this.isReauthenticating()),
      map(authorization => authorization ?? AuthActions.ReauthenticationAttemptCompleted()),
      this.endOnError(),
    );
  }

  /** Opens the callback page, which reads the code from these parameters. */
  protected openCallbackPage(page: PageId, queryParams: Record<string, string | null>, missing: string) {
    return defer(() => {
      if (this.isReauthenticating()) return EMPTY;
      if (Object.values(queryParams).every(Boolean)) {
        this.navigation.setRootPage(page, { queryParams });
      } else {
        this.logger.info(missing);
        this.navigation.setRootPage('LoginPage');
      }
      return EMPTY;
    }).pipe(this.endOnError());
  }

  /** Logs an error and goes on with the next return. */
  protected endOnError<Result>() {
    return catchError<Result, Observable<never>>((error: unknown) => {
      this.logger.error(`${this.failureText}: ${JSON.stringify(error instanceof Error ? error.message : error)}`);
      return EMPTY;
    });
  }
}
