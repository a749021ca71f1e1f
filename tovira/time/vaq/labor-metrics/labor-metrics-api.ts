/** What working time is booked on. Plain data, shared with the server. */
import type { VaqChoice } from '../vaq-api';
import type { LaborMetricDisplayType } from '../vaq-values';

/** Returns `VaqLaborMetricData`. */
export const VAQ_LABOR_METRICS_PATH = '/api/v1/ta/personas/:personaId/labor-metrics';

interface VaqLaborMetricSetting {
  /** `valueTypeNameKey` is a key of `getLaborMetricValueType`. */
  laborMetric: { code: string; nameKey: string; valueTypeNameKey: string };
  required?: boolean;
}

/** The settings for labor metrics in a timesheet configuration group. */
export interface VaqLaborMetricConfig {
  laborMetricSettings: VaqLaborMetricSetting[];
  laborMetricDisplayType?: `${LaborMetricDisplayType}`;
}

/** By the code of the metric. Some metrics take several choices. */
export type VaqLaborMetricMap = Record<string, VaqChoice | VaqChoice[] | string | number>;

/** One choice on a level, and the choices that it allows on the next level. */
export interface VaqCascadeDetail {
  lmCode: string;
  laborMetricChoice: VaqChoice;
  cascadeDetails?: VaqCascadeDetail[];
}

export interface VaqCascade {
  id: string;
  /** The codes of the metrics, starting with the first level. */
  levels: string[];
}

export interface VaqLaborMetricData {
  /** By the code of the metric. */
  choices: Record<string, VaqChoice[] | undefined>;
  cascades: VaqCascade[];
  /** The first level of each cascade, by its id. */
  cascadeData: Record<string, VaqCascadeDetail[] | undefined>;
}
