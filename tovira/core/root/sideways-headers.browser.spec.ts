/*
 * Scrolls the home page in a real browser the size of a phone on its side, and reads the header's
 * `is-away` class after each movement.
 */
import { openPage } from '@tovira/testing';
import { page } from 'vitest/browser';
import * as area from '../home/home.area';

test('on a phone on its side, the header leaves while the user scrolls down, and comes back', async () => {
  await page.viewport(844, 390);
  onTestFinished(() => page.viewport(390, 844));
  await openPage('home', { area });
  const content = await vi.waitUntil(() => document.querySelector<HTMLIonContentElement>('pla-home-page ion-content'));
  const header = document.querySelector('pla-home-page ion-header')!;
  content.append(Object.assign(document.createElement('div'), { style: 'height: 5000px' }));
  const scroller = await vi.waitUntil(() => content.getScrollElement());

  // Movements right after another one are ignored, so the user goes on scrolling. `tovira/styles.css` moves the header.
  const isAwayAfter = (distance: number) => () => {
    // The touch comes first because it makes the app follow this scroller. That happens
    // asynchronously, so an early movement may go unnoticed and polling scrolls again.
    scroller.dispatchEvent(new Event('touchstart', { bubbles: true, composed: true }));
    scroller.scrollTop += distance;
    return header.matches('.is-away');
  };
  // 30 pixels are just above the 24 below which movements are ignored.
  await expect.poll(isAwayAfter(30)).toBe(true);
  await expect.poll(isAwayAfter(-30)).toBe(false);
});
