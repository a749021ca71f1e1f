import { fork } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Browser, BrowserContext, BrowserContextOptions, Frame, FrameLocator, Page } from 'playwright-core';
import { launchBrowser } from './browser';

export interface DemoUser {
  name: string;
  password: string;
  role: string;
  fullName: string;
  accessCode: string;
}

/** The servers and the browser for one journey file. */
export class System {
  constructor(
    /** URL of the phone. */
    public url: string,
    readonly browser: Browser,
    readonly users: DemoUser[],
  ) {}

  get appUrl(): string {
    return `${this.url}/tovira/index.html`;
  }

  /** A demo user of the main product by user name, or the first with a role. */
  user(nameOrRole: string): DemoUser {
    const user =
      this.users.find(({ name }) => name === nameOrRole) ?? this.users.find(({ role }) => role === nameOrRole);
    if (!user) throw new Error(`There is no demo user "${nameOrRole}".`);
    return user;
  }

  /** A new browser context without any stored data. */
  newContext(options: BrowserContextOptions = {}): Promise<BrowserContext> {
    return this.browser.newContext({
      // For pages whose responses come from the test: they have no real origin, but send requests to servers on this
      // machine.
      permissions: ['local-network-access'],
      // With animations, a tap could miss an element that is still moving.
      reducedMotion: 'reduce',
      ...options,
    });
  }

  /** The first page in a new browser context. */
  async newPage(options?: BrowserContextOptions): Promise<Page> {
    return (await this.newContext(options)).newPage();
  }

