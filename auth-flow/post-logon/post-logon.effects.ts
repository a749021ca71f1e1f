import { Injectable, Injector, inject } from '@angular/core';
import { AuthActions, runningInLumeno } from '@frame/contracts';
import { AppLoadingService } from '@frame/ui';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { authFeature } from '@session/auth';
import { NEVER, filter, from, map, mergeMap, switchMap } from 'rxjs';
import type { PostLogonService } from './post-logon.service';

/** Runs the post-logon after the app was unlocked by fingerprint or face, inside the shell. */
@Injectable()
export class PostLogonEffects {
  private readonly actions = inject(Actions);
  private readonly actionsInShell = inject(runningInLumeno) ? this.actions : new Actions<Action>(NEVER);
  private readonly injector = inject(Injector);
  private readonly appLoading = inject(AppLoadingService);
  private service?: Promise<PostLogonService>;
  private readonly isLoggedIn = inject(Store).selectSignal(authFeature.selectIsLoggedIn);

  /** Only with valid tokens. Otherwise, the unlock gets new ones first. */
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
   * After a failed check, the user has to unlock the app again or enter their password. Also outside the shell,
   * otherwise the identity server would sign them in by its own session.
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
   * Loaded after the first sign-in, not with the first page. All callers share one promise: several `import()` calls
   * could resolve in any order, and the service must be told of the check's start before its end.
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
