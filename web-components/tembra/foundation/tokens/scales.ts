/*
 * Builds the tokens that aren't colours: shadows, radii, breakpoints, spaces and fonts. Plain
 * objects hold the values, and small helpers turn their keys into token names and pass both to
 * `valueToken`. The shadow and radius objects are exported as well, because the style sheet makes
 * one class from each of their entries. Renaming a key there therefore renames a token and a class
 * together.
 */
import { valueToken } from './colors';
import type { DesignToken } from './design-tokens';

/**
 * Takes 16 pixels as one rem, so 24 gives "1.5rem".
 */
const pixels = (count: number) => `${count / 16}rem`;
/**
 * Pads the number in a name to two digits: 4 gives "04", while 16 stays as it is.
 */
const twoDigits = (count: number) => String(count).padStart(2, '0');
const shadows = (offset: number, blur: number, ambientBlur: number) =>
  `0 ${offset}px ${blur}px 0 rgba(0, 0, 0, 0.12), 0 0 ${ambientBlur}px 0 rgba(0, 0, 0, 0.15)`;

const systemFonts = '-apple-system, BlinkMacSystemFont, "Segoe UI", Roboto, "Helvetica Neue", Arial, sans-serif';

/**
 * The position makes the name: index 0 becomes `$zuv_ref_elevation_01`. A shadow inserted in the
 * middle would rename those after it and shift what `elevationUses` picks by index.
 */
export const elevations = [
  shadows(2, 4, 2),
  shadows(3, 6, 2),
  shadows(4, 8, 2),
  shadows(5, 10, 3),
  shadows(6, 12, 3),
  shadows(8, 16, 4),
  shadows(10, 20, 4),
  shadows(12, 24, 5),
  shadows(16, 32, 6),
  shadows(20, 40, 8),
];

/**
 * The indexes count from 0, so `elevations[6]` is the shadow that the table calls 07.
 */
export const elevationUses = {
  card_active: elevations[0],
  card_drag: elevations[6],
  card_enabled: elevations[0],
  card_hover: elevations[3],
  carouselButton: elevations[2],
  drawer: elevations[7],
  floatingContainer: elevations[4],
  modalContainer: elevations[8],
  sliderThumb: elevations[0],
  sticky: elevations[2],
  switch: elevations[0],
};

/**
 * A key of lowercase letters alone, such as `card`, also becomes a custom property of the page;
 * one with an underscore, such as `field_left`, stays a token and a class.
 */
export const radiusUses = {
  focusBorder_circular: '25px',
  focusBorder_large: '6px',
  focusBorder_small: '4px',
  action: '50em',
  action_left: '50em 0 0 50em',
  action_right: '0 50em 50em 0',
  field: '0.375rem',
  field_left: '0.375rem 0 0 0.375rem',
  field_right: '0 0.375rem 0.375rem 0',
  card: '0.375rem',
  container: '0.75rem',
  thumbnail: '0.25rem',
  tooltip: '0.25rem',
};

export const radii = { 100: '0.25rem', 200: '0.375rem', 300: '0.75rem', full: '50em' };

const breakpoints = { xs: 600, sm: 768, md: 960, lg: 1024, xl: 1280, '2xl': 1366, '3xl': 1600 };

const fontFamilies = {
  primary: `"Noto Sans", ${systemFonts}`,
  primaryTight: `"Noto Sans Display", "Noto Sans", ${systemFonts}`,
  primaryCondensed: `"Noto Sans Condensed", "Noto Sans", ${systemFonts}`,
  primaryMono: '"Noto Sans Mono", ui-monospace, SFMono-Regular, Menlo, Consolas, monospace',
  secondary: `"Sorrel Rounded", "Noto Sans", ${systemFonts}`,
};

/**
 * The prefix comes without "$", which is added here. Numbers become text, so the weight 300 is
 * stored as "300".
 */
const group = (prefix: string, entries: Record<string, string | number>) =>
  Object.entries(entries).map(([name, value]) => valueToken(`$${prefix}_${name}`, String(value)));
/**
 * The name keeps the pixels while the value is in rem: 4 in the spacing group gives
 * `$zuv_ref_spacing_04` with "0.25rem".
 */
const pixelGroup = (prefix: string, counts: number[]) =>
  counts.map(count => valueToken(`$${prefix}_${twoDigits(count)}`, pixels(count)));

/** Every value in the token table that isn't a colour. */
export const scaleTokens: readonly DesignToken[] = [
  ...elevations.map((value, index) => valueToken(`$zuv_ref_elevation_${twoDigits(index + 1)}`, value)),
  ...group('zuv_sys_elevation', elevationUses),
  ...group('zuv_sys_radius', radiusUses),
  ...Object.entries(breakpoints).map(([name, width]) => valueToken(`$zuv_ref_breakpoint_${name}`, `${width}px`)),
  valueToken('$zuv_ref_letterSpacing_sm', '-0.2'),
  ...pixelGroup('zuv_ref_lineHeight', [16, 18, 24, 28, 32, 36, 40, 48, 60]),
  ...pixelGroup('zuv_ref_spacing', [1, 2, 4, 8, 16, 24, 32, 40, 48, 56, 64]),
  valueToken('$zuv_sys_size_touch', '2.75rem'),
  valueToken('$zuv_sys_text_maxWidth', '37.5rem'),
  valueToken('$zuv_ref_fontSize_base', '16px'),
  ...pixelGroup('zuv_ref_fontSize', [12, 14, 16, 18, 20, 23, 26, 32, 41, 51]),
  ...group('zuv_ref_fontFamily', fontFamilies),
  ...group('zuv_ref_fontWeight', { light: 300, normal: 400, medium: 500, semibold: 600, bold: 700 }),
  ...group('zuv_ref_fontStyle', { italic: 'italic', normal: 'normal' }),
  ...group('zuv_ref_radius', radii),
];
