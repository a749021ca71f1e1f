import type { DesignToken } from './design-tokens';

type Surface = 'onDark' | 'onLight';

const BRAND = '#005151';

/** One name for each surface, in the order dark, light. */
function onBoth<Name extends string>(name: Name, onDark: string, onLight: string) {
  return { [`${name}_onDark`]: onDark, [`${name}_onLight`]: onLight } as Record<`${Name}_${Surface}`, string>;
}

/**
 * Every colour of the system by its name, in the order of the token table. The order matters: a search by name takes
 * the first name that contains it, so `surface_light` stands before `surface_lightDarker`.
 */
export const colors = {
  // Stay distinguishable under colour-vision deficiency.
  cvd_blue: '#0072B2',
  cvd_charcoal: '#323232',
  cvd_green: '#009E73',
  cvd_lightBlue: '#56B4E9',
  cvd_orange: '#E69F00',
  cvd_pink: '#CC79A7',
  cvd_vermillion: '#D55E00',
  cvd_yellow: '#F0E442',

  // Carry white initials. Blue, pink, purple, green, teal, yellow, orange; the last is used without a colour.
  avatar_01: '#2F5FB3',
  avatar_02: '#A82C72',
  avatar_03: '#6B3FA0',
  avatar_04: '#2A7A33',
  avatar_05: '#006A6E',
  avatar_06: '#7A5C00',
  avatar_07: '#A84300',
  avatar_08: '#5A5A5A',

  iconBg_important: '#C20B1E',
  iconBg_important_onDark: '#F86876',
  iconBg_info: '#4A62E0',
  iconBg_info_onDark: '#9DAEFF',
  iconBg_success: '#007154',
  iconBg_success_onDark: '#00AD82',
  iconBg_warning: '#B46500',
  iconBg_warning_onDark: '#E68200',

  important: '#DC0C22',
  important_onDark: '#F86876',
  info: '#617BFF',
  info_onDark: '#9DAEFF',
  success: '#008060',
  success_onDark: '#00AD82',
  warning: '#CC7300',
  warning_onDark: '#E68200',

  surfaceBorder_important: '#F2A5AD',
  surfaceBorder_info: '#BAC6FF',
  surfaceBorder_success: '#8FCDBC',
  surfaceBorder_warning: '#F0C48A',
  surface_important: '#FDECEE',
  surface_info: '#EFF2FF',
  surface_success: '#E6F5F1',
  surface_warning: '#FFF4E5',
  surface_light: '#FFFFFF',
  surface_lightDarker: '#F5F5F5',
  surface_dark: '#4A4A4A',
  surface_darkDarker: '#323232',
  ...onBoth('surface_disabled', '#5C5C5C', '#EBEBEB'),

  ...onBoth('text_important', '#FFB5BC', '#B80A1C'),
  ...onBoth('text_info', '#BFCAFF', '#3D55D1'),
  ...onBoth('text_success', '#5FD6B5', '#006B50'),
  ...onBoth('text_warning', '#FFBE66', '#8F5100'),
  text_action_active: '#004E73',
  text_action_enabled: '#016CA2',
  text_action_hover: '#005C89',
  ...onBoth('text_disabled', 'rgba(255,255,255, 0.4)', 'rgba(0,0,0, 0.38)'),
  ...onBoth('text_highEmphasis', 'rgba(255,255,255, 1)', 'rgba(0,0,0, 0.87)'),
  ...onBoth('text_lowEmphasis', 'rgba(255,255,255, 0.7)', 'rgba(0,0,0, 0.6)'),

  brand: BRAND,
  brand_darker: '#003133',
  brand_lighter: '#17978E',
  navHeaderGradient: `linear-gradient(90deg, ${BRAND} 0%, #007A73 50%, ${BRAND} 100%)`,
  navHeaderGradient_highlight: '#007A73',

  action_active: '#004E73',
  action_enabled: '#0176B2',
  action_hover: '#005C89',
  ...onBoth('action_monochrome_active', 'rgba(255,255,255, 0.8)', 'rgba(0,0,0, 0.87)'),
  ...onBoth('action_monochrome_disabled', 'rgba(255,255,255, 0.3)', 'rgba(0,0,0, 0.3)'),
  ...onBoth('action_monochrome_enabled', 'rgba(255,255,255, 0.9)', 'rgba(0,0,0, 0.6)'),
  ...onBoth('action_monochrome_hover', 'rgba(255,255,255, 1)', 'rgba(0,0,0, 0.75)'),
  ...onBoth('action_monochrome_selected', 'rgba(255,255,255, 1)', 'rgba(0,0,0, 0.87)'),

  ...onBoth('focusBorder', 'rgba(255,255,255, 0.65)', '#3C96C3'),
  ...onBoth('border_highEmphasis', 'rgba(255,255,255, 0.7)', 'rgba(0,0,0, 0.55)'),
  ...onBoth('border_midEmphasis', 'rgba(255,255,255, 0.4)', 'rgba(0,0,0, 0.3)'),
  ...onBoth('border_lowEmphasis', 'rgba(255,255,255, 0.2)', 'rgba(0,0,0, 0.15)'),
  ...onBoth('buttonBorder', 'rgba(255,255,255, 0.7)', 'rgba(0,0,0, 0.5)'),
  chipBg_enabled: '#EBEBEB',
  chipBg_hover: 'rgba(0,0,0, 0.08)',
  ...onBoth('divider', 'rgba(255,255,255, 0.2)', 'rgba(0,0,0, 0.15)'),
  ...onBoth('fieldBorder', 'rgba(255,255,255, 0.6)', 'rgba(0,0,0, 0.5)'),
  ...onBoth('hover', 'rgba(255,255,255, 0.12)', 'rgba(0,0,0, 0.05)'),

  ...onBoth('icon_disabled', 'rgba(255,255,255, 0.4)', 'rgba(0,0,0, 0.2)'),
  ...onBoth('icon_enabled', 'rgba(255,255,255, 0.9)', 'rgba(0,0,0, 0.55)'),
  ...onBoth('icon_hover', 'rgba(255,255,255, 1)', 'rgba(0,0,0, 0.75)'),
  ...onBoth('icon_lowEmphasis_enabled', 'rgba(255,255,255, 0.65)', 'rgba(0,0,0, 0.42)'),
  ...onBoth('icon_selected', 'rgba(255,255,255, 0.9)', 'rgba(0,0,0, 0.87)'),

  navItemText_disabled: 'rgba(0,0,0, 0.38)',
  navItemText_enabled: 'rgba(0,0,0, 0.74)',
  navItemText_selected: BRAND,
  progressIndicatorTrack: 'rgba(0,0,0, 0.15)',
  scrim: 'rgba(0,0,0, 0.32)',
  ...onBoth('scrollbar_active', 'rgba(255,255,255, 0.73)', 'rgba(0,0,0, 0.72)'),
  ...onBoth('scrollbar_enabled', 'rgba(255,255,255, 0.43)', 'rgba(0,0,0, 0.42)'),
  ...onBoth('scrollbar_hover', 'rgba(255,255,255, 0.58)', 'rgba(0,0,0, 0.57)'),
  selectedHighlight: '#0176B2',
  ...onBoth('selected', 'rgba(255,255,255, 0.16)', 'rgba(0,0,0, 0.08)'),
  tableCellDivider: 'rgba(0,0,0, 0.12)',
  tableCellHighlight: '#E6F2F9',
};

