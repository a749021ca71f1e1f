/** The text in pieces of `size` characters; the last holds the rest. */
export function chunkSubstr(text = '', size = 0): string[] {
  if (!size) return [];
  return Array.from({ length: Math.ceil(text.length / size) }, (_, at) => text.slice(at * size, (at + 1) * size));
}

/** Stops at the first value that counts as false and gives that one. */
export function checkPropByPath(object: unknown, path: string | readonly string[]): unknown {
  const keys = typeof path === 'string' ? path.split('.') : path;
  return keys.reduce((value, key) => value && (value as Record<string, unknown>)[key], object);
}

export function getPropByPath(object: unknown, path: string | readonly string[], fallback?: unknown): unknown {
  const value = checkPropByPath(object, path);
  return value === undefined ? fallback : value;
}

/** Only an object with a key of its own is not empty. */
export const isEmpty = (value: unknown): boolean =>
  typeof value !== 'object' || value === null || Object.keys(value).length === 0;
