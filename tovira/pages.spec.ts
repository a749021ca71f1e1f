/*
 * Checks that the page tables agree with the routes the areas load, that a page without a screen
 * stays hidden, and that addresses lead to the right area.
 */
import { pageRegistry } from '@frame/navigation';
import { firstValueFrom } from 'rxjs';
import { areas } from './areas';
import { areaAt, areaPages, pages, type AreaName } from './pages';

test.each(Object.keys(areaPages) as AreaName[])('the area "%s" has a screen for each of its pages', async area => {
  const { routes } = await areas[area]();
  const routed = new Set(routes.map(({ path }) => path));
  // Pages without a route are left out, and pages that share one count once.
  const listed = new Set(areaPages[area].map(id => pages.find(page => page.id === id)!.route).filter(Boolean));
  expect(routed).toEqual(listed);
  for (const { data, path } of routes) expect(data?.['pageId'], path).toBeTruthy();
});

test('what has no screen yet is offered nowhere, and keeps its address', async () => {
  const built: string[] = Object.values(areaPages).flat();
  const unbuilt = pages.find(({ id, route }) => route && !built.includes(id) && !id.match(/^(Login|Oauth)/))!;
  expect(unbuilt.route).toBe(pageRegistry.find(({ id }) => id === unbuilt.id)!.route);
  expect(unbuilt.searchable).toBe(false);
  expect(await firstValueFrom(unbuilt.isEnabled$Fn!(undefined!))).toBe(false);
});

// Whole segments decide, so `supporters` doesn't match `support`. The empty address arrives as one
// empty segment.
test.each([
  ['support', 'account'],
  ['support/details', 'account'],
  ['supporters', undefined],
  ['', undefined],
])('the address "%s" belongs to the area %s', (address, area) => {
  expect(areaAt(address.split('/'))).toBe(area);
});
