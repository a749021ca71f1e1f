/**
 * Splits a registry route into segments for the router, and fills in the values of ":name" segments. The router encodes
 * them, so they can contain any character. A name without a value stays as it is.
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
