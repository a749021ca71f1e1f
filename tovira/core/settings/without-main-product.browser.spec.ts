import { runningInLumeno } from '@frame/contracts';
import { authFeature } from '@session/auth/auth.slice';
import { localAuthEnrollmentPage } from '@session/auth/auth.effects';
import { ShellLanguageService } from '@session/auth/shell-language.service';
import { openPage } from '@tovira/testing';
import { NotificationPermissionEnabledPollService } from '../push/notification-permission-enabled-poll.service';
import { NotificationPermissionChecked } from '../push/push.actions';
import { of } from 'rxjs';
import * as area from './settings.area';
import { TenantProductsService } from './tenant-products.service';
import { WorkforceProfileService } from './workforce-profile.service';

const storeInShell = vi.fn(async () => true);

/** Opens a page for a user whose company has the workforce and the messaging product. */
const open = (route: string) =>
  openPage(route, {
    area,
    providers: [
      { provide: runningInLumeno, useValue: true },
      {
        provide: NotificationPermissionEnabledPollService,
        useValue: { start: () => undefined, stop: () => undefined, check: async () => true },
      },
      { provide: localAuthEnrollmentPage, useValue: null },
      { provide: ShellLanguageService, useValue: { store: storeInShell } },
      {
        provide: TenantProductsService,
        useValue: {
          get: () => of({ hasTov: false, hasVlq: true, hasVocora: true, velquistUrl: 'https://vlq', vocoraUrl: '' }),
        },
      },
      {
        provide: WorkforceProfileService,
        useValue: {
          getProfilePages: async () => null,
          canSyncSchedule: async () => false,
          getLanguages: async () => [
            { value: '1', label: { value: 'English (United States)' } },
            { value: '3', label: { value: 'Français (Canada)' } },
          ],
          getCurrentLanguage: async () => ({ id: '1', name: 'English (United States)' }),
          setLanguage: async () => true,
        },
      },
    ],
  });

test('the app and the shell’s pages follow the language of the workforce product', async () => {
  storeInShell.mockResolvedValueOnce(false);
  const app = await open('settings');
  await app.press('Language');
  await app.press('Français (Canada)');
  await expect.poll(app.store.selectSignal(authFeature.selectUserLanguageTag)).toBe('fr-CA');
  expect(storeInShell).toHaveBeenCalledOnce();
  // The shell couldn't store it, so the app tries again.
  await expect
    .poll(() => {
      window.dispatchEvent(new Event('online'));
      return storeInShell;
    })
    .toHaveBeenCalledTimes(2);
});

test('the notifications of the messaging product can be set', async () => {
  const app = await open('notification-settings');
  app.store.dispatch(NotificationPermissionChecked({ isEnabled: true }));
  await app.shows('Feed and Chat');
});
