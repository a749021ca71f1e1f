/** Their values are compared with the app's own, which are in capitals. */
const ENUMERATIONS = new Set([
  'accrualUnit',
  'displayUnit',
  'durationDisplayOption',
  'durationTimeFormatDisplayOption',
  'errorType',
  'geofenceEnforcement',
  'stage',
  'status',
  'timeCodeDataType',
  'timeCodeEntryType',
  'timeEditType',
]);

function readValue(name: string, value: unknown): unknown {
  if (typeof value === 'string' && ENUMERATIONS.has(name) && /^\w+$/.test(value)) return value.toUpperCase();
  if (typeof value === 'number' && /^id$|I[dD]$/.test(name)) return String(value);
  return readAnswer(value);
}

/**
 * An answer as the app reads it. What is empty may come as null or be missing: here it is always missing, so that one
 * default covers both. Ids are texts, as in addresses.
 */
export function readAnswer<Answer>(answer: Answer): Answer;
export function readAnswer(answer: unknown): unknown {
  if (Array.isArray(answer)) return answer.filter(entry => entry !== null).map(entry => readAnswer(entry as unknown));
  if (typeof answer !== 'object' || answer === null) return answer;
  return Object.fromEntries(
    Object.entries(answer).flatMap(([name, value]: [string, unknown]) =>
      value === null ? [] : [[name, readValue(name, value)]],
    ),
  );
}
