export { ScreenBreakpoint } from '../tembra/utils/breakpoints';
