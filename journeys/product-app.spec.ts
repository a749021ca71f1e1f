/*
 * Runs the built app in a browser to check how much it downloads, how it recovers from lost, slow
 * or outdated files, and how it moves between pages in a plain browser and inside the phone's
 * shell. Before each test a new context and page go into the shared `context` and `page`, and
 * tests that start signed in replace `page`. Size checks run through `loadOf`, which counts what
 * arrives during one action, and `expectWithin`, which fails with the heaviest sources. The
 * failure tests register a route before the step that causes the request, because a route only
 * catches requests made after it.
 */
import type { BrowserContext, Locator, Page, Request } from 'playwright-core';
import { AuthPath } from '@frame/contracts/auth-paths';
import type {} from '@shell/common/lumeno-common';
import { heaviestSources } from '../tools/heaviest-sources.mts';
import { settle } from './page-walk';
import { giveCredentials, modalOpened, modalsClosed, open, startSignIn, startSystem } from './system';

/**
 * The budgets below are compressed sizes, so the servers have to compress here too.
 */
const system = await startSystem({ compression: true });

const EMPLOYEE = system.user('employee');

/**
 * Maximum compressed size of the first screen in bytes. Fonts aren't included, because the text is readable without
 * them.
 */
const FIRST_SCREEN_BUDGET = 315_000;
/** Maximum compressed size that an area's first page may add. */
const AREA_BUDGET = 202_000;

let context: BrowserContext;
/**
 * `loseElements` and `loadUntil` read this variable when they are called, so a test that signs in
 * elsewhere must assign its page here first.
 */
let page: Page;

// Cookies, storage and routes belong to a context or page, so new ones keep one test's session and
// faults out of the next.
beforeEach(async () => {
  context = await system.newContext();
  page = await context.newPage();
});

/**
 * `scripts` grows when a response starts and `bytes` when it has finished. A file that is still
 * loading at the end is therefore listed, but its size is missing. The list takes the path of each
 * counted file, style sheets included.
 */
interface Load {
  bytes: number;
  scripts: string[];
}

/**
 * The app's files that the page loads, with an empty cache, until `whenLoaded` resolves. Sizes are compressed, and fonts
 * don't count.
 */
async function loadOf(page: Page, whenLoaded: () => Promise<unknown>): Promise<Load> {
  // The size of the servers' responses changes from day to day.
  const appFiles = new URL('.', system.appUrl).href;
  // The session belongs to this page and starts here, so nothing that was loaded earlier enters
  // the count.
  const network = await page.context().newCDPSession(page);
  await network.send('Network.enable');
  // Without this, files cached by an earlier view would add next to nothing. The home page,
  // measured after the sign-in, would look far too small.
  await network.send('Network.setCacheDisabled', { cacheDisabled: true });
  // `loadingFinished` reports a request's ID but neither its URL nor its type, so the IDs accepted
  // by the first listener are kept for the second.
  const counted = new Set<string>();
  const load: Load = { bytes: 0, scripts: [] };
  network.on('Network.responseReceived', ({ requestId, type, response }) => {
    if (type === 'Font' || !response.url.startsWith(appFiles)) return;
    counted.add(requestId);
    load.scripts.push(response.url.slice(appFiles.length));
  });
  network.on('Network.loadingFinished', ({ requestId, encodedDataLength }) => {
    if (counted.has(requestId)) load.bytes += encodedDataLength;
  });
  await whenLoaded();
  // After this no event can change the returned totals, and what the page loads later isn't
  // counted.
  await network.detach();
  return load;
}

/**
 * A load of exactly the budget passes: 202,000 of 202,000 is fine, one byte more fails. The
 * sources are only worked out for a failure, to show where to save.
 */
function expectWithin(budget: number, name: string, { bytes, scripts }: Load): void {
  if (bytes <= budget) return;
  const sources = heaviestSources('tovira', scripts);
  expect.fail(`${name} loads ${bytes} bytes, of ${budget}. Uncompressed, most come from\n${sources}`);
}

