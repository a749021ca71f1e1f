/*
 * Guards the token table by its size, the notation of its compiled values and the contrast of its
 * colours. The contrast tests pick colour names by pattern, measure each text on each surface and
 * collect the pairs below a minimum ratio, so a failure shows which pairs are too faint.
 */
import { getBlendedBackgroundColor, parseColor } from './color-utilities';
import { type ColorName, colorNames, colors, compileValue } from './colors';
import { designTokens } from './design-tokens';
import { backgroundColors, customProperties } from './stylesheet';

const entriesBeginning = (prefix: string) => designTokens.filter(({ name }) => name.startsWith(prefix)).length;

test('the table holds every group of tokens in full', () => {
  expect(designTokens).toHaveLength(470);
  // Each of the 125 colour names gives two entries, the reference and the `_raw` value, and two
  // plain focus borders come on top: 2 × 125 + 2 = 252.
  expect(entriesBeginning('$zuv_sys_color_')).toBe(252);
  expect(entriesBeginning('zuv_')).toBe(127);
  expect(entriesBeginning('zuv_sys_text_')).toBe(113);
  expect(customProperties()).toHaveLength(122);
  expect(backgroundColors()).toHaveLength(48);
});

test('compiled values have one notation for colours and unquoted fonts', () => {
  expect(compileValue('var(--zuv_sys_color_brand, #005151)')).toBe('var(--zuv_sys_color_brand, rgb(0, 81, 81))');
  expect(compileValue('rgba(0,0,0, 0.87)')).toBe('rgba(0, 0, 0, 0.87)');
  expect(compileValue('"Noto Sans", sans-serif')).toBe('Noto Sans, sans-serif');
});

describe('contrast', () => {
  /** The contrast ratio of WCAG, the text blended over its surface. */
  function contrast(text: string, surface: string): number {
    const back = document.createElement('div');
    const front = back.appendChild(document.createElement('div'));
    back.style.backgroundColor = surface;
    // The text colour is painted as a background because only backgrounds are measured. Nesting it
    // in the surface lets a translucent text blend with what lies behind it.
    front.style.backgroundColor = text;
    document.body.append(back);
    // The alpha of the surface is dropped here, so surfaces must be opaque for the ratio to be
    // right.
    const [light, dark] = [getBlendedBackgroundColor(front), parseColor(surface)!]
      .map(({ red, green, blue }) => {
        const [r, g, b] = [red, green, blue].map(value =>
          value / 255 <= 0.04045 ? value / 255 / 12.92 : ((value / 255 + 0.055) / 1.055) ** 2.4,
        );
        return 0.2126 * r + 0.7152 * g + 0.0722 * b + 0.05;
      })
      .sort((a, b) => b - a);
    // The larger value goes first, so the ratio is at least 1 whether the text or the surface is
    // lighter.
    back.remove();
    return light / dark;
  }

  const tooFaint = (texts: ColorName[], surfaces: ColorName[], least: number) =>
    texts.flatMap(text =>
      surfaces
        .filter(surface => contrast(colors[text], colors[surface]) < least)
        .map(surface => `${text} on ${surface}`),
    );
  const names = (pattern: RegExp) => colorNames.filter(name => pattern.test(name));

  test('texts can be read on every surface they are made for', () => {
    const onLight = names(/^(text|navItemText)_(?!disabled)(?!.*onDark)/);
    const onDark = names(/^text_(?!disabled).*onDark/);
    // An empty list of names would pass the checks below, so the counts make sure that the
    // patterns still match.
    expect(onLight).toHaveLength(11);
    expect(onDark).toHaveLength(6);
    expect(tooFaint(onLight, ['surface_light', 'surface_lightDarker'], 4.5)).toEqual([]);
    expect(tooFaint(onDark, ['surface_dark', 'surface_darkDarker'], 4.5)).toEqual([]);
    for (const status of ['important', 'info', 'success', 'warning'] as const) {
      expect(tooFaint([`text_${status}_onLight`, 'text_lowEmphasis_onLight'], [`surface_${status}`], 4.5)).toEqual([]);
    }
  });

  test('white texts can be read on avatars, the brand and the actions', () => {
    const fills = names(/^(avatar_.*|brand|brand_darker|action_(active|enabled|hover)|navHeaderGradient_highlight)$/);
    expect(fills).toHaveLength(14);
    // The roles are swapped: the white of `surface_light` acts as the text and the fills as its
    // surfaces.
    expect(tooFaint(['surface_light'], fills, 4.5)).toEqual([]);
  });

  test('icons and borders of fields stand out from their surfaces', () => {
    const onLight = names(
      /^(important|info|success|warning|icon_enabled_onLight|fieldBorder_onLight|focusBorder_onLight)$/,
    );
    const onDark = names(/^((important|info|success|warning|icon_enabled|fieldBorder|focusBorder)_onDark)$/);
    // Icons and borders need a ratio of 3, not the 4.5 of texts. `focusBorder_onLight` is checked
    // with its value in `colors`, `#3C96C3`, not with the plain entry that a search by name finds.
    expect(tooFaint(onLight, ['surface_light', 'surface_lightDarker'], 3)).toEqual([]);
    expect(tooFaint(onDark, ['surface_dark', 'surface_darkDarker'], 3)).toEqual([]);
  });
});
