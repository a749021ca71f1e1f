/**
 * The one list of what is open: the elements' overlays, those of Ionic, and pages with a form that the user has used.
 * Escape, the browser's Back, the phone's back key, the tabs, the menu and tapped notifications all ask this list.
 *
 * The elements and the apps are built separately, each with a copy of this file, so the list is kept on the document.
 */
interface OverlayElement extends HTMLElement {
  /** Below 0 the overlay does not count. */
  overlayIndex?: number | null;
  backdropDismiss?: boolean;
  dismiss?(data?: unknown, role?: string): Promise<unknown>;
}

interface OpenOverlay {
  host: OverlayElement;
  /** Called by Escape and Back. It may ask the user first, or do nothing if the user has to answer. */
  leave: () => unknown;
}

interface OverlayList {
  /** In the order in which they were opened. */
  overlays: OpenOverlay[];
  /** By the form's element: asks the user, if necessary, whether to discard what they have entered. */
  usedForms: Map<HTMLElement, () => Promise<boolean>>;
  /** The topmost overlay when an Escape key went down. */
  escapes: WeakMap<Event, HTMLElement | undefined>;
}

declare global {
  interface Document {
    zuvOpenOverlays?: OverlayList;
  }
}

const IONIC_OVERLAYS = ['Alert', 'ActionSheet', 'Loading', 'Modal', 'Popover'];
/** Stay open when all others close: the alert that says why the user was signed out, and spinners. */
const KEPT_OPEN = '.logout-alert, ion-loading';
/** A form may ask before it drops what was typed, so its own button is pressed. */
const CLOSE_BUTTON = '[data-closes], ion-header ion-buttons[slot=start] :is(ion-button, button)';
/** A form under its preview, and the first page of a modal that shows its second one. */
const COVERED = '[inert], .ion-page-hidden';

/** How long an overlay may take to start closing, in ms. */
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

/** The open overlays, the topmost last, without those that are closing. */
export function openOverlays(): OverlayElement[] {
  return list.overlays
    .map(({ host }) => host)
    .filter(({ isConnected, overlayIndex }) => isConnected && (overlayIndex ?? 0) >= 0);
}

/**
 * Closes the topmost overlay only.
 * @returns whether there was one. It may stay open, as the user may be asked whether to discard their input. A choice
 * that the page needs doesn't count: Back leaves the page.
 */
export function closeTopOverlay(): boolean {
  const top = openOverlays().pop();
  if (!top || isNeededByPage(top)) return false;
  leave(top);
  return true;
}

/** Call this whenever the user has used a form that is a page, not an overlay. */
export function formUsed(form: HTMLElement, mayClose: () => Promise<boolean>): void {
  list.usedForms.set(form, mayClose);
  document.dispatchEvent(new Event('zuvOverlayOpened'));
}

export function formClosed(form: HTMLElement): void {
  list.usedForms.delete(form);
}

/** Whether the visible page has a form that the user has used, so that they may have to be asked before leaving it. */
export function isFormInUse(): boolean {
  return !!shownForm();
}

/** Whether `mayLeavePage` has something to close or to ask. */
export function isAnythingOpen(): boolean {
  return closableOverlays().length > 0 || isFormInUse();
}

let leaving: Promise<boolean> | undefined;
let lastRequest: symbol;

/**
 * Closes all overlays, from the topmost down, before another page opens, and asks the user before a form is lost.
 * @returns whether the other page may open: false if something stays open, or if the user has asked for yet another
 * page while they were thinking about the question
 */
export async function mayLeavePage(): Promise<boolean> {
  const request = (lastRequest = Symbol());
  leaving ??= closeEverything().finally(() => (leaving = undefined));
  return (await leaving) && request === lastRequest;
}

async function closeEverything(): Promise<boolean> {
  for (let top = closableOverlays().pop(); top; top = closableOverlays().pop()) {
    if (!(await hasClosed(top))) return false;
  }
  const form = shownForm();
  if (!form) return true;
  const mayClose = await list.usedForms.get(form)!();
  if (mayClose) formClosed(form);
  return mayClose;
}

/** Closes an overlay. If it asks the user a question first, this waits for the answer. */
async function hasClosed(overlay: OverlayElement): Promise<boolean> {
  if (isNeededByPage(overlay)) void overlay.dismiss?.();
  else leave(overlay);
  let question: HTMLElement | undefined;
  for (let waited = 0; waited < CLOSING_TIME; waited += POLL_INTERVAL) {
    await new Promise(resolve => setTimeout(resolve, POLL_INTERVAL));
    const open = closableOverlays();
    if (!open.includes(overlay)) return true;
    const top = open.pop();
    if (top === overlay) continue;
    question ??= top;
    // The user has decided to stay, and goes on with the page.
    if (top !== question) return false;
    waited = 0;
  }
  return false;
}

/** Closes everything without asking the user, who has been signed out. */
export function dismissAllOverlays(): void {
  for (const overlay of closableOverlays().reverse()) void overlay.dismiss?.();
}

/** The overlay that an Escape key closes: the topmost one when it went down, which may have closed since. */
export function getEscapeTarget(event: Event): HTMLElement | undefined {
  return list.escapes.has(event) ? list.escapes.get(event) : openOverlays().pop();
}

const closableOverlays = () => openOverlays().filter(host => !host.matches(KEPT_OPEN));

/** A sheet that users can't cancel, because the page goes on only with their choice. It closes when they leave the page. */
const isNeededByPage = ({ localName, backdropDismiss }: OverlayElement) =>
  localName === 'ion-action-sheet' && backdropDismiss === false;

/** The used form on the visible page. Ionic keeps the pages below it, and the user comes back to their forms. */
const shownForm = () => [...list.usedForms.keys()].find(form => form.isConnected && !form.closest('.ion-page-hidden'));

function leave(host: HTMLElement): void {
  const buttons = Array.from(host.querySelectorAll<HTMLElement & { disabled?: boolean }>(CLOSE_BUTTON));
  const closeButton = buttons.find(button => !button.closest(COVERED));
  // `click` would press a disabled `ion-button`, too.
  if (closeButton?.disabled) return;
  if (closeButton) closeButton.click();
  else list.overlays.find(overlay => overlay.host === host)?.leave();
}

function startList(): OverlayList {
  for (const kind of IONIC_OVERLAYS) {
    document.addEventListener(`ion${kind}WillPresent`, event => {
      const host = event.target as OverlayElement;
      overlayOpened(host, () => host.backdropDismiss && host.dismiss?.(undefined, 'backdrop'));
    });
    document.addEventListener(`ion${kind}WillDismiss`, event => overlayClosed(event.target as HTMLElement));
  }
  const escapes: OverlayList['escapes'] = new WeakMap();
  // An overlay can close before the key event has passed through the page, and the same key must not close the next
  // one. So decide what it closes before any other listener gets it.
  window.addEventListener(
    'keydown',
    event => {
      if (event.key === 'Escape') escapes.set(event, openOverlays().pop());
    },
    { capture: true },
  );
  // Before the event reaches the document, where Ionic would close the last overlay that it knows.
  document.documentElement.addEventListener('keydown', event => {
    const target = event.key === 'Escape' && escapes.get(event);
    if (!target) return;
    event.stopPropagation();
    if (openOverlays().includes(target)) leave(target);
  });
  return { overlays: [], usedForms: new Map(), escapes };
}
