import { Injectable, inject } from '@angular/core';
import { GatewayClient, withoutNulls } from '@frame/http';
import { map, type Observable } from 'rxjs';
import {
  InsightsPath,
  type IndicatorAnswer,
  type IndicatorInsights,
  type InsightCategory,
  type InsightEmployee,
  type InsightMetric,
  type TeamInsightsAnswer,
  type TeamInsightsRecord,
  type UsageInsights,
} from './insights-api';

@Injectable({ providedIn: 'root' })
export class InsightsApiService {
  private readonly gateway = inject(GatewayClient);

  getUsageInsights(): Observable<UsageInsights> {
    return this.gateway.get(InsightsPath.usage);
  }

  getTeamInsights(id: string): Observable<TeamInsightsRecord> {
    return this.gateway.get<TeamInsightsAnswer>(InsightsPath.person, { params: { id } }).pipe(
      map(record => ({
        ...record,
        indicators: { employee: [], team: [], teamDirect: [], ...withoutNulls(record.indicators ?? {}) },
      })),
    );
  }

  getIndicatorInsights(id: string, indicator: InsightMetric, direct: boolean): Observable<IndicatorInsights> {
    return this.gateway
      .get<IndicatorAnswer>(InsightsPath.indicator, { params: { id, indicator }, query: { direct } })
      .pipe(map(insights => ({ drivers: [], categories: [], ...withoutNulls(insights) })));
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
