/**
 * Use these functions for all values in addresses. Ids may come from a route, a message or a server: without encoding,
 * they could change the path or add a query.
 */

type PathValue = string | number;

/** Encodes a value for one segment of a path. */
export function pathSegment(value: PathValue): string {
  return insideFolder(encodeURIComponent(String(value)));
}

/**
 * Refuses "." and ".." in a path. Browsers resolve them even if they are encoded, and some proxies do so even between
 * encoded slashes.
 */
export function insideFolder(path: string): string {
  if (/(^|[/\\]|%2f|%5c)(\.|%2e){1,2}([/\\]|%2f|%5c|$)/i.test(path)) {
    throw new Error('"." and ".." cannot be a part of a path.');
  }
  return path;
}

/** A path with values in it: path`api/v1/employees/${id}/profile`. */
export function path(texts: TemplateStringsArray, ...values: PathValue[]): string {
  return texts.reduce((soFar, text, index) => soFar + pathSegment(values[index - 1]) + text);
}

/**
 * A path at the company's gateway. Stand-in routes take it as it is, so it always begins with a slash. An object of
 * paths needs `as const` to have this type.
 */
export type GatewayPath = `/${string}`;

export type PathParams = Readonly<Record<string, PathValue>>;

/** A path with its ":name" segments filled. Refuses a missing value, and a path that would lead out of its folder. */
export function fillPath(pattern: string, params: PathParams = {}): string {
  const filled = pattern.replace(/(^|\/):([A-Za-z]\w*)/g, (_match, slash: string, name: string) => {
    const value = params[name] ?? '';
    if (value === '') throw new Error(`The path "${pattern}" needs a value for "${name}".`);
    return slash + pathSegment(value);
  });
  insideFolder(filled.split('?')[0]);
  return filled;
}

type QueryValue = string | number | boolean | null | undefined;
export type QueryValues = Readonly<Record<string, QueryValue | readonly QueryValue[]>>;

/** Returns "?a=1&b=2" for the values that are set, or "" for none. An array repeats the name for each value. */
export function query(values: QueryValues): string {
  const pairs = Object.entries(values).flatMap(([name, value]) =>
    [value]
      .flat()
      .filter(single => single !== null && single !== undefined)
      .map(single => `${encodeURIComponent(name)}=${encodeURIComponent(String(single))}`),
  );
  return pairs.length ? `?${pairs.join('&')}` : '';
}

/** Joins the parts of an address with single slashes. */
export function joinUrl(base: string, ...parts: string[]): string {
  return parts.reduce((url, part) => `${url.replace(/\/+$/, '')}/${part.replace(/^\/+/, '')}`, base);
}

/** Whether an address from a server is http(s). Others, such as "javascript:", would run in the app. */
export const isWebAddress = (address: unknown): address is string =>
  typeof address === 'string' && /^https?:\/\//i.test(address);
