/*
 * Defines the styles of the design system, which are groups of CSS rules for text, focus borders
 * and special corners. The text styles are combinations of size, weight, family and colour:
 * `onBoth` calls `text` once for each surface, and `text` writes the declarations. All groups meet
 * in `styles`, from which the style sheet makes a mixin and a class per entry. `styleTokens`
 * reduces the same list to entries for the token table, so a style added to `styles` appears in
 * both places.
 */
import type { ColorName } from './colors';
import type { DesignToken } from './design-tokens';

/** Style declarations; values may use the value tokens by name. */
type Declarations = Record<string, string>;
/**
 * Limits font sizes to those with a line height, so a size missing from `lineHeights` doesn't
 * compile.
 */
type Size = keyof typeof lineHeights;
type Surface = 'onDark' | 'onLight';

/** A group of rules that elements include under its name. */
export interface StyleToken {
  /**
   * Used as the name of both the mixin and the class, so it must be unique among the styles and
   * carry no "$".
   */
  name: string;
  declarations: Declarations;
  /**
   * Mixin parameters with their defaults; a style without them becomes a mixin without brackets.
   */
  parameters?: string[];
}

const surfaces: Surface[] = ['onDark', 'onLight'];

/** Font sizes in pixels with the line height that belongs to each. */
const lineHeights = { 12: 16, 14: 18, 16: 24, 18: 24, 20: 28, 23: 32, 26: 36, 32: 40, 41: 48, 51: 60 };

/**
 * Gives the name of a colour variable, not the colour itself; the style sheet resolves it where
 * the mixin is defined.
 */
const colorOf = (name: ColorName) => `$zuv_sys_color_${name}`;
/**
 * The keys are also parts of style names: the `data` styles loop over them and produce names such
 * as `zuv_sys_text_data_md_lowEmphasis_onDark`. A new level here therefore adds new `data` styles.
 */
const emphasis = {
  highEmphasis: { onDark: colorOf('text_highEmphasis_onDark'), onLight: colorOf('text_highEmphasis_onLight') },
  midEmphasis: { onDark: 'rgba(255, 255, 255, 0.85)', onLight: 'rgba(0, 0, 0, 0.74)' },
  lowEmphasis: { onDark: colorOf('text_lowEmphasis_onDark'), onLight: colorOf('text_lowEmphasis_onLight') },
  disabled: { onDark: colorOf('text_disabled_onDark'), onLight: colorOf('text_disabled_onLight') },
};

interface TextStyle {
  size: Size;
  color: string;
  weight?: 'normal' | 'medium' | 'semibold' | 'bold';
  family?: 'primary' | 'primaryCondensed' | 'primaryMono' | 'secondary';
  /**
   * Further rules, spread after the standard ones, so an entry with the same property replaces the
   * standard value.
   */
  more?: Declarations;
}

/**
 * The variables named here must exist in the scale tokens. Size 16 gives `$zuv_ref_fontSize_16`
 * and, through `lineHeights`, `$zuv_ref_lineHeight_24`. The numbers go in without padding, which
 * matches the two-digit token names because no size or line height is below 10.
 */
const text = (name: string, { size, color, weight = 'normal', family = 'primary', more }: TextStyle): StyleToken => ({
  name: `zuv_sys_text_${name}`,
  declarations: {
    'font-family': `$zuv_ref_fontFamily_${family}`,
    'font-size': `$zuv_ref_fontSize_${size}`,
    'font-weight': `$zuv_ref_fontWeight_${weight}`,
    'line-height': `$zuv_ref_lineHeight_${lineHeights[size]}`,
    color,
    ...more,
  },
});

/** The same style on dark and on light surfaces. */
const onBoth = (
  name: string,
  style: Omit<TextStyle, 'color'>,
  colorOn: Record<Surface, string> = emphasis.highEmphasis,
) => surfaces.map(surface => text(`${name}_${surface}`, { ...style, color: colorOn[surface] }));

const margins = (top: string, bottom: string) => ({ 'margin-top': top, 'margin-bottom': bottom });
/**
 * Same as `Object.entries`, but the type argument checks the values: a plain call would widen the
 * sizes to `number`, which `text` doesn't accept.
 */
const sized = <Value>(sizes: Record<string, Value>) => Object.entries(sizes);

/**
 * Nested loops multiply the variants: `copy` has three sizes, two weights and two surfaces, which
 * makes 12 styles from `copy_md_normal_onDark` to `copy_xs_bold_onLight`. Some styles exist for
 * light surfaces only, such as the form inputs and the enabled, hover and active buttons. The
 * empty variant of the form inputs adds nothing to the name, so `formInput_md_enabled_onLight`
 * stands beside `formInput_md_monospaced_enabled_onLight`.
 */
