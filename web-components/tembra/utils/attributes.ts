export function toCamelCase(name: string): string {
  return name.replace(/-+(\w)/g, (_, letter: string) => letter.toUpperCase());
}

export interface InheritOptions {
  /** Take the attributes away from the host, so that assistive technology meets them once. */
  removeFromElement?: boolean;
  /** Give each value under its camel-cased name as well. */
  camelCaseAttrs?: boolean;
}

/**
 * The host's values of the named attributes, or the given defaults, to put on an inner element.
 * Options replace the default options as a whole: `{ removeFromElement: true }` gives no camel-cased names.
 */
export function inheritAttributes<T = string | null>(
  defaults: Record<string, T>,
  host: Element,
  options: InheritOptions = { removeFromElement: false, camelCaseAttrs: true },
): Record<string, T | string> {
  const inherited: Record<string, T | string> = {};
  for (const [name, fallback] of Object.entries(defaults)) {
    const value = host.getAttribute(name) ?? fallback;
    inherited[name] = value;
    if (options.camelCaseAttrs) inherited[toCamelCase(name)] = value;
    if (options.removeFromElement && host.hasAttribute(name)) host.removeAttribute(name);
  }
  return inherited;
}
