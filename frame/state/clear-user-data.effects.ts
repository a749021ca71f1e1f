import { inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { GraphQlStores } from '@frame/http';
import { LoggerPersistService } from '@frame/logging';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mergeMap, tap } from 'rxjs';
import { PersistedState } from './persisted-state';

/** Empties the caches of the GraphQL clients when the user signs out. */
export const clearGraphQlStores = createEffect(
  () => {
    const stores = inject(GraphQlStores);
    const logger = inject(LoggerService);
    return inject(Actions).pipe(
      ofType(AuthActions.Logout),
      mergeMap(() =>
        stores.clear().catch((error: unknown) => logger.warn('GraphQlStores: could not be emptied', { error })),
      ),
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

/** Deletes the log lines that are stored on the device and haven't been sent. */
export const forgetStoredLog = createEffect(
  () => {
    const log = inject(LoggerPersistService);
    return inject(Actions).pipe(
      ofType(AuthActions.Logout),
      tap(() => log.forgetStored()),
    );
  },
  { functional: true, dispatch: false },
);
