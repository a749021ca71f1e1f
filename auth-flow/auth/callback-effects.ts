import { Location } from '@angular/common';
import { inject } from '@angular/core';
import { LoggerService, NavPopToLogin, ShowToastLocalized, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { NavigationDataService } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, catchError, filter, take, takeUntil, type Observable } from 'rxjs';
import { authFeature } from './auth.reducer';
import { callbackLeaver } from './leave-callback';

/** What the answers of both kinds of identity server have in common: a code to exchange, or an error. */
export abstract class CallbackEffects {
  protected readonly actions = inject(Actions);
  protected readonly logger = inject(LoggerService);
  protected readonly navigation = inject(NavigationDataService);
  protected readonly isReauthenticating = inject(Store).selectSignal(authFeature.selectIsReauthenticating);
  private readonly location = inject(Location);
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

  /** The address that exchanges the code. Who goes back to the login page meanwhile starts anew from there. */
  protected firstOf(url$: Observable<string | null | undefined>): Observable<string> {
    return url$.pipe(filter(Boolean), take(1), takeUntil(this.actions.pipe(ofType(NavPopToLogin))));
  }

  /** A code counts once: going back to the callback page must not try it again. */
  protected forgetCode(path: string): void {
    this.location.replaceState(path);
  }

  /** The way on from a callback page without a code. An error is told to the user. */
  protected leaveWithoutCode(queryParams: Record<string, string>): Action | null {
    if (!('error' in queryParams)) {
      this.leaveCallback();
      return null;
    }
    this.navigation.setRootPage('LoginPage');
    return this.handleCallbackError(queryParams['error'], queryParams['error_description']);
  }

  /** A return that fails ends there; the next one is heard again. */
  protected endOnError<Result>() {
    return catchError<Result, Observable<never>>((error: unknown) => {
      this.logger.error(`${this.failureText}: ${JSON.stringify(error instanceof Error ? error.message : error)}`);
      return EMPTY;
    });
  }
}
