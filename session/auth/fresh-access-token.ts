import { Injectable, inject } from '@angular/core';
import { AuthActions, apiBaseUrl$, pageWindow, type TokenEntry } from '@frame/contracts';
import { TokenExpiredError, TokenNotRenewedError } from '@frame/http/retry-strategy';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { Observable, combineLatest, defer, of, switchMap, take, tap, throwError } from 'rxjs';
import { SessionTiming } from './auth-constants';
import { authFeature } from './auth.slice';
import { isRenewalRefused } from './refresh-token-error';
import { hasValue, isExpired } from './token-entry';

/** The access token for requests to the company's servers. */
@Injectable({ providedIn: 'root' })
export class FreshAccessToken {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly gatewayUrl$ = inject(apiBaseUrl$);
  private readonly navigator = inject(pageWindow).navigator;

  /**
   * The token, and every new one. If it has expired, subscribers wait for the next one, which is requested only once.
   * If it can't be renewed now, they get an error, as without a network. With the expired token, the server would refuse
   * their request, and the 401 would sign the user out.
   */
  readonly token$: Observable<TokenEntry> = defer(() =>
    combineLatest([this.store.select(authFeature.selectAuthState), this.gatewayUrl$]).pipe(
      take(1),
      switchMap(([{ tokens, isLoggedIn }, gatewayUrl]) => {
        const hasRunOut =
          hasValue(tokens.accessToken) && isExpired(tokens.accessToken, Date.now() + SessionTiming.REQUEST_MARGIN);
        if (!isLoggedIn || !hasRunOut || !gatewayUrl) return of(null);
        return this.navigator.onLine ? this.renewal() : throwError(() => new TokenExpiredError());
      }),
      switchMap(() => this.store.select(authFeature.selectAccessToken)),
    ),
  );

  private renewal(): Observable<unknown> {
    const outcome = this.actions.pipe(
      ofType(AuthActions.RefreshAccessTokenSuccess, AuthActions.RefreshAccessTokenFailure, AuthActions.Logout),
      take(1),
      tap(action => {
        if (action.type === AuthActions.RefreshAccessTokenFailure.type && !isRenewalRefused(action.payload)) {
          throw new TokenNotRenewedError(action.payload);
        }
      }),
    );
    return new Observable(subscriber => {
      const waiting = outcome.subscribe(subscriber);
      this.store.dispatch(AuthActions.KeepSessionAlive());
      return waiting;
    });
  }
}
