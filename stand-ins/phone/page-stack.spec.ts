/*
 * Tests `PageStack` against a fake view that records what the stack asks of it. Each test plays
 * the user's moves (`forward`, `back`) and the page's reports (`documentLoaded`, `completed`),
 * then compares the recorded loads and messages with the top page and depth last reported. Fake
 * timers keep the wait for an unresponsive app from ending until a test runs them.
 */
import { PageStack, type PageItem } from './page-stack';

/**
 * Without `spa`, a page never counts as part of the open app and is loaded as a document. Items
 * from `appPage` share one app, so moves between them can stay inside it.
 */
const page = (id: string, more: Partial<PageItem> = {}): PageItem => ({ id, url: `/${id}`, ...more });
const appPage = (id: string) => page(id, { spa: 'app' });

function setup(first: PageItem, loadsAtOnce = true) {
  const steps: string[] = [];
  let shown = '';
  const stack = new PageStack({
    load(item) {
      steps.push(`load ${item.id}`);
      // The stack sets its document count to 0 before calling `load`, so this brings it to 1, as
      // if the document had loaded immediately.
      if (loadsAtOnce) stack.documentLoaded();
    },
    send: (action, data) => steps.push(data ? `${action} ${data.direction} ${data.menu.id}` : action),
    changed: (item, depth) => (shown = `${item.id} ${depth}`),
  });
  stack.start(first);
  // Drops the load of the first page, so `steps` holds only what the test itself causes. The array
  // is emptied in place because the callbacks keep writing to it.
  steps.length = 0;
  return { stack, steps, shown: () => shown };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test('plain pages are loaded when the user goes forward and back', () => {
  const { stack, steps, shown } = setup(page('home'));
  stack.forward(page('help'));
  expect(shown()).toBe('help 2');
  stack.back();
  // Only `home` is left, so this second call finds no previous page and loads nothing.
  stack.back();
  expect(shown()).toBe('home 1');
  expect(steps).toEqual(['load help', 'load home']);
});

test('if the app of the requested page is already open, it shows the page itself', () => {
  const { stack, steps, shown } = setup(appPage('home'));
  stack.forward(appPage('pay'));
  // Asking the app does not change the stack; only its report or the timeout does.
  expect(shown()).toBe('home 1');
  stack.completed('forward', appPage('pay'));
  expect(shown()).toBe('pay 2');
  stack.back();
  stack.completed('back', appPage('home'));
  expect(shown()).toBe('home 1');
  expect(steps).toEqual(['navigateInternally forward pay', 'navigateInternally back home']);
});

test('going back while a page is still loading opens the page before it', () => {
  const { stack, steps, shown } = setup(appPage('home'));
  stack.forward(appPage('pay'));
  // The stack first adds the awaited `pay`, giving home and pay, and then asks the app to go back
  // to `home`.
  stack.back();
  expect(steps).toEqual(['navigateInternally forward pay', 'navigateInternally back home']);
  // This late report replaces the top entry `pay` with itself and leaves the request for `home`
  // pending, so the next report removes `pay`.
  stack.completed('forward', appPage('pay'));
  stack.completed('back', appPage('home'));
  expect(shown()).toBe('home 1');
});

test('an app that does not respond is reloaded with the requested page', () => {
  const { stack, steps, shown } = setup(appPage('home'));
  stack.forward(appPage('pay'));
  vi.runAllTimers();
  expect(steps).toEqual(['navigateInternally forward pay', 'load pay']);
  expect(shown()).toBe('pay 2');
});

test('a page that is requested while the app starts is added after the app’s first page', () => {
  const { stack, steps, shown } = setup(appPage('start'));
  stack.forward(appPage('pay'));
  stack.completed('forward', appPage('home'));
  expect(shown()).toBe('home 1');
  stack.completed('forward', appPage('pay'));
  // Nothing is reloaded here, because the report of `pay` has cancelled the timer.
  vi.runAllTimers();
  expect(shown()).toBe('pay 2');
  expect(steps).toEqual(['navigateInternally forward pay']);
});

test('a report from the previous page while the next one loads is ignored', () => {
  const { stack, steps, shown } = setup(page('home'), false);
  stack.documentLoaded();
  stack.forward(page('help'));
  stack.forward(appPage('pay'));
  // No document has loaded since `pay` was requested, so the count is 0 and this report changes
  // nothing.
  stack.completed('forward', appPage('help'));
  stack.documentLoaded();
  stack.completed('forward', appPage('pay'));
  expect(shown()).toBe('pay 3');
  stack.back();
  expect(steps.at(-1)).toBe('load help');
});

test("the app's own navigations add pages to the stack, but its first page does not", () => {
  const { stack, shown } = setup(appPage('start'));
  stack.completed('forward', appPage('home'));
  expect(shown()).toBe('home 1');
  stack.completed('forward', appPage('inbox'));
  expect(shown()).toBe('inbox 2');
  stack.completed('back', appPage('home'));
  expect(shown()).toBe('home 1');
});

test('an app can go back from its first page even if the menu item does not name the app', () => {
  const { stack, steps, shown } = setup(appPage('home'));
  stack.forward(page('settings'));
  // The first report replaces the menu item with one that names the app. Both entries then share
  // it, so going back sends a message instead of loading `home`.
  stack.completed('forward', appPage('settings'));
  expect(shown()).toBe('settings 2');
  stack.back();
  expect(steps).toEqual(['load settings', 'navigateInternally back home']);
});

test('the page closes its own slide-outs, and going forward drops them', () => {
  const { stack, steps, shown } = setup(page('list'));
  // An item without a URL is taken for a slide-out of the current page.
  stack.completed('forward', { id: 'slide-out', label: 'Details' });
  expect(shown()).toBe('slide-out 2');
  stack.back();
  expect(steps).toEqual(['navigateBack']);
  stack.completed('back', undefined);
  expect(shown()).toBe('list 1');

  stack.completed('forward', { id: 'slide-out' });
  stack.forward(page('help'));
  // The depth is 2, not 3, since the slide-out was removed before `help` was added.
  expect(shown()).toBe('help 2');
});

test('there is no way back from a page that clears the stack', () => {
  const { stack, steps, shown } = setup(page('home'));
  stack.forward(page('other home', { clearPageStack: true }));
  stack.back();
  expect(shown()).toBe('other home 1');
  expect(steps).toEqual(['load other home']);
});
