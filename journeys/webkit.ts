import { spawn, type ChildProcess } from 'node:child_process';
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer, type AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Builder, Key, type WebDriver, type WebElement } from 'selenium-webdriver';
import { findWebKit } from '../tools/webkit.mjs';

const STEP_TIMEOUT = Number(process.env['STEP_TIMEOUT'] ?? 120_000);
/** The window can't be narrower. */
const WINDOW = { x: 0, y: 0, width: 448, height: 900 };

/** With this user agent, Ionic uses the look and the gestures of iOS. */
const IPHONE =
  'Mozilla/5.0 (iPhone; CPU iPhone OS 17_0 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Version/17.0 Mobile/15E148 Safari/604.1';

interface Spot {
  x: number;
  y: number;
}

interface WatchedWindow extends Window {
  faults?: string[];
  /** Whether something else received the last tap. */
  hasMissed?: boolean;
  lastTap?: AbortController;
}

/**
 * A browser with the iPhone's engine, on its own virtual display. Elements are tapped by their name or text, as users
 * see them. If a page needs the position, the test must replace `navigator.geolocation`, because the browser's
 * permission prompt would cover a part of the window.
 */
export class WebKitBrowser {
  /** The frame in which the steps run. */
  private frame?: WebElement;

  private constructor(
    private readonly driver: WebDriver,
    private readonly end: () => void,
  ) {}

  static async launch(): Promise<WebKitBrowser> {
    const programs = findWebKit()!;
    const processes: ChildProcess[] = [];
    const settings = mkdtempSync(join(tmpdir(), 'webkit-'));
    const end = () => {
      for (const { pid } of processes.reverse()) {
        try {
          // Kills the driver's process group, so that its browser ends, too.
          if (pid) process.kill(-pid);
        } catch {
          // It has already ended. The error that made it end matters, not this one.
        }
      }
      rmSync(settings, { recursive: true, force: true });
    };
    try {
      // The window is under the pointer, in the middle of the display: without a window manager, this gives it the
      // focus.
      const screen = `${WINDOW.width}x${WINDOW.height}x24`;
      const display = spawn(programs.display, ['-displayfd', '3', '-screen', '0', screen, '-nolisten', 'tcp'], {
        detached: true,
        stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
      });
      processes.push(display);
      const number = await new Promise<string>((resolve, reject) => {
        display.stdio[3]!.once('data', data => resolve(String(data).trim()));
        display.once('exit', code => reject(new Error(`The display ended with ${code}.`)));
      });
      // With animations, a tap could miss an element that is still moving.
      mkdirSync(join(settings, 'gtk-3.0'));
      writeFileSync(join(settings, 'gtk-3.0/settings.ini'), '[Settings]\ngtk-enable-animations=0\n');
      const port = await findPort();
      const env = { ...process.env, DISPLAY: `:${number}`, GDK_BACKEND: 'x11', XDG_CONFIG_HOME: settings };
      processes.push(spawn(programs.driver, [`--port=${port}`], { detached: true, stdio: 'ignore', env }));
      const address = `http://127.0.0.1:${port}`;
      await vi.waitFor(() => fetch(`${address}/status`));
      const driver = await new Builder()
        .usingServer(address)
        .withCapabilities({
          browserName: 'MiniBrowser',
          // The shell must allow this, too: see "shell/README.md".
          'webkitgtk:browserOptions': {
            args: ['--automation', '--cookies-policy=always', `--user-agent=${IPHONE}`],
          },
        })
        .build();
      await driver.manage().window().setRect(WINDOW);
      return new WebKitBrowser(driver, end);
    } catch (error) {
      end();
      throw error;
    }
  }

  async close(): Promise<void> {
    await this.driver.quit().finally(this.end);
  }

  async open(address: string): Promise<void> {
    await this.driver.get(address);
  }

  /** The browser's own Back button. */
  async goBack(): Promise<void> {
    await this.driver.navigate().back();
  }

