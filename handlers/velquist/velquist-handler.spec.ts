/*
 * Drives the handler as the shell would: a test puts events into a `FakeShell` and checks the
 * actions, requests and log lines that come out, while the menu conversion is called directly.
 * Each test gets a fresh shell and handler, but within a test the handler remembers the company,
 * its texts and a held push token between menu requests. Time is fake and moves only when a test
 * runs the shell or advances the timers, so results are checked after such a step.
 */
import type { MenuModule } from '@shell/chrome/menu-model';
import { FakeShell } from '@shell/chrome/testing/fake-shell';
import type { ProductId } from '@shell/common/lumeno-tenant';
import { buildMenuModule, type WorkforceMenu } from './menu-conversion';
import { VelquistHandler } from './velquist-handler';

const ADDRESS = 'https://acme.velquist.example';
const TEXTS = 'container_web-common_embedded_strings.properties';
const MENU: WorkforceMenu = { menus: [{ symbolicId: 'TILES', text: '', menu: [entry('A', 'a')] }] };

function entry(symbolicId: string, uri?: string) {
  return { symbolicId, text: `Text of ${symbolicId}`, uri };
}

let shell: FakeShell;
let log: Record<'info' | 'warn' | 'error', unknown[]>;

beforeEach(async () => {
  // Must come before the handler starts any timer, or its keep-alive interval would run on the
  // real clock.
  vi.useFakeTimers();
  log = { info: [], warn: [], error: [] };
  for (const level of ['info', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation((message: unknown) => void log[level].push(message));
  }
  shell = new FakeShell();
  void new VelquistHandler().initHandler(window);
  await shell.run(400);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const json = (value: unknown, responseCode = 200) => ({ responseCode, body: JSON.stringify(value) });
const paths = () => shell.requests.map(({ url }) => url.replace(ADDRESS, '').replace(/\?.*/, ''));

/**
 * Returns every menu answer since the test began, so a second call can yield two. A failed menu is
 * `undefined` in the list, and a request that is still open has no place in it yet.
 */
async function askForMenu(products: ProductId[] = ['velquist'], vanityUrl: string = ADDRESS) {
  shell.setTenant(products, { velquist: { vanityUrl } });
  shell.hear('getMenuItems', shell.tenant);
  await shell.run(1000);
  return shell.sentActions('getMenuItemsResponse').map(({ data }) => data as MenuModule | undefined);
}

describe('the conversion', () => {
  const convert = (menus: WorkforceMenu['menus'], products: ProductId[] = ['velquist']) =>
    buildMenuModule({ menus }, { products, vanityUrl: ADDRESS }, {}).menuItems;

  test('numbers the tiles that are shown', () => {
    // Entries are numbered after the filters: `TIME_AND_ATTENDANCE` and `vocora` are skipped, D
    // has no address, and so A, B and C get 1, 2 and 3.
    const menu = [entry('A', 'a'), entry('TIME_AND_ATTENDANCE', 't'), entry('B', 'b'), entry('vocora', 'v')];
    const items = convert([{ symbolicId: 'TILES', text: '', menu: [...menu, entry('C', 'c'), entry('D')] }]);
    expect(items.map(({ id, label }) => [id, label])).toEqual([
      ['vlq.1', 'Text of A'],
      ['vlq.2', 'Text of B'],
      ['vlq.3', 'Text of C'],
    ]);
  });

  test('numbers a group after its entries, and leaves out a group without a menu', () => {
    // Entries are skipped by name only among the tiles, so `TIME_AND_ATTENDANCE` stays here. The
    // two entries take 1 and 2 before their heading gets 3; X uses up no number, and the empty H
    // gets 4.
    const menu = [entry('TIME_AND_ATTENDANCE', '/a/b?c=1'), entry('Q', 'a/b')];
    expect(
      convert([
        { symbolicId: 'X', text: 'No menu' },
        { symbolicId: 'G', text: 'Group', menu },
        { symbolicId: 'H', text: 'Empty', menu: [] },
      ]),
    ).toMatchObject([
      {
        id: 'vlq.3',
        automationid: 'vlq.G',
        type: 'MENU_PARENT',
        label: 'Group',
        url: '#',
        menuItems: [
          { id: 'vlq.1', type: 'WEB_CORDOVA', url: `${ADDRESS}%2Fa%2Fb%3Fc%3D1`, supportsUnsavedData: true },
          { id: 'vlq.2', url: `${ADDRESS}/a%2Fb` },
        ],
      },
      { id: 'vlq.4', menuItems: [] },
    ]);
  });

  test('puts the menu under one heading beside the main product’s', () => {
    expect(convert(MENU.menus, ['tov', 'velquist'])).toMatchObject([
      { type: 'MENU_PARENT', label: 'Time & Attendance', menuItems: [{ id: 'vlq.1' }] },
    ]);
    // Without items there is no heading either, because `finishMenuModule` returns such a module
    // unchanged.
    expect(convert(undefined, ['tov', 'velquist'])).toEqual([]);
  });
});

describe('a menu request', () => {
  test('is answered with the menu in the product’s texts, which are kept if their next request fails', async () => {
    let texts = json({ [TEXTS]: { 'embedded.timekeeping.label': 'Czas pracy – 勤怠' } });
    shell.answerHttp = url => (url.includes('/property/') ? texts : json(MENU));
    expect(await askForMenu()).toMatchObject([{ moduleID: 'vlq', moduleName: 'Czas pracy – 勤怠' }]);
    // The status matters: with 200, the missing file name would replace the kept texts by an empty
    // set.
    texts = json({}, 404);
    expect((await askForMenu())[1]).toMatchObject({ moduleName: 'Czas pracy – 勤怠', menuItems: [{ id: 'vlq.1' }] });
    expect(paths()).toEqual(['/embedded/getMenuItems', '/property/get', '/embedded/getMenuItems', '/property/get']);
  });

  test('falls back on the shell’s own texts', async () => {
    // Parsing the page throws inside `formatMenuItems`, which catches it and still builds the
    // menu.
    shell.answerHttp = url => (url.includes('/property/') ? { responseCode: 200, body: '<html>' } : json(MENU));
    expect(await askForMenu()).toMatchObject([{ moduleName: 'Timekeeping' }]);
  });

  test.each([
    ['refuses', { responseCode: 500, body: '' }],
    ['answers with a page', { responseCode: 200, body: '<html>' }],
  ])('fails when the server %s', async (_, answer) => {
    shell.answerHttp = () => answer;
    expect(await askForMenu()).toEqual([undefined]);
  });

  test('fails if the server doesn’t answer or the company has no address', async () => {
    shell.answerHttp = () => undefined;
    expect(await askForMenu()).toEqual([]);
    // The open request fails during this time and gives the first `undefined`; the second comes
    // from the missing address, without a request.
    await shell.run(15_000);
    expect(await askForMenu(['velquist'], '')).toEqual([undefined, undefined]);
  });

  test('isn’t answered for a company without the product', async () => {
    expect(await askForMenu(['tov'])).toEqual([]);
    expect(shell.requests).toEqual([]);
  });
});

describe('the session', () => {
  const PERIOD = 600_000;
  /** Skips the shell's answers in between, which would make the test slow. */
  const pings = async (milliseconds: number) => {
    const before = shell.sentActions('httpRequest').length;
    await vi.advanceTimersByTimeAsync(milliseconds);
    return shell.sentActions('httpRequest').length - before;
  };

  test('is kept alive every 10 minutes in the foreground, even if `keepSessionAlive` is called more often', async () => {
    await askForMenu();
    expect(await pings(PERIOD)).toBe(1);
    shell.hear('runVlqKeepAlive');
    shell.hear('onResume');
    // The two events come 1,000 ms into a running period. Had they not restarted it, a ping would
    // fall due after 599,000 ms, within this wait. Instead, one comes after exactly a full period.
    expect(await pings(PERIOD - 1)).toBe(0);
    expect(await pings(1)).toBe(1);
    shell.hear('onPause');
    expect(await pings(3 * PERIOD)).toBe(0);
    shell.hear('onResume');
    expect(await pings(PERIOD)).toBe(1);
  });

  test('ends when the user signs out, and the drawer is told even if the server fails', async () => {
    await askForMenu();
    shell.store('velquist.auth.tokens', { accessToken: 'a' });
    shell.hear('runVlqKeepAlive');
    shell.hear('signOut', { userInitiated: true });
    await shell.run(1000);
    expect(shell.requests.at(-1)!.url).toMatch(/^https:\/\/acme\.velquist\.example\/user\/logout\?ts=\d+$/);
    expect(shell.sentActions('signOutResponse')).toHaveLength(1);
    expect(shell.userData.has('velquist.auth.tokens')).toBe(false);
    expect(await pings(PERIOD)).toBe(0);
  });
});

describe('the push token', () => {
  // The value is encoded because the handler decodes it before it registers the device.
  const report = (key = 'appFCMToken') =>
    shell.hear('getGlobalDataSubscriptionResponse', { success: true, key, value: btoa('secret-token') });
  const registrations = () => shell.requests.filter(({ method }) => method === 'PUT');

  test.each([
    [201, 'info', '[velquist-handler]: fcm register SUCCESS'],
    [500, 'error', '[velquist-handler]: fcm register failure'],
  ] as const)(
    'that came before the company was known is registered; on %i the log says so',
    async (code, level, line) => {
      // The menu requests get this answer too and fail, as only 200 counts there, while the
      // registration takes any status from 200 to 299.
      shell.answerHttp = () => ({ responseCode: code, body: '' });
      report();
      await shell.run(1000);
      expect(registrations()).toEqual([]);
      await askForMenu();
      // The first request releases the held token and clears it, so this one must not register the
      // device again.
      await askForMenu();
      expect(registrations()).toEqual([
        {
          url: `${ADDRESS}/mobileapp/pushtoken`,
          method: 'PUT',
          configData: { body: '{"type":"FCM","value":"secret-token","appInstanceId":"device-1"}' },
        },
      ]);
      expect(log[level]).toContain(line);
      expect(JSON.stringify([log, shell.logged])).not.toContain('secret-token');
    },
  );

  test('is left to the main product if the company has it; other values aren’t taken for tokens', async () => {
    await askForMenu(['velquist']);
    // The company is known and lacks the main product here, so only the key keeps this value from
    // being registered.
    report('other');
    await askForMenu(['tov', 'velquist']);
    report();
    await shell.run(1000);
    expect(registrations()).toEqual([]);
  });
});
