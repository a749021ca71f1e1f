/** Keeps clicks on elements inside a part of a card from counting as clicks on the card. */
export function containClick(event: MouseEvent, part: HTMLElement): void {
  if (event.target !== part) event.stopPropagation();
}
