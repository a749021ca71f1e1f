/** Fields aren't among them, because focusing one opens the phone's keyboard. */
const CONTROLS = [
  'a[href]',
  'button:not(:disabled, [tabindex="-1"])',
  'zuv-button:is(:not([disabled]), [aria-busy=true])',
  '[tabindex="0"]',
].join();

interface Place {
  page: Element;
  focused: HTMLElement;
  /** The position of the focused element, and of all elements around it, within the page. */
  positions: { parent: Element; index: number }[];
}

/**
 * If the element with the focus disappears, such as a button that the user has pressed or a row that they have deleted,
 * moves the focus to what has taken its place, or else to the control before it. Otherwise screen readers and the Tab key
 * would begin at the top of the page again. An element that moves to another place in the document keeps the focus.
 */
export function keepFocus(document: Document): void {
  /** Where the focus was last in each page and dialog: it returns there when those above have closed. */
  let places: Place[] = [];

  document.addEventListener('focusin', ({ target }) => {
    const focused = target as HTMLElement;
    const page = focused.closest('.ion-page:not(ion-app)');
    if (!page) return;
    const positions = [];
    for (let element = focused; element !== page; element = element.parentElement!) {
      const parent = element.parentElement!;
      positions.push({ parent, index: [...parent.children].indexOf(element) });
    }
    places = [...places.filter(place => place.page !== page), { page, focused, positions }];
  });

  const moveFocus = (changes: MutationRecord[]) => {
    places = places.filter(({ page }) => page.isConnected);
    const place = places.at(-1);
    if (!place || document.activeElement !== document.body) return;
    const { focused } = place;
    const wasMoved = () => changes.some(({ removedNodes }) => [...removedNodes].some(node => node.contains(focused)));
    if (!focused.isConnected) void focus(successorOf(place));
    else if (wasMoved()) void focus(focused);
  };
  new MutationObserver(moveFocus).observe(document, { childList: true, subtree: true });
}

function successorOf({ page, positions }: Place): HTMLElement | undefined {
  const { parent, index } = positions.find(position => position.parent.isConnected)!;
  const successor = parent.children[index] as HTMLElement | undefined;
  const control = successor?.matches(CONTROLS) ? successor : successor?.querySelector<HTMLElement>(CONTROLS);
  if (control) return control;
  if (successor?.textContent.trim()) {
    successor.tabIndex = -1;
    return successor;
  }
  const isBefore = (element: Element) =>
    parent.contains(element) || !!(parent.compareDocumentPosition(element) & Node.DOCUMENT_POSITION_PRECEDING);
  return [...page.querySelectorAll<HTMLElement>(CONTROLS)]
    .filter(element => element.getClientRects().length && isBefore(element))
    .at(-1);
}

/** The design system's elements can't have the focus before they have rendered. */
async function focus(element: (HTMLElement & { componentOnReady?(): Promise<unknown> }) | undefined): Promise<void> {
  await element?.componentOnReady?.();
  element?.focus({ preventScroll: true });
}
