/*
 * Presses another tab while two overlays are open: the menu closes, but the question keeps the
 * page at `/home` until it is removed.
 */
import { openPage } from '@tovira/testing';
import { openOverlay } from '@tovira/testing/test-overlay';
import * as area from '../home/home.area';

test('a tab closes overlays before it changes the page', async () => {
  const app = await openPage('home', { area });
  const tab = (state: string) => document.querySelector<HTMLElement>(`pla-tab-bar a${state}`);
  await expect.poll(() => tab('[aria-current=page]')?.textContent?.trim()).toBe('Home');
  const question = openOverlay(false);
  const menu = openOverlay();
  const pressTab = () => tab(':not([aria-current])')!.click();
  pressTab();
  await expect.poll(() => menu.isConnected).toBe(false);
  expect(app.url).toBe('/home');
  question.remove();
  // Presses the tab again on each poll, because a press may come too early to change the page.
  await expect.poll(() => (pressTab(), app.url)).not.toBe('/home');
});
