/*
 * Turns the load actions of the insights slice into requests and their results into API actions,
 * which the reducer stores. Whatever belongs to a person is grouped by id: within a group a new
 * request replaces the running one, while groups run side by side. Loading one person therefore
 * does not cancel another, whose page may still be open below. Answers and failures carry the id,
 * so the reducer can find the right entry.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { filter, groupBy, mergeMap, switchMap, takeUntil } from 'rxjs';
import { InsightsApiService } from './insights-api.service';
import { InsightsActions, InsightsApiActions } from './insights.slice';

/**
 * Derived from the action, so the list of parts is kept in one place.
 */
type Part = Parameters<typeof InsightsApiActions.loadFailed>[0]['part'];

/**
 * Takes the part and the id first and the error later, which gives `settle` a function of the
 * error alone.
 */
const failureOf = (part: Part, id: string) => (error: unknown) => InsightsApiActions.loadFailed({ part, id, error });

@Injectable()
export class UsageInsightsEffects {
  private readonly apiService = inject(InsightsApiService);
  private readonly loadOn = injectLoadOn();

  /**
   * Usage belongs to no person, so it needs no grouping and has a failure action of its own
   * without an id.
   */
  readonly loadUsage$ = this.loadOn(
    InsightsActions.loadUsage,
    () => this.apiService.getUsageInsights(),
    usage => InsightsApiActions.usageLoaded({ usage }),
    error => InsightsApiActions.usageFailed({ error }),
  );
}

@Injectable()
export class TeamInsightsEffects {
  private readonly actions = inject(Actions);
  private readonly apiService = inject(InsightsApiService);
  private readonly settle = injectSettle();

  /**
   * `mergeMap` receives one stream per id, and `switchMap` works inside that stream. For loads of
   * A, B and A again, the second A cancels the first, while B runs on.
   */
  readonly loadDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadDetail),
      groupBy(({ id }) => id),
      mergeMap(
        switchMap(({ id }) =>
          this.settle(
            this.apiService.getTeamInsights(id),
            detail => InsightsApiActions.detailLoaded({ id, detail }),
            failureOf('detail', id),
          ),
        ),
      ),
    ),
  );

  /**
   * Sends the same request as `loadDetail$` but reports it as a summary. With separate effects,
   * the team page and the employee page neither cancel each other's request nor overwrite each
   * other's entry.
   */
  readonly loadSummary$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadSummary),
      groupBy(({ id }) => id),
      mergeMap(
        switchMap(({ id }) =>
          this.settle(
            this.apiService.getTeamInsights(id),
            summary => InsightsApiActions.summaryLoaded({ id, summary }),
            failureOf('summary', id),
          ),
        ),
      ),
    ),
  );

  /**
   * Grouped by the person only and not by indicator: choosing another indicator, or switching
   * `direct`, drops the earlier request, so a late answer cannot replace the newer choice.
   */
  readonly loadIndicator$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadIndicator),
      groupBy(({ id }) => id),
      mergeMap(
        switchMap(({ id, indicator, direct }) =>
          this.settle(
            this.apiService.getIndicatorInsights(id, indicator, direct),
            answer => InsightsApiActions.indicatorLoaded({ id, indicator: answer }),
            failureOf('indicator', id),
          ),
        ),
      ),
    ),
  );

  /**
   * More employees are added to the list on show, so the request ends as soon as the same person's
   * indicator is loaded anew. Otherwise rows of the old list could land in the new one.
   * `takeUntil` sits on the inner request, which leaves the effect itself listening. A second
   * request for the same person also replaces the first, even for another category.
   */
  readonly loadMoreEmployees$ = createEffect(() =>
    this.actions.pipe(
      ofType(InsightsActions.loadMoreEmployees),
      groupBy(({ id }) => id),
      mergeMap(
        switchMap(({ id, indicator, direct, category, start, count }) =>
          this.settle(
            this.apiService.getMoreEmployees(id, indicator, direct, category, start, count),
            employees => InsightsApiActions.moreEmployeesLoaded({ id, indicator, category, employees }),
            failureOf('moreEmployees', id),
          ).pipe(
            takeUntil(
              this.actions.pipe(
                ofType(InsightsActions.loadIndicator),
                filter(load => load.id === id),
              ),
            ),
          ),
        ),
      ),
    ),
  );
}
