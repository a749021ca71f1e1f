/** How soon the second tap of a double tap comes, in ms. */
const DOUBLE_TAP = 600;
/** How far apart the two taps may be, in px. */
const SAME_SPOT = 32;
/** Modals have a page of their own. */
const PAGE = '.ion-page, ion-alert';
/** Not rows, links, menus, Back and Close, which users may tap as fast as they like. */
const BUTTON =
  ':is(zuv-button, ion-button, ion-fab-button, .pla-bar-action, .alert-button):not([slot=start] > *, [id^=nav-])';

/**
 * The second tap of a double tap doesn't press a button that has come to this spot with another page or dialog. Within a
 * page, users may tap again at once, such as to delete several rows; `plaDecisions` is for buttons that replace each other
 * there.
 */
export function ignoreSecondTaps(document: Document): void {
  let last: { time: number; x: number; y: number; page?: EventTarget } = { time: -Infinity, x: 0, y: 0 };
  const checkTap = (tap: MouseEvent) => {
    // A key or a screen reader has pressed the button.
    if (!tap.detail) return;
    const { timeStamp: time, clientX: x, clientY: y } = tap;
    const find = (selector: string) =>
      tap.composedPath().find(target => target instanceof Element && target.matches(selector));
    const page = find(PAGE);
    const isSecond = time - last.time < DOUBLE_TAP && Math.hypot(x - last.x, y - last.y) < SAME_SPOT;
    if (isSecond && page !== last.page && find(BUTTON)) {
      tap.stopImmediatePropagation();
      // Otherwise the button gets the focus, and the Space key presses it.
      tap.preventDefault();
    } else if (tap.type === 'click') last = { time, x, y, page };
  };
  document.addEventListener('mousedown', checkTap, true);
  document.addEventListener('click', checkTap, true);
}
