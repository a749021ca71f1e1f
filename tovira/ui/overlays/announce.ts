let region: HTMLElement | undefined;

/** Says a text to users of screen readers. Everybody else must see by themselves what has happened. */
export function announce(text: string): void {
  if (!region?.isConnected) {
    region = document.createElement('div');
    region.className = 'pla-sr-only';
    region.role = 'status';
    document.body.append(region);
  }
  // Screen readers miss what is there from the start, and a text that is set again.
  region.textContent = '';
  setTimeout(() => (region!.textContent = text), 100);
}
