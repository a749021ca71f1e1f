/** An Ionic modal as the rest of the app sees it: open, and gone when it is dismissed. */
export function openOverlay(backdropDismiss = true): HTMLElement {
  const modal = document.body.appendChild(document.createElement('ion-modal'));
  Object.assign(modal, { backdropDismiss, dismiss: () => modal.remove() });
  onTestFinished(() => modal.remove());
  modal.dispatchEvent(new Event('ionModalWillPresent', { bubbles: true }));
  return modal;
}
