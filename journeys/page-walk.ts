import { join } from 'node:path';
import Axe from 'axe-core';
import type { Page, Request } from 'playwright-core';
import type { PageRegistryEntry } from '@frame/contracts/page-registry-entry';
import { pageMenu } from '@tovira/core/menu/page-menu';
import { pages } from '@tovira/pages';
import { open, startSystem } from './system';

const { EVERY_USER, SCREENSHOTS, WIDTH = '390' } = process.env;

// The org chart has hidden rows with spinners outside the visible area.
const SPINNERS =
  'zuv-progress-circular[indeterminate]:not([aria-hidden=true] > *), pla-list-spinner, pla-skeleton-line, pla-loading-page, ion-spinner, ion-loading';
const RAW_TEXT =
  /\b(mobile|pellora|vaq|pta|ptm|vlq|cxhr|lumeno)\.[A-Za-z]\w*(\.\w+)*(?![\w.]*@)|\bundefined\b|\bNaN\b|Invalid date|\[object |\{\{\w+}}/;
const SIGN_IN_ROUTES = ['login', 'oauth-callback', 'authn-callback'];
/** This page opens another window, and the browser hardly renders the page behind it. */
const LEAVES_THE_APP = 'launch-learning';

/**
 * For elements without a shadow root, the page's `children` are only the slotted ones. Axe must check the elements' own
 * parts, too.
 */
const WHOLE_AXE = Axe.source.replace('node.childNodes)', 'node.__childNodes ?? node.childNodes)');
if (WHOLE_AXE === Axe.source) throw new Error('Axe reads the children of elements in another way than before.');

const registry = pages as readonly PageRegistryEntry[];
const inMenus = new Set([
  ...pageMenu.main,
  ...pageMenu.system,
  ...registry.flatMap(({ id, isTab }) => (isTab ? id : [])),
]);

const routeOf = ({ route, defaultParams }: PageRegistryEntry) =>
  route.replace(/:(\w+)/g, (all, name) => String(defaultParams?.[name] ?? all));
const menuRoutes = new Set(registry.filter(({ id }) => inMenus.has(id)).map(routeOf));

function offeredRoutes(flags: Set<string>): string[] {
  const routes = registry
    .filter(({ featureFlags }) => featureFlags?.required?.every(flag => flags.has(flag)) ?? true)
    .filter(({ featureFlags }) => featureFlags?.hasAny?.some(flag => flags.has(flag)) ?? true)
    .map(routeOf)
    .filter(route => route && !route.includes(':') && !SIGN_IN_ROUTES.includes(route) && route !== LEAVES_THE_APP);
  return [...new Set(routes)];
}

/** Records the user's flags, pending requests, and errors that aren't visible on the page. */
function watch(page: Page) {
  const flags = new Set<string>();
  const underWay = new Set<Request>();
  const faults: string[] = [];
  page.on('pageerror', error => faults.push(`uncaught: ${error.message}`));
  // Angular catches these errors and only logs them.
  page.on('console', message => {
    if (message.type() === 'error' && message.text().startsWith('ERROR')) faults.push(message.text().slice(0, 300));
  });
  page.on('request', request => underWay.add(request));
  page.on('requestfailed', request => underWay.delete(request));
  page.on('requestfinished', request => void read(request).finally(() => underWay.delete(request)));

  async function read(request: Request): Promise<void> {
    const response = await request.response().catch(() => null);
    const body = async () => (await response?.text().catch(() => '')) ?? '';
    const { pathname, search } = new URL(request.url());
    if (!response) return;
    if (
      response.status() >= 500 ||
      (response.status() === 404 && /Nothing answers|There is no \//.test(await body()))
    ) {
      faults.push(`${response.status()} for ${request.method()} ${pathname}`);
    } else if (response.ok() && /\/api\/v1\/featureflags$/.test(pathname) && !search.includes('qualifiedFor')) {
      const answer = JSON.parse((await body()) || '[]') as { key: string; active: boolean }[];
      for (const { key, active } of answer) if (active) flags.add(key);
    } else if (pathname.endsWith('/authz/permissions') && (await body()).includes('"read":true')) {
      flags.add('CORE_NEWS_INFORMATION_VIEW');
    }
  }
  return { flags, underWay, faults };
}

/** Waits until the page has opened and all its requests have finished; otherwise reports what is still pending. */
export async function settle(page: Page, underWay: Set<Request>): Promise<string[]> {
  // Users who work for two companies have to choose one before the page loads.
  const chooseCompany = page.locator('ion-action-sheet', { hasText: 'Select Company' }).getByRole('radio').first();
  let reasons: string[] = [];
  const isStill = async () => {
    if (await chooseCompany.isVisible()) {
      await chooseCompany.click();
      await chooseCompany.waitFor({ state: 'detached' });
    }
    await page.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))));
    const isComing = (await page.locator('.ion-page-invisible').count()) > 0;
    // Long lists load the details of a row when it comes into view.
    const isSpinning = await page
      .locator(SPINNERS)
      .filter({ visible: true })
      .evaluateAll(spinners => spinners.some(spinner => spinner.getBoundingClientRect().top < innerHeight));
    reasons = Array.from(underWay, request => `waits for ${request.method()} ${new URL(request.url()).pathname}`);
    if (isComing) reasons.push('stays invisible');
    if (isSpinning) reasons.push('stays loading');
    return !reasons.length;
  };
  // Twice, because a response often triggers the next request.
  const isSettled = async () => (await isStill()) && (await isStill());
  await vi.waitUntil(isSettled, { timeout: 45_000, interval: 50 }).catch(() => undefined);
  return reasons;
}