const textStyles: StyleToken[] = [
  ...sized<Size>({ lg: 51, md: 41, sm: 32, xs: 26, '2xs': 23 }).flatMap(([name, size]) =>
    onBoth(`display_${name}`, {
      size,
      weight: 'medium',
      family: 'secondary',
      more: { 'letter-spacing': '-0.0125em', ...margins('0', '1.5rem') },
    }),
  ),
  ...sized<Size>({ lg: 32, md: 26, sm: 23, xs: 20, '2xs': 18, '3xs': 16 }).flatMap(([name, size]) =>
    onBoth(`heading_${name}`, { size, weight: 'semibold', family: 'secondary', more: margins('0', '1rem') }),
  ),
  ...sized<Size>({ lg: 20, md: 18, sm: 16 }).flatMap(([name, size]) =>
    onBoth(`subheading_${name}`, { size, weight: 'medium', more: margins('0', '0.5rem') }, emphasis.lowEmphasis),
  ),
  ...onBoth('boxHeading', { size: 16, weight: 'bold' }),
  ...sized<Size>({ md: 16, sm: 14, xs: 12 }).flatMap(([name, size]) =>
    (['normal', 'bold'] as const).flatMap(weight =>
      onBoth(`copy_${name}_${weight}`, {
        size,
        weight,
        more: { ...margins('0', '1rem'), 'max-width': '$zuv_sys_text_maxWidth' },
      }),
    ),
  ),
  ...onBoth('navHeaderHeading', { size: 18, weight: 'medium', family: 'secondary' }),
  ...onBoth(
    'navItem_enabled',
    { size: 14 },
    { onDark: emphasis.highEmphasis.onDark, onLight: colorOf('navItemText_enabled') },
  ),
  ...onBoth(
    'navItem_selected',
    { size: 14, weight: 'semibold' },
    { onDark: emphasis.highEmphasis.onDark, onLight: colorOf('navItemText_selected') },
  ),
  ...onBoth(
    'navItem_disabled',
    { size: 14 },
    { onDark: emphasis.disabled.onDark, onLight: colorOf('navItemText_disabled') },
  ),
  ...onBoth('navSectionTitle', { size: 12, weight: 'semibold' }, emphasis.lowEmphasis),
  ...sized<Omit<TextStyle, 'color'>>({
    md: { size: 16 },
    sm: { size: 14 },
    sm_condensed: { size: 14, family: 'primaryCondensed' },
    xs: { size: 12 },
  }).flatMap(([name, style]) =>
    Object.entries(emphasis).flatMap(([level, colorOn]) => onBoth(`data_${name}_${level}`, style, colorOn)),
  ),
  ...sized<Size>({ md: 14, lg: 16 }).flatMap(([name, size]) => [
    ...(['enabled', 'hover', 'active'] as const).map(state =>
      text(`button_${name}_${state}_onLight`, { size, color: colorOf(`text_action_${state}`) }),
    ),
    ...onBoth(`button_${name}_disabled`, { size }, emphasis.disabled),
    ...onBoth(`button_${name}_monochrome`, { size }),
  ]),
  ...sized<Size>({ md: 16, sm: 14 }).flatMap(([name, size]) =>
    sized<TextStyle['family']>({ '': 'primary', _monospaced: 'primaryMono' }).flatMap(([variant, family]) => [
      text(`formInput_${name}${variant}_enabled_onLight`, { size, family, color: emphasis.highEmphasis.onLight }),
      text(`formInput_${name}${variant}_hint_onLight`, { size, family, color: emphasis.lowEmphasis.onLight }),
      text(`formInput_${name}${variant}_disabled_onLight`, { size, family, color: emphasis.disabled.onLight }),
    ]),
  ),
  text('formLabel_focused_onLight', { size: 12, color: colorOf('text_action_enabled') }),
  ...onBoth('tableColumnHeader', { size: 12, weight: 'semibold' }, emphasis.lowEmphasis),
];

/**
 * Four shapes on two surfaces give eight styles. The small box has a thinner line than the others:
 * `smallBox_onLight` is "2px solid #549ac8" with a radius of 4px, while `largeBox_onLight` has 3px
 * and 6px. The radii are written out here and don't follow `radiusUses`.
 */
const focusBorders = surfaces.flatMap(surface =>
  Object.entries({ circular: '25px', largeBox: '6px', navItem: '22px', smallBox: '4px' }).map(
    ([shape, radius]): StyleToken => ({
      name: `zuv_sys_focusBorder_${shape}_${surface}`,
      declarations: {
        border: `${shape === 'smallBox' ? 2 : 3}px solid ${surface === 'onLight' ? '#549ac8' : 'rgba(255, 255, 255, 0.65)'}`,
        'border-radius': radius,
      },
    }),
  ),
);

// Pill corners for a box whose text may wrap: the radius stays that of a single line.
const halfMinHeight = 'calc(var(--zuv_mixin_radius_minHeight, #{$minHeight}) / 2)';
/**
 * Shared by the styles that use `halfMinHeight`, whose `#{$minHeight}` needs a parameter of
 * exactly this name. A mixin included with 44px gives a radius of 22px. Included without an
 * argument, as in the classes, it gives 0 unless `--zuv_mixin_radius_minHeight` is set on the
 * element or above it.
 */
const parameters = ['$minHeight:0'];

/** Every style entry of the token table with its rules. */
export const styles: readonly StyleToken[] = [
  {
    name: 'zuv_sr-only',
    declarations: {
      position: 'absolute',
      width: '1px',
      height: '1px',
      margin: '-1px',
      padding: '0',
      overflow: 'hidden',
      'clip-path': 'inset(50%)',
      border: '0',
      'white-space': 'nowrap',
    },
  },
  { name: 'zuv_ref_radius_halfMinHeight', declarations: { 'border-radius': halfMinHeight }, parameters },
  { name: 'zuv_sys_radius_action_textWrap', declarations: { 'border-radius': halfMinHeight }, parameters },
  {
    name: 'zuv_sys_radius_action_left_textWrap',
    declarations: { 'border-radius': `${halfMinHeight} 0 0 ${halfMinHeight}` },
    parameters,
  },
  {
    name: 'zuv_sys_radius_action_right_textWrap',
    declarations: { 'border-radius': `0 ${halfMinHeight} ${halfMinHeight} 0` },
    parameters,
  },
  { name: 'zuv_sys_radius_tab', declarations: { 'border-radius': '0.375rem 0.375rem 0 0' } },
  ...focusBorders,
  ...textStyles,
];

/**
 * Drops the declarations, which the table has no field for, and gives styles without parameters an
 * empty list.
 */
export const styleTokens: readonly DesignToken[] = styles.map(({ name, parameters = [] }) => ({
  name,
  value: '',
  compiledValue: '',
  parameters,
}));
