/*
 * Drives the example handler's pages on a signed-in phone, and the page of all elements in a page
 * without sign-in. In the first test, entries are chosen in the navbar, results are read in the
 * content, and titles, dialogs and the Back button are sought in the shell around them. Its steps
 * share one phone, so a dialog left open would stand in the way of the next step. Two of the later
 * tests make script files fail, to see that a further attempt gets them.
 */
import { startSystem } from './system';

const system = await startSystem();

test('the example handler’s pages use the shell, and the tester opens the pages that aren’t in any menu', async () => {
  const { phone, navbar, content } = await system.signInOnPhone('employee');
  const press = (name: string) => content.getByRole('button', { name, exact: true }).first().click();
  const shows = (text: string | RegExp) => content.getByText(text).first().waitFor();
  const shellButton = (name: string) => phone.locator('.screen').getByRole('button', { name, exact: true });
  // Waits for the message before it presses the first button, so a dialog with another text fails
  // here instead of being dismissed unnoticed.
  const shellSays = async (text: RegExp) => {
    await phone.locator('#dialog-message').getByText(text).waitFor();
    await phone.locator('#dialog-buttons button').first().click();
  };
  // The click is dispatched to the element, so the entry need not be visible and the menu need not
  // be opened first. The page is matched as a pattern anywhere in the address.
  async function choose(id: string, page: string): Promise<void> {
    await navbar.locator(`.dynamicItem[data-id="example.${id}"]`).dispatchEvent('click');
    await content.waitForURL(new RegExp(page));
  }
  // Reaches pages without a menu entry by editing a sample message: the path in it is exchanged
  // for the wanted one and the message sent. If the sample did not contain dev/webLocal.html, the
  // text would stay as it is and the wait for the address would time out.
  async function forwardTo(path: string): Promise<void> {
    await choose('0', 'eventBusTester');
    await content.locator('#samples').selectOption('27');
    const box = content.locator('#outgoing');
    await box.fill((await box.inputValue()).replace('dev/webLocal.html', path));
    await press('Send');
    await content.waitForURL(new RegExp(path));
  }
  await phone.getByLabel('Example handler').check();

  await choose('1', 'LumenoCommonLibTester');
  await content.getByRole('button', { name: 'Set Global Data' }).click();
  await shows('setGlobalDataResponse = true');

  await choose('0', 'eventBusTester');
  await content.locator('#samples').selectOption('13');
  await press('Send');
  // The value comes back in Base64, so the text to look for is bXlWYWx1ZQ==. It arrives some time
  // after Send, hence the polling.
  await expect.poll(() => content.locator('#incoming').inputValue()).toContain(btoa('myValue'));

  await choose('3.1', 'confirmationDialog');
  await press('Show Dialog');
  await shellSays(/ketchup/);
  await shows('You monster!');

  await choose('0.3', 'slideout');
  await press('Open Slideout');
  await phone.locator('#page-title').getByText('Slideout-1').waitFor();
  await shellButton('Back').click();
  // Waiting for the attached state is enough here, as a panel that has slid away need not be
  // visible.
  await content.locator('#panel-1[inert]').waitFor({ state: 'attached' });

  await choose('0.1', 'innerNav');
  await content.getByRole('link').click();
  await phone.locator('#page-title').getByText('Inner Nav Target').waitFor();
  await shellButton('Back').click();
  await shows('Tap this link to navigate.');

  await choose('2.0', 'route=pay');
  await shows('(PAGE RELOADED)');
  // The address already matches route=pay from the step before, so the wait inside choose can end
  // at once. The text on the next line is what tells that the other page has come.
  await choose('2.2', 'route=pay');
  await shows('Campaigns and donations');
  await phone.locator('#page-title').getByText('Giving').waitFor();
  await press('Org Chart');
  await phone.locator('#page-title').getByText('Org Chart').waitFor();
  await shellButton('Back').click();
  await phone.locator('#page-title').getByText('Giving').waitFor();

  await choose('1.1', 'webLocalPlugins');
  await shows('Victory!!!');

  await forwardTo('tovira/pluginRunner.html');
  await press('Offline?');
  // The session has to be set before a punch is saved: its name turns up again in the key that is
  // expected below.
  await press('Set Session (Ada Frost)');
  await shellSays(/Session set/);
  await press('SAVE_OFFLINE_PUNCH');
  await shellSays(/Punch saved/);
  await press('GET_OFFLINE_PUNCHES');
  await shellSays(/p-XFER-Server01-Ada Frost-1/);
  await press('DELETE_OFFLINE_PUNCHES');
  await shellSays(/Done/);
  // Asking a second time shows that the punches are really gone, not just that the deletion
  // reported success.
  await press('GET_OFFLINE_PUNCHES');
  await shellSays(/none/);
  await press('Show Map');
  await phone.locator('#dialog-title').getByText('Punch map').waitFor();
  // Any text will do, as the title was checked above. The call is there to close the dialog, which
  // would otherwise cover the button inside the map.
  await shellSays(/./);
  await content.frameLocator('iframe').getByRole('button', { name: 'PDF Post Message' }).click();
  await phone.locator('#browser-address[href$="Sample-pdf-5mb.pdf"]').waitFor();
  await phone.locator('#close-browser').click();

  await forwardTo('dev/launch.html');
  await press('Launch');
  await phone.locator('#log').getByText('content: AuthFlowDone').waitFor();

  await choose('0.0', 'unsavedData');
  await content.getByLabel('Data').fill('x');
  await shellButton('Back').click();
  await phone.locator('#dialog-layer:not(.is-away)').waitFor();
  // The address is read once the dialog is up. Had Back left the page without asking, it would no
  // longer contain unsavedData.
  expect(content.url()).toContain('unsavedData');
});