  /**
   * Opens the product app's home page in a new browser context. Signing in takes seconds, so sign in once and do as
   * much as possible.
   */
  async signIn(nameOrRole: string, viewport = { width: 390, height: 844 }): Promise<Page> {
    const user = this.user(nameOrRole);
    const page = await this.newPage({ viewport });
    await page.goto(this.appUrl);
    await startSignIn(page, user);
    await giveCredentials(page, user);
    await page.waitForURL(/#\/home$/);
    await page.getByRole('heading', { level: 1 }).first().waitFor();
    return page;
  }

  /** Goes from the first start of the phone's app to the product app, as users do. */
  async signInOnPhone(nameOrRole: string): Promise<{ phone: Page; navbar: Frame; content: Frame }> {
    const user = this.user(nameOrRole);
    const phone = await this.newPage();
    await phone.goto(this.url);
    const signIn = phone.frameLocator('iframe[name=authflow]');
    await signIn.getByRole('button', { name: 'Skip' }).first().click();
    await startSignIn(signIn, user);
    await giveCredentials(phone.frameLocator('iframe[name=browser]'), user);
    await phone.locator('#sign-in.is-away').waitFor({ state: 'attached' });
    const [navbar, content] = [await webView(phone, 'navbar'), await webView(phone, 'content')];
    await navbar.waitForFunction(() => 'LumenoCommon' in window, null, { polling: 50 });
    await content.locator('pla-app-shell').waitFor({ state: 'attached' });
    return { phone, navbar, content };
  }

  /** Makes the servers fail until the test ends; see "stand-ins/servers/faults.ts". */
  readonly letHappen = (fault: object) =>
    fetch(`${this.url}/stand-ins/faults`, {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify(fault),
    });

  readonly endFaults = () => fetch(`${this.url}/stand-ins/faults`, { method: 'DELETE' });
}

/** One of the phone's web views. The phone adds each when it is first needed. */
export async function webView(phone: Page, name: string): Promise<Frame> {
  const frame = await phone.waitForSelector(`iframe[name=${name}]`, { state: 'attached' });
  return (await frame.contentFrame())!;
}

/** Navigates to a route of the product app without reloading it. */
export async function open(app: Page | Frame, route: string): Promise<void> {
  await app.evaluate(hash => void (location.hash = hash), `/${route}`);
}

/** The server processes the page's next write to this URL, but the connection breaks before the response. */
export async function loseAnswer(page: Page, address: RegExp): Promise<void> {
  let isLost = false;
  await page.route(address, async route => {
    if (isLost || route.request().method() === 'GET') return route.fallback();
    isLost = true;
    await route.fetch();
    await route.abort();
  });
}

/**
 * A modal's fields exist before its animation ends, and the end of the animation takes the focus from them, so wait
 * before typing.
 */
export async function modalOpened(app: Page | Frame | FrameLocator): Promise<void> {
  await app.locator('ion-modal.show-modal:focus-within').waitFor();
}

/** While a modal is closing, its fields and texts are still found. */
export async function modalsClosed(app: Page | Frame | FrameLocator): Promise<void> {
  await app.locator('ion-modal').first().waitFor({ state: 'detached' });
}

/** From the access code to the identity server's form. */
export async function startSignIn(
  view: Page | FrameLocator,
  { accessCode }: Pick<DemoUser, 'accessCode'>,
): Promise<void> {
  await view.getByRole('textbox').fill(accessCode);
  await view.getByRole('button', { name: 'Continue' }).click();
  await view.getByRole('button', { name: 'Sign in', exact: true }).click();
}

export async function giveCredentials(
  view: Page | FrameLocator,
  user: Pick<DemoUser, 'name' | 'password'>,
): Promise<void> {
  await view.locator('[name=userName]').fill(user.name);
  await view.locator('[name=password]').fill(user.password);
  await view.locator('[name=password]').press('Enter');
}

/**
 * Call this once, at the top of a journey file: the file gets its own servers, and isn't affected by other files. After
 * each test, its pages are closed and faults are reset, but changes to the servers' data remain. Only after a failed
 * test are the servers restarted, so that the retry doesn't start with half-changed data.
 */
export async function startSystem(options: ServerOptions = {}): Promise<System> {
  const [first, browser] = await Promise.all([startServers(options), launchBrowser()]);
  let servers = first;
  const system = new System(servers.url, browser, await readUsers(servers.url));
  afterEach(async ({ task }) => {
    const hasFailed = task.result?.state === 'fail';
    if (hasFailed) await keepPages(browser, task.name);
    await Promise.all(browser.contexts().map(context => context.close()));
    if (!hasFailed) return void (await system.endFaults());
    servers.stop();
    servers = await startServers(options);
    system.url = servers.url;
  });
  afterAll(() => browser.close());
  return system;
}

/** The demo users of the main product. */
export async function readUsers(url: string): Promise<DemoUser[]> {
  const { companies } = (await (await fetch(`${url}/stand-ins/demo.json`)).json()) as {
    companies: { accessCode: string; products: string[]; users: DemoUser[] }[];
  };
  return companies
    .filter(({ products }) => products.includes('tov'))
    .flatMap(({ accessCode, users }) => users.map(user => ({ ...user, accessCode })));
}

/** Path for a screenshot of a failed test, without the extension. */
export function failedFile(test: string): string {
  const folder = join(import.meta.dirname, '../.cache/test/failed');
  mkdirSync(folder, { recursive: true });
  return join(folder, test.replace(/\W+/g, '-').slice(0, 60));
}

/** The content of the open pages when a test failed, for debugging. */
async function keepPages(browser: Browser, test: string): Promise<void> {
  const pages = browser.contexts().flatMap(context => context.pages());
  await Promise.allSettled(
    pages.map(async (page, index) => {
      const file = `${failedFile(test)}-${index}`;
      await page.screenshot({ path: `${file}.png`, timeout: 10_000 });
      writeFileSync(`${file}.html`, await page.content());
    }),
  );
}

interface ServerOptions {
  /** For journeys that measure sizes; it costs each server some seconds. */
  compression?: boolean;
  /** The users read their own languages. Otherwise, all read English. */
  inTheirLanguages?: boolean;
}

/** Starts the servers on a free port. They stop when the test process ends, for whatever reason. */
export function startServers({ compression, inTheirLanguages }: ServerOptions = {}): Promise<{
  url: string;
  stop: () => void;
}> {
  const server = fork(join(import.meta.dirname, '../dist/stand-ins/server.mjs'), {
    execArgv: ['--enable-source-maps', '--import=data:text/javascript,process.on("disconnect",()=>process.exit())'],
    env: {
      ...process.env,
      PORT: '0',
      ALL_READ_ENGLISH: inTheirLanguages ? '' : 'yes',
      COMPRESSION: compression ? 'on' : 'off',
    },
    stdio: ['ignore', 'pipe', 'inherit', 'ipc'],
  });
  return new Promise((resolve, reject) => {
    let printed = '';
    server.stdout!.on('data', (data: Buffer) => {
      printed += data.toString();
      const address = /ready (http\S+)/.exec(printed)?.[1];
      if (address) resolve({ url: address, stop: () => server.kill() });
    });
    server.on('exit', code => reject(new Error(`The servers ended with ${code} before they were ready.`)));
  });
}
