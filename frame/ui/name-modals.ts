/** Names modals after their title for screen readers, unless they already have a name. */
export function nameModalsByTitle(document: Document): void {
  document.addEventListener('ionModalDidPresent', ({ target }) => {
    const modal = target as HTMLElement;
    const dialog = modal.shadowRoot?.querySelector('[role$=dialog]:not([aria-label])');
    const title = modal.querySelector('h1, ion-title, h2')?.textContent?.trim();
    if (title) dialog?.setAttribute('aria-label', title);
  });
}
