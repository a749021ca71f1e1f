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

/**
 * An answer as the app reads it. What is empty may come as null or be missing: here it is always missing, so that one
 * default covers both.
 */
export function readAnswer<Answer>(answer: Answer): Answer;
export function readAnswer(answer: unknown): unknown {
  if (Array.isArray(answer)) return answer.filter(entry => entry !== null).map(entry => readAnswer(entry as unknown));
  if (typeof answer !== 'object' || answer === null) return answer;
  return Object.fromEntries(
    Object.entries(answer).flatMap(([name, value]: [string, unknown]) => {
      if (value === null) return [];
      const isName = ENUMERATIONS.has(name) && typeof value === 'string' && /^\w+$/.test(value);
      return [[name, isName ? value.toUpperCase() : readAnswer(value)]];
    }),
  );
}
