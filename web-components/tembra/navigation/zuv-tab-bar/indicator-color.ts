import { colors } from '../../foundation/tokens/colors';
import { type Color, getBlendedBackgroundColor, getBrandOnLight, isColorDark } from '../../utils';

/**
 * The colour of the bar that marks a tab or an entry; without one, that of its styles. A theme gives the company's
 * colour to the whole page, so a bar that would vanish into its surface, or takes no theme, is told the library's own.
 */
export function getIndicatorColor(surface: Color, takesTheme = true): string | undefined {
  const brand = getBrandOnLight()?.background;
  if (!brand || isColorDark(surface)) return undefined;
  const isSeen = getBlendedBackgroundColor(null, true, brand).toHex() !== surface.toHex();
  return takesTheme && isSeen ? brand : colors.brand;
}
