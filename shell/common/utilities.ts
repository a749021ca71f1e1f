/** Base64 of a text, one byte per character. Throws on a character above U+00FF. */
export function b64EncodeStr(text: unknown): string {
  return btoa(String(text));
}

/** Decodes Base64, one character per byte. */
export function b64DecodeStr(text: string): string {
  return atob(text);
}

/** Base64 of a value's JSON text. Throws on a character above U+00FF: for free text use `b64EncodeAnyJSON`. */
export function b64EncodeJSON(value: unknown): string {
  return b64EncodeStr(JSON.stringify(value));
}

export function b64DecodeJSON<Value = unknown>(text: string): Value {
  return JSON.parse(b64DecodeStr(text)) as Value;
}

/**
 * Base64 of a value's JSON, for any characters. Those outside ASCII are escaped, so that it can be decoded byte by byte
 * or as UTF-8.
 */
export function b64EncodeAnyJSON(value: unknown): string {
  const escape = (character: string) => '\\u' + character.charCodeAt(0).toString(16).padStart(4, '0');
  return b64EncodeStr(JSON.stringify(value).replace(/[\u0080-\uffff]/g, escape));
}

/**
 * Decodes Base64 from elsewhere as UTF-8. If it isn't UTF-8, returns one character per byte, as written by
 * `b64EncodeStr`.
 */
export function b64DecodeText(text: string): string {
  const characters = b64DecodeStr(text);
  try {
    const bytes = Uint8Array.from(characters, character => character.charCodeAt(0));
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return characters;
  }
}

const keysOf = (path: string | string[]) => (typeof path === 'string' ? path.split('.').filter(Boolean) : path);

/**
 * Returns the value at a path ("a.b" or ["a", "b"]). Stops at a falsy value on the way and returns it. Returns the
 * default if a value is missing.
 */
export function getPropByPath(object: unknown, path: string | string[], defaultValue: unknown = null): unknown {
  let current = object;
  for (const key of keysOf(path)) {
    if (!current) break;
    current = (current as Record<string, unknown>)[key];
  }
  return current === undefined ? defaultValue : current;
}

/** Like `getPropByPath`, but returns a missing object as it is. @public */
export function checkPropByPath(object: unknown, path: string | string[]): unknown {
  const [first, ...rest] = keysOf(path);
  if (!object || first === undefined) return object;
  return getPropByPath((object as Record<string, unknown>)[first], rest);
}

/** False only for objects, arrays and functions that have properties: strings and numbers count as empty. @public */
export function isEmpty(value: unknown): boolean {
  const holdsKeys = typeof value === 'function' || (typeof value === 'object' && value !== null);
  return !holdsKeys || Object.keys(value).length === 0;
}

/** Removes from a table the first entry with the given entry's request id. */
export function clearRequestArrayItem(
  table: { requestID: number }[],
  { requestID }: { requestID: number | string },
): void {
  const index = table.findIndex(entry => entry.requestID === Number(requestID));
  if (index >= 0) table.splice(index, 1);
}
