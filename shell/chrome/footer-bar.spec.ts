/*
 * Runs a `FooterBar` on a bare row element against a `FakeShell`, and checks which tabs it draws,
 * which one is marked, the inbox badge and the HTTP requests. Apart from the cases for colour and
 * markup, a test sets the tenant and any tokens first, then calls `open`, because the bar reads
 * the company when it starts. After that it plays the shell's messages with `hear` and the user's
 * taps with DOM events. Timers are faked, so a test lets time pass with `shell.run` before it
 * checks anything that had to be fetched.
 */
import { INBOX_CHANGED_KEY } from '@shell/common/storage-keys';
import { FooterBar } from './footer-bar';
import { dynamicFooterTabWithoutBadge } from './footer-tabs';
import { ControlCenterMenuItem, type MenuItem } from './menu-model';
import { FakeShell } from './testing/fake-shell';

let shell: FakeShell;
let row: HTMLElement;

beforeEach(() => {
  vi.useFakeTimers();
  shell = new FakeShell();
  document.body.innerHTML = '<div class="footer-button-group"></div>';
  row = document.body.firstElementChild as HTMLElement;
});
afterEach(() => vi.useRealTimers());

/**
 * The bar compares automation ids in lower case, so `tab('Home')` counts as the home tab and
 * `tab('Inbox')` as the one with the badge. The empty label makes the bar fill in its own.
 */
const tab = (name: string): MenuItem => ({
  id: `tov.${name}`,
  automationid: `zuv.footer.${name}`,
  type: 'WEB_CORDOVA',
  label: '',
  icon: 'inbox',
  url: `/tovira/${name}`,
  location: 'BottomToolbar',
});
const tabs = () => [...row.querySelectorAll<HTMLElement>('.tab-btn')];
/**
 * A list rather than a single id, so that two tabs marked at once would fail a test.
 */
const active = () => tabs().flatMap(element => (element.matches('.active') ? element.getAttribute('data-id') : []));
const badge = () => row.querySelector('[badge-value]')?.getAttribute('badge-value');

/**
 * Stores the menu and announces it, as the bar takes the items from the message itself. The value
 * is read back from the store because the bar expects it encoded.
 */
function saveMenu(menuItems: MenuItem[]): void {
  shell.store('MENU_ITEMS', menuItems);
  const data = { success: true, key: 'MENU_ITEMS', value: shell.userData.get('MENU_ITEMS') };
  shell.hear('getUserDataSubscriptionResponse', data);
}

/**
 * The first run lets `start` read the company and subscribe. The menu has to come after that:
 * without the company's address, the workforce product gets no tabs. The second run leaves time
 * for the inbox count that new tabs set off.
 */
async function open(menuItems: MenuItem[]): Promise<void> {
  void new FooterBar(window, row).start();
  await shell.run(1000);
  saveMenu(menuItems);
  await shell.run(1000);
}

test('the workforce product alone has its home page and its inbox', async () => {
  shell.setTenant(['velquist'], { velquist: { vanityUrl: 'https://acme.example' } });
  // The first item has no location, so the footer drops it. The second one becomes two tabs, with
  // addresses built from `vanityUrl`.
  await open([{ id: 'vlq.1', type: 'WEB', label: 'For the drawer' }, ControlCenterMenuItem]);
  expect(tabs().map(element => [element.textContent, element.dataset['url']])).toEqual([
    ['Home', 'https://acme.example/pzr/home'],
    ['Inbox', 'https://acme.example/controlCenter#/controlCenter'],
  ]);
  expect(tabs()[1]!.getAttribute('data-id')).toBe('vlq.Control Center');
});

test('a tab opens its page by tap and by key, and stays marked until another page is opened', async () => {
  shell.setTenant(['tov']);
  await open([tab('Home'), tab('Inbox')]);
  expect(active()).toEqual(['tov.Home']);
  // The tap lands on the label inside the tab, so the bar has to look for the enclosing
  // `.tab-btn`.
  tabs()[1]!.querySelector('span')!.click();
  expect(active()).toEqual(['tov.Inbox']);
  // The bar listens on the row, not on each tab, so the event must bubble.
  tabs()[0]!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }));
  await shell.run(200);
  expect(shell.sentActions('navigateForward')).toMatchObject([
    { sender: 'footer', data: { id: 'tov.Inbox' } },
    { sender: 'footer', data: { id: 'tov.Home' } },
  ]);
  // The sender matters: the bar skips marking for its own `navigateForward` messages, having
  // marked the tab on the tap.
  shell.hear('navigateForward', { id: 'vlq.1' }, { sender: 'navbar' });
  expect(active()).toEqual([]);
  const shows = (id: string) => shell.hear('navigationComplete', { direction: 'forward', menu: { id, url: '/' } });
  shows('tov.Home');
  expect(active()).toEqual(['tov.Home']);
  // Without a `url` this is a panel over the page, so the home tab stays marked.
  shell.hear('navigationComplete', { direction: 'forward', menu: { id: 'panel' } });
  expect(active()).toEqual(['tov.Home']);
  shows('tov.Pay');
  expect(active()).toEqual([]);
});

