import { Injectable, Injector, inject } from '@angular/core';
import { AuthActions, runningInLumeno } from '@frame/contracts';
import { AppLoadingService } from '@frame/ui';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { NEVER, filter, from, map, mergeMap, switchMap } from 'rxjs';
import { authFeature } from '../auth';
import type { PostLogonService } from './post-logon.service';

/** Inside the shell, a biometric unlock leads to the company's products without a page of its own. */
@Injectable()
export class PostLogonEffects {
  private readonly actions = inject(Actions);
  private readonly actionsInShell = inject(runningInLumeno) ? this.actions : new Actions<Action>(NEVER);
  private readonly injector = inject(Injector);
  private readonly appLoading = inject(AppLoadingService);
  private service?: Promise<PostLogonService>;
  private readonly isLoggedIn = inject(Store).selectSignal(authFeature.selectIsLoggedIn);

  /** Only with tokens that still count; otherwise the unlock brings new ones first. */
  readonly startDuringCheck$ = createEffect(
    () =>
      this.actionsInShell.pipe(
        ofType(AuthActions.LocalAuthByBiometric),
        filter(() => this.isLoggedIn()),
        mergeMap(async () => (await this.postLogon()).executePreBiometricLogon()),
      ),
    { dispatch: false },
  );

  readonly userVerified$ = createEffect(
    () =>
      this.actionsInShell.pipe(
        ofType(AuthActions.LumenoBiometricAuthSuccess),
        switchMap(() => {
          const done = this.postLogon().then(service => service.executePostBiometricAuth());
          return this.appLoading.watchObservable(from(done), 'PostLogonEffects.userVerified$');
        }),
      ),
    { dispatch: false },
  );

  readonly checkFailed$ = createEffect(
    () =>
      this.actionsInShell.pipe(
        ofType(AuthActions.LocalAuthByBiometricFailure),
        mergeMap(async () => (await this.postLogon()).biometricCheckFailed()),
      ),
    { dispatch: false },
  );

  /**
   * Whoever was signed in when the check failed is so no more: he unlocks the app again, or gives his password. Outside
   * the shell, too, or the identity server would let him in by the session that it still has.
   */
  readonly lockOnFailedCheck$ = createEffect(() =>
    this.actions.pipe(
      ofType(AuthActions.LocalAuthByBiometricFailure),
      filter(() => this.isLoggedIn()),
      map(() => AuthActions.Logout()),
    ),
  );

  readonly logonComplete$ = createEffect(
    () =>
      this.actionsInShell.pipe(
        ofType(AuthActions.LogonComplete),
        mergeMap(async () => (await this.postLogon()).logonCompleted()),
      ),
    { dispatch: false },
  );

  /**
   * Loaded when somebody comes in, not with the first page. One promise for all: those of several imports may settle in
   * any order, and the service must hear of the check's start before it hears of its end.
   */
  private postLogon(): Promise<PostLogonService> {
    this.service ??= import('./post-logon.service').then(
      file => this.injector.get(file.PostLogonService),
      (error: unknown) => {
        this.service = undefined;
        throw error;
      },
    );
    return this.service;
  }
}
