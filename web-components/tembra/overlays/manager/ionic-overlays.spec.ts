/*
 * Tests how overlays of this library and of Ionic behave in one page: which one Escape and Back
 * close, where the focus goes, and what leaving the page does to them. Ionic's elements are
 * registered once, then the tests open overlays through Ionic's controllers or as mounted
 * elements. The tests end with their overlays closed, because `openOverlays` is compared as a
 * whole list and a leftover could upset a later test.
 */
import { actionSheetController, alertController, initialize, modalController } from '@ionic/core/components';
import { defineCustomElement as defineActionSheet } from '@ionic/core/components/ion-action-sheet.js';
import { defineCustomElement as defineAlert } from '@ionic/core/components/ion-alert.js';
import { defineCustomElement as defineApp } from '@ionic/core/components/ion-app.js';
import { defineCustomElement as defineModal } from '@ionic/core/components/ion-modal.js';
import { mount, settled, userEvent } from '../../testing';
import { closeTopOverlay, mayLeavePage, openOverlays } from './open-overlays';

beforeAll(() => {
  // Without a fixed mode, Ionic chooses one from the platform.
  initialize({ mode: 'md' });
  for (const define of [defineApp, defineActionSheet, defineAlert, defineModal]) define();
});

/**
 * The element that a click in the middle would hit: for x 100 and width 40, the one at 120. It
 * shows whether something covers the button.
 */
const topAt = (element: Element) => {
  const { x, y, width, height } = element.getBoundingClientRect();
  return document.elementFromPoint(x + width / 2, y + height / 2);
};

test("Ionic's alert can be answered above a modal of the library, and Escape closes only that", async () => {
  const app = await mount('<ion-app><zuv-modal trap-focus><button>Save</button></zuv-modal></ion-app>');
  const modal = app.querySelector('zuv-modal')!;
  const save = modal.querySelector('button')!;
  await modal.present();
  for (const answer of ['tap', 'Escape']) {
    // Each round starts from this button, so the last check of the round proves that the focus
    // came back from the alert.
    save.focus();
    const alert = await alertController.create({ header: 'Not saved', buttons: ['OK'] });
    await alert.present();
    const button = alert.querySelector('.alert-button')!;
    expect(button.contains(topAt(button))).toBe(true);
    expect(alert.contains(document.activeElement)).toBe(true);
    // Taken before the answer, since a listener added after the dismissal would wait forever.
    const dismissed = alert.onDidDismiss();
    if (answer === 'tap') await userEvent.click(button);
    else await userEvent.keyboard('{Escape}');
    await dismissed;
    await settled();
    expect([modal.classList.contains('zuv-overlay-presented'), document.activeElement]).toEqual([true, save]);
  }
  await modal.dismiss();
});

test("a dialog of the library keeps the focus above Ionic's modal, and Escape closes only that", async () => {
  const app = await mount('<ion-app><zuv-dialog content-type="custom"><input /></zuv-dialog></ion-app>');
  const dialog = app.querySelector('zuv-dialog')!;
  const content = document.createElement('div');
  content.innerHTML = '<button>Choose</button>';
  const below = await modalController.create({ component: content });
  await below.present();
  content.querySelector('button')!.focus();

  await dialog.present();
  await userEvent.click(dialog.querySelector('input')!);
  await userEvent.keyboard('typed');
  // Had Ionic's modal pulled the focus back, the letters would be missing here.
  expect(dialog.querySelector('input')!.value).toBe('typed');
  const dismissed = dialog.onDidDismiss();
  await userEvent.keyboard('{Escape}');
  await dismissed;
  expect(document.activeElement).toBe(content.querySelector('button'));

  // Listens only now: if the first Escape had closed this modal too, the test would hang here
  // instead of passing.
  const gone = below.onDidDismiss();
  await userEvent.keyboard('{Escape}');
  await gone;
});