test('the tab of the open page is marked again while the user is asked whether to leave unsaved data', async () => {
  shell.setTenant(['tov']);
  await open([
    { ...tab('Home'), spa: 'tov' },
    { ...tab('Inbox'), spa: 'tov' },
  ]);
  // With `spa` set, the bar remembers the page being left: Home on this tap, Inbox on the next.
  // Only an answer with `unsavedData: true` brings the remembered one back.
  tabs()[1]!.click();
  shell.hear('isUnsavedDataPresentResponse', { unsavedData: false });
  expect(active()).toEqual(['tov.Inbox']);
  tabs()[0]!.click();
  shell.hear('isUnsavedDataPresentResponse', { unsavedData: true });
  expect(active()).toEqual(['tov.Inbox']);
});

test('no tab is marked if the user may have stayed on a page of the workforce product, which doesn’t report itself', async () => {
  shell.setTenant(['velquist'], { velquist: { vanityUrl: 'https://acme.example' } });
  await open([ControlCenterMenuItem]);
  shell.hear('navigateForward', { id: 'vlq.1' }, { sender: 'navbar' });
  tabs()[1]!.click();
  expect(active()).toEqual([ControlCenterMenuItem.id]);
  shell.hear('isUnsavedDataPresentResponse', { unsavedData: true });
  expect(active()).toEqual([]);
  // A changed menu redraws the tabs. The home tab must not be marked again here, as that default
  // applies only until a first page has been opened.
  saveMenu([ControlCenterMenuItem, tab('Pay')]);
  expect(tabs()).toHaveLength(3);
  expect(active()).toEqual([]);
});

test('the inbox tab shows the number of open items, and keeps it if the server fails', async () => {
  const instances = [{ serviceCode: 'MOBILE.app.gateway.external', url: 'https://gateway.example/acme' }];
  shell.setTenant(['tov'], { tov: { tmsTenant: { instances } } });
  shell.store('tov.auth.tokens', { accessToken: { value: 'token' } });
  // The fake reads this variable at each request, so assigning to it changes the later answers.
  let answer = { responseCode: 200, body: '3' };
  shell.answerHttp = () => answer;
  await open([tab('Home'), tab('Inbox')]);
  expect(badge()).toBe('3');
  expect(row.querySelector('[aria-label="Inbox, 3"]')).not.toBeNull();
  // The whole list is compared: subscribing to the tokens sets off no request of its own while
  // there are no tabs.
  expect(shell.requests).toEqual([
    {
      url: 'https://gateway.example/acme/api/v1/inbox/items/todo/count',
      method: 'GET',
      configData: { headers: [{ name: 'Authorization', value: 'Bearer token' }] },
    },
  ]);
  const resumeWith = async (responseCode: number, body: string) => {
    answer = { responseCode, body };
    shell.hear('onResume');
    await shell.run(1000);
    return badge();
  };
  // A refused count keeps the 3, and 12 then replaces it on the same icon. A count of 0 redraws
  // the tab without a badge, so `badge()` finds no element and gives undefined.
  expect(await resumeWith(401, '')).toBe('3');
  expect(await resumeWith(200, '12')).toBe('12');
  expect(await resumeWith(200, '0')).toBeUndefined();
  answer = { responseCode: 200, body: '2' };
  // Only the key matters here; the number comes from a new request.
  shell.hear('getUserDataSubscriptionResponse', { success: true, key: INBOX_CHANGED_KEY, value: 'MQ==' });
  await shell.run(1000);
  expect(badge()).toBe('2');
});

