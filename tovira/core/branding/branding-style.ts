import type { CustomBranding } from './branding-api';

type Colors = CustomBranding['colors'] | null | undefined;

/** A name, a hex value or a colour function of plain numbers. `CSS.supports` alone accepts anything with a `var()`. */
const PLAIN_COLOR = /^(#[\da-f]{3,8}|[a-z]+|(rgba?|hsla?|hwb|lab|lch|oklab|oklch)\([\w\s.,%/+-]*\))$/i;

/** Accepts only colours, so that the server's data can't add other CSS rules or URLs to the page. */
const isColor = (text: unknown): text is string =>
  typeof text === 'string' && PLAIN_COLOR.test(text.trim()) && CSS.supports('color', text);

/** The company's own colour for the page headers, if it has one. */
export const barColor = (colors: Colors): string | undefined =>
  isColor(colors?.header) && isColor(colors.onHeader) ? colors.header : undefined;

/** The company's colours for the page headers, as an inline style. */
export function brandingStyle(colors: Colors): string {
  const header = barColor(colors);
  return header ? `--pla-header: ${header}; --pla-on-header: ${colors?.onHeader}` : '';
}

/**
 * The company's colour as the design system's brand colour, which texts and icons on the pages use. The design system
 * ensures enough contrast.
 */
export function themeOf(colors: Colors) {
  if (!isColor(colors?.header)) return undefined;
  return { brand: { background: colors.header, contrast: isColor(colors.onHeader) ? colors.onHeader : undefined } };
}
