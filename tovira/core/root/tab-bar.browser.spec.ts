/*
 * Checks what a tap would hit at the centre of the first tab before, during and after a loading
 * overlay.
 */
import { LoadingController } from '@frame/ui/overlays';
import { openPage } from '@tovira/testing';
import * as area from '../home/home.area';

test('overlays cover the tabs, too', async () => {
  const app = await openPage('home', { area });
  const isWithinReach = () => {
    const tab = document.querySelector('pla-tab-bar a');
    // Without a tab the sizes fall back to 0, and the result is false, not an error.
    const { x = 0, y = 0, width = 0, height = 0 } = tab?.getBoundingClientRect() ?? {};
    return !!tab?.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  };
  await expect.poll(isWithinReach).toBe(true);
  const overlay = await app.get(LoadingController).create({});
  await overlay.present();
  expect(isWithinReach()).toBe(false);
  await overlay.dismiss();
  await expect.poll(isWithinReach).toBe(true);
});
