import {
  LABOR_METRIC_FIELDS,
  type VaqBookedLabor,
  type VaqLaborMetricMap,
  type VaqTimesheetConfigGroup,
} from '@tovira/time';

const FIELDS: Record<string, string | undefined> = LABOR_METRIC_FIELDS;

/** The field of an entry that carries a built-in metric. A company's own metric keeps its code. */
export const mapKeyToLaborMetricOnEdit = (code: string) => FIELDS[code] ?? code;

/** Built-in metrics become fields of the entry, the others its `customLmValues`. */
export function setLaborMetricsOnBody<Body extends object>(
  body: Body,
  values: VaqLaborMetricMap,
  settings: VaqTimesheetConfigGroup['laborMetricSettings'],
): Body & VaqBookedLabor {
  const entries = Object.entries(values);
  const nonCustom = entries
    .filter(([code]) => FIELDS[code])
    .map(([code, value]) => [mapKeyToLaborMetricOnEdit(code), value] as const);
  const customLmValues = entries.flatMap(([code, given]) => {
    const metric = settings.find(({ laborMetric }) => laborMetric.code === code)?.laborMetric;
    if (FIELDS[code] || !metric) return [];
    const value =
      typeof given === 'object' ? { id: given.id, code: given.code, description: given.description } : given;
    return { value, laborMetric: { id: metric.id, code } };
  });
  return { ...body, ...Object.fromEntries(nonCustom), ...(customLmValues.length ? { customLmValues } : {}) };
}
