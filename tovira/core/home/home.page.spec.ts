import { openPage } from '@tovira/testing';
import * as area from './home.area';

test('the home page greets the user by the name they prefer, and leads to the search', async () => {
  const app = await openPage('home', { area, myself: { firstName: 'Margaret', preferredName: 'Peggy' } });
  await app.shows('Hello, Peggy');
  await app.press('Search for people, pages and articles');
  await expect.poll(() => app.url).toBe('/search');
});
