import type { FormControl, FormRecord } from '@angular/forms';
import {
  LABOR_METRIC_FIELDS,
  laborMetricMapOf,
  type LaborMetricFormValues,
  type VaqBookedLabor,
  type VaqChoice,
  type VaqLaborMetricMap,
} from '@tovira/time/vaq';

const FIELDS: Record<string, string | undefined> = LABOR_METRIC_FIELDS;

/** The field of an entry for a built-in metric, or the code of a company's own metric. */
export const mapKeyToLaborMetricOnEdit = (code: string) => FIELDS[code] ?? code;

/**
 * The values of a form. Metrics that are no longer in the configuration have no field and stay as they were `before`.
 */
export function laborMetricsOf(
  { controls }: FormRecord<FormControl<LaborMetricFormValues[string]>>,
  before?: VaqLaborMetricMap | null,
): VaqLaborMetricMap {
  const unlisted = Object.entries(before ?? {}).filter(([code]) => !controls[code]);
  const values = Object.entries(controls).map(([code, { value }]) => [code, value] as const);
  return { ...Object.fromEntries(unlisted), ...laborMetricMapOf(Object.fromEntries(values)) };
}

const plain = ({ id, code, description }: VaqChoice): VaqChoice => ({ id, code, description });

/** Built-in metrics become fields of the entry, the others its `customLmValues`. */
export function setLaborMetricsOnBody<Body extends object>(
  body: Body,
  values: VaqLaborMetricMap,
  settings: readonly { laborMetric: { id: string; code: string } }[],
): Body & VaqBookedLabor {
  const entries = Object.entries(values);
  const nonCustom = entries
    .filter(([code]) => FIELDS[code])
    .map(([code, value]) => [mapKeyToLaborMetricOnEdit(code), value] as const);
  const customLmValues = entries.flatMap(([code, given]) => {
    const metric = settings.find(({ laborMetric }) => laborMetric.code === code)?.laborMetric;
    if (FIELDS[code] || !metric) return [];
    const value = Array.isArray(given) ? given.map(plain) : typeof given === 'object' ? plain(given) : given;
    return { value, laborMetric: { id: metric.id, code } };
  });
  return { ...body, ...Object.fromEntries(nonCustom), ...(customLmValues.length ? { customLmValues } : {}) };
}