  /** Taps the element with this name or text, as soon as it can be tapped. */
  async tap(name: string | RegExp): Promise<void> {
    const pattern = typeof name === 'string' ? `^${name.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')}$` : name.source;
    await this.until(`"${name}" can be tapped`, async () => {
      const target = await this.driver.executeScript<Spot | null>(aimAt, pattern);
      const spot = target && (await this.inWindow(target));
      if (!spot) return false;
      await this.driver
        .actions()
        .move({ ...spot, duration: 0 })
        .click()
        .perform();
      return !(await this.driver.executeScript(() => (window as WatchedWindow).hasMissed));
    });
  }

  /** Swipes from the left edge of the screen, by which users of iPhones go back. */
  async swipeBack(): Promise<void> {
    const drag = this.driver.actions();
    const y = WINDOW.height / 2;
    await drag.move({ x: 10, y, duration: 0 }).press().move({ x: 60, y }).move({ x: 430, y }).release().perform();
  }

  /** Types into the field that has the focus. */
  async type(text: string): Promise<void> {
    await this.driver.actions().sendKeys(text).perform();
  }

  async pressEnter(): Promise<void> {
    await this.type(Key.ENTER);
  }

  run<Value>(inPage: () => Value): Promise<Value> {
    return this.driver.executeScript<Value>(inPage);
  }

  /** Waits until a function that runs in the page returns a truthy value. */
  async waitFor<Value>(what: string, inPage: (...args: string[]) => Value, ...args: string[]): Promise<Value> {
    return this.until(what, () => this.driver.executeScript<Value>(inPage, ...args));
  }

  async waitForText(text: string): Promise<void> {
    await this.waitFor(`"${text}" is shown`, text => document.body.innerText.includes(text), text);
  }

  async waitForAddress(end: string): Promise<void> {
    await this.until(`the address ends with ${end}`, async () => (await this.driver.getCurrentUrl()).endsWith(end));
  }

  /** Runs steps in a window that the page opens, and returns when it has closed. */
  async inNewWindow(pass: () => Promise<void>): Promise<void> {
    const page = await this.driver.getWindowHandle();
    const others = async () => (await this.driver.getAllWindowHandles()).filter(handle => handle !== page);
    await this.driver.switchTo().window(await this.until('a window opens', async () => (await others())[0]));
    await pass();
    await this.until('the window closes', async () => !(await others()).length);
    await this.driver.switchTo().window(page);
  }

  /** Runs steps in a frame of the page. */
  async inFrame(name: string, pass: () => Promise<void>): Promise<void> {
    const frame = { css: `iframe[name=${name}]` };
    this.frame = await this.until(`there is a frame "${name}"`, async () => (await this.driver.findElements(frame))[0]);
    await this.driver.switchTo().frame(this.frame);
    await pass();
    await this.driver.switchTo().defaultContent();
    this.frame = undefined;
  }

  /**
   * The driver counts from the window's corner, also in a frame. Returns null if something covers the frame there, which
   * the frame's page can't know, or if that page is gone.
   */
  private async inWindow(spot: Spot): Promise<Spot | null> {
    const { frame } = this;
    if (!frame) return spot;
    await this.driver.switchTo().defaultContent();
    const inWindow = await this.driver.executeScript<Spot | null>(
      (element: HTMLElement, { x, y }: Spot) => {
        const { left, top } = element.getBoundingClientRect();
        const [inWindowX, inWindowY] = [Math.round(left + x), Math.round(top + y)];
        return document.elementFromPoint(inWindowX, inWindowY) === element ? { x: inWindowX, y: inWindowY } : null;
      },
      frame,
      spot,
    );
    await this.driver.switchTo().frame(frame);
    // After a sign-out, the frame may have loaded another page since `aimAt` ran.
    const isSamePage = await this.run(() => (window as WatchedWindow).hasMissed === false);
    return isSamePage ? inWindow : null;
  }

