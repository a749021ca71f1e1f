import { type Color, getBlendedBackgroundColor, isColorDark, isColorLight } from '../foundation/tokens/color-utilities';

const colorOf = (surface: Element | Color | undefined) =>
  surface instanceof Element ? getBlendedBackgroundColor(surface) : surface;

/** Whether a colour, or the surface behind an element, needs light text. */
export const isDarkBackground = (surface: Element | Color | undefined): boolean => isColorDark(colorOf(surface));

/** Whether a colour, or the surface behind an element, needs dark text. */
export const isLightBackground = (surface: Element | Color | undefined): boolean => isColorLight(colorOf(surface));
