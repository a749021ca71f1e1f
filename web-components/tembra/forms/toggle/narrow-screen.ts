import { ScreenBreakpoint } from '../../utils';

/** Calls back, now and on every change, with whether rows fill the narrow screen. Returns a function that stops it. */
export function followNarrowScreen(onChange: (isNarrow: boolean) => void): () => void {
  const wide = window.matchMedia(`(min-width: ${ScreenBreakpoint.XS}px)`);
  const report = () => onChange(!wide.matches);
  report();
  wide.addEventListener('change', report);
  return () => wide.removeEventListener('change', report);
}
