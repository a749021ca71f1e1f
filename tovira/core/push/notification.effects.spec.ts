/*
 * Checks which page a tapped notification opens, with the real effects and core reducer but stubs
 * for the services around them. `startApp` builds a fresh app, while `shellData` lasts for a whole
 * test, so two calls act as the app before and after a reload. The tests dispatch the tap, wait
 * for the asynchronous opening and read the pages that reached `setRootPage`.
 */
import { TestBed } from '@angular/core/testing';
import { apiBaseUrl$, isLoggedIn$, runningInLumeno } from '@frame/contracts';
import { NavigationDataService } from '@frame/navigation';
import { EffectsModule } from '@ngrx/effects';
import { Store, StoreModule } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import { openForm } from '@tovira/testing/test-overlay';
import { BehaviorSubject, of } from 'rxjs';
import { MyselfDataService } from '../people/myself-data.service';
import { coreFeature } from '../state/core.slice';
import { NotificationEffects } from './notification.effects';
import { PushNotificationService } from './push-notification.service';
import * as Push from './push.actions';

/** What the shell keeps while it loads the app anew. */
let shellData: Map<string, unknown>;
beforeEach(() => (shellData = new Map()));

function startApp(user: string | null) {
  const navigation = { setRootPage: vi.fn() };
  const isLoggedIn = new BehaviorSubject(user !== null);
  // The reset lets one test start several apps: a test bed that has already created its services
  // refuses to be configured again.
  TestBed.resetTestingModule();
  TestBed.configureTestingModule({
    imports: [StoreModule.forRoot({ core: coreFeature.reducer }), EffectsModule.forRoot([NotificationEffects])],
    providers: [
      { provide: PushNotificationService, useValue: {} },
      { provide: NavigationDataService, useValue: navigation },
      { provide: runningInLumeno, useValue: true },
      { provide: isLoggedIn$, useValue: isLoggedIn },
      { provide: apiBaseUrl$, useValue: of('https://gateway.example/ours') },
      { provide: MyselfDataService, useValue: { getMyEeid: () => of(user) } },
      {
        provide: LumenoCommonHelperService,
        useValue: {
          // A missing key must read as null. `openTappedWhileLocked$` only filters out null, so
          // undefined would get through and fail at `kept.eeid`.
          getGlobalData: (key: string) => of(shellData.get(key) ?? null),
          setGlobalData: ({ key, value }: { key: string; value: unknown }) => shellData.set(key, value),
        },
      },
    ],
  });
  // This first injection also creates the effects, so the providers must be complete by now.
  const store = TestBed.inject(Store);
  const tap = (source?: string, selfHref = '/api/items/1?x=2') =>
    store.dispatch(Push.PushNotificationNavigateToInboxItemDetail({ source, selfHref }));
  return { store, isLoggedIn, tap, opened: () => navigation.setRootPage.mock.calls.map(([page]) => page as string) };
}

/** By then, a page has opened if nothing had to be closed. */
const nextTask = () => new Promise(resolve => setTimeout(resolve));

// `constructor` is a name that plain objects inherit. That row passes because the page is looked
// up with `Object.hasOwn`; a bare lookup would return a function.
test.each([
  ['pta.timeoff-request-approve', []],
  ['talent.goal', []],
  ['community.broadcast', ['CommunityBroadcastInboxDetailsPage']],
  ['unified.inbox', ['UnifiedInboxDetailsPage']],
  ['constructor', ['InboxDetailsPage']],
  [undefined, ['InboxDetailsPage']],
])('a tapped notification of "%s" opens %s', async (source, pages) => {
  const { tap, opened } = startApp('1');
  tap(source);
  await nextTask();
  expect(opened()).toEqual(pages);
});

test.each([
  ['https://gateway.example/ours/api/items/1', true],
  ['http://behind.proxy/api/items/1', true],
  ['https://gateway.example/theirs/api/items/1', false],
])('the notification with the link %s opens: %s', async (link, opens) => {
  const { tap, opened } = startApp('1');
  tap(undefined, link);
  await nextTask();
  expect(opened()).toHaveLength(opens ? 1 : 0);
});

test('a tapped notification opens its page once the user has closed their form', async () => {
  const { tap, opened } = startApp('1');
  const { answer } = openForm();
  tap();
  await nextTask();
  expect(opened()).toEqual([]);
  await answer(true);
  await vi.waitFor(() => expect(opened()).toEqual(['InboxDetailsPage']));
});

test('a notification that is tapped while the app is locked opens once its user has unlocked it', async () => {
  for (const [next, pages] of [
    ['2', []],
    ['1', ['InboxDetailsPage']],
  ] as const) {
    const locked = startApp('1');
    // The lock must come before the tap, or the page would open at once. `getMyEeid` still has '1'
    // as its last value, which is kept along with the notification.
    locked.isLoggedIn.next(false);
    locked.tap();
    expect(locked.opened()).toEqual([]);
    const unlocked = startApp(next);
    unlocked.store.dispatch(Push.InitializePushNotifications());
    // The first dispatch empties the kept entry, so this second one finds null and the page opens
    // only once.
    unlocked.store.dispatch(Push.InitializePushNotifications());
    await nextTask();
    expect(unlocked.opened()).toEqual(pages);
  }
});
