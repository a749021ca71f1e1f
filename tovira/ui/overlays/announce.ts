/** Says a text to users of screen readers. Everybody else must see by themselves what has happened. */
export function announce(text: string): void {
  const region = document.createElement('div');
  region.className = 'pla-sr-only';
  region.role = 'status';
  document.body.append(region);
  // Screen readers miss what is there from the start.
  setTimeout(() => (region.textContent = text), 100);
  setTimeout(() => region.remove(), 5000);
}
