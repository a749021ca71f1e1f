/*
 * A lazy route that fails to load goes through the real router, store and effects while a write is
 * open, and the reload must wait for that write to end. The window is a plain object, so the
 * reload is a mock and the fetched HTML names another script than the document does.
 */
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { pageWindow } from '@frame/contracts';
import { Writes } from '@frame/http/writes';
import { AppLoadingService } from '@frame/ui/app-loading.service';
import { provideEffects } from '@ngrx/effects';
import { provideStore } from '@ngrx/store';
import { PageLoadingEffects } from './page-loading.effects';

test('the new version of the app loads only when everything has been sent', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const reload = vi.fn();
  const page = Object.assign(new EventTarget(), {
    document: { querySelector: () => ({ getAttribute: () => 'main-old.js' }) },
    location: { href: '/', reload },
    fetch: async () => new Response('<script src="main-new.js"></script>'),
  });
  const loadComponent = () => Promise.reject(new TypeError('Failed to fetch dynamically imported module: pay.js'));
  TestBed.configureTestingModule({
    providers: [
      { provide: pageWindow, useValue: page },
      { provide: AppLoadingService, useValue: {} },
      provideRouter([{ path: 'pay', loadComponent }]),
      provideStore(),
      provideEffects(PageLoadingEffects),
    ],
  });
  const end = TestBed.inject(Writes).begin();
  // The rejected import can make the navigation reject as well, and that must not end the test
  // before its checks.
  await TestBed.inject(Router)
    .navigateByUrl('/pay')
    .catch(() => undefined);
  await vi.advanceTimersByTimeAsync(1000);
  expect(reload).not.toHaveBeenCalled();
  end();
  await vi.advanceTimersByTimeAsync(1000);
  expect(reload).toHaveBeenCalledOnce();
});
