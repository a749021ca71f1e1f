/** Base64 of a text, one byte per character. Throws on a character above U+00FF. */
export function b64EncodeStr(text: unknown): string {
  return btoa(String(text));
}

/** The text behind a Base64 text, one character per byte. */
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
 * Base64 of a value's JSON text for values that may hold any character. Those outside ASCII are written as JSON
 * escapes, so that readers of bytes and readers of UTF-8 get the same value.
 */
export function b64EncodeAnyJSON(value: unknown): string {
  const escape = (character: string) => '\\u' + character.charCodeAt(0).toString(16).padStart(4, '0');
  return b64EncodeStr(JSON.stringify(value).replace(/[\u0080-\uffff]/g, escape));
}

/**
 * The text behind a Base64 text written by somebody else: UTF-8, or, where the bytes are not UTF-8, one character per
 * byte as `b64EncodeStr` writes it.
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
 * The value at a path ("a.b" or ["a", "b"]). A false value met on the way ends the walk and is the result; an absent
 * one gives the default.
 */
export function getPropByPath(object: unknown, path: string | string[], defaultValue: unknown = null): unknown {
  let current = object;
  for (const key of keysOf(path)) {
    if (!current) break;
    current = (current as Record<string, unknown>)[key];
  }
  return current === undefined ? defaultValue : current;
}

/** As `getPropByPath`, but an absent object is given back as it is. */
export function checkPropByPath(object: unknown, path: string | string[]): unknown {
  const [first, ...rest] = keysOf(path);
  if (!object || first === undefined) return object;
  return getPropByPath((object as Record<string, unknown>)[first], rest);
}

/** False only for a record, list or function with something in it; texts and numbers count as empty. */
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
