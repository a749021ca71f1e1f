import { DOCUMENT, ElementRef, afterEveryRender, inject } from '@angular/core';

/** Fields aren't among them, because focusing one opens the phone's keyboard. */
const CONTROLS = 'a[href], button:not(:disabled, [tabindex="-1"]), [tabindex="0"]';

/**
 * If the row with the focus is deleted, moves the focus to what has taken its place: the next row, or the message of the
 * empty list. Otherwise screen readers and the Tab key would begin at the top of the page again.
 */
export function keepFocusAfterDeletion(): void {
  const list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const page = inject(DOCUMENT);
  let focused: Element | null = null;
  /** The position of the focused element, and of all elements around it, within the list. */
  let positions: { parent: Element; index: number }[] = [];

  list.addEventListener('focusin', ({ target }) => {
    focused = target as Element;
    positions = [];
    for (let element = focused; element !== list; element = element.parentElement!) {
      const parent = element.parentElement!;
      positions.push({ parent, index: [...parent.children].indexOf(element) });
    }
  });

  afterEveryRender(() => {
    if (!focused || focused.isConnected || page.activeElement !== page.body) return;
    focused = null;
    const place = positions.find(({ parent }) => parent.isConnected);
    const successor = place?.parent.children[place.index] ?? place?.parent.lastElementChild;
    const control = successor?.matches(CONTROLS) ? successor : successor?.querySelector(CONTROLS);
    if (!control) list.tabIndex = -1;
    ((control as HTMLElement | null | undefined) ?? list).focus({ preventScroll: true });
  });
}
