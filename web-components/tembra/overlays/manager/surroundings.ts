import { isBeingReplaced } from '../zuv-drawer/replacement';

/** After these events, the target stays in the document, hidden, with all its content. */
const LEAVING = [
  'ionViewWillLeave',
  'ionModalWillDismiss',
  'zuvDialogWillDismiss',
  'zuvDrawerWillClose',
  'zuvModalWillDismiss',
  'zuvPopoverWillDismiss',
];

/**
 * Closes an overlay beside an element when the page or the overlay around that element is hidden or removed. Otherwise
 * it would stay on the screen alone, or keep the focus while invisible.
 */
export function closeWithSurroundings(
  overlay: HTMLElement,
  anchor: EventTarget | null | undefined,
  showing: AbortSignal,
  close: () => void,
): void {
  const standsIn = (surroundings: Node) =>
    surroundings.contains(overlay) || (anchor instanceof Node && surroundings.contains(anchor));
  const leave = ({ target }: Event) => {
    if (target !== overlay && !isBeingReplaced(target) && standsIn(target as Node)) close();
  };
  for (const name of LEAVING) document.addEventListener(name, leave, { capture: true, signal: showing });
}

/** Calls back when something in a shadow root around the element scrolls: that event doesn't leave the root. */
export function followHiddenScrolling(anchor: Element, showing: AbortSignal, react: () => void): void {
  const options = { capture: true, passive: true, signal: showing };
  for (let element: Element | null = anchor; element; element = element.parentElement) {
    element.assignedSlot?.getRootNode().addEventListener('scroll', react, options);
  }
}
