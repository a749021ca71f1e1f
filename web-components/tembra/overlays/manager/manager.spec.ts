/*
 * Opens modals and dialogs above each other in a browser and checks what users notice: where the
 * focus goes, which overlay an Escape closes, and whether the page is free again afterwards. Most
 * of the tests build their page with `mountChain`, in which each overlay holds the button for the
 * next one. They ask for the promise of an event before they cause it, since it could otherwise
 * pass unseen. The cases at the edges interrupt an opening or a closing, remove elements, or hide
 * the page.
 */
import type * as Library from '../..';
import { mount, page, recordEvents, settled, userEvent } from '../../testing';

type Overlay = HTMLZuvDialogElement | HTMLZuvModalElement;

/** A page with a button that opens the first overlay; a button in each overlay opens the next one. */
async function mountChain(...tags: string[]) {
  const overlays = tags.map((tag, at) => `<${tag} id="o${at}" content-type="custom"><button>Next</button></${tag}>`);
  const place = await mount(`<div><button>First</button>${overlays.join('')}</div>`);
  // In document order, `buttons[at]` opens `chain[at]` and `buttons[at + 1]` lies inside it, so
  // there is one button more than overlays. The references are taken once and stay valid when an
  // overlay is moved within the document.
  const buttons = Array.from(place.querySelectorAll('button'));
  const chain = tags.map((_, at) => place.querySelector<Overlay>(`#o${at}`)!);
  chain.forEach((overlay, at) => buttons[at].addEventListener('click', event => void overlay.present(event)));
  return { place, buttons, chain };
}

const didPresent = (overlay: Overlay) => overlay.onDidPresent();

/** Expects that closed overlays have left nothing behind on the page. */
function expectFreePage() {
  expect(document.querySelectorAll('[inert], .zuv-overlay-presented')).toHaveLength(0);
  // Finds a scroll lock that was left on the body, whether it came from a class or from an inline
  // style.
  expect(getComputedStyle(document.body).overflow).toBe('visible');
}

// The two kinds alternate, so that each is opened above the other and below it.
test.each([
  ['zuv-modal', 'zuv-dialog', 'zuv-modal'],
  ['zuv-dialog', 'zuv-modal', 'zuv-dialog'],
])('%s, %s and %s open above each other, and each Escape closes one', async (...tags) => {
  const { buttons, chain } = await mountChain(...tags);
  for (const [at, overlay] of chain.entries()) {
    const presented = didPresent(overlay);
    await userEvent.click(buttons[at]);
    await presented;
    expect(document.activeElement).toBe(buttons[at + 1]);
    expect(overlay.closest('[inert]')).toBeNull();
  }
  expect(chain.map(({ style }) => Number(style.zIndex))).toEqual([20001, 20002, 20003]);

  // From the top down: when overlay 2 closes, the focus returns to `buttons[2]`, which lies in
  // overlay 1, and two overlays remain presented.
  for (const at of [2, 1, 0]) {
    const dismissed = chain[at].onDidDismiss();
    await userEvent.keyboard('{Escape}');
    await dismissed;
    expect(document.activeElement).toBe(buttons[at]);
    expect(document.querySelectorAll('.zuv-overlay-presented')).toHaveLength(at);
  }
  await settled();
  expectFreePage();
});

// Without an animation the dialog can be gone before the key event has passed through the page.
// The modal is then the topmost overlay, and must not be closed by the same key.
test('one Escape closes one overlay, also when closing takes no time', async () => {
  const { chain } = await mountChain('zuv-modal', 'zuv-dialog');
  for (const overlay of chain) {
    overlay.animated = false;
    await overlay.present();
  }
  const dismissed = chain[1].onDidDismiss();
  await userEvent.keyboard('{Escape}');
  await dismissed;
  await settled();
  // A modal that the Escape had closed as well would have nothing left to dismiss.
  expect(await chain[0].dismiss()).toBe(true);
});

test('overlays in the body close in the reverse order of their opening', async () => {
  const { chain } = await mountChain('zuv-modal', 'zuv-modal');
  // The second modal in the document is opened first, so an Escape that went by document order
  // would close the wrong one.
  document.body.append(...chain);
  await chain[1].present();
  await chain[0].present();
  expect(chain[0].contains(document.activeElement)).toBe(true);
  const dismissed = chain[0].onDidDismiss();
  await userEvent.keyboard('{Escape}');
  await dismissed;
  expect(await chain[1].dismiss()).toBe(true);
  // They were moved out of the mounted element, so removing that one would not take them along.
  for (const overlay of chain) overlay.remove();
  expectFreePage();
});

test('overlays open and close at once for users who prefer reduced motion', async () => {
  const { chain } = await mountChain('zuv-modal', 'zuv-dialog');
  // Answers every media query with a match, not just the one for reduced motion.
  vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: true } as MediaQueryList);
  const animate = vi.spyOn(Element.prototype, 'animate');
  for (const overlay of chain) await overlay.present();
  // `reverse` turns the array itself around, so the dialog on top closes first.
  for (const overlay of chain.reverse()) await overlay.dismiss();
  expect(animate).not.toHaveBeenCalled();
  vi.restoreAllMocks();
  await settled();
  expectFreePage();
});

test('an overlay without a focus trap can be used above one with a trap', async () => {
  const { buttons, chain } = await mountChain('zuv-modal', 'zuv-dialog');
  chain[0].trapFocus = true;
  await chain[0].present();
  // Gives the dialog a known place to return the focus to, inside the modal's trap.
  buttons[1].focus();
  await chain[1].present();
  expect(document.activeElement).toBe(buttons[2]);
  await chain[1].dismiss();
  expect(document.activeElement).toBe(buttons[1]);
  // The trap had to pause for the dialog and must work again now: Tab finds no other button in the
  // modal and comes back to the same one.
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(buttons[1]);
  await chain[0].dismiss();
});

