/** What working time is booked on. Plain data, shared with the server. */
import type { VaqChoice } from '../vaq-api';
import type { LaborMetricDisplayType } from '../vaq-values';

/** Answers `VaqLaborMetricData`. */
export const VAQ_LABOR_METRICS_PATH = '/api/v1/ta/personas/:personaId/labor-metrics';

export interface VaqLaborMetricSetting {
  /** `valueTypeNameKey` is a key of `getLaborMetricValueType`. */
  laborMetric: { code: string; nameKey: string; valueTypeNameKey: string };
  required: boolean;
}

/** What a timesheet configuration group says about labor metrics. */
export interface VaqLaborMetricConfig {
  laborMetricSettings: VaqLaborMetricSetting[];
  laborMetricDisplayType: `${LaborMetricDisplayType}`;
}

/** By the code of the metric. */
export type VaqLaborMetricMap = Record<string, VaqChoice | string | number>;

/** One choice of a level, and what it allows on the next. */
export interface VaqCascadeDetail {
  lmCode: string;
  laborMetricChoice: VaqChoice;
  cascadeDetails?: VaqCascadeDetail[];
}

export interface VaqCascade {
  id: string;
  /** Codes of metrics, the first level first. */
  levels: string[];
}

export interface VaqLaborMetricData {
  /** By the code of the metric. */
  choices: Record<string, VaqChoice[] | undefined>;
  cascades: VaqCascade[];
  /** The first level of each cascade, by its id. */
  cascadeData: Record<string, VaqCascadeDetail[] | undefined>;
}
