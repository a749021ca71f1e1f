/** Where each key went down last. */
const presses = new Map<string, WeakRef<EventTarget>>();

window.addEventListener(
  'keydown',
  event => {
    const [target] = event.composedPath();
    if (target) presses.set(event.code, new WeakRef(target));
  },
  { capture: true },
);

/**
 * Whether a released key went down somewhere else, and only comes up here: quick writers leave a field with Tab before
 * they let go of its last letter, and a key that closed a dialog comes up where the focus has gone back to.
 */
export function isPressedElsewhere(element: Element, { code }: KeyboardEvent): boolean {
  const target = presses.get(code)?.deref();
  return target instanceof Node && !element.contains(target);
}

/**
 * Limits a key press to the element on which the key went down. If a listener has moved the focus, for example into the
 * dialog that it opened, the browser would apply the press to the newly focused element, and so would a key held down.
 */
export function keepKeyPress(element: Element, pressed: KeyboardEvent): void {
  const press = new AbortController();
  const { signal } = press;
  const hasLostFocus = () => !element.matches(':focus-within');
  const checkPressed = (event: KeyboardEvent) => event === pressed && hasLostFocus() && event.preventDefault();
  const checkNext = (event: KeyboardEvent) => {
    if (event.code !== pressed.code) return;
    if (event.type === 'keyup' || !event.repeat) return press.abort();
    if (!hasLostFocus()) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  // On the window, after all other listeners and their promises.
  window.addEventListener('keydown', checkPressed, { signal });
  window.addEventListener('keydown', checkNext, { capture: true, signal });
  window.addEventListener('keyup', checkNext, { capture: true, signal });
}
