/** Makes screen readers say a text. Everybody else must be able to see what has happened. */
export function announce(text: string): void {
  const region = document.createElement('div');
  region.className = 'pla-sr-only';
  region.role = 'status';
  document.body.append(region);
  // Screen readers only say what changes.
  setTimeout(() => (region.textContent = text), 100);
  setTimeout(() => region.remove(), 5000);
}
