import type { CustomBranding } from '@frame/contracts';

type Colors = CustomBranding['colors'] | null | undefined;

/** Only a colour: what the server sends must not bring other rules into the page. */
const isColor = (text: unknown): text is string => typeof text === 'string' && CSS.supports('color', text);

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
  return isColor(colors?.header) ? { brand: { background: colors.header, contrast: colors.onHeader } } : undefined;
}
