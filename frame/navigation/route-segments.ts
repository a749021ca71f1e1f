/**
 * A registry route as the router's path segments, its ":name" segments filled with the values. The router encodes each
 * segment, so a value can hold any character; a name without a value stays as it is.
 */
export function fillRoute(route: string, params: Record<string, unknown> | null | undefined): string[] {
  return route.split('/').map(segment => {
    const value = segment.startsWith(':') ? params?.[segment.slice(1)] : undefined;
    if (value === undefined || value === null) return segment;
    const text = String(value);
    if (text === '.' || text === '..') throw new Error(`"${text}" cannot be a part of the route ${route}.`);
    return text;
  });
}
