/*
 * Opens the home page in the test app and checks the greeting, the way to the search and the date.
 */
import { openPage } from '@tovira/testing';
import * as area from './home.area';

test('the home page greets the user by the name they prefer, and leads to the search', async () => {
  const app = await openPage('home', { area, myself: { firstName: 'Margaret', preferredName: 'Peggy' } });
  await app.shows('Hello, Peggy');
  await app.press('Search for people, pages and articles');
  await expect.poll(() => app.url).toBe('/search');
});

test('a user who comes back to the app on another day reads the new date', async () => {
  // Only `Date` is faked, so real timers still drive the waiting in `shows`. Months count from 0,
  // so 4 is May.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2031, 4, 9, 23) });
  onTestFinished(() => void vi.useRealTimers());
  const app = await openPage('home', { area });
  await app.shows('Friday, May 9');
  vi.setSystemTime(new Date(2031, 4, 10, 7));
  // Stands for the return to the app, without waiting for the page's one-minute interval.
  document.dispatchEvent(new Event('resume'));
  await app.shows('Saturday, May 10');
});
