/*
 * Holds the table of areas, the list of pages and the routes that the areas really load against
 * one another, so that no page is listed without a screen. The last cases pin down that `areaAt`
 * compares whole path segments.
 */
import { areaAt, areas } from './areas';
import { pages } from './pages';

test.each(Object.entries(areas))('the area "%s" has a screen for each of its pages', async (_name, area) => {
  const { routes } = await area.load();
  const routed = new Set(routes.map(({ path }) => path));
  const listed = new Set(area.pages.map(id => pages.find(page => page.id === id)!.route).filter(Boolean));
  // A module that is loaded lazily brings the routes below its own.
  const modules = routes.filter(({ loadChildren }) => loadChildren).map(({ path }) => `${path}/`);
  // With a lazy route `a`, a listed `a/b` isn't expected, while `a` itself still is. The slash in
  // the prefix keeps `ab` expected.
  expect(routed).toEqual(new Set([...listed].filter(route => !modules.some(start => route!.startsWith(start)))));
  for (const { data, path } of routes) expect(data?.['pageId'], path).toBeTruthy();
});

test('every page has a screen, but those of the sign-in and the briefing', () => {
  const lost = pages.filter(({ route }) => route && !areaAt(route.split('/'))).map(({ id }) => id);
  // Sorted, since `lost` follows the order of `pages`.
  expect(lost.sort()).toEqual(['AuthNCallbackPage', 'BriefingPage', 'LoginPage', 'OauthCallbackPage']);
});

test.each([
  ['support', 'account'],
  ['support/details', 'account'],
  ['supporters', undefined],
  ['', undefined],
])('the address "%s" belongs to the area %s', (address, area) => {
  expect(areaAt(address.split('/'))).toBe(area);
});
