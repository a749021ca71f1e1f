import { Injectable, inject } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { injectSettle } from '@tovira/core/state/settle';
import { switchMap, takeUntil } from 'rxjs';
import { InsightsApiService } from './insights-api.service';
import { InsightsActions, InsightsApiActions, type InsightsState } from './insights.slice';

const failureOf = (part: keyof InsightsState) => (error: unknown) => InsightsApiActions.loadFailed({ part, error });

@Injectable()
export class UsageInsightsEffects {
  private readonly actions = inject(Actions);
  private readonly apiService = inject(InsightsApiService);
  private readonly settle = injectSettle();

  readonly loadUsage$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadUsage),
      switchMap(() =>
        this.settle(
          this.apiService.getUsageInsights(),
          usage => InsightsApiActions.usageLoaded({ usage }),
          failureOf('usage'),
        ),
      ),
    ),
  );
}

@Injectable()
export class TeamInsightsEffects {
  private readonly actions = inject(Actions);
  private readonly apiService = inject(InsightsApiService);
  private readonly settle = injectSettle();

  readonly loadDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadDetail),
      switchMap(({ id }) =>
        this.settle(
          this.apiService.getTeamInsights(id),
          detail => InsightsApiActions.detailLoaded({ detail }),
          failureOf('detail'),
        ),
      ),
    ),
  );

  readonly loadSummary$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadSummary),
      switchMap(({ id }) =>
        this.settle(
          this.apiService.getTeamInsights(id),
          summary => InsightsApiActions.summaryLoaded({ summary }),
          failureOf('summary'),
        ),
      ),
    ),
  );

  readonly loadIndicator$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadIndicator),
      switchMap(({ id, indicator, direct }) =>
        this.settle(
          this.apiService.getIndicatorInsights(id, indicator, direct),
          answer => InsightsApiActions.indicatorLoaded({ indicator: answer }),
          failureOf('indicator'),
        ),
      ),
    ),
  );

  readonly loadMoreEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadMoreEmployees),
      switchMap(({ id, indicator, direct, category, start, count }) =>
        this.settle(
          this.apiService.getMoreEmployees(id, indicator, direct, category, start, count),
          employees => InsightsApiActions.moreEmployeesLoaded({ indicator, category, employees }),
          failureOf('moreEmployees'),
        ).pipe(takeUntil(this.actions.pipe(ofType(InsightsActions.loadIndicator)))),
      ),
    ),
  );
}