/** What the app loads until its first screen is complete. */
const loadUntil = (heading: Locator, open: () => Promise<unknown>) =>
  loadOf(page, async () => {
    await open();
    // Several headings may match, and waiting on a locator with more than one match would throw.
    await heading.first().waitFor();
    // The heading can appear while files are still on their way. Waiting until the network is
    // quiet makes them count as well.
    await page.waitForLoadState('networkidle');
  });

/**
 * The app loads the workforce bridge, the overlays' code and the pages behind the tiles after some seconds, a spinner
 * after half a second, and some of Ionic's code when the browser is idle. On a slow machine, they must not count as part
 * of a page.
 */
const dropLateStart = (page: Page) =>
  page.addInitScript(() => {
    // The native function is taken before it is replaced. Otherwise the replacement would call
    // itself.
    const repeat = window.setInterval.bind(window);
    Object.assign(window, {
      // An interval of 499 ms keeps its time, one of 500 ms or more is put off by 2 ** 30 ms,
      // about twelve days. The number stays below 2 ** 31, beyond which browsers run a timer at
      // once instead of late.
      setInterval: (run: () => void, after = 0) => repeat(run, after < 500 ? after : 2 ** 30),
      // Idle time depends on the machine. Running the callback right after the current task makes
      // its code part of the measured load on fast and slow machines alike.
      requestIdleCallback: (run: () => void) => setTimeout(run),
    });
  });

