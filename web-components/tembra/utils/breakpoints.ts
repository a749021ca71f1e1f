/** Widths in px from which things are laid out for a larger screen, in ascending order. The apps read them too. */
export const ScreenBreakpoint = {
  XXXS: 0,
  XXS: 325,
  XS: 600,
  S: 768,
  M: 960,
  L: 1024,
  XL: 1280,
  XXL: 1366,
  XXXL: 1600,
} as const;