test('the marked tab has the company’s colour, and the usual one if the server doesn’t answer', async () => {
  const instances = [{ serviceCode: 'MOBILE.app.gateway.external', url: 'https://gateway.example/acme/' }];
  shell.setTenant(['tov'], { tov: { tmsTenant: { instances } } });
  document.body.innerHTML = '<zuv-tembra-shell><div></div></zuv-tembra-shell>';
  const page = document.body.firstElementChild as HTMLElement & { theme?: unknown };
  const bar = new FooterBar(window, page.firstElementChild as HTMLElement);
  void bar.showCompanyColor();
  await shell.run(1000);
  expect(page.theme).toBeUndefined();
  const colors = { header: '#23395d', onHeader: '#fff', accent: '#000' };
  // The stored address ends in a slash and the branding path is appended after another, so this
  // exact match also checks that the slash isn't doubled.
  shell.answerHttp = url => ({
    responseCode: 200,
    body: url === 'https://gateway.example/acme/api/v1/branding' ? JSON.stringify({ colors, logo: null }) : '',
  });
  void bar.showCompanyColor();
  await shell.run(1000);
  expect(page.theme).toEqual({ brand: { background: '#23395d', contrast: '#fff' } });
});

test('after a refused count, the inbox is counted again with the next token', async () => {
  const instances = [{ serviceCode: 'MOBILE.app.gateway.external', url: 'https://gateway.example/acme' }];
  shell.setTenant(['tov'], { tov: { tmsTenant: { instances } } });
  shell.store('tov.auth.tokens', { accessToken: { value: 'expired' } });
  shell.answerHttp = () => ({ responseCode: 401, body: '' });
  await open([tab('Inbox')]);
  expect(shell.requests).toHaveLength(1);

  // Store the token before announcing it: the message carries no value, and the bar reads the
  // token from the user data.
  shell.store('tov.auth.tokens', { accessToken: { value: 'new' } });
  shell.answerHttp = () => ({ responseCode: 200, body: '4' });
  shell.hear('getUserDataSubscriptionResponse', { success: true, key: 'tov.auth.tokens' });
  await shell.run(1000);
  expect(badge()).toBe('4');
});

test('a token goes only to the company that issued it, also while another user signs in above the footer', async () => {
  const companyAt = (url: string, authN = false) => {
    const instances = [{ serviceCode: 'MOBILE.app.gateway.external', url }];
    shell.setTenant(['tov'], { tov: { tmsTenant: { instances, authN } } });
  };
  companyAt('https://gateway.example/first');
  shell.store('tov.auth.tokens', { accessToken: { value: 'first' } });
  await open([tab('Inbox')]);

  // `authN` makes the bar take the token from the common sign-in's key. The first company's token
  // is still stored under the other key, and must not be sent to the second address.
  companyAt('https://gateway.example/second', true);
  shell.store('common.zuvAuthN.tokens', { accessToken: { value: 'second' } });
  shell.requests.length = 0;
  shell.hear('onResume');
  await shell.run(1000);
  expect(shell.requests).toMatchObject([
    {
      url: expect.stringContaining('/second/'),
      configData: { headers: [{ name: 'Authorization', value: 'Bearer second' }] },
    },
  ]);
});

test('a count that is requested while an earlier one is on its way replaces its number', async () => {
  const instances = [{ serviceCode: 'MOBILE.app.gateway.external', url: 'https://gateway.example/acme' }];
  shell.setTenant(['tov'], { tov: { tmsTenant: { instances } } });
  shell.store('tov.auth.tokens', { accessToken: { value: 'token' } });
  const counts = ['3', '2'];
  shell.answerHttp = () => ({ responseCode: 200, body: counts.shift() ?? '2' });
  // Without an inbox tab nothing is counted, so the new menu starts the first count. The resume
  // arrives during it and is remembered, and a second count follows: 3, then 2. The fallback
  // answer lets a needless third request show up in the length.
  await open([tab('Home')]);
  saveMenu([tab('Home'), tab('Inbox')]);
  shell.hear('onResume');
  await shell.run(2000);
  expect(badge()).toBe('2');
  expect(shell.requests).toHaveLength(2);
});

test('markup in a tab’s name is shown as text', () => {
  // The quote and bracket would end the attribute and the tag, and `<b>` would vanish from the
  // text if it were parsed as an element.
  const label = `"><b>R&D's`;
  row.innerHTML = dynamicFooterTabWithoutBadge({ id: 'tov.1', label }, 'tov', 'tov.1');
  expect(tabs()[0]!.getAttribute('aria-label')).toBe(label);
  expect(row.textContent).toBe(label);
});
