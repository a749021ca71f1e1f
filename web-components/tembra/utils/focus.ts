import { assertHTMLElement } from './dom-guards';
import { KeyCode } from './key-code';
import { hasSetFocus } from './predicates';

const TABBABLE = [
  'zuv-date-input-text:not(.zuv-disabled)',
  'zuv-button:not([disabled])',
  'button',
  '[href]',
  'input',
  'select',
  'textarea',
  '[tabindex]:not([tabindex="-1"])',
];

/** Focuses an element. The library's own decide which part takes the focus, and whether `visible` shows a ring. */
export async function moveFocusTo(element: Element | null | undefined, visible?: boolean): Promise<void> {
  if (hasSetFocus(element)) await element.setFocus(visible);
  else if (element instanceof HTMLElement) element.focus();
}

/** Moves the focus to an element instead of where the event would take it. */
export async function focusElement(element: HTMLElement, event: Event): Promise<void> {
  event.preventDefault();
  await moveFocusTo(element, true);
}

/** Lets Tab on the last element go to the first, and Shift+Tab on the first to the last. */
export async function trapTabFocus(
  event: KeyboardEvent,
  first: HTMLElement | undefined,
  last: HTMLElement | undefined,
  shiftHeld: boolean,
): Promise<void> {
  const { target } = event;
  assertHTMLElement(target);
  if (event.keyCode !== KeyCode.TAB || !first || !last) return;
  if (shiftHeld && first.contains(target)) await focusElement(last, event);
  else if (!shiftHeld && last.contains(target)) await focusElement(first, event);
}

interface TabbableBounds {
  firstTabbable?: HTMLElement;
  lastTabbable?: HTMLElement;
}

/** The first and the last descendant that Tab can reach. */
export function getTabbableBounds(root: ParentNode, extraSelectors: string[] = []): TabbableBounds {
  const tabbable = root.querySelectorAll<HTMLElement>([...TABBABLE, ...extraSelectors].join(','));
  return { firstTabbable: tabbable[0], lastTabbable: tabbable[tabbable.length - 1] };
}

/**
 * Passes on to the inner element the focus that a script gave to its host, where the web view cannot delegate it.
 * True when it did.
 */
export function redirectShadowFocus(event: FocusEvent, inner: HTMLElement): boolean {
  const host = event.target as HTMLElement;
  if (!host.shadowRoot || host.shadowRoot.delegatesFocus !== undefined || !isSynthetic(event)) return false;
  stop(event);
  host.addEventListener('focusin', () => inner.focus(), { once: true });
  return true;
}

/** Passes a click that a script made on the host on to the inner element. True when it did. */
export function redirectSyntheticClick(event: MouseEvent, inner: HTMLElement): boolean {
  if (!isSynthetic(event)) return false;
  stop(event);
  inner.click();
  return true;
}

/** Whether a script caused the event, on the very element that listens. */
function isSynthetic(event: Event): boolean {
  return !event.isTrusted && event.target === event.composedPath()[0];
}

function stop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
  event.stopPropagation();
}