  /** Starts to record errors that aren't visible on the page. */
  async watchFaults(): Promise<void> {
    await this.driver.executeScript(() => {
      const faults: string[] = ((window as WatchedWindow).faults = []);
      addEventListener('error', ({ message }) => faults.push(message));
      addEventListener('unhandledrejection', ({ reason }) => faults.push(String(reason)));
      const { error } = console;
      // Angular catches these errors and only logs them.
      console.error = (...parts: unknown[]) => {
        if (parts[0] === 'ERROR') faults.push(parts.map(String).join(' '));
        error.apply(console, parts);
      };
    });
  }

  /** Undefined if the page has been reloaded. */
  async faults(): Promise<string[] | undefined> {
    return (await this.driver.executeScript<string[] | null>(() => (window as WatchedWindow).faults)) ?? undefined;
  }

  async screenshot(file: string): Promise<void> {
    writeFileSync(file, await this.driver.takeScreenshot(), 'base64');
  }

  private async until<Value>(what: string, ask: () => Promise<Value>): Promise<NonNullable<Value>> {
    return (await this.driver.wait(ask, STEP_TIMEOUT, `Waited in vain until ${what}.`)) as NonNullable<Value>;
  }
}

/**
 * Runs in the page. Returns null while the element is missing, covered, disabled or inert, and while anything is
 * moving. If the element has moved by the time of the tap, the page doesn't receive the tap.
 */
function aimAt(pattern: string): Spot | null {
  const isMoving = document
    .getAnimations()
    .some(({ playState, effect }) => playState === 'running' && Number(effect?.getComputedTiming().endTime) < Infinity);
  if (isMoving) return null;
  const name = new RegExp(pattern);
  const allIn = (root: ParentNode): Element[] =>
    [...root.querySelectorAll('*')].flatMap(element =>
      element.shadowRoot ? [element, ...allIn(element.shadowRoot)] : element,
    );
  const topmost = (root: DocumentOrShadowRoot, x: number, y: number): Element | null => {
    const element = root.elementFromPoint(x, y);
    const inside = element?.shadowRoot;
    return inside && inside !== root ? (topmost(inside, x, y) ?? element) : element;
  };
  const hidden: Element[] = [];
  // The innermost elements come first.
  for (const element of allIn(document).reverse()) {
    const text = element.getAttribute('aria-label') ?? element.textContent;
    if (!name.test(text.replace(/\s+/g, ' ').trim()) || !element.getClientRects().length) continue;
    // Elements are hidden until their code has loaded. What contains only them has the same name.
    if (getComputedStyle(element).visibility === 'hidden') hidden.push(element);
    if (hidden.some(inner => element.contains(inner))) continue;
    if (element.closest('[disabled]:not([disabled=false]), [aria-disabled=true], [inert]')) continue;
    // After an answer, buttons for decisions ignore taps for a moment.
    if (element.closest('[role=group][style*="pointer-events: none"]')) return null;
    element.scrollIntoView({ block: 'nearest', inline: 'nearest' });
    const { left, top, width, height } = element.getBoundingClientRect();
    const [x, y] = [Math.round(left + width / 2), Math.round(top + height / 2)];
    let hit: Node | null | undefined = topmost(document, x, y);
    while (hit && hit !== element) hit = (hit as Element).assignedSlot ?? hit.parentNode ?? (hit as ShadowRoot).host;
    if (!hit) continue;
    const page = window as WatchedWindow;
    page.lastTap?.abort();
    const { signal } = (page.lastTap = new AbortController());
    page.hasMissed = false;
    for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']) {
      const guard = (event: Event) => {
        // If the page moves while the button is down, the click goes elsewhere.
        if (['pointerdown', 'click'].includes(type)) page.hasMissed ||= !event.composedPath().includes(element);
        if (type === 'click') page.lastTap?.abort();
        if (!page.hasMissed) return;
        event.preventDefault();
        event.stopImmediatePropagation();
      };
      addEventListener(type, guard, { capture: true, signal });
    }
    return { x, y };
  }
  return null;
}

function findPort(): Promise<number> {
  const server = createServer();
  return new Promise((resolve, reject) =>
    server.on('error', reject).listen(0, '127.0.0.1', () => {
      const { port } = server.address() as AddressInfo;
      server.close(() => resolve(port));
    }),
  );
}
