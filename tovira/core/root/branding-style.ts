import type { CustomBranding } from '../branding/branding-api';

type Colors = CustomBranding['colors'] | null | undefined;

/** A name, a hex value or a colour function of plain numbers. `CSS.supports` alone accepts anything with a `var()`. */
const PLAIN_COLOR = /^(#[\da-f]{3,8}|[a-z]+|(rgba?|hsla?|hwb|lab|lch|oklab|oklch)\([\w\s.,%/+-]*\))$/i;

/** Only a colour: what the server sends must not bring other rules or addresses into the page. */
const isColor = (text: unknown): text is string =>
  typeof text === 'string' && PLAIN_COLOR.test(text.trim()) && CSS.supports('color', text);

/** The company's colours for the tops of the pages, as an inline style. */
export function brandingStyle(colors: Colors): string {
  if (!isColor(colors?.header) || !isColor(colors.onHeader)) return '';
  return `--pla-header: ${colors.header}; --pla-on-header: ${colors.onHeader}`;
}

/** The same for the design system, whose brand colour text and marks on the pages take: it makes sure that they are seen. */
export function themeOf(colors: Colors) {
  if (!isColor(colors?.header)) return undefined;
  return { brand: { background: colors.header, contrast: isColor(colors.onHeader) ? colors.onHeader : undefined } };
}
