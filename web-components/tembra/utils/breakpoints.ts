/** Widths in px from which the library lays things out for a larger screen. */
export enum ScreenBreakpoint {
  XXXS = 0,
  XXS = 325,
  XS = 600,
  S = 768,
  M = 960,
  L = 1024,
  XL = 1280,
  XXL = 1366,
  XXXL = 1600,
}
