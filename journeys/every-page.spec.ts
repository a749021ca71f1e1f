import { join } from 'node:path';
import axe from 'axe-core';
import type { Page, Request } from 'playwright-core';
import type { PageRegistryEntry } from '@frame/contracts/page-registry-entry';
import { pageRegistry } from '@frame/navigation/page-registry';
import { open, startSystem, type DemoUser } from './system';

/**
 * Every page that needs no parameter is opened by the first demo user whose flags offer it; with EVERY_USER set, by
 * each of them, which takes many minutes. A new page or user joins by itself. With SCREENSHOTS set to a folder, it
 * keeps a picture of each page; WIDTH changes the window.
 */
const system = await startSystem();
const { EVERY_USER, SCREENSHOTS, WIDTH = '390' } = process.env;

/** One after the other, the same user opens the same page in every run. */
const SIDE_BY_SIDE = EVERY_USER ? 3 : 1;
// The org chart keeps hidden rows with spinners ready beyond the screen's edge.
const SPINNERS =
  'zuv-progress-circular[indeterminate]:not([aria-hidden=true] > *), pla-list-spinner, pla-skeleton-line, ion-spinner, ion-loading';
const RAW_TEXT =
  /\b(mobile|pellora|vaq|pta|ptm|vlq|cxhr|lumeno)\.[A-Za-z]\w*(\.\w+)*(?![\w.]*@)|\bundefined\b|\bNaN\b|Invalid date|\[object |\{\{\w+}}/;
const SIGN_IN_ROUTES = ['login', 'oauth-callback'];
/** It opens another window, behind which the browser hardly draws this one any more. */
const LEAVES_THE_APP = 'launch-learning';

/** Accessibility is checked where a page first shows, as that is the slow part. */
const seenRoutes = new Set<string>();

function offeredRoutes(flags: Set<string>): string[] {
  const routes = (pageRegistry as readonly PageRegistryEntry[])
    .filter(({ featureFlags }) => featureFlags?.required?.every(flag => flags.has(flag)) ?? true)
    .filter(({ featureFlags }) => featureFlags?.hasAny?.some(flag => flags.has(flag)) ?? true)
    .map(({ route, defaultParams }) => route.replace(/:(\w+)/g, (all, name) => String(defaultParams?.[name] ?? all)))
    .filter(route => route && !route.includes(':') && !SIGN_IN_ROUTES.includes(route) && route !== LEAVES_THE_APP);
  return [...new Set(routes)];
}

/** Collects the user's flags, the requests under way, and what goes wrong unseen. */
function watch(page: Page) {
  const flags = new Set<string>();
  const underWay = new Set<Request>();
  const faults: string[] = [];
  page.on('pageerror', error => faults.push(`uncaught: ${error.message}`));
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

/** False when a spinner or a request stays. */
async function settle(page: Page, underWay: Set<Request>): Promise<boolean> {
  const isStill = async () => {
    await page.evaluate(() => new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done))));
    const isComing = (await page.locator('.ion-page-invisible').count()) > 0;
    return !isComing && !underWay.size && (await page.locator(SPINNERS).filter({ visible: true }).count()) === 0;
  };
  // Twice: an answer often leads to the next request.
  const isSettled = async () => (await isStill()) && (await isStill());
  return vi.waitUntil(isSettled, { timeout: 45_000, interval: 50 }).catch(() => false);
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
  // What is still fading in has too little contrast.
  let inaccessible: string[] = [];
  await vi
    .waitUntil(async () => !(inaccessible = await accessibilityFaults(page)).length, { timeout: 15_000, interval: 250 })
    .catch(() => undefined);
  return [...faults, ...inaccessible];
}

async function accessibilityFaults(page: Page): Promise<string[]> {
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: typeof axe }).axe.run({
      iframes: false,
      resultTypes: ['violations'],
      rules: {
        // It takes an avatar's initials and a badge's number for words of the label.
        'label-content-name-mismatch': { enabled: false },
        // It does not find the text inside a `zuv-label`.
        'label-title-only': { enabled: false },
      },
    }),
  );
  const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical');
  return serious.map(({ id, nodes }) => `${id}: ${nodes[0]!.html.slice(0, 160)}`);
}

async function walk({ name }: DemoUser): Promise<string[]> {
  const page = await system.signIn(name, { width: Number(WIDTH), height: 844 });
  const { flags, underWay, faults } = watch(page);
  // Under the pointer a button has other colours.
  await page.mouse.move(0, 0);
  await page.reload();
  await vi.waitUntil(() => flags.size);
  await settle(page, underWay);
  await page.evaluate(axe.source);

  const found: string[] = [];
  for (const route of offeredRoutes(flags)) {
    const isFirstVisit = !seenRoutes.has(route);
    if (!isFirstVisit && !EVERY_USER) continue;
    seenRoutes.add(route);
    await open(page, route);
    if (!(await settle(page, underWay))) faults.push('stays loading');
    faults.push(...(await faultsOnScreen(page, isFirstVisit)));
    if (SCREENSHOTS) await page.screenshot({ path: join(SCREENSHOTS, `${route.replaceAll('/', '_')} ${name}.png`) });
    found.push(...faults.splice(0).map(fault => `${route}, ${name}: ${fault}`));
  }
  await page.context().close();
  return found;
}

test('every page that is offered to a demo user shows', { timeout: 25 * 60_000 }, async () => {
  // A second try must open the pages again.
  seenRoutes.clear();
  const waiting = [...system.users];
  const found: string[] = [];
  const walkNext = async () => {
    for (let user = waiting.shift(); user; user = waiting.shift()) found.push(...(await walk(user)));
  };
  await Promise.all(Array.from({ length: SIDE_BY_SIDE }, walkNext));
  expect(found.sort()).toEqual([]);
  expect(seenRoutes).toContain('settings');
});