test.each(['zuv-dialog', 'zuv-modal'])('a %s that is closed while it opens stays closed', async tag => {
  const {
    buttons,
    chain: [overlay],
  } = await mountChain(tag);
  const name = tag === 'zuv-modal' ? 'zuvModal' : 'zuvDialog';
  const presented = recordEvents(overlay, `${name}DidPresent`);
  const dismissed = recordEvents(overlay, `${name}DidDismiss`);
  buttons[0].focus();
  // Not awaited, so that `dismiss` arrives while the overlay is still opening.
  const opening = overlay.present();
  expect(await overlay.dismiss()).toBe(true);
  await opening;
  await settled();
  // The opening is never reported as finished, but the closing is reported once, so code that
  // waits for the end still hears of it.
  expect([presented.length, dismissed.length]).toEqual([0, 1]);
  expect(document.activeElement).toBe(buttons[0]);
  expect(overlay.checkVisibility()).toBe(false);
  expectFreePage();

  // The other way round: opening again while the overlay closes must win, and leave it visible.
  await overlay.present();
  const closing = overlay.dismiss();
  await overlay.present();
  await closing;
  expect(overlay.checkVisibility()).toBe(true);
  await overlay.dismiss();
  await settled();
  expectFreePage();
});

test('an overlay closes when its page or the overlay itself is removed', async () => {
  const { place, chain } = await mountChain('zuv-modal', 'zuv-dialog');
  for (const overlay of chain) await overlay.present();
  const dismissed = [chain[0].onDidDismiss(), chain[1].onDidDismiss()];
  // Only the upper overlay goes at first. The modal below must be usable again before its page is
  // removed, too.
  chain[1].remove();
  await dismissed[1];
  expect(chain[0].closest('[inert]')).toBeNull();
  place.remove();
  await dismissed[0];
  await settled();
  // Neither overlay may be put back into the document, or stay behind in the body, once its place
  // is gone.
  expect(chain.some(({ isConnected }) => isConnected)).toBe(false);
  expectFreePage();
});

test('overlays close when the user leaves their page, which stays hidden', async () => {
  const { place, chain } = await mountChain('zuv-modal', 'zuv-dialog');
  const [modal, dialog] = chain;
  // Puts the dialog inside the modal, so that the check at the end covers the return to a nested
  // place.
  modal.querySelector('button')!.after(dialog);
  for (const overlay of chain) await overlay.present();
  const dismissed = Promise.all(chain.map(overlay => overlay.onDidDismiss()));
  // The event doesn't bubble, so it is sent to the page element itself.
  place.dispatchEvent(new CustomEvent('ionViewWillLeave'));
  await dismissed;
  expect([place.contains(modal), modal.contains(dialog)]).toEqual([true, true]);
});

test('an overlay does not open over the next page if the user leaves its own while it loads', async () => {
  const { place, chain } = await mountChain('zuv-modal');
  place.classList.add('ion-page');
  const dismissed = chain[0].onDidDismiss();
  const opening = chain[0].present();
  // Runs before `present` can finish, because nothing has been awaited since the call.
  // `onDidDismiss` has to resolve even though the overlay never got to open.
  place.classList.add('ion-page-hidden');
  await dismissed;
  await opening;
  await settled();
  expectFreePage();
});

test('an overlay inside another element of the library returns to its place there', async () => {
  const group = await mount('<zuv-button-group><zuv-modal><button>Close</button></zuv-modal></zuv-button-group>');
  const modal = group.querySelector('zuv-modal')!;
  // Read after mounting and not assumed to be the group, which may have rendered its content into
  // an element of its own.
  const { parentElement } = modal;
  // The second round shows that the place is still known after the first return.
  for (const _ of [1, 2]) {
    await modal.present();
    expect(modal.checkVisibility()).toBe(true);
    await modal.dismiss();
    expect(modal.parentElement).toBe(parentElement);
  }
});

test('an overlay made in code is removed when it closes', async () => {
  await mount('<zuv-divider></zuv-divider>');
  // With the cast to `string` TypeScript doesn't try to resolve the path, which exists only when
  // the tests run; the type comes from the source instead.
  const { dialogController } = (await import('/web-components/dist/tembra/index.esm.js' as string)) as typeof Library;
  const dialog = await dialogController.create({ header: 'Signed out', text: 'You were away for a while.' });
  expect([dialog.isConnected, dialog.checkVisibility()]).toEqual([true, false]);
  await dialog.present();
  expect(dialog.querySelector('zuv-dialog-text')!.textContent).toContain('You were away for a while.');
  await dialog.dismiss();
  expect(dialog.isConnected).toBe(false);
});

test('opening the keyboard of a phone does not move the focus', async () => {
  const { chain } = await mountChain('zuv-dialog');
  const field = document.createElement('input');
  // The field comes after the button, so a focus that was set anew on resizing would land on the
  // button and show up.
  chain[0].querySelector('button')!.after(field);
  await chain[0].present();
  await userEvent.click(field);
  // A lower window stands for the open keyboard. The height is set back below, as other tests
  // count on 844 px.
  await page.viewport(390, 400);
  await settled();
  expect(document.activeElement).toBe(field);
  expect(field.getBoundingClientRect().bottom).toBeLessThan(400);
  await page.viewport(390, 844);
  await chain[0].dismiss();
});
