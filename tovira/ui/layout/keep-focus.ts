const BUTTONS = 'a[href], button, zuv-button, ion-button';
/** Groups with `plaDecisions`. */
const DECISIONS = '[data-decisions]';

interface Place {
  page: Element;
  focused: HTMLElement;
  /** The position of the focused element, and of all elements around it, within the page. */
  positions: { parent: Element; index: number }[];
}

/**
 * If the element with the focus disappears, such as a button that the user has pressed or a row that they have deleted,
 * moves the focus to the row, text or group that has taken its place. Otherwise screen readers and the Tab key would
 * begin at the top of the page again. It never moves to a button: the next key would press it, unseen. An element that
 * moves to another place in the document keeps the focus.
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
    if (!focused.isConnected) void focusOn(successorOf(place));
    else if (wasMoved()) focused.focus({ preventScroll: true });
  };
  new MutationObserver(moveFocus).observe(document, { childList: true, subtree: true });
}

function successorOf({ page, focused, positions }: Place): Element | null {
  const { parent, index } = positions.find(position => position.parent.isConnected)!;
  const decisions = parent.closest(DECISIONS) ?? focused.closest(DECISIONS);
  const neighbours = [parent.children[index], parent.children[index - 1]];
  const successor = decisions ?? neighbours.find(element => element && !element.matches(BUTTONS)) ?? parent;
  if (successor.isConnected && successor.textContent.trim()) return successor;
  // After the last decision no button is left, but the record has a new status.
  return (decisions && page.querySelector('pla-status')) ?? findTitle(page);
}

async function focusOn(element: Element | null): Promise<void> {
  // A row of the design system must have rendered: it then contains what can have the focus.
  await (element as Partial<HTMLZuvListItemElement> | null)?.componentOnReady?.();
  let target = element?.querySelector<HTMLElement>(':scope > .pressable') ?? (element as HTMLElement | null);
  while (target && getComputedStyle(target).display === 'contents') target = target.parentElement;
  if (target && !target.hasAttribute('tabindex')) target.tabIndex = -1;
  target?.focus({ preventScroll: true });
}

/** The title of a page or form. */
export const findTitle = (page: Element) =>
  page.querySelector<HTMLElement>('[data-page-title]') ??
  page.querySelector<HTMLElement>('pla-app-bar ion-title, pla-app-bar h1') ??
  page.querySelector<HTMLElement>('zuv-nav-header [id^="header-title"]');
