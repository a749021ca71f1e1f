/*
 * Answers a content search action with a gateway request once 200 ms have passed without a newer
 * one, and turns the outcome into a success or failure action. The reducer stores that outcome, so
 * nothing here holds results itself.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { EMPTY, switchMap, timer } from 'rxjs';
import { ContentSearchActions } from './content-search.slice';
import { CONTENT_SEARCH_PATH, type ContentHit } from './search-api';

const SEARCH_DEBOUNCE_MS = 200;

@Injectable()
export class ContentSearchEffects {
  private readonly actions = inject(Actions);
  private readonly gateway = inject(GatewayClient);
  private readonly settle = injectSettle();

  readonly search$ = createEffect(() =>
    this.actions.pipe(
      ofType(ContentSearchActions.searchContent),
      switchMap(({ query, contentBoxId }) => {
        // The empty query is handled inside switchMap, so it also cancels the previous timer or
        // request. If it were filtered out earlier, late hits could fill the cleared list.
        if (!query) return EMPTY;
        return this.settle(
          timer(SEARCH_DEBOUNCE_MS).pipe(
            switchMap(() => this.gateway.getList<ContentHit>(CONTENT_SEARCH_PATH, { query: { query, contentBoxId } })),
          ),
          hits => ContentSearchActions.searchContentSuccess({ hits }),
          () => ContentSearchActions.searchContentFailed(),
        );
      }),
    ),
  );
}
