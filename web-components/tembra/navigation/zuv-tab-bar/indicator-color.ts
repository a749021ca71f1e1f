import { colors } from '../../foundation/tokens/colors';
import { type Color, getBlendedBackgroundColor, getBrandOnLight, isColorDark } from '../../utils';

/**
 * The colour of the bar that marks a tab or an entry; undefined to keep the colour of its styles. A theme sets the
 * company's colour for the whole page, so a bar that would be invisible with it, or ignores themes, gets the library's.
 */
export function getIndicatorColor(surface: Color, takesTheme = true): string | undefined {
  const brand = getBrandOnLight()?.background;
  if (!brand || isColorDark(surface)) return undefined;
  const isSeen = getBlendedBackgroundColor(null, true, brand).toHex() !== surface.toHex();
  return takesTheme && isSeen ? brand : colors.brand;
}
