const replaced = new WeakSet<EventTarget>();

/** Marks the drawer as being placed anew while the step runs. */
export function whileReplaced(drawer: Element, step: () => void): void {
  replaced.add(drawer);
  try {
    step();
  } finally {
    replaced.delete(drawer);
  }
}

/**
 * Whether the drawer sends its events only because it is placed anew, in the same state as before. Don't move the focus
 * then: a phone's keyboard, which resizes the window, would close again.
 */
export function isBeingReplaced(drawer: EventTarget | null): boolean {
  return drawer !== null && replaced.has(drawer);
}
