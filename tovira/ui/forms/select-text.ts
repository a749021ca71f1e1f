const keepSelected = (event: Event) => event.preventDefault();

/** Selects the text of a field that gets the focus, so that the first key replaces it. */
export function selectText(field: HTMLInputElement): void {
  field.select();
  // After a tap on the text, WebKit would put the cursor there instead.
  field.addEventListener('mouseup', keepSelected, { once: true });
}
