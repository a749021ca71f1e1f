import { Injectable, inject } from '@angular/core';
import { environment, withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { navigatedToPage } from '@frame/navigation';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, createAction, createFeature, createReducer, createSelector, on } from '@ngrx/store';
import { injectSettle } from '@tovira/core/people';
import { filter, map, switchMap, type Observable } from 'rxjs';
import {
  OPPORTUNITIES_SEARCH_PATH,
  OpportunityStatus,
  type Opportunity,
  type OpportunitySearch,
} from './opportunities-api';

export interface OpportunityCriteria {
  status: OpportunityStatus;
  query: string;
  filters: string[];
}

const ALL: OpportunityCriteria = { status: OpportunityStatus.All, query: '', filters: [] };

const page = () => withPayload<{ items: Opportunity[]; hasMore: boolean }>();
export const LoadOpportunities = createAction('[Opportunities] Load');
export const ReloadOpportunities = createAction('[Opportunities] Reload');
export const NarrowOpportunities = createAction(
  '[Opportunities Page] Narrow',
  withPayload<Partial<OpportunityCriteria>>(),
);
const LoadOpportunitiesSuccess = createAction('[Opportunities API] Load Success', page());
const ReloadOpportunitiesSuccess = createAction('[Opportunities API] Reload Success', page());
const LoadOpportunitiesFail = createAction('[Opportunities API] Load Fail', withPayload<{ error: unknown }>());

export const opportunitiesFeature = createFeature({
  name: 'opportunities',
  reducer: createReducer(
    {
      items: [] as Opportunity[],
      criteria: ALL,
      loading: false,
      reloading: false,
      hasMore: false,
      error: null as unknown,
    },
    on(LoadOpportunities, state => ({ ...state, loading: true, error: null })),
    on(ReloadOpportunities, state => ({ ...state, loading: true, reloading: true, error: null })),
    on(NarrowOpportunities, (state, { payload }) => ({
      ...state,
      criteria: { ...state.criteria, ...payload },
      items: [],
      hasMore: false,
    })),
    on(LoadOpportunitiesSuccess, (state, { payload: { items, hasMore } }) => ({
      ...state,
      items: [...state.items, ...items],
      hasMore,
      loading: false,
    })),
    on(ReloadOpportunitiesSuccess, (state, { payload }) => ({
      ...state,
      ...payload,
      loading: false,
      reloading: false,
    })),
    on(LoadOpportunitiesFail, (state, { payload: { error } }) => ({
      ...state,
      error,
      loading: false,
      reloading: false,
    })),
  ),
});

export const getOpportunitiesTotal = createSelector(opportunitiesFeature.selectItems, items => items.length);
export const getOpportunitiesHasMore = opportunitiesFeature.selectHasMore;

@Injectable({ providedIn: 'root' })
export class OpportunitiesService {
  private readonly gateway = inject(GatewayClient);
  readonly pageSize = inject(environment).defaultPageSize ?? 30;

  getOpportunities(top: number, skip = this.pageSize, { status, query, filters } = ALL): Observable<Opportunity[]> {
    const search: OpportunitySearch = {
      search_locale: 'en_US',
      top: String(top),
      skip: String(skip),
      'opportunity-search': query,
      'sharing-filter': status,
      filters,
    };
    return this.gateway.post(OPPORTUNITIES_SEARCH_PATH, search);
  }
}

@Injectable()
export class OpportunitiesEffects {
  private readonly actions = inject(Actions);
  private readonly opportunitiesService = inject(OpportunitiesService);
  private readonly state = inject(Store).selectSignal(opportunitiesFeature.selectOpportunitiesState);
  private readonly settle = injectSettle();

  readonly navigatedToOpportunities$ = createEffect(() =>
    this.actions.pipe(
      navigatedToPage('OpportunitiesListPage'),
      map(() => LoadOpportunities()),
    ),
  );

  readonly narrow$ = createEffect(() =>
    this.actions.pipe(
      ofType(NarrowOpportunities),
      map(() => ReloadOpportunities()),
    ),
  );

  /** One stream for both, so that no further page joins a list that is loaded anew. */
  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(LoadOpportunities, ReloadOpportunities),
      map(({ type }) => type === ReloadOpportunities.type),
      filter(isReload => isReload || !this.state().reloading),
      switchMap(isReload => {
        const { items, criteria } = this.state();
        const { pageSize } = this.opportunitiesService;
        return this.settle(
          this.opportunitiesService.getOpportunities(pageSize, isReload ? 0 : items.length, criteria),
          items =>
            (isReload ? ReloadOpportunitiesSuccess : LoadOpportunitiesSuccess)({
              items,
              hasMore: items.length === pageSize,
            }),
          error => LoadOpportunitiesFail({ error }),
        );
      }),
    ),
  );
}
