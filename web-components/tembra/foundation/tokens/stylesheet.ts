import { type ColorName, colorNames, colorReference, colors, colorTokens } from './colors';
import { elevations, elevationUses, radii, radiusUses, scaleTokens } from './scales';
import { type StyleToken, styles } from './styles';

const rule = (selector: string, declarations: Record<string, string>) =>
  `${selector} {\n${Object.entries(declarations)
    .map(([property, value]) => `  ${property}: ${value};\n`)
    .join('')}}\n`;

// calc() rejects a zero without a unit.
const mixinParameters = ({ parameters = [] }: StyleToken) =>
  parameters.length ? `(${parameters.join(', ').replace(/:0\b/g, ': 0px')})` : '';

/** The tokens as the elements' style sheets use them: variables for the values, mixins for the styles. */
export const tokensScss = () =>
  [
    ...[...colorTokens, ...scaleTokens].map(({ name, value }) => `${name}: ${value};\n`),
    ...styles.map(style => rule(`@mixin ${style.name}${mixinParameters(style)}`, style.declarations)),
  ].join('');

/** Action text follows the action colour of the text styles and has no property for pages to set. */
const hasCustomProperty = (name: ColorName) => !name.startsWith('text_action_');

const status = '(important|info|success|warning)';
const isBackground = (name: ColorName) =>
  new RegExp(
    `^((cvd|avatar|iconBg)_.*|${status}(_onDark)?|surface_(${status}|(light|dark)(er|Darker)?)|brand.*|navHeaderGradient.*|action_(active|enabled|hover))$`,
  ).test(name);

export const customProperties = () => colorNames.filter(hasCustomProperty);
export const backgroundColors = () => colorNames.filter(isBackground);

/**
 * Spaces and radii, which pages use by the tokens' own names: `var(--zuv_ref_spacing_16)`. Spaces don't grow with the
 * text: large text needs the room.
 */
const lengthProperties = () =>
  scaleTokens
    .filter(({ name }) => /^\$zuv_(ref_spacing_|ref_radius_|sys_radius_[a-z]+$|sys_size_touch)/.test(name))
    .map(({ name, value }) => [
      `--${name.slice(1)}`,
      name.startsWith('$zuv_ref_spacing_') ? `${parseFloat(value) * 16}px` : value,
    ]);

/** For `rgba()`, which Ionic's own styles use. */
const channelsOf = (hex: string) =>
  hex
    .match(/\w\w/g)!
    .map(channel => parseInt(channel, 16))
    .join(', ');

/** The tokens as custom properties of a page. */
export const propertiesScss = () =>
  [
    rule(':root', Object.fromEntries(customProperties().map(name => [`--zuv_sys_color_${name}`, colors[name]]))),
    rule(':root', { '--zuv_sys_color_brand_rgb': channelsOf(colors.brand) }),
    rule(':root', Object.fromEntries(lengthProperties())),
  ].join('');

/** One class for each use of a token. */
export const classesScss = () =>
  [
    "@use 'tokens' as *;\n",
    ...backgroundColors().map(name => rule(`.zuv_sys_color_${name}_background`, { background: colorReference(name) })),
    ...elevations.map((value, index) =>
      rule(`.zuv_ref_elevation_${String(index + 1).padStart(2, '0')}`, { 'box-shadow': value }),
    ),
    ...Object.entries(elevationUses).map(([use, value]) => rule(`.zuv_sys_elevation_${use}`, { 'box-shadow': value })),
    ...Object.entries(radii).map(([size, value]) => rule(`.zuv_ref_radius_${size}`, { 'border-radius': value })),
    ...Object.entries(radiusUses).map(([use, value]) => rule(`.zuv_sys_radius_${use}`, { 'border-radius': value })),
    ...styles.map(({ name }) => `.${name} { @include ${name}; }\n`),
  ].join('');
