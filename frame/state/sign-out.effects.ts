import { inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { GraphQlStores } from '@frame/http';
import { LoggerPersistService } from '@frame/logging';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mergeMap, tap } from 'rxjs';

/** What the GraphQL clients remember goes with the user. */
export const clearGraphQlStores = createEffect(
  (actions = inject(Actions), stores = inject(GraphQlStores), logger = inject(LoggerService)) =>
    actions.pipe(
      ofType(AuthActions.Logout),
      mergeMap(() =>
        stores.clear().catch((error: unknown) => logger.warn('GraphQlStores: could not be emptied', { error })),
      ),
    ),
  { functional: true, dispatch: false },
);

/** So do the log lines that wait on the device. */
export const forgetStoredLog = createEffect(
  (actions = inject(Actions), log = inject(LoggerPersistService)) =>
    actions.pipe(
      ofType(AuthActions.Logout),
      tap(() => log.forgetStored()),
    ),
  { functional: true, dispatch: false },
);
