/*
 * Fetches insights from the gateway and fills the gaps in the answers, so that the store and the
 * pages can rely on lists and counts being there. Defaults in a spread or a destructuring do not
 * replace null, which is why `withoutNulls` comes before them. Errors are not caught here but go
 * on to the subscriber.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient, memberOf, withoutNulls } from '@frame/http';
import { map, type Observable } from 'rxjs';
import {
  InsightRating,
  InsightsPath,
  type Indicator,
  type IndicatorAnswer,
  type IndicatorInsights,
  type IndicatorSummary,
  type InsightCategory,
  type InsightEmployee,
  type InsightMetric,
  type TeamInsightsAnswer,
  type TeamInsightsRecord,
  type UsageAnswer,
  type UsageInsights,
} from './insights-api';
import { METRIC_TEXTS } from './metrics';

/** Leaves out metrics that this version of the app doesn't know. */
const indicatorsOf = (indicators: IndicatorSummary[] = []): Indicator[] =>
  indicators
    .filter(({ metric }) => metric in METRIC_TEXTS)
    .map(indicator => ({ history: [], ...indicator, rating: memberOf(InsightRating, indicator.rating) }));

@Injectable({ providedIn: 'root' })
export class InsightsApiService {
  private readonly gateway = inject(GatewayClient);

  getUsageInsights(): Observable<UsageInsights> {
    // Defaults stand before the spread, so what the answer holds wins. `visitors` is merged field
    // by field: an answer with only ios 5 becomes ios 5, android 0 and browser 0.
    return this.gateway.get<UsageAnswer>(InsightsPath.usage).pipe(
      map(withoutNulls),
      map(usage => ({ pages: [], ...usage, visitors: { ios: 0, android: 0, browser: 0, ...usage.visitors } })),
    );
  }

  getTeamInsights(id: string): Observable<TeamInsightsRecord> {
    // Both the detail and the summary of a person are loaded through this request.
    return this.gateway.get<TeamInsightsAnswer>(InsightsPath.person, { params: { id } }).pipe(
      map(withoutNulls),
      map(({ indicators = {}, ...record }) => {
        // A scope that the answer lacks is undefined here and becomes an empty list through the
        // default parameter of `indicatorsOf`.
        const { employee, team, teamDirect } = indicators;
        return {
          ...record,
          indicators: {
            employee: indicatorsOf(employee),
            team: indicatorsOf(team),
            teamDirect: indicatorsOf(teamDirect),
          },
        };
      }),
    );
  }

  getIndicatorInsights(id: string, indicator: InsightMetric, direct: boolean): Observable<IndicatorInsights> {
    // `metric` is set after the spread, so it is always the indicator that was asked for. The
    // reducer compares it when more employees arrive.
    return this.gateway
      .get<IndicatorAnswer>(InsightsPath.indicator, { params: { id, indicator }, query: { direct } })
      .pipe(
        map(withoutNulls),
        map(insights => ({
          drivers: [],
          ...insights,
          metric: indicator,
          categories: (insights.categories ?? []).map(group => {
            // A group without a total counts the employees it came with: three employees and no
            // total give 3.
            const { employees = [] } = group;
            return { ...group, employees, total: group.total ?? employees.length };
          }),
        })),
      );
  }

  getMoreEmployees(
    id: string,
    indicator: InsightMetric,
    direct: boolean,
    category: InsightCategory,
    start: number,
    count: number,
  ): Observable<InsightEmployee[]> {
    return this.gateway.getList(InsightsPath.employees, {
      params: { id, indicator },
      query: { direct, category, start, count },
    });
  }
}
