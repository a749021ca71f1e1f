/**
 * The one list of what lies on top of the page: the elements' overlays and those of the page kit. Escape, the browser's
 * Back, the phone's back key and the tabs all close what this list names.
 *
 * The elements and the apps are built apart, each with a copy of this file, so the document keeps the list.
 */
interface OverlayElement extends HTMLElement {
  /** Below 0 the overlay does not count. */
  overlayIndex?: number | null;
  backdropDismiss?: boolean;
  dismiss?(data?: unknown, role?: string): Promise<unknown>;
}

interface OpenOverlay {
  host: OverlayElement;
  /** What Escape and Back do. It may ask the user first, or do nothing where an answer is needed. */
  leave: () => unknown;
}

interface OverlayList {
  /** In the order in which they were opened. */
  overlays: OpenOverlay[];
  /** What lay on top when an Escape key went down. */
  escapes: WeakMap<Event, HTMLElement | undefined>;
}

declare global {
  interface Document {
    zuvOpenOverlays?: OverlayList;
  }
}

const PAGE_KIT = ['Alert', 'ActionSheet', 'Loading', 'Modal', 'Popover'];
/** Stay open when all others close: the alert that says why the user was signed out, and spinners. */
const KEPT_OPEN = '.logout-alert, ion-loading';
/** A form may ask before it drops what was typed, so its own button is pressed. A form under its preview is inert. */
const CLOSE_BUTTON = '[data-closes], ion-header ion-buttons[slot=start] :is(ion-button, button)';

/** How long an overlay may take to begin to close. */
const CLOSING_TIME = 1000;
const POLL_INTERVAL = 50;

const list = (document.zuvOpenOverlays ??= startList());

export function overlayOpened(host: HTMLElement, leave: () => unknown): void {
  if (list.overlays.some(overlay => overlay.host === host)) return;
  list.overlays.push({ host, leave });
  document.dispatchEvent(new Event('zuvOverlayOpened'));
}

export function overlayClosed(host: HTMLElement): void {
  const index = list.overlays.findIndex(overlay => overlay.host === host);
  if (index >= 0) list.overlays.splice(index, 1);
}

/** What lies on top of the page, the topmost last. What is closing does not count. */
export function openOverlays(): OverlayElement[] {
  return list.overlays
    .map(({ host }) => host)
    .filter(({ isConnected, overlayIndex }) => isConnected && (overlayIndex ?? 0) >= 0);
}

/**
 * Closes what lies on top, and only that.
 * @returns whether there was something, which may stay open: the user is asked whether to drop what they typed
 */
export function closeTopOverlay(): boolean {
  const top = openOverlays().pop();
  if (top) leave(top);
  return !!top;
}

/**
 * Closes what lies on top, one after the other, before another page opens.
 * @returns false when one stays open, as the user has to answer it or is asked whether to drop what they typed
 */
export async function closeAllOverlays(): Promise<boolean> {
  for (let open = closableOverlays(); open.length; open = closableOverlays()) {
    leave(open[open.length - 1]);
    for (let waited = 0; waited < CLOSING_TIME && closableOverlays().length === open.length; waited += POLL_INTERVAL)
      await new Promise(resolve => setTimeout(resolve, POLL_INTERVAL));
    if (closableOverlays().length >= open.length) return false;
  }
  return true;
}

/** Closes everything without asking the user, who has been signed out. */
export function dismissAllOverlays(): void {
  for (const overlay of closableOverlays().reverse()) void overlay.dismiss?.();
}

/** What an Escape key closes: the topmost when it went down, though that may have closed since. */
export function getEscapeTarget(event: Event): HTMLElement | undefined {
  return list.escapes.has(event) ? list.escapes.get(event) : openOverlays().pop();
}

const closableOverlays = () => openOverlays().filter(host => !host.matches(KEPT_OPEN));

function leave(host: HTMLElement): void {
  const buttons = Array.from(host.querySelectorAll<HTMLElement>(CLOSE_BUTTON));
  const closeButton = buttons.find(button => !button.closest('[inert]'));
  if (closeButton) closeButton.click();
  else list.overlays.find(overlay => overlay.host === host)?.leave();
}

function startList(): OverlayList {
  for (const kind of PAGE_KIT) {
    document.addEventListener(`ion${kind}WillPresent`, event => {
      const host = event.target as OverlayElement;
      overlayOpened(host, () => host.backdropDismiss && host.dismiss?.(undefined, 'backdrop'));
    });
    document.addEventListener(`ion${kind}WillDismiss`, event => overlayClosed(event.target as HTMLElement));
  }
  const escapes: OverlayList['escapes'] = new WeakMap();
  // An overlay can close in less time than the key takes through the page, and the next one must not close with it. So
  // what the key closes is settled before anything else hears it.
  window.addEventListener(
    'keydown',
    event => {
      if (event.key === 'Escape') escapes.set(event, openOverlays().pop());
    },
    { capture: true },
  );
  // Before the key comes to the document, where the page kit would close the last overlay that it knows.
  document.documentElement.addEventListener('keydown', event => {
    const target = event.key === 'Escape' && escapes.get(event);
    if (!target) return;
    event.stopPropagation();
    if (openOverlays().includes(target)) leave(target);
  });
  return { overlays: [], escapes };
}
