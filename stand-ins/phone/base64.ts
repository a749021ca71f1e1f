/**
 * The format in which web views store values: Base64 of JSON that uses only ASCII characters, so it can be decoded byte
 * by byte or as UTF-8.
 */
export function encodeJson(value: unknown): string {
  const text = JSON.stringify(value).replace(
    /[\u0080-\uffff]/g,
    c => `\\u${c.charCodeAt(0).toString(16).padStart(4, '0')}`,
  );
  return btoa(text);
}

export const encodeText = (text: string): string => btoa(String.fromCharCode(...new TextEncoder().encode(text)));
