import { openPage } from '@tovira/testing';
import { page as browser } from 'vitest/browser';
import * as area from '../home/home.area';

test('on a phone on its side, the header makes room while the user scrolls down', async () => {
  await browser.viewport(844, 390);
  await openPage('home', { area });
  const content = await vi.waitUntil(() => document.querySelector('pla-home-page ion-content'));
  const scroller = await content.getScrollElement();
  const scrollBy = (distance: number) => () => {
    content.dispatchEvent(new Event('touchstart', { bubbles: true, composed: true }));
    scroller.scrollTop += distance;
    return document.querySelector('pla-home-page ion-header')!.getBoundingClientRect().bottom;
  };
  await expect.poll(scrollBy(30)).toBe(0);
  await expect.poll(scrollBy(-30)).toBeGreaterThan(40);
});
