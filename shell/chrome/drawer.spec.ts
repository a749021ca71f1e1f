/*
 * Runs the whole drawer against a fake shell, which keeps stored data, records the actions sent
 * and lets a test play the shell's messages. Each test first prepares the shell and the page, then
 * opens a drawer and plays the handlers' answers, since the later helpers use the shell and
 * container set up by the first. Timers are faked, so whatever waits for one goes on only while
 * the shell runs. The results are read from the drawn entries, the stored data and the recorded
 * actions.
 */
import type { ProductId } from '@shell/common/lumeno-tenant';
import { b64EncodeAnyJSON } from '@shell/common/utilities';
import { Drawer } from './drawer';
import type { MenuItem, MenuModule } from './menu-model';
import { FakeShell } from './testing/fake-shell';

let shell: FakeShell;
let container: HTMLElement;

beforeEach(() => {
  vi.useFakeTimers();
  // The console is silent but still spied on, so a test can check that no error was logged.
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(console, level).mockImplementation(() => undefined);
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const item = (id: string, label = id, more: Partial<MenuItem> = {}): MenuItem => ({ id, type: 'WEB', label, ...more });
const module = (moduleID: string, ...menuItems: MenuItem[]): MenuModule => ({ moduleID, menuItems });
/**
 * Stores a menu tree as an earlier session would have left it. The tiny loadedOn makes a later
 * save recognizable by its larger number.
 */
const saveCache = (payload: Record<string, MenuItem[]>) =>
  shell.store('common.cache.menuItemsTree', { loadedOn: 1, payload });

function prepare(platform: 'android' | 'ios' = 'android'): void {
  shell = new FakeShell(platform);
  shell.setTenant(['tov', 'velquist', 'vocora']);
  document.body.innerHTML = '<button></button><div class="dynamicMenuContainer"></div>';
  container = document.querySelector('div')!;
}

/**
 * Without activeProducts, nothing is stored for them, which stands for active products that can't
 * be read.
 */
async function openDrawer(activeProducts?: ProductId[]): Promise<void> {
  if (activeProducts) shell.store('common.activeProducts', activeProducts);
  // The start isn't awaited, because the faked timers stand still until shell.run moves them.
  void new Drawer(window, container).start(document.querySelector('button')!);
  await shell.run();
}

/** Ids of the products' entries, from top to bottom. */
const drawn = () =>
  [...container.querySelectorAll('.dynamicItem:not([data-moduleid="static"])')].map(entry =>
    entry.getAttribute('data-id'),
  );
/**
 * Undefined means that nothing has been saved yet, which is not the same as an empty menu.
 */
const saved = () => shell.stored<MenuItem[]>('MENU_ITEMS')?.map(({ id }) => id);
/**
 * Reads the element's property, not an attribute. An entry that isn't selected gives an empty
 * array, which flatMap drops.
 */
const selected = () =>
  [...container.querySelectorAll<HTMLElement & { selected?: boolean }>('.dynamicItem')].flatMap(element =>
    element.selected ? element.dataset['id'] : [],
  );
const entry = (id: string) => container.querySelector<HTMLElement>(`[data-id="${id}"]`)!;

/**
 * The sender of an answer is neither the module's id nor always the name under which the handler
 * starts: tov answers as toviraHandler but starts as tovira-handler.
 */
const SENDERS: Record<string, string> = { tov: 'toviraHandler', vlq: 'velquist-handler' };

/**
 * Plays a handler's answer and gives the drawer time to take it in. Without a module id, the
 * sender is that of tov, unless "more" names another: it is spread last and so wins.
 */
async function answer(menu: MenuModule | null, more: object = {}): Promise<void> {
  shell.hear('getMenuItemsResponse', menu ?? undefined, { sender: SENDERS[menu?.moduleID ?? 'tov'], ...more });
  await shell.run(400);
}

describe('the menus', () => {
  beforeEach(() => prepare());

  test('of the last session are shown at once and saved again', async () => {
    // The module "example" belongs to no active product, so it is neither drawn nor saved again.
    // The other two keep the order of the cache, not that of the active products.
    saveCache({ vlq: [item('vlq.1')], tov: [item('tov.a')], example: [item('example.1')] });
    await openDrawer(['tov', 'velquist']);
    expect(drawn()).toEqual(['vlq.1', 'tov.a']);
    const { loadedOn, payload } = shell.stored<{ loadedOn: number; payload: object }>('common.cache.menuItemsTree')!;
    expect(loadedOn).toBeGreaterThan(1);
    expect(Object.keys(payload)).toEqual(['vlq', 'tov']);
  });

  test('leave out a product that the user isn’t signed in to', async () => {
    await openDrawer(['tov']);
    // velquist isn't active here, so its menu is dropped although its handler has answered
    // properly.
    await answer(module('vlq', item('vlq.1')));
    await answer(module('tov', item('tov.a')));
    expect(drawn()).toEqual(['tov.a']);
  });

  test('without a last session, are drawn one by one and saved when all products have answered', async () => {
    // vocora is active as well but sends nothing in this test. The menus are still saved after the
    // other two answers, so it isn't waited for.
    await openDrawer(['tov', 'velquist', 'vocora']);
    expect([...container.querySelectorAll('.dynamicItem')].map(element => element.getAttribute('value'))).toEqual([
      'Settings',
      'Help',
      'Support',
      'Sign out',
    ]);
    await answer(module('vlq', item('vlq.1')));
    expect(drawn()).toEqual(['vlq.1']);
    expect(saved()).toBeUndefined();
    // An item for the bottom toolbar is saved with the others but gets no entry in the drawer.
    await answer(module('tov', item('tov.a'), item('tov.tab', 'Tab', { location: 'BottomToolbar' })));
    expect(drawn()).toEqual(['vlq.1', 'tov.a']);
    expect(saved()).toEqual(['vlq.1', 'tov.a', 'tov.tab']);
  });

  // Each of these counts as an answer that brings no entries. It must neither block the saving for
  // good nor trigger it before the other product has answered.
  test.each([
    ['no data', null, {}],
    ['a group without items', module('tov', { id: 'tov.g', type: 'MENU_PARENT', label: 'Group' }), {}],
    ['data that is not Base64', 'no menu!', { dataEncoded: 'true' }],
  ])('of the others are saved when one handler answers with %s', async (_, answerOfTov, more) => {
    await openDrawer(['tov', 'velquist']);
    // The text "no menu!" has no moduleID, so the helper sends it in the name of tov.
    await answer(answerOfTov as MenuModule | null, more);
    expect(saved()).toBeUndefined();
    await answer(module('vlq', item('vlq.1')));
    expect(saved()).toEqual(['vlq.1']);
  });

  test('wait for the company’s only product, even if another product’s handler answers', async () => {
    await openDrawer(['velquist']);
    // tov isn't active, so its empty answer neither ends the wait for velquist nor counts as an
    // error worth logging.
    await answer(null, { sender: 'toviraHandler' });
    expect(console.error).not.toHaveBeenCalled();
    await answer(module('vlq', item('vlq.1')));
    // The second item wasn't in the answer. It appears here, where velquist is the only product,
    // but not in the tests where tov is active too.
    expect(saved()).toEqual(['vlq.1', 'vlq.Control Center']);
  });

  test('of the last session are kept if all handlers fail', async () => {
    shell.store('MENU_ITEMS', [item('vlq.1')]);
    await openDrawer(['velquist']);
    await answer(null, { sender: 'velquist-handler' });
    // When no answer has brought entries, the stored menu is left alone instead of being
    // overwritten with an empty one.
    expect(saved()).toEqual(['vlq.1']);
  });

  test('are requested again after a failure, ever more seldom, and when the app resumes', async () => {
    await openDrawer(['tov', 'velquist']);
    const requests = () => shell.sentActions('getMenuItems').length;
    // Counted from here, because opening the drawer may already have sent requests.
    const before = requests();
    await answer(module('tov', item('tov.a')));
    await answer(null, { sender: 'velquist-handler' });
    expect(saved()).toEqual(['tov.a']);
    // The first failure is followed by a new request within six seconds. After the second one, six
    // seconds bring none, so the wait has grown, and only the resume brings the request forward.
    await shell.run(6000);
    expect(requests()).toBe(before + 1);
    await answer(null, { sender: 'velquist-handler' });
    await shell.run(6000);
    expect(requests()).toBe(before + 1);
    shell.hear('onResume');
    await shell.run(400);
    expect(requests()).toBe(before + 2);

    await answer(module('vlq', item('vlq.1')));
    expect(saved()).toEqual(['tov.a', 'vlq.1']);
    // Once both products have delivered, nothing is left to retry: neither the resume nor ten more
    // minutes add a request.
    shell.hear('onResume');
    await shell.run(600_000);
    expect(requests()).toBe(before + 2);
  });

  test('in English, sent while the user’s texts can’t be loaded, don’t replace translated ones', async () => {
    const english = { ...module('tov', item('tov.a', 'Pay')), isInEnglish: true };
    const french = module('tov', item('tov.a', 'Paie'));
    const label = () => entry('tov.a').getAttribute('value');
    await openDrawer(['tov']);
    await answer(english);
    expect(label()).toBe('Pay');
    // English labels are better than none, so they are shown and cached, but the cache is marked
    // as outdated.
    expect(shell.stored('common.cache.menuItemsTree')).toHaveProperty('isOutdated');
    await answer(french);
    expect(label()).toBe('Paie');
    // The same English answer that was accepted above is now ignored, because translated labels
    // are already there.
    await answer(english);
    expect(label()).toBe('Paie');
    expect(shell.stored<MenuItem[]>('MENU_ITEMS')).toMatchObject([{ label: 'Paie' }]);
  });

  test('are requested again when a late handler starts', async () => {
    window.zuvHandlers = ['velquist-handler', 'tovira-handler'];
    // A handler counts as started once its name is set in sessionStorage. Here velquist's has
    // started and tovira's is late.
    sessionStorage.setItem('velquist-handler', 'true');
    sessionStorage.removeItem('tovira-handler');
    await openDrawer(['tov', 'velquist']);
    // After 16 seconds, the drawer no longer waits for the late handler and asks without it. Its
    // start then causes exactly one more request, and the following minute none.
    await shell.run(16_000);
    expect(shell.sentActions('getMenuItems')).toHaveLength(1);
    sessionStorage.setItem('tovira-handler', 'true');
    await shell.run(400);
    expect(shell.sentActions('getMenuItems')).toHaveLength(2);
    await shell.run(60_000);
    expect(shell.sentActions('getMenuItems')).toHaveLength(2);
  });

  test('are redrawn in the same place, and only if an entry has changed', async () => {
    saveCache({ vlq: [item('vlq.1'), item('vlq.2')], tov: [item('tov.a')] });
    await openDrawer(['tov', 'velquist']);
    // Keeps the element itself: if the same object is still found after the answer, nothing was
    // redrawn.
    const before = entry('vlq.1');
    await answer(module('vlq', item('vlq.1'), item('vlq.2')));
    expect(entry('vlq.1')).toBe(before);
    await answer(module('vlq', item('vlq.1', 'New label'), item('vlq.2')));
    expect(entry('vlq.1').getAttribute('value')).toBe('New label');
    await answer(module('vlq', item('vlq.3')));
    // The drawn modules keep their places, so vlq stays on top. The saved list has another order:
    // the module that has answered in this session comes after the one from the cache.
    expect(drawn()).toEqual(['vlq.3', 'tov.a']);
    expect(saved()).toEqual(['tov.a', 'vlq.3']);
  });

  test('are in the user’s new language after a restart, even if a product hadn’t answered in it before', async () => {
    await openDrawer(['tov', 'velquist']);
    await answer(module('tov', item('tov.a', 'Pay')));
    await answer(module('vlq', item('vlq.1', 'Time')));
    shell.hear('getUserDataSubscriptionResponse', {
      key: 'common.i18n',
      value: b64EncodeAnyJSON({ locale: 'de_DE' }),
    });
    await shell.run(400);
    // Only tov answers in the new language. The label of vlq is therefore still the old one when
    // the app restarts.
    await answer(module('tov', item('tov.a', 'Gehalt')));
    expect(document.documentElement.lang).toBe('de-DE');

    // New markup and another Drawer stand for the restart. The fake shell stays, and with it
    // everything that was stored.
    document.body.innerHTML = '<button></button><div class="dynamicMenuContainer"></div>';
    container = document.querySelector('div')!;
    await openDrawer(['tov', 'velquist']);
    // The old label is shown until vlq answers, since an entry in the wrong language is better
    // than a gap. Only when both products have answered in German is the cache no longer marked as
    // outdated.
    expect(entry('vlq.1').getAttribute('value')).toBe('Time');
    await answer(module('tov', item('tov.a', 'Gehalt')));
    await answer(module('vlq', item('vlq.1', 'Zeit')));
    expect(entry('vlq.1').getAttribute('value')).toBe('Zeit');
    expect(shell.stored('common.cache.menuItemsTree')).not.toHaveProperty('isOutdated');
  });

  test('are completed when a product has signed the user in late', async () => {
    await openDrawer(['tov']);
    await answer(module('tov', item('tov.a')));
    const asked = shell.sentActions('getMenuItems').length;
    const value = b64EncodeAnyJSON(['tov', 'velquist']);
    shell.hear('getUserDataSubscriptionResponse', { key: 'common.activeProducts', value });
    await shell.run(1000);
    // The longer list of products alone causes one new request, without a restart or a resume.
    expect(shell.sentActions('getMenuItems')).toHaveLength(asked + 1);
    await answer(module('vlq', item('vlq.1')));
    expect(drawn()).toEqual(['tov.a', 'vlq.1']);
    expect(saved()).toEqual(['tov.a', 'vlq.1']);
  });

  test('aren’t saved for the next user, whose language the drawer hears of during the sign-in', async () => {
    await openDrawer(['tov']);
    await answer(module('tov', item('tov.a')));
    // The user changes and the stored data is cleared before the language arrives, while the
    // drawer still holds the first user's menu. Saving it on the language change would hand it to
    // the next user.
    shell.user = { tenantName: 'ACME', tovID: '2' };
    shell.userData.clear();
    const value = b64EncodeAnyJSON({ locale: 'fr_CA' });
    shell.hear('getUserDataSubscriptionResponse', { key: 'common.i18n', value });
    await shell.run();
    expect(saved()).toBeUndefined();
  });

  test('have the drawer’s own entries and buttons in the user’s language', async () => {
    // The page from prepare has neither a nav nor an icon in its button, so this test brings its
    // own. The button is the first one in the document, so openDrawer passes it as the close
    // button.
    document.body.innerHTML =
      '<nav><button data="toggleNav"><zuv-icon></zuv-icon></button><div class="dynamicMenuContainer"></div></nav>';
    container = document.querySelector('div')!;
    shell.store('common.i18n', { locale: 'fr_CA' });
    await openDrawer(['tov']);
    const fixed = () => [...container.querySelectorAll('.dynamicItem')].map(element => element.getAttribute('value'));
    const names = () => ['nav', 'button'].map(name => document.querySelector(name)!.getAttribute('aria-label'));
    expect(fixed()).toEqual(['Paramètres', 'Aide', 'Soutien', 'Se déconnecter']);
    expect(names()).toEqual(['Menu principal', 'Fermer']);
    expect(document.querySelector('zuv-icon')!.getAttribute('tooltip')).toBe('Fermer');

    const value = b64EncodeAnyJSON({ locale: 'en_GB' });
    shell.hear('getUserDataSubscriptionResponse', { key: 'common.i18n', value });
    await shell.run(400);
    expect(fixed()).toEqual(['Settings', 'Help', 'Support', 'Sign out']);
    expect(names()).toEqual(['Main Menu', 'Close']);
  });

  test('show names in any script, and markup in names as text', async () => {
    await openDrawer(['tov']);
    // The third label would close a quoted attribute and add an image if it went into the markup
    // unescaped. The last check makes sure that no such element exists.
    const labels = ['Wypłata – źdźbło', '従業員名簿', '"><img src=x onerror=alert(1)>'];
    const menu = module('tov', ...labels.map((label, index) => item(`tov.${index}`, label)));
    // The menu travels as Base64 text here, so the labels in other scripts also test the decoding.
    // Being a string, it has no moduleID, and the sender falls back to tov.
    await answer(b64EncodeAnyJSON(menu) as unknown as MenuModule, { dataEncoded: 'true' });
    expect(shell.stored<MenuItem[]>('MENU_ITEMS')!.map(({ label }) => label)).toEqual(labels);
    expect(labels.map((_, index) => entry(`tov.${index}`).getAttribute('value'))).toEqual(labels);
    expect(container.querySelector('img')).toBeNull();
  });

  test('wait for the company’s products if the active ones can’t be read', async () => {
    // With no active products stored, the drawer goes by the company's products from prepare, so
    // the answer of tov alone isn't enough to save.
    await openDrawer();
    await answer(module('tov', item('tov.a')));
    expect(saved()).toBeUndefined();
    await answer(module('vlq', item('vlq.1')));
    expect(saved()).toEqual(['tov.a', 'vlq.1']);
  });

  test('save the new properties of an update without a redraw', async () => {
    await openDrawer(['tov']);
    await answer(module('tov', { ...item('tov.g'), type: 'MENU_PARENT', menuItems: [item('tov.a')] }));
    // The update finds tov.a inside its group although it names it at the top level, and it
    // ignores tov.b, which the menu doesn't have. The saved list is flat: it holds the child but
    // not the group around it. The drawn label stays as it was.
    await answer({ ...module('tov', item('tov.a', 'Pay'), item('tov.b')), operation: 'update' });
    expect(shell.stored<MenuItem[]>('MENU_ITEMS')).toMatchObject([{ id: 'tov.a', label: 'Pay' }]);
    expect(entry('tov.a').getAttribute('value')).toBe('tov.a');
  });
});

test('the handlers are asked once, when those of all active products have started', async () => {
  prepare();
  window.zuvHandlers = ['velquist-handler', 'tovira-handler'];
  sessionStorage.setItem('velquist-handler', 'true');
  await openDrawer(['tov', 'velquist']);
  // One of the two handlers isn't enough: asking now would leave out the other one.
  expect(shell.sentActions('getMenuItems')).toHaveLength(0);
  sessionStorage.setItem('tovira-handler', 'true');
  await shell.run(400);
  expect(shell.sentActions('getMenuItems')).toMatchObject([{ data: shell.tenant }]);
});

describe('a tap', () => {
  const address = 'https://acme.example/%2Fa%2Fb';
  // On Android, both %2F become slashes, which gives two in a row after the host. The address
  // stays unchanged on iOS, for a portal path, and where the percent sign can't be decoded.
  test.each([
    ['android', address, 'https://acme.example//a/b'],
    ['ios', address, address],
    ['android', 'https://acme.example/portal#/?path=%2Fa', 'https://acme.example/portal#/?path=%2Fa'],
    ['android', 'https://acme.example/100%', 'https://acme.example/100%'],
  ] as const)('on %s opens %s as %s', async (platform, url, opened) => {
    prepare(platform);
    await openDrawer(['velquist']);
    await answer(module('vlq', item('vlq.1', 'Page', { url, supportsUnsavedData: true })));
    // A double tap counts once.
    entry('vlq.1').click();
    entry('vlq.1').click();
    // 600 ms are more than the 500 within which a second tap is ignored, so the third click opens
    // the page again. That makes two navigations for three clicks.
    await shell.run(600);
    entry('vlq.1').click();
    await shell.run(400);
    const expected = { id: 'vlq.1', type: 'WEB', label: 'Page', url: opened, supportsUnsavedData: true };
    expect(shell.sentActions('navigateForward').map(({ data }) => data)).toEqual([expected, expected]);
    // Only the copy that is opened gets decoded; the saved address remains as the product sent it.
    expect(shell.stored<MenuItem[]>('MENU_ITEMS')![0]!.url).toBe(url);
  });

  test('reaches its entry even if a new menu arrives while the finger is down', async () => {
    prepare();
    await openDrawer(['tov', 'velquist']);
    const pressed = entry('tov.settings');
    // While the pointer is down, the new menu must not replace the entry. Otherwise the click
    // would go to an element that is no longer in the page.
    pressed.dispatchEvent(new Event('pointerdown', { bubbles: true }));
    await answer(module('tov', item('tov.a')));
    expect(pressed.isConnected).toBe(true);
    pressed.dispatchEvent(new Event('pointerup', { bubbles: true }));
    pressed.click();
    await shell.run(400);
    expect(shell.sentActions('navigateForward')).toHaveLength(1);
    // The menu that was held back is drawn after the pointer has been released.
    expect(drawn()).toEqual(['tov.a']);
  });

  test('on a fixed entry opens the product app, the phone’s browser or the sign-in', async () => {
    prepare();
    await openDrawer(['tov']);
    entry('tov.settings').click();
    entry('tov.help').click();
    await shell.run(400);
    expect(shell.sentActions('navigateForward').map(({ data }) => data)).toEqual([
      {
        id: 'tov.settings',
        type: 'WEB_CORDOVA',
        label: 'Settings',
        url: `${location.origin}/tovira/index.html?menuItemRedirect=settings`,
        showToolbar: false,
      },
    ]);
    // Help leaves the app, so it appears here and not among the navigations, and the mark stays on
    // the settings entry.
    expect(shell.sentActions('openInSystemBrowser')).toHaveLength(1);
    expect(selected()).toEqual(['tov.settings']);
    // The answer brings new entries and thus a redraw, which must not lose the mark.
    await answer(module('tov', item('tov.a')));
    expect(selected()).toEqual(['tov.settings']);
    entry('tov.signout').click();
    // The sign-out has set its count before its first await, so the login page reported right
    // after the click already finds it pending and can't move the mark.
    shell.hear('navigationComplete', { direction: 'forward', menu: { id: 'tov.LoginPage', url: '/' } });
    expect(selected()).toEqual(['tov.signout']);
    await shell.run(400);
    expect(shell.sentActions('signOut')).toMatchObject([{ data: { userInitiated: true } }]);
  });

  test('marks its entry until another page is shown, and also when the user comes back to that page', async () => {
    prepare();
    await openDrawer(['tov', 'velquist']);
    // The entry's id has an extra "menu" part that the reported page's id lacks. Likewise,
    // tov.settings belongs to tov.SettingsPage, so the ids are matched loosely.
    await answer(module('tov', item('tov.menu.PayHubPage')));
    await answer(module('vlq', item('vlq.1')));
    const shows = (id: string) => shell.hear('navigationComplete', { direction: 'forward', menu: { id, url: '/' } });
    entry('tov.settings').click();
    shows('tov.SettingsPage');
    expect(selected()).toEqual(['tov.settings']);
    shows('tov.HomePage');
    expect(selected()).toEqual([]);
    shows('tov.PayHubPage');
    expect(selected()).toEqual(['tov.menu.PayHubPage']);
    // A panel has no address, so the mark stays on the page beneath it.
    shell.hear('navigationComplete', { direction: 'forward', menu: { id: 'panel' } });
    expect(selected()).toEqual(['tov.menu.PayHubPage']);

    // The user is asked whether to leave a page with unsaved data.
    const asksUser = () => shell.hear('isUnsavedDataPresentResponse', { unsavedData: true });
    // The last tap was on the same entry. Exactly 500 ms are enough, because only a shorter gap
    // counts as a double tap.
    await shell.run(500);
    entry('tov.settings').click();
    expect(selected()).toEqual(['tov.settings']);
    asksUser();
    // The question about unsaved data means that the user may still be on the old page, so the
    // mark goes back to it.
    expect(selected()).toEqual(['tov.menu.PayHubPage']);
    shell.hear('navigateForward', { id: 'tov.HomePage', spa: 'tov' }, { sender: 'footer' });
    asksUser();
    expect(selected()).toEqual(['tov.menu.PayHubPage']);
    // The workforce product doesn't report its page, so nobody knows whether the user has stayed.
    entry('vlq.1').click();
    expect(selected()).toEqual(['vlq.1']);
    asksUser();
    expect(selected()).toEqual([]);
  });
});

describe('signing out', () => {
  // The listed menus have arrived, while both products are active in each row. In the first one,
  // tov hasn't answered yet, so the session timeout treats it as absent and signs the user out.
  // Inactivity does so whatever menus are there.
  test.each([
    ['onSessionTimeout', undefined, ['vlq'], [{ userInitiated: false }]],
    ['onSessionTimeout', undefined, ['vlq', 'tov'], []],
    ['onSessionTimeout', undefined, ['tov'], []],
    ['onUserInactivityTimeout', undefined, ['tov'], [{ userInitiated: false }]],
    ['onUserInactivityTimeout', { userInitiated: true }, ['vlq', 'tov'], [{ userInitiated: true }]],
  ])('%s with %j and the menus %j', async (action, data, modules, signOuts) => {
    prepare();
    await openDrawer(['tov', 'velquist']);
    for (const moduleID of modules) await answer(module(moduleID, item(`${moduleID}.1`)));
    shell.hear(action, data);
    await shell.run(400);
    expect(shell.sentActions('signOut').map(message => message.data)).toEqual(signOuts);
  });

  test('opens the sign-in when all handlers have answered, or after 15 seconds', async () => {
    prepare();
    window.zuvHandlers = ['velquist-handler', 'tovira-handler'];
    for (const name of window.zuvHandlers) sessionStorage.setItem(name, 'true');
    await openDrawer(['tov', 'velquist']);
    // Returns the total of sign-ins opened so far, not those of this call. That is why the second
    // call still expects 1.
    const signOut = async (answers: number, milliseconds: number) => {
      entry('tov.signout').click();
      for (let count = 0; count < answers; count++) shell.hear('signOutResponse');
      await shell.run(milliseconds);
      return shell.sentActions('gotoAuthFlow').length;
    };
    expect(await signOut(2, 200)).toBe(1);
    // With one of two responses, the sign-in has to wait for the timer. It hasn't fired after 14
    // seconds, but it has after 15.2.
    expect(await signOut(1, 14_000)).toBe(1);
    await shell.run(1200);
    expect(shell.sentActions('gotoAuthFlow')).toHaveLength(2);
  });

  test.each([
    ['all', false, null],
    ['all but that for the next unlock', true, { value: 'rt' }],
  ])('deletes the tokens, %s, if the main product’s handler hasn’t started', async (_, canUnlockAgain, kept) => {
    prepare();
    await openDrawer(['tov']);
    shell.store('tov.auth.localAuthEnabled', canUnlockAgain);
    shell.store('tov.auth.tokens', { accessToken: { value: 'at' }, refreshToken: { value: 'rt' } });
    entry('tov.signout').click();
    // This is far less than the 15 seconds of the timer, so the sign-in is opened by the finished
    // deletion.
    await shell.run(1200);
    expect(shell.stored('tov.auth.tokens')).toEqual({ accessToken: null, refreshToken: kept, idToken: null });
    expect(shell.sentActions('gotoAuthFlow')).toHaveLength(1);
  });
});
