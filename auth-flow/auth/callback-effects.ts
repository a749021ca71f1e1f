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
import { authFeature } from './auth.reducer';
import { callbackLeaver } from './leave-callback';

/**
 * What the returns from both kinds of identity server have in common. An `authorization` is the action that exchanges
 * the returned code; null where something is missing for it.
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

  /** The server that exchanges the code. Who goes back to the login page meanwhile starts anew from there. */
  protected firstOf(url$: Observable<string | null | undefined>): Observable<string> {
    return url$.pipe(filter(Boolean), take(1), takeUntil(this.actions.pipe(ofType(NavPopToLogin))));
  }

  /** On the callback page. Without a code the way leads on from there, and an error is told. */
  protected authorizeOnPage(path: string, queryParams: Record<string, string>, missing: string) {
    return pipe(
      switchMap((authorization: Action | null) => {
        // A code counts once: going back to this page must not try it again.
        this.location.replaceState(path);
        if (authorization) return of(authorization);
        this.logger.warn(missing);
        return this.isLoggedIn$.pipe(
          take(1),
          map(isLoggedIn => {
            // Anybody can send a signed-in user a link with an error.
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

  /** On the page where the user has to authenticate again. Without a code they have given up what they wanted there. */
  protected authorizeInPlace() {
    return pipe(
      filter((_authorization: Action | null) => this.isReauthenticating()),
      map(authorization => authorization ?? AuthActions.ReauthenticationAttemptCompleted()),
      this.endOnError(),
    );
  }

  /** The callback page takes its code from the parameters, all of which it needs. */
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

  /** A return that fails ends there; the next one is heard again. */
  protected endOnError<Result>() {
    return catchError<Result, Observable<never>>((error: unknown) => {
      this.logger.error(`${this.failureText}: ${JSON.stringify(error instanceof Error ? error.message : error)}`);
      return EMPTY;
    });
  }
}
