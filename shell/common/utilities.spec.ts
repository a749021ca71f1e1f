/*
 * Checks the Base64 helpers and the property helpers, mainly at their edges: characters beyond one
 * byte, bytes that aren't UTF-8, and falsy or missing values.
 */
import {
  b64DecodeJSON,
  b64DecodeText,
  b64EncodeAnyJSON,
  b64EncodeJSON,
  b64EncodeStr,
  checkPropByPath,
  getPropByPath,
  isEmpty,
} from './utilities';

// ë is U+00EB and fits into a byte; Ł is U+0141, on which `btoa` throws.
test('Base64 of JSON accepts accented Latin letters, and refuses characters that need more than a byte', () => {
  expect(b64DecodeJSON(b64EncodeJSON({ name: 'Zoë' }))).toEqual({ name: 'Zoë' });
  expect(() => b64EncodeJSON({ name: 'Łucja' })).toThrow();
  expect(b64EncodeStr(false)).toBe(btoa('false'));
});

// The emoji is two UTF-16 units, each escaped by itself, and `JSON.parse` joins them again.
test('Base64 for any text can be decoded byte by byte and as UTF-8', () => {
  const menu = { label: 'Łucja – 給与 🙂 é' };
  const stored = b64EncodeAnyJSON(menu);
  expect(b64DecodeJSON(stored)).toEqual(menu);
  expect(JSON.parse(b64DecodeText(stored))).toEqual(menu);
});

// The first text holds the two UTF-8 bytes of é. The second holds the single byte E9, an
// incomplete sequence, so the strict decoder throws and the fallback applies.
test('text from elsewhere is decoded as UTF-8, or byte by byte if it isn’t UTF-8', () => {
  expect(b64DecodeText('w6k=')).toBe('é');
  expect(b64DecodeText(b64EncodeStr('é'))).toBe('é');
});

// The default replaces only undefined: a 0 or null that ends the walk is returned as it is.
test.each([
  [{ a: { b: 0 } }, 'a.b', 0],
  [{ a: { b: 1 } }, ['a', 'b'], 1],
  [{ a: {} }, 'a.b', 'default'],
  [{ a: 0 }, 'a.b', 0],
  [null, 'a.b', null],
  [undefined, 'a', 'default'],
])('getPropByPath of %j at %j is %j', (object, path, expected) => {
  expect(getPropByPath(object, path, 'default')).toBe(expected);
});

test('checkPropByPath returns the object itself if there is no path', () => {
  expect(checkPropByPath(undefined, 'a')).toBeUndefined();
  expect(checkPropByPath({ a: { b: 1 } }, 'a.b')).toBe(1);
  expect(checkPropByPath({ a: 1 }, 'b')).toBeNull();
});

test.each([
  [{ a: 1 }, false],
  [[0], false],
  [{}, true],
  [[], true],
  ['text', true],
  [5, true],
  [null, true],
])('isEmpty(%j) is %s', (value, expected) => expect(isEmpty(value)).toBe(expected));
