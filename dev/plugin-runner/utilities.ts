/** Splits a text into chunks of `size` characters. The last one contains the rest. */
export function chunkSubstr(text = '', size = 0): string[] {
  if (!size) return [];
  return Array.from({ length: Math.ceil(text.length / size) }, (_, at) => text.slice(at * size, (at + 1) * size));
}

/** Follows a path into an object. Returns the first falsy value on the way, or the value at the end. */
export function checkPropByPath(object: unknown, path: string | readonly string[]): unknown {
  const keys = typeof path === 'string' ? path.split('.') : path;
  return keys.reduce((value, key) => value && (value as Record<string, unknown>)[key], object);
}

export function getPropByPath(object: unknown, path: string | readonly string[], fallback?: unknown): unknown {
  const value = checkPropByPath(object, path);
  return value === undefined ? fallback : value;
}

/** Everything is empty except an object with at least one own key. */
export const isEmpty = (value: unknown): boolean =>
  typeof value !== 'object' || value === null || Object.keys(value).length === 0;
