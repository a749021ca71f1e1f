import { inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { GraphQlStores } from '@frame/http';
import { LoggerPersistService } from '@frame/logging';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { tap } from 'rxjs';
import { PersistedState } from './persisted-state';

/** On a sign-out, empties the GraphQL clients' caches, and deletes stored log lines that haven't been sent. */
export const clearUserData = createEffect(
  () => {
    const stores = inject(GraphQlStores);
    const log = inject(LoggerPersistService);
    const logger = inject(LoggerService);
    return inject(Actions).pipe(
      ofType(AuthActions.Logout),
      tap(() => {
        log.forgetStored();
        stores.clear().catch((error: unknown) => logger.warn('GraphQlStores: could not be emptied', { error }));
      }),
    );
  },
  { functional: true, dispatch: false },
);

/** Drops the stored state of an ended session, which may wait for features that haven't been loaded. */
export const forgetPersistedState = createEffect(
  () => {
    const persisted = inject(PersistedState);
    return inject(Actions).pipe(
      ofType(AuthActions.Logout, AuthActions.NoSessionAfterRestore),
      tap(() => persisted.forget()),
    );
  },
  { functional: true, dispatch: false },
);
