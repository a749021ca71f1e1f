import { inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { GraphQlStores } from '@frame/http';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { mergeMap } from 'rxjs';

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
