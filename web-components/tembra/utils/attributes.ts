import { runsCode } from '../foundation/icons/safe-svg';

export function toCamelCase(name: string): string {
  return name.replace(/-+(\w)/g, (_, letter: string) => letter.toUpperCase());
}

interface InheritOptions {
  /** Remove the attributes from the host, so that assistive technology finds them only once. */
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

/** Names that Stencil's renderer doesn't treat as plain attributes. */
const NOT_PLAIN = /^(style|innerhtml|outerhtml|ref|key|(attr|prop):.*)$/i;

/** The attributes of a record that comes from outside, without those that could run code. */
export function getPlainAttributes(record: Record<string, unknown> | null | undefined): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(record ?? {}).filter(
      ([name, value]) => !NOT_PLAIN.test(name) && !runsCode({ name, value: String(value) }),
    ),
  );
}