export type ColorName = keyof typeof colors;

export const colorNames = Object.keys(colors) as ColorName[];

/** The colour as styles read it: a page that sets the custom property overrides the colour everywhere. */
export const colorReference = (name: ColorName) => `var(--zuv_sys_color_${name}, ${colors[name]})`;

const twoDigits = /[\da-f]{2}/gi;

/** The value with every colour written as `rgb(...)` or `rgba(...)`, blanks after the commas, and font names unquoted. */
export function compileValue(value: string): string {
  return value
    .replace(
      /#([\da-f]{6})\b/gi,
      (_, hex: string) =>
        `rgb(${hex
          .match(twoDigits)!
          .map(pair => parseInt(pair, 16))
          .join(', ')})`,
    )
    .replace(/rgba?\([^)]*\)/g, color => color.replace(/,\s*/g, ', '))
    .replace(/"/g, '');
}

export const valueToken = (name: string, value: string): DesignToken => ({
  name,
  value,
  compiledValue: compileValue(value),
});

/** The colour entries of the token table. */
export const colorTokens: readonly DesignToken[] = [
  // For focus rings drawn as a plain border. It comes first so that a search by name finds it before the colour below.
  valueToken('$zuv_sys_color_focusBorder_onLight', '#549AC8'),
  valueToken('$zuv_sys_color_focusBorder_onDark', 'rgba(255,255,255,0.65)'),
  ...colorNames.flatMap(name => [
    valueToken(`$zuv_sys_color_${name}`, colorReference(name)),
    valueToken(`$zuv_sys_color_${name}_raw`, colors[name]),
  ]),
];
