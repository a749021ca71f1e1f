/*
 * Turns the code and state that an AuthN sign-in sends back into an `AuthorizeByAuthNCode` action.
 * They arrive either as query parameters, when the router reaches the callback page, or as the
 * payload of `AuthNCallbackReceived`. Both ways lead through `authorize`, which adds the identity
 * address, and the inherited operators deal with its result. `AuthNCallbackReceived` also feeds an
 * effect that calls `openCallbackPage`.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { navigatedToPage } from '@frame/navigation';
import { createEffect, ofType } from '@ngrx/effects';
import { concatMap, map } from 'rxjs';
import { CallbackEffects } from './callback.effects';
import { OpenIdConfigService } from './open-id-config.service';

/** Like `OAuthCallbackEffects`, for companies with the AuthN service: it returns a state and no issuer. */
@Injectable()
export class AuthNCallbackEffects extends CallbackEffects {
  protected readonly failureText = 'AuthNCallback: Caught error in authNCallback$ effect';
  private readonly authNUrl$ = this.firstOf(inject(OpenIdConfigService).currentTenantIdentityUrl$);

  readonly navigatedToAuthNCallbackPage$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('AuthNCallbackPage'),
      concatMap(({ queryParams }) =>
        this.authorize(queryParams['code'], queryParams['state']).pipe(
          this.authorizeOnPage(
            '/authn-callback',
            queryParams,
            'AuthNCallbackPage did not get passed an authorization code.',
          ),
        ),
      ),
    ),
  );

  readonly deepLinkAuthNCallback$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.AuthNCallbackReceived),
      concatMap(({ payload }) =>
        this.authorize(payload.authorizationCode, payload.state).pipe(this.authorizeInPlace()),
      ),
    ),
  );

  /**
   * With `dispatch: false`, NgRx ignores what `openCallbackPage` emits instead of taking it for an
   * action.
   */
  readonly updateRootPage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(AuthActions.AuthNCallbackReceived),
        concatMap(({ payload: { authorizationCode: code, state } }) =>
          this.openCallbackPage(
            'AuthNCallbackPage',
            { code, state },
            'AuthNCallback: Received invalid authorization code.',
          ),
        ),
      ),
    { dispatch: false },
  );

  /**
   * Emits null instead of an action if the code or the state is missing or empty, so the operators
   * that follow must accept null. For example, the code 'abc' without a state gives null.
   */
  private authorize(authorizationCode: string | null | undefined, state: string | null | undefined) {
    return this.authNUrl$.pipe(
      map(authNUrl =>
        authorizationCode && state ? AuthActions.AuthorizeByAuthNCode({ authorizationCode, state, authNUrl }) : null,
      ),
    );
  }
}
