/*
 * Tests PzrNavigationService with fakes for the phone app check, the feature flags, the router and
 * the opening of windows. Each test describes its user and device as a Situation, and setUp turns
 * that into a new testing module and returns the service together with what the fakes record.
 * Addresses opened in the system browser or in a reserved window land in one list, so the tests
 * compare what was opened, not by which of the two ways. Menus are handed to the service directly,
 * in the shape its callers use.
 */
import { Injector } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { LoggerService, appSenderName, pageWindow } from '@frame/contracts';
import { DeviceDetailsService } from '@frame/device';
import { FeatureFlagsService } from '@frame/feature-flags';
import { OpenUrlWindowService } from '@frame/navigation/open-url-window.service';
import { RecordingLogger } from '@shell/common/testing/recording-logger';
import { BehaviorSubject, firstValueFrom, of } from 'rxjs';
import { PzrNavigationService } from './pzr-navigation.service';
import { PzrUrlProvider } from './pzr-url-provider';
import { workforceConfiguration } from './workforce-configuration';

const DEMO = 'https://demo.example/sso';
const SSO = 'https://acme.example/sso?company=acme';
/**
 * Without a uri the entry stands for a group, or for an entry that can't be opened.
 */
const entry = (symbolicId: string, uri?: string) => ({ symbolicId, text: `Text of ${symbolicId}`, uri });

interface Situation {
  hasApp?: boolean;
  ssoUrl?: string | null;
  flags?: string[];
  hasUrls?: boolean;
}

/**
 * Resets the testing module on each call, so a test may call it repeatedly and no menu or flag
 * carries over. By default there is no phone app, no sign-on address and no flag. With hasUrls
 * false, PzrUrlProvider has no provider at all, and the service must cope with that.
 */
function setUp({ hasApp = false, ssoUrl = null, flags = [], hasUrls = true }: Situation = {}) {
  const opened: string[] = [];
  const logger = new RecordingLogger();
  const navigate = vi.fn();
  // Answers synchronously through one of the two callbacks, whatever app is asked for.
  const check = (_: string, succeed: () => void, fail: () => void) => (hasApp ? succeed() : fail());
  // Accepts one id or a list, and a list is on only if all its flags are. The hasAny fake below
  // needs just one.
  const isOn = (ids: string | readonly string[]) => of([ids].flat().every(id => flags.includes(id)));
  TestBed.resetTestingModule().configureTestingModule({
    providers: [
      { provide: LoggerService, useValue: logger },
      { provide: pageWindow, useValue: { appAvailability: { check } } },
      { provide: appSenderName, useValue: 'test' },
      { provide: Router, useValue: { navigate } },
      { provide: DeviceDetailsService, useValue: { isCordova: () => true, isIOS: () => true, isAndroid: () => false } },
      {
        provide: FeatureFlagsService,
        useValue: { isOn, hasAny: (ids: string[]) => of(ids.some(id => flags.includes(id))) },
      },
      {
        provide: workforceConfiguration,
        useValue: { iosScheme: 'velquist://', androidPackageId: 'app', demoSsoUrl: DEMO },
      },
      {
        provide: OpenUrlWindowService,
        useValue: {
          openInSystemBrowser: (address: string) => opened.push(address),
          reserveWindow: () => ({ show: (address: string) => opened.push(address), close: () => undefined }),
        },
      },
      ...(hasUrls
        ? [{ provide: PzrUrlProvider, useValue: { getPzrSsoInitiationUrl: () => new BehaviorSubject(ssoUrl) } }]
        : []),
    ],
  });
  return { service: TestBed.inject(PzrNavigationService), opened, logger, navigate };
}

test.each([
  { name: 'the app', situation: { hasApp: true, ssoUrl: SSO }, opens: /^velquist:\/\/acme\.example\/sso.*to=timecard/ },
  {
    name: 'the demonstration in the app',
    situation: { hasApp: true, flags: ['HIDDEN_FEATURES'] },
    opens: /^velquist:\/\/demo/,
  },
  { name: 'nothing', situation: { hasApp: true }, opens: undefined },
  { name: 'the web pages', situation: { ssoUrl: SSO }, opens: /^https:\/\/acme\.example\/sso\?company=acme$/ },
  { name: 'the web demonstration', situation: { flags: ['HIDDEN_FEATURES'] }, opens: /^https:\/\/demo/ },
  { name: 'nothing without addresses', situation: { hasApp: true, hasUrls: false }, opens: undefined },
])('a link to the workforce product opens $name', async ({ situation, opens }) => {
  const { service, opened } = setUp(situation);
  service.openAppLink('timecard');
  // A timer fires only after the promise callbacks already queued, so the service has had its
  // chance to open something before the list is read.
  await new Promise(resolve => setTimeout(resolve));
  // Comparing the whole list also catches an address that is opened twice.
  expect(opened).toEqual(opens ? [expect.stringMatching(opens)] : []);
});

