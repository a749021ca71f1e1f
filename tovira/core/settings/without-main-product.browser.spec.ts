/*
 * Runs the settings pages for a user inside the shell whose company lacks the main product, so
 * that the language comes from the workforce product. `open` replaces the services around the
 * pages with mocks that the tests share. A test changes single answers with the `...Once` methods,
 * after which the defaults apply again. Such an answer goes to the next call, so its place before
 * or after the opening of the page decides which request receives it.
 */
import type { Provider } from '@angular/core';
import { runningInLumeno } from '@frame/contracts';
import { authFeature } from '@session/auth/auth.slice';
import { localAuthEnrollmentPage } from '@session/auth/auth.effects';
import { BiometricTypes, BiometricsService } from '@session/auth/biometrics.service';
import { ShellLanguageService } from '@session/auth/shell-language.service';
import { openPage } from '@tovira/testing';
import { NotificationPermissionEnabledPollService } from '../push/notification-permission-enabled-poll.service';
import { NotificationPermissionChecked } from '../push/push.actions';
import { NEVER, Subject, of, type Observable } from 'rxjs';
import * as area from './settings.area';
import { TenantProductsService } from './tenant-products.service';
import { WorkforceProfileService } from './workforce-profile.service';

const storeInShell = vi.fn(async () => true);
/**
 * Null by default, so the shell has no earlier language to offer.
 */
const readFromShell = vi.fn(async (): Promise<{ locale: string } | null> => null);
const ENGLISH = { id: '1', name: 'English (United States)' };
const FRENCH = { id: '3', name: 'Français (Canada)' };
/**
 * By default the product works and has English stored. `awaitCurrentLanguage` never emits, so a
 * language that became unknown stays so until a test supplies an answer.
 */
const workforce = {
  setLanguage: vi.fn(async () => true),
  getCurrentLanguage: vi.fn(async (): Promise<typeof ENGLISH | null> => ENGLISH),
  awaitCurrentLanguage: vi.fn((): Observable<typeof ENGLISH> => NEVER),
};

/** Opens a page for a user whose company has the workforce and the messaging product. */
const open = (route: string, providers: Provider[] = []) =>
  openPage(route, {
    area,
    providers: [
      { provide: runningInLumeno, useValue: true },
      {
        provide: NotificationPermissionEnabledPollService,
        useValue: { start: () => undefined, stop: () => undefined, check: async () => true },
      },
      { provide: localAuthEnrollmentPage, useValue: null },
      { provide: ShellLanguageService, useValue: { store: storeInShell, read: readFromShell } },
      {
        provide: TenantProductsService,
        useValue: {
          // `hasTov` has to be false, not just absent, for the page to take the language from the
          // workforce product, and the URL must not be empty for it to be asked at all.
          get: () => of({ hasTov: false, hasVlq: true, hasVocora: true, velquistUrl: 'https://vlq', vocoraUrl: '' }),
        },
      },
      {
        provide: WorkforceProfileService,
        useValue: {
          // Null here and false below keep the optional profile entries off the page.
          getProfilePages: async () => null,
          canSyncSchedule: async () => false,
          getLanguages: async () => [
            { value: ENGLISH.id, label: { value: ENGLISH.name } },
            { value: FRENCH.id, label: { value: FRENCH.name } },
          ],
          ...workforce,
        },
      },
      ...providers,
    ],
  });

test('the app and the shell’s pages follow the language of the workforce product', async () => {
  // Meant for the first attempt to store, which follows the choice of French; the retry gets the
  // default `true`.
  storeInShell.mockResolvedValueOnce(false);
  const app = await open('settings');
  await app.press('Language');
  await app.press('Français (Canada)');
  await expect.poll(app.store.selectSignal(authFeature.selectUserLanguageTag)).toBe('fr-CA');
  expect(storeInShell).toHaveBeenCalledOnce();
  // The shell couldn't store it, so the app tries again.
  await expect
    .poll(() => {
      // Repeated on each poll, because the app may not be listening yet when the first event
      // fires.
      window.dispatchEvent(new Event('online'));
      return storeInShell;
    })
    .toHaveBeenCalledTimes(2);
});