test('the page of all elements uses the browser’s language and shows their special features', async () => {
  // The locale makes the browser report French, which the weekday Me and the text "5
  // sélectionné(s)" below depend on.
  const page = await system.newPage({ viewport: { width: 1280, height: 900 }, locale: 'fr-FR' });
  await page.goto(`${system.url}/dev/elements/`);

  await page.locator('#zuv-date-picker zuv-button').first().click();
  // Without the exact match, any text with "me" in it would count, as the search ignores case and
  // accepts parts of words.
  await page.locator('zuv-calendar').getByText('Me', { exact: true }).waitFor();
  await page.locator('zuv-calendar-day[date="2026-03-12"]').click();
  await expect.poll(() => page.locator('#zuv-date-picker zuv-input').first().getAttribute('value')).toBe('2026-03-12');

  const toolbar = page.locator('#toolbar-example');
  await toolbar.getByRole('button', { name: 'Plus' }).click();
  await page.locator('zuv-menu-container').getByText('Archive').click();
  await toolbar.getByText('Archive pressed.').waitFor();

  const table = page.locator('zuv-data-table#units');
  await table.getByRole('button', { name: 'Service' }).click();
  await table.getByText('Repairs').waitFor();
  await table.locator('thead zuv-button').click();
  await table.getByText('5 sélectionné(s)').waitFor();
});

test('if the date library fails to load, it is requested again, and the calendar appears', async () => {
  const page = await system.newPage();
  // Counts the aborted files. The first file with the language's name in it raises this from 0 to
  // 1, and from then on whatever is requested passes through, including the second attempt.
  let losses = 0;
  await page.route('**/dist/tembra/*.js', async route => {
    // The file is fetched first because its content, not its name, tells whether it is the
    // library.
    const response = await route.fetch();
    // Only the date library knows this language.
    if (losses || !(await response.text()).includes('es-pr')) return route.fulfill({ response });
    losses++;
    return route.abort();
  });
  await page.goto(`${system.url}/dev/elements/#zuv-date-picker`);
  await page.locator('#zuv-date-picker zuv-button').first().click();
  await page.locator('zuv-calendar-day').first().waitFor();
  // Without this check the test would also pass if no file had matched and nothing had been lost.
  expect(losses).toBe(1);
  // Handlers may still be waiting for a response when the page closes, and their errors should not
  // fail the test.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('a list of choices whose files were missing opens with a later tap', async () => {
  const page = await system.newPage({ viewport: { width: 390, height: 844 } });
  const markup = `
    <zuv-select aria-label="Month"><zuv-select-option label="March"></zuv-select-option></zuv-select>
    <zuv-select-custom aria-label="Team"><p>Sales</p></zuv-select-custom>
    <zuv-date-range-selector aria-label="Period"></zuv-date-range-selector>
    <zuv-button onclick="this.nextElementSibling.present(event)">More</zuv-button>
    <zuv-menu><zuv-menu-item>Edit</zuv-menu-item></zuv-menu>`;
  // The page builds its examples from this file, so the answer puts just these lists on it.
  await page.route('**/examples.json', route => route.fulfill({ json: [{ element: 'lists', markup }] }));
  await page.goto(`${system.url}/dev/elements/`);
  // Maps the name of each control to an entry that is visible once its list is open.
  const lists = { Month: 'March', Team: 'Sales', Period: 'Custom Date...', More: 'Edit' };
  const control = (name: string) => page.locator('#examples').getByRole('button', { name });
  await control('More').waitFor();
  // The files needed for the first display must be in before the blocking starts. Otherwise a late
  // one could be taken for the failure that a tap causes.
  await page.waitForLoadState('networkidle');

  const files = '**/*.entry.js*';
  await page.route(files, route => route.abort());
  for (const name of Object.keys(lists)) {
    // The wait is set up before the tap, since the request may fail before the click returns.
    const lost = page.waitForEvent('requestfailed');
    await control(name).click();
    await lost;
  }
  await page.unroute(files);
  for (const [name, entry] of Object.entries(lists)) {
    await control(name).click();
    // A trial click does everything but click: it makes sure that the entry is visible, at rest
    // and not covered, without choosing it.
    await page.getByText(entry, { exact: true }).last().click({ trial: true });
    await page.keyboard.press('Escape');
    // An overlay that is still closing would catch the tap on the next control.
    await page.locator('.zuv-overlay-presented').waitFor({ state: 'detached' });
  }
});
