/*
 * Checks that the questions already shown are remembered across a sign-out and a second start, for
 * which both starts share one `globalData` map.
 */
import { AuthActions, runningInLumeno } from '@frame/contracts';
import { LumenoCommonHelperService } from '@shell/common/client';
import { startApp } from '@tovira/testing';
import { NEVER, of } from 'rxjs';
import {
  getHasSeenHardNotificationPermissionAsk,
  getHasSeenInboxNotificationSoftPermissionAsk,
} from '../state/core.slice';
import * as Push from './push.actions';

test('questions about notifications that a phone has shown stay known after a sign-out, and to the next user', async () => {
  const globalData = new Map<string, unknown>();
  const shellData = {
    getGlobalData: (key: string) => of(globalData.get(key) ?? null),
    setGlobalData: ({ key, value }: { key: string; value: unknown }) => void globalData.set(key, value),
    // User data stays empty and writes to it are dropped, so the second start can learn what was
    // shown only from the global data.
    getUserData: () => of(null),
    watchUserData: () => NEVER,
    setUserData: () => undefined,
    getCurrentUserAuthToken: () => NEVER,
    signOut: () => undefined,
  };
  const providers = [
    { provide: runningInLumeno, useValue: true },
    { provide: LumenoCommonHelperService, useValue: shellData },
  ];
  // The result lists the phone's own question first, then the app's: `[false, true]` means that
  // only the app's was shown.
  const seen = (store: Awaited<ReturnType<typeof startApp>>['store']) =>
    [getHasSeenHardNotificationPermissionAsk, getHasSeenInboxNotificationSoftPermissionAsk].map(selector =>
      store.selectSignal(selector)(),
    );

  const { store } = await startApp({ providers });
  expect(seen(store)).toEqual([false, false]);
  store.dispatch(Push.InboxNotificationSoftPermissionAskShown());
  store.dispatch(AuthActions.Logout());
  expect(seen(store)).toEqual([false, true]);

  // Nothing is dispatched after this start, so the `true` must have been restored.
  expect(seen((await startApp({ providers })).store)).toEqual([false, true]);
});
