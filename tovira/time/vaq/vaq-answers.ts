import { VaqPunchType } from './vaq-values';

/** Their values are compared with the app's own, which are in capitals. */
const ENUMERATIONS = new Set([
  'accrualUnit',
  'displayUnit',
  'durationDisplayOption',
  'durationTimeFormatDisplayOption',
  'errorType',
  'geofenceEnforcement',
  'laborMetricDisplayType',
  'payTypeDisplayType',
  'punchTypes',
  'stage',
  'status',
  'timeCodeDataType',
  'timeCodeDisplayType',
  'timeCodeEntryType',
  'timeEditType',
  'visibilityType',
]);

/** Values of `type` that the app knows. Others, such as those of issues, are the server's own codes and stay as they are. */
const TYPES = new Set<string>([
  ...Object.values(VaqPunchType),
  // Days of a timesheet
  ...['TIME_CLOCK', 'TIME_ENTRY'],
  // Its change history
  ...['ADDED', 'CHANGED', 'DELETED'],
  // Balance transactions
  ...['ACCRUAL', 'TAKEN', 'MANUAL'],
]);

function readValue(name: string, value: unknown): unknown {
  if (Array.isArray(value)) return value.filter(entry => entry !== null).map(entry => readValue(name, entry));
  if (typeof value === 'string' && /^\w+$/.test(value)) {
    const inCapitals = value.toUpperCase();
    return ENUMERATIONS.has(name) || (name === 'type' && TYPES.has(inCapitals)) ? inCapitals : value;
  }
  if (typeof value === 'number' && /^id$|I[dD]$/.test(name)) return String(value);
  return readAnswer(value);
}

/**
 * An answer as the app reads it. What is empty may come as null or be missing: here it is always missing, so that one
 * default covers both. Ids are texts, as in addresses.
 */
export function readAnswer<Answer>(answer: Answer): Answer;
export function readAnswer(answer: unknown): unknown {
  if (Array.isArray(answer)) return readValue('', answer);
  if (typeof answer !== 'object' || answer === null) return answer;
  return Object.fromEntries(
    Object.entries(answer).flatMap(([name, value]: [string, unknown]) =>
      value === null ? [] : [[name, readValue(name, value)]],
    ),
  );
}
