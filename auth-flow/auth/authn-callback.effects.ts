/*
 * Turns a return from the AuthN service into the action that exchanges its code. A return arrives
 * as a page navigation or as AuthNCallbackReceived, which two effects hear. During a
 * re-authentication deepLinkAuthNCallback$ answers in place; otherwise updateRootPage$ opens the
 * callback page, and that navigation sets off the page effect.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { navigatedToPage } from '@frame/navigation';
import { createEffect, ofType } from '@ngrx/effects';
import { EMPTY, concatMap, defer, filter, map } from 'rxjs';
import { CallbackEffects } from './callback-effects';
import { OpenIdConfigService } from './open-id-config.service';

/** The same for companies that sign in at the AuthN service: their answer comes with a state and names no issuer. */
@Injectable()
export class AuthNCallbackEffects extends CallbackEffects {
  protected readonly failureText = 'AuthNCallback: Caught error in authNCallback$ effect';
  /**
   * Each return subscribes anew and waits for the first non-empty address. Going back to the login
   * page meanwhile completes the wait without an action.
   */
  private readonly authNUrl$ = this.firstOf(inject(OpenIdConfigService).currentTenantIdentityUrl$);

  readonly navigatedToAuthNCallbackPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('AuthNCallbackPage'),
      concatMap(({ queryParams }) =>
        this.authNUrl$.pipe(
          map(authNUrl => {
            this.forgetCode('/authn-callback');
            const { code, state } = queryParams;
            if (code && state) {
              return AuthActions.AuthorizeByAuthNCode({ authorizationCode: code, state, authNUrl });
            }
            this.logger.warn('AuthNCallbackPage did not get passed an authorization code.');
            return this.leaveWithoutCode(queryParams);
          }),
          filter(action => action !== null),
          this.endOnError(),
        ),
      ),
    ),
  );

  /**
   * The re-authentication flag is read once the address is known, not when the callback arrives.
   * Errors end inside concatMap, so the effect goes on listening.
   */
  readonly deepLinkAuthNCallback$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthNCallbackReceived),
      concatMap(({ payload: { authorizationCode, state } }) =>
        this.authNUrl$.pipe(
          filter(() => this.isReauthenticating()),
          map(authNUrl =>
            authorizationCode && state
              ? AuthActions.AuthorizeByAuthNCode({ authorizationCode, state, authNUrl })
              : // The user has given up: he stays on his page, and what he wanted does not happen.
                AuthActions.ReauthenticationAttemptCompleted(),
          ),
          this.endOnError(),
        ),
      ),
    ),
  );

  readonly updateRootPage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.AuthNCallbackReceived),
        concatMap(({ payload: { authorizationCode, state } }) =>
          defer(() => {
            // Leaves the page alone, since replacing it would lose the place where the user has to
            // authenticate again.
            if (this.isReauthenticating()) return EMPTY;
            if (!authorizationCode || !state) {
              this.logger.info('AuthNCallback: Received invalid authorization code.');
              this.navigation.setRootPage('LoginPage');
            } else {
              // The code travels on as query parameters, from which navigatedToAuthNCallbackPage$
              // reads it.
              this.navigation.setRootPage('AuthNCallbackPage', { queryParams: { code: authorizationCode, state } });
            }
            return EMPTY;
          }).pipe(this.endOnError()),
        ),
      ),
    { dispatch: false },
  );
}
