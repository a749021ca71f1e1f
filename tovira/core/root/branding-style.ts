import type { CustomBranding } from '../branding/branding-api';

type Colors = CustomBranding['colors'] | null | undefined;

/** A name, a hex value or a colour function of plain numbers. `CSS.supports` alone accepts anything with a `var()`. */
const PLAIN_COLOR = /^(#[\da-f]{3,8}|[a-z]+|(rgba?|hsla?|hwb|lab|lch|oklab|oklch)\([\w\s.,%/+-]*\))$/i;

/** Only a colour: what the server sends must not bring other rules or addresses into the page. */
const isColor = (text: unknown): text is string =>
  typeof text === 'string' && PLAIN_COLOR.test(text.trim()) && CSS.supports('color', text);

/** The company's colours in the page kit's terms, as an inline style. */
export function brandingStyle(colors: Colors): string {
  if (!isColor(colors?.header) || !isColor(colors.onHeader)) return '';
  const { header, onHeader } = colors;
  const mixed = (share: number, other: string) => `color-mix(in srgb, ${header} ${share}%, ${other})`;
  return Object.entries({
    '--ion-color-primary': header,
    '--ion-color-primary-contrast': onHeader,
    '--ion-color-primary-shade': mixed(88, 'black'),
    '--ion-color-primary-tint': mixed(90, 'white'),
  })
    .map(([name, value]) => `${name}: ${value}`)
    .join('; ');
}

/** The same for the design system. */
export function themeOf(colors: Colors) {
  if (!isColor(colors?.header)) return undefined;
  return { brand: { background: colors.header, contrast: isColor(colors.onHeader) ? colors.onHeader : undefined } };
}
