/*
 * Checks that a lost network alone is enough to load the bridge. The profile and the timers are
 * blocked, so neither of them can win the race in `initialize`.
 */
import { EnvironmentInjector, runInInjectionContext } from '@angular/core';
import { TenantActions, TmsServiceCode, type TmsTenant } from '@frame/contracts';
import { PzrUrlProvider } from '@session/workforce/pzr-url-provider';
import { MyselfDataService } from '@tovira/core/people/myself-data.service';
import { AppSetOffline } from '@tovira/core/state/app.actions';
import { startApp } from '@tovira/testing';
import { NEVER } from 'rxjs';
import { PzrEmbeddedSessionService } from './pzr-embedded-session.service';

test('without a network, the bridge doesn’t wait for the user’s profile', async () => {
  const app = await startApp({ providers: [PzrUrlProvider] });
  // The race starts only once the tenant has an address for the workforce product.
  const instances = [{ serviceCode: TmsServiceCode.workforceVanity, url: 'https://acme.velquist.example' }];
  const tmsTenant = { id: 'tenant-1', instances } as TmsTenant;
  app.store.dispatch(TenantActions.LoadTenantSuccess({ tmsTenant, companyAccessCode: 'ACME', timestamp: 0 }));
  vi.spyOn(app.get(MyselfDataService), 'getMyEeid').mockReturnValue(NEVER);
  // Timers never end, so the bridge can't load just because the profile takes too long.
  const timers = vi.spyOn(window, 'setInterval').mockReturnValue(0 as never);
  // The spy sits on the global window, so it must not outlast this test.
  onTestFinished(() => timers.mockRestore());
  const bridge = app.get(PzrEmbeddedSessionService);
  // `initialize` calls `inject`, which only works in an injection context.
  runInInjectionContext(app.get(EnvironmentInjector), () => bridge.initialize());
  app.store.dispatch(AppSetOffline({ isOffline: true }));
  // The list starts empty, so an entry shows that the bridge has been loaded and has run.
  await expect.poll(() => bridge.pages$.value.length).toBeGreaterThan(0);
});
