import { createFocusTrap, type FocusTrap } from 'focus-trap';
import { tabbable } from 'tabbable';
import { getChildElements, hasMethod, keepReachable } from '../../utils';
import { openOverlays, overlayClosed, overlayOpened } from './open-overlays';
import { admitIonicOverlays, holdIonicOverlays } from './ionic-overlays';

interface Layer {
  host: HTMLElement;
  /** Where the focus was when the layer opened. */
  cameFrom: HTMLElement | null;
  trap?: FocusTrap;
  release: () => void;
}

/** How each open overlay holds the focus. Which one is on top is in "open-overlays.ts". */
const layers: Layer[] = [];

/** Searches shadow trees, and everything that elements without one have rendered, which `children` leaves out. */
const EVERYWHERE = {
  getShadowRoot: (element: Element) =>
    element.localName.includes('-') ? ({ children: getChildElements(element) } as unknown as ShadowRoot) : undefined,
};

/** The elements that Tab reaches inside an element, in tab order. */
function findTabbable(root: HTMLElement): HTMLElement[] {
  return tabbable(root, EVERYWHERE) as HTMLElement[];
}

/**
 * Puts an element on top of everything that is open: it can be used, and no focus trap below it takes the focus back.
 * Overlays that are presented by the manager don't need to call this.
 * @param leave what Escape and Back do; Ionic's overlays are in the list already
 */
export function openLayer(host: HTMLElement, leave?: () => unknown): void {
  if (find(host)) return;
  if (leave) overlayOpened(host, leave);
  layers.push({ host, cameFrom: focused(), release: keepReachable(host) });
  update();
}

export function closeLayer(host: HTMLElement): void {
  overlayClosed(host);
  const layer = find(host);
  if (!layer) return;
  layers.splice(layers.indexOf(layer), 1);
  layer.trap?.deactivate({ returnFocus: false });
  layer.release();
  // If a dialog was opened from a menu that has closed since, it returns the focus to where the menu got it from.
  for (const other of layers) {
    if (other.cameFrom && contains(host, other.cameFrom)) other.cameFrom = layer.cameFrom;
  }
  update();
}

export interface FocusOptions {
  /** Keeps Tab and the focus inside the panel until the layer closes. */
  trap?: boolean;
  /** The element to begin with, or false to leave the focus alone; else the first that Tab reaches, or the panel. */
  first?: HTMLElement | false | null;
  /** For a panel that isn't in its place yet: the page would scroll to its old one. */
  preventScroll?: boolean;
}

/** Whether no other layer was opened after the element. */
export function isTopLayer(host: HTMLElement): boolean {
  return openOverlays().pop() === host;
}

/** Moves the focus into the panel of an open layer, which must be displayed by now. */
export function moveFocusInto(
  host: HTMLElement,
  panel: HTMLElement,
  { trap, first, preventScroll }: FocusOptions = {},
): void {
  const layer = find(host);
  if (!trap || !layer) {
    if (first !== false) (first ?? findTabbable(panel)[0] ?? panel).focus({ preventScroll });
    return;
  }
  let isFirstTime = true;
  layer.trap = createFocusTrap(panel, {
    allowOutsideClick: true,
    clickOutsideDeactivates: false,
    escapeDeactivates: false,
    delayInitialFocus: false,
    preventScroll,
    returnFocusOnDeactivate: false,
    fallbackFocus: panel,
    tabbableOptions: EVERYWHERE,
    // Called again when a layer above has closed: by then, the focus is back where it was in here.
    initialFocus: () => {
      if (first === false) return false;
      const element = isFirstTime ? (first ?? undefined) : undefined;
      isFirstTime = false;
      return element;
    },
  });
  layer.trap.activate();
  update();
}

/**
 * Returns the focus to the target, or to where it was when the layer opened, unless it has moved elsewhere since.
 * Call it before the layer closes.
 */
export function returnFocus(host: HTMLElement, target?: unknown): void {
  const layer = find(host);
  if (!layer) return;
  layer.trap?.deactivate({ returnFocus: false });
  layer.trap = undefined;
  const isFree = () => {
    const now = focused();
    return !now || contains(host, now);
  };
  // The target may be an icon in the button, which takes no focus itself.
  for (const back of [target, layer.cameFrom]) {
    if (isFree() && back && hasMethod(back, 'focus')) back.focus();
  }
}

function find(host: HTMLElement): Layer | undefined {
  return layers.find(layer => layer.host === host);
}

/** Only the topmost layer may hold the focus. */
function update(): void {
  const top = layers[layers.length - 1];
  holdIonicOverlays(overlay => top !== undefined && top.host !== overlay);
  for (const { trap } of layers) if (trap !== top?.trap) trap?.pause();
  if (top?.trap?.paused) top.trap.unpause();
}

/** The element that has the focus, inside shadow trees too; null if that is the page itself. */
function focused(): HTMLElement | null {
  let element = document.activeElement;
  while (element?.shadowRoot?.activeElement) element = element.shadowRoot.activeElement;
  return element instanceof HTMLElement && element !== document.body ? element : null;
}

function contains(host: HTMLElement, element: Node): boolean {
  for (let at: Node | undefined = element; at; at = (at.getRootNode() as Partial<ShadowRoot>).host) {
    if (host.contains(at)) return true;
  }
  return false;
}

admitIonicOverlays({ isOpen: () => layers.length > 0, open: host => openLayer(host), close: closeLayer });
