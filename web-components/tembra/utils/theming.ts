import { getContrastToWhite } from '../foundation/tokens/color-utilities';
import { type TembraBrand, tembraConfig } from './config';

/** Pixels in one rem. */
export const BASE_FONT_SIZE = 16;

type ClassMap = Record<string, boolean>;

/** The theme's brand settings, or null when the page has no theme. */
export function getThemeBrand(): TembraBrand | null {
  return tembraConfig.get('theme')?.brand ?? null;
}

/** The contrast to white from which a line or a dot is seen, and the one from which text can be read. */
const SEEN = 1.25;
const READABLE = 3;

/**
 * The brand's colours for use on a light surface. If the brand's background is too light to be seen there, the two
 * colours are swapped. Null if neither can be seen: then use the library's own colours.
 */
export function getBrandOnLight(brand = getThemeBrand(), { forText = false } = {}): TembraBrand | null {
  const isSeen = (color?: string) => !!color && getContrastToWhite(color) >= (forText ? READABLE : SEEN);
  if (!brand?.background || isSeen(brand.background)) return brand;
  return isSeen(brand.contrast) ? { background: brand.contrast, contrast: brand.background } : null;
}

/** The host classes that give an element the `--zuv-color-*` properties of a named colour. */
export function createColorClasses(color: string | null | undefined): ClassMap | undefined {
  return typeof color === 'string' && color ? { 'zuv-color': true, [`zuv-color-${color}`]: true } : undefined;
}

export function getClassMap(classes: string | (string | null | undefined)[] | null | undefined): ClassMap {
  const names = Array.isArray(classes) ? classes : (classes ?? '').split(' ');
  return Object.fromEntries(
    names
      .map(name => name?.trim())
      .filter(name => !!name)
      .map(name => [name, true]),
  );
}

/** Whether the element or one of its ancestors matches the selector. */
export function hostContext(selector: string, element: Element): boolean {
  return element.closest(selector) !== null;
}