async function faultsOnScreen(page: Page, isFirstVisit: boolean): Promise<string[]> {
  const faults: string[] = [];
  const rawText = RAW_TEXT.exec(await page.locator('body').innerText());
  if (rawText) faults.push(`shows "${rawText[0]}"`);
  if (await page.locator('pla-page-not-found:visible').count()) faults.push('is not found');
  if (!(await page.locator(':is(h1, ion-title, zuv-nav-header):visible').count())) faults.push('has no title');
  const overflows = await page.evaluate(() => {
    const contents = [...document.querySelectorAll('ion-content')].filter(content => content.checkVisibility());
    const scrollers = contents.flatMap(content => content.shadowRoot?.querySelector('.inner-scroll') ?? []);
    return [document.documentElement, ...scrollers].some(
      ({ scrollWidth, clientWidth }) => scrollWidth > clientWidth + 1,
    );
  });
  if (overflows) faults.push('overflows sideways');
  if (!isFirstVisit) return faults;
  // Elements that are still fading in have too little contrast.
  let inaccessible: string[] = [];
  await vi
    .waitUntil(async () => !(inaccessible = await accessibilityFaults(page)).length, { interval: 250 })
    .catch(() => undefined);
  return [...faults, ...inaccessible];
}

async function accessibilityFaults(page: Page): Promise<string[]> {
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: typeof Axe }).axe.run({
      iframes: false,
      resultTypes: ['violations'],
      rules: {
        // Axe ignores labels that aren't scrolled into view.
        'label-title-only': { enabled: false },
      },
    }),
  );
  const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
  return serious.map(({ id, nodes }) => `${id}: ${nodes[0]!.html.slice(0, 160)}`);
}

/**
 * The company's demo users open all pages in their menus and tabs. Each further page without parameters is opened by
 * the first user whose flags allow it, or with EVERY_USER set, by each of them. New pages and users are included
 * automatically. With SCREENSHOTS set to a folder, saves a picture of each page; WIDTH changes the window's width.
 */
export async function testPagesOf(accessCode: string): Promise<void> {
  const system = await startSystem();
  /** The user who opened each page first. Accessibility is checked only for that user, because it is slow. */
  const openedBy = new Map<string, string>();

  const users = system.users.filter(user => user.accessCode === accessCode);
  test.each(users)('the pages that are offered to $name show', { timeout: 15 * 60_000 }, async ({ name }) => {
    const page = await system.signIn(name, { width: Number(WIDTH), height: 844 });
    const { flags, underWay, faults } = watch(page);
    // Buttons have different colours while the pointer is over them.
    await page.mouse.move(0, 0);
    await page.reload();
    await vi.waitUntil(() => flags.size);
    await settle(page, underWay);
    await page.evaluate(WHOLE_AXE);

    const found: string[] = [];
    for (const route of offeredRoutes(flags)) {
      if (!openedBy.has(route)) openedBy.set(route, name);
      const isFirstVisit = openedBy.get(route) === name;
      if (!isFirstVisit && !menuRoutes.has(route) && !EVERY_USER) continue;
      await open(page, route);
      faults.push(...(await settle(page, underWay)));
      faults.push(...(await faultsOnScreen(page, isFirstVisit)));
      if (SCREENSHOTS) {
        const path = join(SCREENSHOTS, `${route.replaceAll('/', '_')} ${name}.png`);
        // Without this, the previous page would still be visible during the transition.
        await page.screenshot({ path, animations: 'disabled' });
      }
      found.push(...faults.splice(0).map(fault => `${route}: ${fault}`));
    }
    expect(found.join('\n')).toBe('');
    expect([...openedBy.keys()]).toContain('settings');
  });
}