test("Back closes only the topmost overlay, whether it is the library's or Ionic's", async () => {
  const app = await mount('<ion-app><zuv-popover><button>Choose</button></zuv-popover></ion-app>');
  const popover = app.querySelector('zuv-popover')!;
  // Stacks Ionic, library, Ionic, and returns them from the lowest to the topmost.
  const openAll = async () => {
    const form = await modalController.create({ component: document.createElement('input') });
    await form.present();
    await popover.present(app);
    const question = await alertController.create({ header: 'Sure?', buttons: ['OK'] });
    await question.present();
    return [form, popover, question];
  };
  const overlays = await openAll();
  // Compares the whole list for three, two and one open overlays, so closing a wrong or a second
  // one fails at once.
  while (overlays.length) {
    expect(openOverlays()).toEqual(overlays);
    expect(closeTopOverlay()).toBe(true);
    overlays.pop();
    await settled();
  }
  expect(closeTopOverlay()).toBe(false);

  await openAll();
  // Unlike Back, leaving the page closes all three in one call.
  expect(await mayLeavePage()).toBe(true);
  expect(openOverlays()).toEqual([]);
});

test('a sheet that can’t be cancelled stays open on Escape, and closes when the user leaves the page', async () => {
  await mount('<ion-app></ion-app>');
  const sheet = await actionSheetController.create({ backdropDismiss: false, buttons: ['Bakery', 'Markets'] });
  await sheet.present();
  await userEvent.keyboard('{Escape}');
  // False although the sheet is open: it was not closed, as the next check confirms.
  expect(closeTopOverlay()).toBe(false);
  expect(openOverlays()).toEqual([sheet]);
  expect(await mayLeavePage()).toBe(true);
  expect(openOverlays()).toEqual([]);
});

test('another page opens only if the user discards their form, and only the one that they asked for last', async () => {
  await mount('<ion-app></ion-app>');
  const form = document.createElement('div');
  form.innerHTML = '<ion-header><ion-buttons slot="start"><button>Close</button></ion-buttons></ion-header>';
  const modal = await modalController.create({ component: form });
  const ask = async () => {
    const buttons = [{ text: 'Keep', role: 'keep' }, { text: 'Discard' }];
    const question = await alertController.create({ header: 'Discard your changes?', buttons });
    await question.present();
    // "Discard" has no role, so every outcome except "Keep" closes the form.
    if ((await question.onDidDismiss()).role !== 'keep') await modal.dismiss();
  };
  form.querySelector('button')!.onclick = () => void ask();
  await modal.present();
  // Call it before the request that opens the question, or the event may be missed.
  const asked = () =>
    new Promise<Event>(resolve => document.addEventListener('ionAlertDidPresent', resolve, { once: true }));
  const answer = (question: Event, index: number) =>
    (question.target as Element).querySelectorAll<HTMLElement>('.alert-button')[index]!.click();

  let question = asked();
  const first = mayLeavePage();
  answer(await question, 0);
  expect(await first).toBe(false);
  question = asked();
  // Both requests share one question. Its answer settles the older one as false, as the newer one
  // replaced it.
  const requests = [mayLeavePage(), mayLeavePage()];
  answer(await question, 1);
  expect(await Promise.all(requests)).toEqual([false, true]);
  expect(openOverlays()).toEqual([]);
});

test('Escape and Back don’t press a Back button that is disabled', async () => {
  const modal = document.body.appendChild(document.createElement('ion-modal'));
  // Removes the modal even when a check fails.
  onTestFinished(() => modal.remove());
  modal.innerHTML = '<ion-header><ion-buttons slot="start"><ion-button></ion-button></ion-buttons></ion-header>';
  const back = modal.querySelector('ion-button')!;
  const pressed = vi.fn();
  back.addEventListener('click', pressed);
  // The modal is never presented; its opening is only announced, by the event that Ionic sends.
  modal.dispatchEvent(new Event('ionModalWillPresent', { bubbles: true }));
  // The mock counts across both rounds: 0 presses while disabled, then 0 + 1 = 1.
  for (const [disabled, times] of [
    [true, 0],
    [false, 1],
  ] as const) {
    back.disabled = disabled;
    // True in both rounds: even with its button disabled, the modal uses up the Back press.
    expect(closeTopOverlay()).toBe(true);
    expect(pressed).toHaveBeenCalledTimes(times);
  }
  modal.dispatchEvent(new Event('ionModalWillDismiss', { bubbles: true }));
});
