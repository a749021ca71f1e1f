/** Keeps a click on something inside a part of a card from counting as a click on the card. */
export function containClick(event: MouseEvent, part: HTMLElement): void {
  if (event.target !== part) event.stopPropagation();
}
