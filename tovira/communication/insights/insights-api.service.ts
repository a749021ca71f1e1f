import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import type { Observable } from 'rxjs';
import {
  InsightsPath,
  type IndicatorInsights,
  type InsightCategory,
  type InsightEmployee,
  type InsightMetric,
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
    return this.gateway.get(InsightsPath.person, { params: { id } });
  }

  getIndicatorInsights(id: string, indicator: InsightMetric, direct: boolean): Observable<IndicatorInsights> {
    return this.gateway.get(InsightsPath.indicator, { params: { id, indicator }, query: { direct } });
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
