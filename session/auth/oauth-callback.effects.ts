/*
 * Turns a sign-in answer, an authorization code with its issuer, into an AuthorizeByCode action
 * that also carries the gateway address. The answer arrives either as query parameters of the
 * callback page or in an OAuthCallbackReceived action. That action feeds three effects side by
 * side: one authorizes, one opens the callback page if there is no error, and one handles the
 * error. Within an effect, concatMap makes a second answer wait until the first is dealt with.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions, apiBaseUrl$ } from '@frame/contracts';
import { navigatedToPage } from '@frame/navigation';
import { createEffect, ofType } from '@ngrx/effects';
import { EMPTY, concatMap, defer, filter, map, of } from 'rxjs';
import { CallbackEffects } from './callback.effects';

/** Reads the identity server's answer, which returns by a route or by an address that the phone opens. */
@Injectable()
export class OAuthCallbackEffects extends CallbackEffects {
  protected readonly failureText = 'OAuthCallback: Caught error in oauthCallback$ effect';
  private readonly gatewayUrl$ = this.firstOf(inject(apiBaseUrl$));

  readonly navigatedToOauthCallbackPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('OauthCallbackPage'),
      concatMap(({ queryParams }) =>
        this.authorize(queryParams['code'], queryParams['iss']).pipe(
          this.authorizeOnPage(
            '/oauth-callback',
            queryParams,
            `OAuthCallbackPage did not get passed an authorization code/issuer. Issuer: ${queryParams['iss'] ?? ''}`,
          ),
        ),
      ),
    ),
  );

  readonly deepLinkOAuthCallback$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.OAuthCallbackReceived),
      concatMap(({ payload }) =>
        this.authorize(payload.authorizationCode, payload.issuerUri).pipe(this.authorizeInPlace()),
      ),
    ),
  );

  /**
   * Runs beside deepLinkOAuthCallback$ for the same action. With dispatch off, whatever
   * openCallbackPage emits doesn't reach the store.
   */
  readonly updateRootPage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.OAuthCallbackReceived),
        filter(({ payload }) => !payload.error),
        concatMap(({ payload: { authorizationCode: code, issuerUri: iss } }) =>
          this.openCallbackPage(
            'OauthCallbackPage',
            { code, iss },
            `OAuthCallback: Received invalid authorization code/issuer. Issuer: ${iss ?? ''}`,
          ),
        ),
      ),
    { dispatch: false },
  );

  readonly handleDeeplinkErrors$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.OAuthCallbackReceived),
      concatMap(({ payload: { error, errorDescription } }) =>
        defer(() => {
          // EMPTY completes at once, so an answer without an error dispatches nothing here and
          // concatMap is free for the next one.
          if (!error) return EMPTY;
          // During a reauthentication the root page is left as it is.
          if (!this.isReauthenticating()) this.navigation.setRootPage('LoginPage');
          return of(this.handleCallbackError(error, errorDescription));
        }).pipe(this.endOnError()),
      ),
    ),
  );

  /**
   * Gives null unless both values are there: a code without an issuer yields null, not an action
   * with a field missing. Query parameters can be absent, so null and undefined are accepted.
   */
  private authorize(authorizationCode: string | null | undefined, issuerUri: string | null | undefined) {
    return this.gatewayUrl$.pipe(
      map(gatewayUrl =>
        authorizationCode && issuerUri
          ? AuthActions.AuthorizeByCode({ authorizationCode, issuerUri, gatewayUrl })
          : null,
      ),
    );
  }
}