test('the web quick link is shown to users of the product, unless links open its phone app', async () => {
  const isShown = (situation: Situation) => firstValueFrom(setUp(situation).service.shouldShowWebQuicklink());
  const flags = ['PZR_ATTENDANCE_VIEW'];
  expect(await isShown({ flags })).toBe(true);
  // The flag is the same as before. The phone app together with a sign-on address is what hides
  // the link.
  expect(await isShown({ flags, hasApp: true, ssoUrl: SSO })).toBe(false);
  expect(await isShown({})).toBe(false);
});

test('the tiles are on the same level as the groups, and entries without an address are left out', async () => {
  const { service, navigate } = setUp();
  // TILES itself disappears and its direct children move up to level 0. GROUP inside it has no
  // address, so it is dropped along with INNER, while MY_TEAM stays as a group despite having
  // none.
  service.setPzrMenu([
    { ...entry('TILES'), menu: [entry('MY_TIMECARD', 'timecard'), { ...entry('GROUP'), menu: [entry('INNER', 'x')] }] },
    { ...entry('MY_TEAM'), menu: [entry('TEAM_SCHEDULE', 'schedule')] },
  ]);
  const items = await firstValueFrom(service.getAllPzrMenuItems());
  expect(items.map(({ id, level, uri }) => [id, level, uri])).toEqual([
    ['pzr-MY_TIMECARD', 0, 'timecard'],
    ['pzr-MY_TEAM', 0, undefined],
  ]);
  expect((await firstValueFrom(items[1]!.children$))!.map(({ id, level }) => [id, level])).toEqual([
    ['pzr-TEAM_SCHEDULE', 1],
  ]);
  expect(items[0]!.action!()).toBe(true);
  expect(navigate).toHaveBeenCalledWith(['pzr', 'MY_TIMECARD']);
});

test('an embedded feature is available if it is in the menu or its feature flag is on', async () => {
  const { service } = setUp({ flags: ['PZR_MYSELF_CALENDAR_VIEW'] });
  const isSupported = (id: string) => firstValueFrom(service.isSupportedEmbeddedFeature(id));
  // The calendar's flag is on, but no menu has been set yet, so the answer is still false.
  expect(await isSupported('calendar')).toBe(false);
  service.setPzrMenu([entry('MY_TIMECARD', 'timecard')]);
  // A feature is found by its key or by its symbolicId. The calendar isn't in this menu and counts
  // through its flag; timeOff has neither.
  expect(await Promise.all(['timecard', 'MY_TIMECARD', 'calendar', 'timeOff', 'unknown'].map(isSupported))).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
  expect(await firstValueFrom(service.getEmbeddedFeatureName('timecard'))).toBe('Text of MY_TIMECARD');
  // A feature that isn't known gets the product's name instead of an entry's text.
  expect(await firstValueFrom(service.getEmbeddedFeatureName('unknown'))).toBe('ZUV Velquist');

  // The next user has another menu.
  service.clearPzrMenu();
  expect(await isSupported('timecard')).toBe(false);
  service.setPzrMenu([entry('MY_TIME_OFF', 'timeoff')]);
  // Nothing of the first menu may remain, neither under the key nor under the symbolicId.
  expect(await Promise.all(['timecard', 'MY_TIMECARD', 'timeOff'].map(isSupported))).toEqual([false, false, true]);
});

test.each([
  ['without the product’s phone app', {}, true],
  ['with that app', { hasApp: true }, false],
  ['without a right to the product', { flags: [] }, false],
  ['without an address', { ssoUrl: null }, false],
])('the web site is offered %s: %s', async (_, situation, isOffered) => {
  // The situation is spread last, so each row overrides just the one condition that it is about.
  const { service, opened } = setUp({ ssoUrl: SSO, flags: ['PZR_MYSELF_PUNCH_VIEW'], ...situation });
  const page = service.webSitePage();
  const offers: boolean[] = [];
  page.isEnabled$Fn!(TestBed.inject(Injector)).subscribe(isEnabled => offers.push(isEnabled));
  // The stream may emit more than once while the app check is pending, so the latest value counts.
  await vi.waitFor(() => expect(offers.at(-1)).toBe(isOffered));
  if (!isOffered) return;
  page.navAction!(TestBed.inject(Injector));
  expect(opened).toEqual([SSO]);
});

test('the search finds menu entries as pages', () => {
  const { service } = setUp();
  // The id loses the underscore and the space, so MY_TIME OFF becomes PzrMYTIMEOFF, while the
  // route keeps the symbolicId unchanged. GROUP has no address and yields no page.
  const [page, ...others] = service.generateSharedPZRMenuList([entry('MY_TIME OFF', 'timeoff'), entry('GROUP')]);
  expect(others).toEqual([]);
  expect(page).toMatchObject({ id: 'PzrMYTIMEOFF', route: 'pzr/MY_TIME OFF', searchable: true, featureFlags: {} });
});
