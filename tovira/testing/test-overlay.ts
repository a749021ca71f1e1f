/** An Ionic modal as the rest of the app sees it: open, and gone when it is dismissed. */
export function openOverlay(backdropDismiss = true): HTMLElement {
  const modal = document.body.appendChild(document.createElement('ion-modal'));
  Object.assign(modal, { backdropDismiss, dismiss: () => modal.remove() });
  onTestFinished(() => modal.remove());
  modal.dispatchEvent(new Event('ionModalWillPresent', { bubbles: true }));
  return modal;
}

/** A modal with a form, which asks the user before it closes. */
export function openForm() {
  const form = openOverlay(false);
  form.innerHTML = '<ion-header><ion-buttons slot="start"><button></button></ion-buttons></ion-header>';
  let question: HTMLElement | undefined;
  form.querySelector('button')!.onclick = () => (question = openOverlay(false));
  const answer = async (mayClose: boolean) => {
    await vi.waitFor(() => expect(question?.isConnected).toBe(true));
    question!.remove();
    if (mayClose) form.remove();
  };
  return { form, answer };
}
