/*
 * Checks how `LoadedViewComponent` follows its `load` input through success, failure, retry and
 * null. The page passes on a signal, so the test switches views by setting it.
 */
import { Component, makeEnvironmentProviders, signal } from '@angular/core';
import { openPage } from '@tovira/testing';
import { LoadedViewComponent } from './loaded-view.component';
import type { LoadView } from './product-view';

@Component({ selector: 'test-first-view', template: 'The first product' })
class FirstView {}

@Component({ selector: 'test-second-view', template: 'The second product' })
class SecondView {}

test('switching loads the other view; if that fails, the user can try again or go back', async () => {
  let isOffline = true;
  const first: LoadView = () => Promise.resolve(FirstView);
  // Reads `isOffline` at each call, so the same function can fail first and succeed later.
  // `loadView` remembers a view only after it has loaded, so a failure doesn't block the next
  // attempt.
  const second: LoadView = () => (isOffline ? Promise.reject(new Error('offline')) : Promise.resolve(SecondView));
  const view = signal<LoadView | null>(first);

  @Component({ imports: [LoadedViewComponent], template: '<pla-loaded-view [load]="view()" />' })
  class Page {
    protected readonly view = view;
  }
  const app = await openPage('page', {
    area: { routes: [{ path: 'page', component: Page }], provideArea: () => makeEnvironmentProviders([]) },
  });
  await app.shows('The first product');
  view.set(second);
  await app.shows(/^Something went wrong/);
  view.set(first);
  // Anchored at both ends, so that an error message left beside the view fails the test.
  await app.shows(/^The first product$/);

  view.set(second);
  await app.shows(/^Something went wrong/);
  isOffline = false;
  (await app.find('zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  await app.shows(/^The second product$/);

  // `productView` gives null when no flag matches, which isn't a failed load and has its own
  // message.
  view.set(null);
  await app.shows('Something went awry');
});
