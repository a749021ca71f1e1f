declare global {
  interface Window {
    /** Whether the last input came from the keyboard. On the window, for all copies of this library in a page. */
    hadKeyboardEvent?: boolean | null;
  }
}

const TEXT_TYPES = [
  'text',
  'search',
  'url',
  'tel',
  'email',
  'password',
  'number',
  'date',
  'month',
  'week',
  'time',
  'datetime',
  'datetime-local',
];
const FIRST_POINTER_EVENTS = [
  'mousemove',
  'mousedown',
  'mouseup',
  'pointermove',
  'pointerdown',
  'pointerup',
  'touchmove',
  'touchstart',
  'touchend',
];
const PAGE_CLASS = 'zuv-focus-visible';
const WATCHED = 'data-zuv-focus-visible';
const RING_CLASS = 'focus-visible';
const RING_ADDED = 'data-focus-visible-added';

/** A ring that was removed at most this long (in ms) before the page was hidden comes back with the page. */
const RETURN_TIME = 100;
let justBlurred = false;
let justBlurredTimer: ReturnType<typeof setTimeout> | undefined;

/**
 * Puts the class "focus-visible" on the element of a document or shadow root that was focused from the keyboard, or
 * that takes typed text. Without `force` it leaves the work to a web view that knows `:focus-visible`.
 */
export function applyFocusVisible(scope: Document | ShadowRoot, force = false): void {
  if (!force && CSS.supports('selector(:focus-visible)')) return;
  if (!document.documentElement.classList.contains(PAGE_CLASS)) {
    if (scope === document) watchPage();
    else applyFocusVisible(document, force);
  }
  scope.addEventListener('focus', showRing, true);
  // The others come with the first focus: a page can hold many shadow roots, and most never get it.
  if (scope === document || scope.activeElement) followFocused(scope);
  if (scope instanceof ShadowRoot) scope.host.setAttribute(WATCHED, '');
}

function followFocused(scope: EventTarget): void {
  scope.addEventListener('keydown', markActiveElement, true);
  scope.addEventListener('blur', hideRing, true);
}

function watchPage(): void {
  document.documentElement.classList.add(PAGE_CLASS);
  document.documentElement.setAttribute(WATCHED, '');
  awaitFirstPointer();
  for (const press of ['mousedown', 'pointerdown', 'touchstart']) {
    document.addEventListener(press, () => (window.hadKeyboardEvent = false), { capture: true, passive: true });
  }
  document.addEventListener('visibilitychange', rememberForReturn, true);
}

function markActiveElement(event: Event): void {
  const { metaKey, altKey, ctrlKey, currentTarget } = event as KeyboardEvent;
  if (metaKey || altKey || ctrlKey) return;
  const { activeElement } = currentTarget as Document | ShadowRoot;
  if (canHaveRing(activeElement)) addRing(activeElement);
  window.hadKeyboardEvent = true;
}

function showRing({ target, currentTarget }: Event): void {
  followFocused(currentTarget!);
  if (canHaveRing(target) && (window.hadKeyboardEvent || takesTypedText(target))) addRing(target);
}

function hideRing({ target }: Event): void {
  if (!canHaveRing(target) || !(target.classList.contains(RING_CLASS) || target.hasAttribute(RING_ADDED))) return;
  justBlurred = true;
  clearTimeout(justBlurredTimer);
  justBlurredTimer = setTimeout(() => (justBlurred = false), RETURN_TIME);
  removeRing(target);
}

function rememberForReturn(): void {
  if (document.visibilityState !== 'hidden') return;
  if (justBlurred) window.hadKeyboardEvent = true;
  awaitFirstPointer();
}

function awaitFirstPointer(): void {
  for (const name of FIRST_POINTER_EVENTS) document.addEventListener(name, leaveKeyboardMode, { passive: true });
}

function leaveKeyboardMode({ target }: Event): void {
  // When a page loads under a resting mouse, its root element gets a mousemove although the user did nothing.
  if (target === document.documentElement) return;
  window.hadKeyboardEvent = false;
  for (const name of FIRST_POINTER_EVENTS) document.removeEventListener(name, leaveKeyboardMode);
}

function canHaveRing(target: EventTarget | null): target is HTMLElement {
  return target instanceof HTMLElement && target !== document.documentElement && target !== document.body;
}

function takesTypedText(element: HTMLElement): boolean {
  if (element instanceof HTMLInputElement) return TEXT_TYPES.includes(element.type) && !element.readOnly;
  if (element instanceof HTMLTextAreaElement) return !element.readOnly;
  return element.isContentEditable;
}

function addRing(element: HTMLElement): void {
  if (element.classList.contains(RING_CLASS)) return;
  element.classList.add(RING_CLASS);
  element.setAttribute(RING_ADDED, '');
}

function removeRing(element: HTMLElement): void {
  if (!element.hasAttribute(RING_ADDED)) return;
  element.classList.remove(RING_CLASS);
  element.removeAttribute(RING_ADDED);
}

if (typeof document !== 'undefined') {
  window.hadKeyboardEvent ??= true;
  if (!document.documentElement.classList.contains(PAGE_CLASS)) applyFocusVisible(document, true);
}
