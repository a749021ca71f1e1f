import { Injectable, inject } from '@angular/core';
import { AuthActions, apiBaseUrl$, pageWindow, type TokenEntry } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { Observable, combineLatest, defer, of, switchMap, take } from 'rxjs';
import { SessionTiming } from './auth-constants';
import { authFeature } from './auth.slice';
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
   * If it can't be renewed, they get the expired one, and the server refuses their request.
   */
  readonly token$: Observable<TokenEntry> = defer(() =>
    combineLatest([this.store.select(authFeature.selectAuthState), this.gatewayUrl$]).pipe(
      take(1),
      switchMap(([{ tokens, isLoggedIn }, gatewayUrl]) => {
        const hasRunOut =
          hasValue(tokens.accessToken) && isExpired(tokens.accessToken, Date.now() + SessionTiming.REQUEST_MARGIN);
        // Don't try offline: a failed renewal would end the session.
        return isLoggedIn && hasRunOut && gatewayUrl && this.navigator.onLine ? this.renewal() : of(null);
      }),
      switchMap(() => this.store.select(authFeature.selectAccessToken)),
    ),
  );

  private renewal(): Observable<unknown> {
    const outcome = this.actions.pipe(
      ofType(AuthActions.RefreshAccessTokenSuccess, AuthActions.RefreshAccessTokenFailure, AuthActions.Logout),
      take(1),
    );
    return new Observable(subscriber => {
      const waiting = outcome.subscribe(subscriber);
      this.store.dispatch(AuthActions.KeepSessionAlive());
      return waiting;
    });
  }
}
