/*
 * Checks that preloading the pages of the main and system menus leaves no request unanswered at
 * the test server, and that a view fetched along the way is then delivered synchronously.
 */
import { EnvironmentInjector } from '@angular/core';
import { PagesService } from '@frame/navigation';
import { pageMenu } from './core/menu/page-menu';
import { loadView } from './core/root/product-view';
import { preloadPage } from './preload-pages';
import { startApp } from './testing';
import { vaqContext } from './time/time-off/pages/time-off-views';

test('all pages of the menu load in advance, and send no requests', async () => {
  const app = await startApp({ flags: ['VAQ_MYSELF_TIME_OFF_VIEW', 'VAQ_MYSELF_MOBILE_CLOCK_VIEW'] });
  // Awaited one by one, so the checks below run after the last page has loaded.
  for (const id of [...pageMenu.main, ...pageMenu.system]) {
    await preloadPage(id, app.get(PagesService).getRoute(id)!, app.get(EnvironmentInjector));
  }
  expect(app.server.unanswered).toEqual([]);

  // Only a view that has been loaded before comes at once.
  let isLoaded = false;
  loadView(vaqContext).subscribe(() => (isLoaded = true));
  expect(isLoaded).toBe(true);
});
