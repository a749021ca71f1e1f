/*
 * Turns a return from the identity server into auth actions or a change of page. A return by page
 * address arrives as query parameters of OauthCallbackPage; a return by deep link arrives as
 * OAuthCallbackReceived, to which three effects listen. During a re-authentication the deep link's
 * code is used at once and the page stays. Otherwise the code goes into the query of
 * OauthCallbackPage, whose navigation the first effect then handles.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions, apiBaseUrl$ } from '@frame/contracts';
import { navigatedToPage } from '@frame/navigation';
import { createEffect, ofType } from '@ngrx/effects';
import { EMPTY, concatMap, defer, filter, map, of } from 'rxjs';
import { CallbackEffects } from './callback-effects';

/** Takes the identity server's answer, by whichever way it returns to the app. */
@Injectable()
export class OAuthCallbackEffects extends CallbackEffects {
  protected readonly failureText = 'OAuthCallback: Caught error in oauthCallback$ effect';
  private readonly gatewayUrl$ = this.firstOf(inject(apiBaseUrl$));

  readonly navigatedToOauthCallbackPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('OauthCallbackPage'),
      concatMap(({ queryParams }) =>
        this.gatewayUrl$.pipe(
          map(gatewayUrl => {
            // Comes before the check, so a return without a code is cleared too. The values read
            // next come from the navigation event, not from the address.
            this.forgetCode('/oauth-callback');
            const { code, iss } = queryParams;
            if (code && iss) {
              return AuthActions.AuthorizeByCode({ authorizationCode: code, issuerUri: iss, gatewayUrl });
            }
            this.logger.warn(`OAuthCallbackPage did not get passed an authorization code/issuer. Issuer: ${iss ?? ''}`);
            // May give null, which the filter below drops so that nothing is dispatched.
            return this.leaveWithoutCode(queryParams);
          }),
          filter(action => action !== null),
          this.endOnError(),
        ),
      ),
    ),
  );

  /**
   * Only for a re-authentication; updateRootPage$ takes the other returns, so one code is not used
   * twice.
   */
  readonly deepLinkOAuthCallback$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.OAuthCallbackReceived),
      concatMap(({ payload: { authorizationCode, issuerUri } }) =>
        this.gatewayUrl$.pipe(
          filter(() => this.isReauthenticating()),
          map(gatewayUrl =>
            authorizationCode && issuerUri
              ? AuthActions.AuthorizeByCode({ authorizationCode, issuerUri, gatewayUrl })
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
        ofType(AuthActions.OAuthCallbackReceived),
        filter(({ payload }) => !payload.error),
        concatMap(({ payload: { authorizationCode, issuerUri } }) =>
          defer(() => {
            // deepLinkOAuthCallback$ handles this case; a new root page would take the user away
            // from his work.
            if (this.isReauthenticating()) return EMPTY;
            if (!authorizationCode || !issuerUri) {
              this.logger.info(`OAuthCallback: Received invalid authorization code/issuer. Issuer: ${issuerUri ?? ''}`);
              this.navigation.setRootPage('LoginPage');
            } else {
              // Named as in the identity server's own return, so navigatedToOauthCallbackPage$
              // reads both ways alike.
              const queryParams = { code: authorizationCode, iss: issuerUri };
              this.navigation.setRootPage('OauthCallbackPage', { queryParams });
            }
            return EMPTY;
          }).pipe(this.endOnError()),
        ),
      ),
    { dispatch: false },
  );

  readonly handleDeeplinkErrors$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.OAuthCallbackReceived),
      concatMap(({ payload: { error, errorDescription } }) =>
        defer(() => {
          if (!error) return EMPTY;
          // updateRootPage$ leaves out returns with an error, so the way to the login page starts
          // here.
          if (!this.isReauthenticating()) this.navigation.setRootPage('LoginPage');
          return of(this.handleCallbackError(error, errorDescription));
        }).pipe(this.endOnError()),
      ),
    ),
  );
}
