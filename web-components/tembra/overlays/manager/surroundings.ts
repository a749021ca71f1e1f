import { isBeingReplaced } from '../zuv-drawer/replacement';

/** Their targets stay in the document, hidden, with all they hold. */
const LEAVING = [
  'ionViewWillLeave',
  'ionModalWillDismiss',
  'zuvDialogWillDismiss',
  'zuvDrawerWillClose',
  'zuvModalWillDismiss',
  'zuvPopoverWillDismiss',
];

/**
 * Closes an overlay that stands beside an element when the page or the overlay around that element goes away. It would
 * stay on the screen alone, or hold the focus unseen.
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

/** Tells when a shadow root that shows the element scrolls, as that of a page's content does: nobody outside hears it. */
export function followHiddenScrolling(anchor: Element, showing: AbortSignal, react: () => void): void {
  const options = { capture: true, passive: true, signal: showing };
  for (let element: Element | null = anchor; element; element = element.parentElement) {
    element.assignedSlot?.getRootNode().addEventListener('scroll', react, options);
  }
}
