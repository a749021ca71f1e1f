import { ScreenBreakpoint } from '../../utils';

/** Tells at once and with every change whether the screen is so narrow that rows fill it; gives back how to stop. */
export function followNarrowScreen(onChange: (isNarrow: boolean) => void): () => void {
  const wide = window.matchMedia(`(min-width: ${ScreenBreakpoint.XS}px)`);
  const report = () => onChange(!wide.matches);
  report();
  wide.addEventListener('change', report);
  return () => wide.removeEventListener('change', report);
}
