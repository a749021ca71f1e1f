import { Injectable } from '@angular/core';
import { map } from 'rxjs';
import { VaqTimesheetPath, type VaqLaborMetric } from '../timesheets/vaq-timesheets-api';
import { VaqCompanyScopedService } from '../vaq-company-scoped-service';
import { VAQ_LABOR_METRICS_PATH, type VaqLaborMetricData } from './labor-metrics-api';

@Injectable({ providedIn: 'root' })
export class VaqLaborMetricService extends VaqCompanyScopedService {
  getAllLaborMetrics() {
    return this.getOfCompany<VaqLaborMetric[]>(VaqTimesheetPath.laborMetrics);
  }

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
