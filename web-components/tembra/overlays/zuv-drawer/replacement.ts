const replaced = new WeakSet<EventTarget>();

/** Marks the drawer for as long as the step runs. */
export function whileReplaced(drawer: Element, step: () => void): void {
  replaced.add(drawer);
  try {
    step();
  } finally {
    replaced.delete(drawer);
  }
}

/**
 * Whether the drawer's events only say that it was placed anew, in the state it was in. Nobody opened or closed it, so
 * the focus stays: a phone's keyboard resizes the window, and would close again if it went elsewhere.
 */
export function isBeingReplaced(drawer: EventTarget | null): boolean {
  return drawer !== null && replaced.has(drawer);
}
