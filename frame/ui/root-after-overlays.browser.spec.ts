/*
 * Builds a page with a modal and an alert, and follows which of them carry `inert` while the alert
 * closes and both are removed. The steps build on each other, as they share one document and the
 * state kept by its listeners.
 */
import { giveBackRootAfterOverlays } from './root-after-overlays';

test('only the top overlay is within reach, and after the last one the page', async () => {
  document.body.innerHTML = `<ion-app>
    <zuv-tembra-shell><ion-router-outlet></ion-router-outlet></zuv-tembra-shell>
    <ion-modal>
      <form inert><button>Close</button></form>
      <section><button>Back</button><button>Edit</button></section>
      <form inert><button>Submit</button></form>
    </ion-modal>
    <ion-alert></ion-alert>
  </ion-app>`;
  giveBackRootAfterOverlays(document);
  const [root, modal, alert] = ['ion-router-outlet', 'ion-modal', 'ion-alert'].map(name =>
    document.querySelector<HTMLElement>(name)!,
  );
  const inert = () => [root, modal, alert].filter(element => element.hasAttribute('inert'));

  // As Ionic does when it opens an overlay, and when it closes one.
  root.setAttribute('aria-hidden', 'true');
  await expect.poll(inert).toEqual([root, modal]);
  alert.style.pointerEvents = 'none';
  alert.dispatchEvent(new Event('willDismiss', { bubbles: true }));
  // No polling here: the listener for `willDismiss` runs within `dispatchEvent`. The alert's
  // `pointer-events` style already excludes it, so the modal is the top one.
  expect(inert()).toEqual([root]);
  alert.remove();

  // The Tab key has left the modal, in which a preview covers the form.
  for (const [end, control] of [
    [document.body.lastElementChild, 'Back'],
    [document.body.firstElementChild, 'Edit'],
  ] as const) {
    // Controls in an inert form refuse the focus, so the search goes on to the next one.
    (end as HTMLElement).focus();
    expect(document.activeElement?.textContent).toBe(control);
  }

  modal.remove();
  await expect.poll(inert).toEqual([]);
  expect(root.getAttributeNames()).toEqual([]);
});
