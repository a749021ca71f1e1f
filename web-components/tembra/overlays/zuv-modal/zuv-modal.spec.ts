/*
 * Drives the modal in a browser page. mountModal puts one between a button and an empty paragraph;
 * the tests present it, act on it by keys, clicks or events, and read focus, attributes and place
 * in the document. Showing usually moves the modal out of its parent, so the tests keep the
 * reference found at mounting. Each ends with the modal closed.
 */
import { expectAccessible, inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

async function mountModal(attributes = '', content = '<input aria-label="Amount" /><button>Last</button>') {
  const place = await mount(`<div><button>Open</button><zuv-modal ${attributes}>${content}</zuv-modal><p></p></div>`);
  return { place, opener: place.querySelector('button')!, modal: place.querySelector('zuv-modal')! };
}

test('a modal moves to the end of the page and back each time it is shown', async () => {
  const { place, modal } = await mountModal('aria-label="Pay slip"');
  // The second round shows that the first put everything back, and that the level is taken anew
  // instead of growing.
  for (const _ of [1, 2]) {
    await modal.present();
    expect(document.body.lastElementChild).toBe(modal);
    expect(place.closest('[inert]')).not.toBeNull();
    expect(modal.style.zIndex).toBe('20001');
    await expectAccessible(modal);
    await modal.dismiss();
    // The markup has a paragraph after the modal, so this means a return to the end of the parent,
    // not to the old spot.
    expect(place.lastElementChild).toBe(modal);
    expect(place.closest('[inert]')).toBeNull();
    expect(modal.checkVisibility()).toBe(false);
  }
  // The label moves to the panel, which has the dialog role, and is remembered for later renders
  // once the host has lost it.
  expect(inner(modal, '.modal-wrapper').getAttribute('aria-label')).toBe('Pay slip');
  expect(modal.hasAttribute('aria-label')).toBe(false);
});

test('Tab stays in a modal that traps the focus', async () => {
  // With disable-inert the page stays usable, so only the trap can keep Tab inside.
  const { modal } = await mountModal('trap-focus disable-inert');
  await modal.present();
  const [first, last] = [modal.querySelector('input'), modal.querySelector('button')];
  expect(document.activeElement).toBe(first);
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  expect(document.activeElement).toBe(last);
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(first);
  await modal.dismiss();
});

test.each([
  ['', 'backdrop'],
  ['show-backdrop="false"', 'backdrop'],
  ['backdrop-dismiss="false"', undefined],
])('with "%s" a tap beside the modal closes it as %s', async (attributes, role) => {
  const { modal } = await mountModal(attributes);
  await modal.present();
  await settled();
  const dismissals = recordEvents<{ role?: string }>(modal, 'zuvModalWillDismiss');
  modal.querySelector('zuv-backdrop')!.click();
  expect(dismissals.map(({ detail }) => detail.role)).toEqual(role ? [role] : []);
  await modal.dismiss();
});

test('a choice in the content closes the modal but none around it', async () => {
  const { modal } = await mountModal();
  const outside = recordEvents(document, 'zuvDismiss');
  await modal.present();
  const dismissed = modal.onDidDismiss();
  // Bubbling and composed, the event would reach the document if the modal did not stop it.
  const choice = new CustomEvent('zuvDismiss', { detail: { value: 3 }, bubbles: true, composed: true });
  modal.querySelector('button')!.dispatchEvent(choice);
  expect(await dismissed).toEqual({ data: { value: 3 }, role: undefined });
  expect(outside).toHaveLength(0);
});

test('going back in the history closes a modal with dismiss-on-popstate', async () => {
  const { modal } = await mountModal('dismiss-on-popstate');
  await modal.present();
  const dismissed = modal.onDidDismiss();
  window.dispatchEvent(new PopStateEvent('popstate'));
  await dismissed;
  await modal.present();
  modal.dismissOnPopstate = false;
  await settled();
  window.dispatchEvent(new PopStateEvent('popstate'));
  // True means that the modal was still presented, so the second popstate did not close it.
  expect(await modal.dismiss()).toBe(true);
});

test('full screen, the panel fills the window, and the footer stays below the content', async () => {
  const { modal } = await mountModal('is-full-screen', '<p>Text</p><footer slot="modal-footer">End</footer>');
  await modal.present();
  const { width, height } = inner(modal, '.modal-wrapper').getBoundingClientRect();
  expect([width, height]).toEqual([innerWidth, innerHeight]);
  const text = modal.querySelector('p')!;
  expect(text.compareDocumentPosition(modal.querySelector('footer')!)).toBe(Node.DOCUMENT_POSITION_FOLLOWING);
  await modal.dismiss();
});

test('a modal with a component is removed from the page together with it', async () => {
  const { modal } = await mountModal('component="section"', '');
  modal.componentProps = { title: 'Hosted' };
  await settled();
  const presented = nextEvent(modal, 'zuvModalDidPresent');
  await modal.present();
  await presented;
  const hosted = modal.querySelector('section') as HTMLElement & { modal?: HTMLElement };
  expect([hosted.title, hosted.modal]).toEqual(['Hosted', modal]);
  await modal.dismiss();
  // A component given by name leaves the modal without content of its own, so closing removes
  // both.
  expect([modal.isConnected, hosted.isConnected]).toEqual([false, false]);
});
