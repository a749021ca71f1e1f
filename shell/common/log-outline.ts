/** Fields that identify a message and tell how it ended. */
const TELLING = ['action', 'requestId', 'requestID', 'respondingTo', 'success', 'status', 'responseCode'];

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/**
 * Describes a message, an answer or a record for the log: what identifies it, and the names of its fields. Their values
 * may be personal data.
 */
export function outlineForLog(value: unknown): unknown {
  if (Array.isArray(value)) return `[${value.length}]`;
  if (!isRecord(value)) return value == null ? value : typeof value;
  const entries = Object.entries(value);
  return {
    ...Object.fromEntries(entries.filter(([name, item]) => TELLING.includes(name) && typeof item !== 'object')),
    fields: entries.flatMap(([name, item]) =>
      isRecord(item) ? Object.keys(item).map(inner => `${name}.${inner}`) : name,
    ),
  };
}