test('the first screen stays within its size budget, for new users and for signed-in ones', async () => {
  // An init script only affects documents opened after it, so this comes before the first `goto`.
  // It also applies to the reload further down.
  await dropLateStart(page);
  const signIn = await loadUntil(page.locator('ion-title:visible, h1:visible'), () => page.goto(system.appUrl));
  // Guards against a count that has missed the app: zero bytes would meet any budget.
  expect(signIn.bytes).toBeGreaterThan(100_000);
  expectWithin(FIRST_SCREEN_BUDGET, 'The sign-in', signIn);

  await startSignIn(page, EMPLOYEE);
  await giveCredentials(page, EMPLOYEE);
  const greeting = page.getByRole('heading', { name: /^Hello, / });
  // The sign-in has to be complete before the reload, or the load measured next could be that of
  // the sign-in page.
  await greeting.waitFor();
  // Measuring a reload leaves out everything that was loaded on the way through the sign-in.
  const home = await loadUntil(greeting, () => page.reload());
  expect(page.url()).toMatch(/#\/home$/);
  expect(home.bytes).toBeGreaterThan(100_000);
  expectWithin(FIRST_SCREEN_BUDGET, 'The home page', home);
});

/**
 * The areas' first pages, by a user who can open them. The time products share their pages, but each loads its own
 * code.
 */
const AREA_ENTRIES: Record<string, string[]> = {
  'zoe.marchetti': ['pay', 'inbox', 'person/myself', 'my-meetings', 'employee-timesheets', 'employee-schedule'],
  'jose.alvarez': ['team-timesheets', 'team-schedule', 'team-time-off'],
  'priya.raman': ['bss-hub'],
  'lukasz.wisniewski': ['time-off', 'employee-schedule'],
};

test.each(Object.entries(AREA_ENTRIES))(
  'the first pages of the areas keep to their budget, for %s',
  async (user, routes) => {
    const app = await system.signIn(user);
    await dropLateStart(app);
    // Holds the requests that have started but neither finished nor failed. Both endings must
    // remove them, or one aborted request would stay in the set for good. `settle` gets this same
    // set each time, so it sees later changes.
    const underWay = new Set<Request>();
    app.on('request', request => underWay.add(request));
    app.on('requestfinished', request => underWay.delete(request));
    app.on('requestfailed', request => underWay.delete(request));

    for (const route of routes) {
      // Leaving the app drops the code that the previous route has brought into memory, so each
      // route is measured from a newly started home page.
      await app.goto('about:blank');
      await app.goto(system.appUrl);
      await app.getByRole('heading', { name: /^Hello, / }).waitFor();
      // What the home page still loads has to be finished before the count starts, or it would be
      // charged to the area.
      await settle(app, underWay);
      const load = await loadOf(app, async () => {
        await open(app, route);
        // A quiet network could also mean that the route hasn't begun to load. The greeting's
        // disappearance shows that the home page has been left.
        await app.getByRole('heading', { name: /^Hello, / }).waitFor({ state: 'hidden' });
        // Bytes are added when a request finishes, so one that is still under way would make the
        // page look smaller than it is.
        expect(await settle(app, underWay)).toEqual([]);
      });
      // The second argument puts the route into the failure message, as one test goes through
      // several routes.
      expect(load.bytes, route).toBeGreaterThan(20_000);
      expectWithin(AREA_BUDGET, `The page "${route}"`, load);
    }
  },
);

test('without its configuration the app does not start, and reports the error once', async () => {
  const reports: string[] = [];
  await page.route('**/assets/config/app.config.json', route => route.fulfill({ status: 404 }));
  await page.route('**/bulk/', route => {
    reports.push(route.request().postData() ?? '');
    // The report is answered here and doesn't reach the server. Its body is kept for the checks
    // below.
    return route.fulfill({ status: 204 });
  });
  // Set up before the navigation, so that a report sent early isn't missed.
  const failed = page.waitForResponse('**/bulk/');
  await page.goto(system.appUrl);
  await failed;
  // A second report would come after the first. Counting right after the first response could
  // overlook it.
  await page.waitForLoadState('networkidle');
  const failures = reports.filter(report => report.includes('Bootstrap: failed to bootstrap App!'));
  expect(failures).toHaveLength(1);
  expect(JSON.parse(failures[0]!)).toMatchObject({ lvl: 'error', app: 'Tovira' });
  expect(await page.locator('pla-app-shell').count()).toBe(0);
});

test.each([
  { app: 'tovira', lost: /\/main-[^/]+\.js$/ },
  { app: 'tovira', lost: /\/app\.config\.json$/ },
  { app: 'tovira', lost: /\/chunk-[^/]+\.js$/ },
  { app: 'auth-flow', lost: /\/styles-[^/]+\.css$/ },
  { app: 'auth-flow', lost: /\/chunk-[^/]+\.js$/ },
])('if the network fails while $app is loading $lost, it starts when the network is back', async ({ app, lost }) => {
  // The route reads this flag at each request, so changing it brings the network back without
  // touching the route.
  let isDown = true;
  await page.route(lost, route => (isDown ? route.abort() : route.continue()));
  const failure = page.waitForEvent('requestfailed');
  // With `commit`, the call returns once the document's response has arrived. It doesn't wait for
  // a page load that the lost file may hold up.
  await page.goto(`${system.url}/${app}/index.html`, { waitUntil: 'commit' });
  // The network must come back only after a request has really failed. Otherwise the page could
  // start normally and the test would prove nothing.
  await failure;
  isDown = false;
  // The test never reloads the page, so the button can only appear if the page recovers by itself.
  await page.getByRole('button', { name: 'Continue' }).waitFor();
});

test('after an update on the server, a page whose files are gone opens in the new version of the app', async () => {
  page = await system.signIn('zoe.marchetti');
  // True until the browser navigates to the app's page again. Until then each chunk is answered
  // with 404, like files that an update has removed.
  let isOld = true;
  await page.route(/\/chunk-[^/]+\.js$/, route => (isOld ? route.fulfill({ status: 404 }) : route.continue()));
  await page.route(/\/tovira\/(index\.html)?$/, route => {
    // The app compares the names of its scripts. Only a reload gets the new ones.
    if (!route.request().isNavigationRequest()) return route.fulfill({ body: '<script src="main-newer.js"></script>' });
    isOld = false;
    return route.continue();
  });
  // No tile leads there, so it can't have been loaded in advance.
  await open(page, 'change-password');
  await page.getByRole('heading', { name: 'Change password' }).first().waitFor();
  // Shows that the page came from a reload and not from code that was already in memory.
  expect(isOld).toBe(false);
  // One step back must reach the home page, so the reload may not leave an additional entry in the
  // history.
  await page.goBack();
  await page.waitForURL(/#\/home$/);
  // Pending requests end when the page closes.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('after an update on the server, users read why a form’s calendar doesn’t open', async () => {
  page = await system.signIn('zoe.marchetti');
  await open(page, 'time-off');
  await page.getByText('Request time off').click();
  await modalOpened(page);
  await page.getByRole('switch').click();
  // The sign-in and the form need their own chunks, so the files disappear only when the form is
  // open. The calendar's code is then requested by the press on "Start date".
  await page.route(/\/chunk-[^/]+\.js$/, route => route.fulfill({ status: 404 }));
  await page.route(/\/tovira\/(index\.html)?$/, route =>
    route.fulfill({ body: '<script src="main-newer.js"></script>' }),
  );
  await page.getByRole('button', { name: 'Start date' }).click();
  await page.locator('ion-toast').getByText('The app has been updated.').waitFor();
});

test('a tap on a slow connection shows that the page is loading', async () => {
  page = await system.signIn('zoe.marchetti');
  // A promise runs its function at once, so `answer` is the resolver by the time the test calls
  // it. Until then, each chunk request waits in the route.
  let answer = () => {};
  const isAnswered = new Promise<void>(resolve => (answer = resolve));
  // Without its code, no spinner could be shown.
  await page.getByRole('button', { name: 'Menu' }).press('Shift');
  // Only what the next page needs should be held back, so earlier requests have to end before the
  // route is set.
  await page.waitForLoadState('networkidle');
  await page.route(/\/chunk-[^/]+\.js$/, async route => {
    await isAnswered;
    await route.continue();
  });
  await open(page, 'change-password');
  await page.locator('ion-loading').waitFor();
  answer();
  await page.getByRole('heading', { name: 'Change password' }).first().waitFor();
  // The spinner must also go away once the page is there, not just appear.
  await page.locator('ion-loading').waitFor({ state: 'detached' });
});

test('while the tokens are slow, the user sees that they are being signed in', async () => {
  let answer = () => {};
  const isAnswered = new Promise<void>(resolve => (answer = resolve));
  await page.route(`**${AuthPath.codeExchange}`, async route => {
    await isAnswered;
    await route.continue();
  });
  await page.goto(system.appUrl);
  await startSignIn(page, EMPLOYEE);
  await giveCredentials(page, EMPLOYEE);
  // Playwright regards an element with zero opacity as visible. The handle lets `checkVisibility`
  // look at the opacity in the page itself, so an indicator that is still transparent doesn't
  // count.
  const progress = await page.getByRole('status', { name: 'Signing in' }).elementHandle();
  await page.waitForFunction(element => element!.checkVisibility({ opacityProperty: true }), progress);
  answer();
  await page.waitForURL(/#\/home$/);
});

test('the first page’s title gets the focus, and the message about a lost connection has its icon', async () => {
  await page.goto(`${system.appUrl}#/support`);
  await page.locator('ion-title:focus', { hasText: 'Support' }).waitFor();

  // Whatever the message needs, its icon included, has to be loaded while there is still a
  // network.
  await page.waitForLoadState('networkidle');
  // Affects the pages of the shared context. This works because the test keeps the page from
  // `beforeEach`.
  await context.setOffline(true);
  await page.locator('pla-no-internet svg').waitFor();
});

async function signInOnPhone(role = 'administrator') {
  const frames = await system.signInOnPhone(role);
  // The shared `page` becomes the whole phone, with its keys and switches. The app itself is
  // reached through the returned frames.
  page = frames.phone;
  return frames;
}

/** Lets the first requests for each element's file fail, as many times as given here. Time passes faster meanwhile. */
const loseElements = (losses: Record<string, number>) =>
  page.route('**/*.js', async route => {
    // The real file is fetched first, because only its code tells which elements it contains. Its
    // name doesn't.
    const response = await route.fetch();
    const code = await response.text();
    // Looks for the element's name among the exports: `zuv-toolbar` becomes ` as zuv_toolbar`. The
    // word boundary rejects longer names such as `zuv_toolbar_item`, since an underscore counts as
    // part of the word.
    const isInside = (tag: string) => new RegExp(` as ${tag.replaceAll('-', '_')}\\b`).test(code);
    const lost = Object.keys(losses).find(tag => losses[tag]! > 0 && isInside(tag));
    if (!lost) return route.fulfill({ response });
    // With `'zuv-toolbar': 2`, the first two requests for its file are aborted and the third gets
    // the fetched response. A file that contains several of the elements counts against the first
    // one that has losses left.
    losses[lost]!--;
    await route.abort();
    // Moves the page's clock on, so that a delay before the next attempt doesn't cost real time.
    // The test must have installed the clock before.
    await page.clock.fastForward(5000);
  });

test('after the session has ended, the title of the sign-in page gets the focus', async () => {
  // This `page` is local and hides the shared one.
  const page = await system.signIn('employee');
  // Comes after the sign-in, which needs the gateway itself.
  await system.letHappen({ path: '/gateway/', status: 401 });
  await open(page, 'inbox');
  const confirm = page.getByRole('alertdialog', { name: 'You’ve been signed out' }).getByRole('button');
  await confirm.press('Enter');
  await confirm.waitFor({ state: 'detached' });
  // The focus may move after the dialog has gone, so the count is asked for repeatedly.
  await expect.poll(() => page.locator('h1:focus').count()).toBe(1);
});

test('if an element’s files fail to load, they are requested again', async () => {
  page = await system.signIn('zoe.marchetti');
  await page.clock.install();
  // The calendar's own file, and that of the row above the days, which contains its buttons.
  await loseElements({ 'zuv-date-picker': 8, 'zuv-toolbar': 2 });
  await open(page, 'time-off');
  await page.getByText('Request time off').click();
  await modalOpened(page);
  await page.getByRole('switch').click();
  await page.getByRole('button', { name: 'Start date' }).click();
  // The button belongs to the row above the days, so it only appears when both lost files have
  // arrived.
  await page.getByRole('button', { name: 'Next month' }).waitFor();
  // Pending requests end when the page closes.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('the browser’s Back closes overlays first, and only then leaves the page', async () => {
  page = await system.signIn('zoe.marchetti');
  await open(page, 'time-off');
  const openForm = async () => {
    await page.getByText('Request time off').click();
    await modalOpened(page);
  };
  await openForm();
  await page.getByRole('switch').click();
  await page.getByRole('button', { name: 'Start date' }).click();
  const calendar = page.getByRole('button', { name: 'Next month' });
  await calendar.waitFor();
  await page.goBack();
  await calendar.waitFor({ state: 'hidden' });
  // The first Back has closed the calendar alone. The one modal left is the form.
  expect(await page.locator('ion-modal').count()).toBe(1);
  await page.goBack();
  // The form's switch has been changed, so the second Back asks before it drops the input.
  await page.locator('ion-alert').getByRole('button', { name: 'Discard' }).click();
  await modalsClosed(page);
  expect(page.url()).toMatch(/#\/time-off$/);
  await page.goBack();
  await page.waitForURL(/#\/home$/);
  // The address can change before the old page has left the document, so its removal is awaited
  // separately.
  await page.getByText('Request time off').waitFor({ state: 'detached' });

  await page.goForward();
  await openForm();
  // Opens another page over a form that nobody has changed. It closes without the question that
  // the changed form has asked above.
  await open(page, 'settings');
  await page.locator('ion-modal.tmb-form').waitFor({ state: 'detached' });
  await page.getByRole('button', { name: /^Language/ }).waitFor();
  // A single step must lead back to the schedule page, so the closed form may not keep an entry in
  // the history.
  await page.goBack();
  await page.waitForURL(/#\/time-off$/);
});

test('in a plain browser, the menu opens pages without a tab, and stays open if there is enough space', async () => {
  page = await system.signIn('zoe.marchetti');
  await page.getByRole('button', { name: 'Menu' }).click();
  const menu = page.locator('ion-modal pla-side-menu-panel');
  await menu.getByText('Benefits').click();
  await page.waitForURL(/#\/benefits$/);
  await menu.waitFor({ state: 'detached' });
  await page.setViewportSize({ width: 1700, height: 900 });
  // At this width the menu is part of the shell instead of a modal, hence the different locator.
  await page.locator('pla-app-shell pla-side-menu-panel').getByText('Home').click();
  await page.waitForURL(/#\/home$/);
  await page.getByRole('button', { name: 'Menu' }).waitFor({ state: 'detached' });
});

test('the shell opens the app’s pages and goes back through them, and nothing typed is lost without a network', async () => {
  const { navbar, content } = await signInOnPhone();
  // Hides the imported `open`: here the navigation goes through the shell's own function, in the
  // drawer's frame. Properties of `item` come last and can replace the defaults.
  const open = (item: object) =>
    navbar.evaluate(menuItem => window.LumenoCommon.NAV.forward(window, 'journey', menuItem), {
      type: 'WEB_CORDOVA',
      showToolbar: false,
      ...item,
    });

  await open({ id: 'tov.support', label: 'Support', url: '/tovira/index.html?menuItemRedirect=support' });
  await content.waitForURL(/#\/support$/);
  await content.getByText('please have this code ready').waitFor();

  // Unlike the item before, this one has a complete address and another parameter,
  // `inPageRedirect`. Both forms have to lead to the right page.
  const url = 'https://localhost/tovira/index.html?inPageRedirect=change-password';
  await open({ id: 'tov.ChangePasswordPage', label: 'Change password', spa: 'tov', url });
  const field = content.locator('zuv-input input').first();
  await field.fill('half a passw');

  await page.getByLabel('Online').uncheck();
  await content.getByText('communication hiccup').waitFor();
  await page.getByLabel('Online').check();
  await content.getByText('communication hiccup').waitFor({ state: 'detached' });
  // The message has come and gone. An equal value shows that the form wasn't rebuilt in between.
  expect(await field.inputValue()).toBe('half a passw');

  await page.getByRole('button', { name: 'Back key' }).click();
  await content.getByRole('button', { name: 'Discard' }).click();
  await content.waitForURL(/#\/support$/);
});

test('a user finds the settings by search and in the drawer, and reads in the chosen language from then on', async () => {
  const { content } = await signInOnPhone('manager');
  // Frame locators look up the iframe at each use, so they still work after `page.reload()`.
  // `content` is a fixed frame and serves only before it.
  const drawer = page.frameLocator('iframe[name=navbar]');
  const app = page.frameLocator('iframe[name=content]');
  await content.waitForURL(/#\/home$/);
  await app.getByRole('heading', { name: /^Hello, / }).waitFor();

  await app.getByText('Search for people, pages and articles').click();
  await app.getByRole('searchbox').pressSequentially('preferences');
  await app.getByRole('button', { name: /^Settings/ }).click();
  await content.waitForURL(/#\/settings$/);

  const language = app
    .getByRole('list')
    .getByRole('listitem')
    .getByRole('button', { name: /^Language/ });
  const german = app.getByRole('button', { name: 'Deutsch (Deutschland)' });
  await language.click();
  await german.waitFor();
  await page.getByRole('button', { name: 'Back key' }).click();
  await german.waitFor({ state: 'detached' });
  // The key has only closed the list.
  await language.click();
  await german.click();
  await app.getByRole('button', { name: /^Sprache/ }).waitFor();
  // The drawer may be closed, so its entry only has to be in the document, not visible. Its text
  // shows that the new language has reached the second frame.
  await drawer.getByText('Gehalt').waitFor({ state: 'attached' });

  // A new start shows that the choice was stored and not just applied to the running pages.
  await page.reload();
  await app.getByRole('heading', { name: /^Hallo, / }).waitFor();
  await drawer.getByText('Gehalt').waitFor({ state: 'attached' });
  await app.getByRole('button', { name: 'Menü' }).click();
  await drawer.getByText('Einstellungen').click();
  await app.getByRole('button', { name: /^Sprache/ }).waitFor();
});
