/*
 * Fetches labor metrics: either as a full list, or as the choices and cascades that the form
 * fields of one persona need.
 */
import { Injectable } from '@angular/core';
import { map } from 'rxjs';
import { VaqTimesheetPath, type VaqLaborMetric } from '../timesheets/vaq-timesheets-api';
import { VaqApiServiceBase } from '../vaq-api-service-base';
import { VAQ_LABOR_METRICS_PATH, type VaqLaborMetricData } from './labor-metrics-api';

@Injectable({ providedIn: 'root' })
export class VaqLaborMetricService extends VaqApiServiceBase {
  /** @param personaId whose company; by default the current one */
  getAllLaborMetrics(personaId?: string) {
    return this.getList<VaqLaborMetric>('ta', VaqTimesheetPath.laborMetrics, { personaId });
  }

  /**
   * Fills in what the answer leaves out, so callers can read `choices`, `cascades` and
   * `cascadeData` without checks. The defaults apply to undefined, not to null.
   */
  getLaborMetrics(personaId: string) {
    return this.get<Partial<VaqLaborMetricData>>('ta', VAQ_LABOR_METRICS_PATH, { params: { personaId } }).pipe(
      map(({ choices = {}, cascades = [], cascadeData = {} }): VaqLaborMetricData => ({
        choices,
        cascades,
        cascadeData,
      })),
    );
  }
}