test('after a lost response, the language is asked for; while it is unknown, the one on the page can be chosen', async () => {
  workforce.setLanguage.mockResolvedValueOnce(false);
  const app = await open('settings');
  await app.shows(ENGLISH.name);
  // Queued only once English is shown. Before that, the page's own first read would use up the
  // null, and the read after the failed save would find English, leaving the language known.
  workforce.getCurrentLanguage.mockResolvedValueOnce(null);
  await app.press('Language');
  await app.press(FRENCH.name);
  await expect.poll(() => app.toasts).toHaveLength(1);
  await app.press('Language');
  // The page shows the same name.
  (await app.find('ion-modal li:first-child button')).click();
  // English is sent although it was the last known language, because the empty id differs from
  // "1". With the id still known, the request would be skipped.
  await expect.poll(() => workforce.setLanguage.mock.lastCall).toEqual(['https://vlq', ENGLISH.id]);

  // Now the save is again unconfirmed, but reading back finds French, the chosen language. That
  // counts as saved, so the number of toasts stays at one.
  workforce.setLanguage.mockResolvedValueOnce(false);
  workforce.getCurrentLanguage.mockResolvedValueOnce(FRENCH);
  await app.press('Language');
  await app.press(FRENCH.name);
  await expect.poll(app.store.selectSignal(authFeature.selectUserLanguageTag)).toBe('fr-CA');
  expect(app.toasts).toHaveLength(1);
});

test('after a lost response without a connection, the app follows once the workforce product answers', async () => {
  // Holds the answer back, so the failure notice can be checked before the product responds.
  const answer = new Subject<typeof ENGLISH>();
  workforce.setLanguage.mockResolvedValueOnce(false);
  workforce.awaitCurrentLanguage.mockReturnValueOnce(answer);
  const app = await open('settings');
  await app.shows(ENGLISH.name);
  workforce.getCurrentLanguage.mockResolvedValueOnce(null);
  await app.press('Language');
  await app.press(FRENCH.name);
  await expect.poll(() => app.toasts).toHaveLength(1);
  // The id "3" is the chosen one, so the app switches too; with another id only the page's value
  // would change.
  answer.next(FRENCH);
  await expect.poll(app.store.selectSignal(authFeature.selectUserLanguageTag)).toBe('fr-CA');
});

test('the app is in the language that the user chose before it was closed', async () => {
  // The shell's locale has an underscore, while the app's tag has a hyphen: "fr_CA" becomes
  // "fr-CA".
  readFromShell.mockResolvedValueOnce({ locale: 'fr_CA' });
  const app = await open('settings');
  await expect.poll(app.store.selectSignal(authFeature.selectUserLanguageTag)).toBe('fr-CA');
});

test('what only concerns the main product is missing', async () => {
  // The device offers Face ID, so a missing entry can't be explained by missing hardware.
  const app = await open('settings', [
    { provide: BiometricsService, useValue: { getBiometricType: () => of(BiometricTypes.FACE_ID) } },
  ]);
  // Waits for the page first, since text that must be absent would also be absent from an empty
  // page.
  await app.shows('Language');
  expect(app.text()).not.toMatch(/Face ID|Change Password|Reset Settings/);
});

test('if the app is in another language than the workforce product, the latter can be chosen', async () => {
  // Queued before the page opens, so its first read finds French while the app is still in another
  // language.
  workforce.getCurrentLanguage.mockResolvedValueOnce(FRENCH);
  const app = await open('settings');
  await app.shows(FRENCH.name);
  await app.press('Language');
  // Picks French by position, as its name is also on the page behind. Its id is already stored, so
  // only the app has to switch.
  (await app.find('ion-modal li:last-child button')).click();
  await expect.poll(app.store.selectSignal(authFeature.selectUserLanguageTag)).toBe('fr-CA');
});

test('the notifications of the messaging product can be set', async () => {
  const app = await open('notification-settings');
  app.store.dispatch(NotificationPermissionChecked({ isEnabled: true }));
  // The company in `open` lacks the main product, so this entry must not depend on it.
  await app.shows('Feed and Chat');
});
