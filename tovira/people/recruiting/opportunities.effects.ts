/*
 * Decides when opportunities are requested and at which offset. Opening the page or narrowing the
 * criteria ends in `ReloadOpportunities`, which `load$` turns into a request, as it does
 * `LoadOpportunities`. The effects read criteria and offset from the store, where the reducer has
 * already handled the action by the time they run.
 */
import { Injectable, inject } from '@angular/core';
import { navigatedToPage } from '@frame/navigation';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { filter, map, switchMap } from 'rxjs';
import { OpportunityStatus } from './opportunities-api';
import { OpportunitiesService } from './opportunities.service';
import {
  ALL_OPPORTUNITIES,
  LoadOpportunities,
  LoadOpportunitiesFail,
  LoadOpportunitiesSuccess,
  NarrowOpportunities,
  ReloadOpportunities,
  opportunitiesFeature,
} from './opportunities.slice';

@Injectable()
export class OpportunitiesEffects {
  private readonly actions = inject(Actions);
  private readonly opportunitiesService = inject(OpportunitiesService);
  private readonly state = inject(Store).selectSignal(opportunitiesFeature.selectOpportunitiesState);
  private readonly settle = injectSettle();

  /** The page opens with all opportunities, not with what the user last searched for. */
  readonly navigatedToOpportunities$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('OpportunitiesListPage'),
      map(() => {
        const { status, query, filters } = this.state().criteria;
        const isNarrowed = status !== OpportunityStatus.All || query || filters.length;
        // Returns one action, not both: `narrow$` follows a narrowing with a reload, so a second
        // one here would request the page twice.
        return isNarrowed ? NarrowOpportunities(ALL_OPPORTUNITIES) : ReloadOpportunities();
      }),
    ),
  );

  readonly narrow$ = createEffect(() =>
    this.actions.pipe(
      ofType(NarrowOpportunities),
      map(() => ReloadOpportunities()),
    ),
  );

  /**
   * A reload uses 0, because the reducer has just set `next` to null. For the same reason, a
   * `LoadOpportunities` during a reload is filtered out before `switchMap` and can't cancel it. A
   * reload does cancel a further page under way. With a page size of 30, 30 rows at offset 30 give
   * `next` 60, and 12 rows give null. If the last page is full, one more request returns no rows
   * and ends the list.
   */
  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadOpportunities, ReloadOpportunities),
      map(({ type }) => (type === ReloadOpportunities.type ? 0 : this.state().list.next)),
      filter(skip => skip !== null),
      switchMap(skip => {
        const { pageSize } = this.opportunitiesService;
        return this.settle(
          this.opportunitiesService.getOpportunities(pageSize, skip, this.state().criteria),
          rows =>
            LoadOpportunitiesSuccess({
              rows,
              next: rows.length === pageSize ? skip + pageSize : null,
              isFirst: skip === 0,
            }),
          error => LoadOpportunitiesFail({ error }),
        );
      }),
    ),
  );
}
