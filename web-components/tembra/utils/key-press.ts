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
