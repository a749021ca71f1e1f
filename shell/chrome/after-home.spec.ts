/*
 * Tests when loadAfterHome adds the scripts of the page's template to the head, using fake timers
 * and a fake shell that supplies the tenant and the events.
 */
import type { ProductId } from '@shell/common/lumeno-tenant';
import { loadAfterHome } from './after-home';
import { FakeShell } from './testing/fake-shell';

let shell: FakeShell;

beforeEach(() => {
  vi.useFakeTimers();
  document.head.innerHTML = '<template id="after-home"><script type="module" src="/large.js"></script></template>';
});
afterEach(() => vi.useRealTimers());

async function open(products: ProductId[]): Promise<void> {
  shell = new FakeShell();
  shell.setTenant(products);
  // Not awaited, because the promise stays pending until the home page is shown or the wait ends.
  void loadAfterHome(window, 'footer');
  await shell.run(1000);
}

/**
 * The script inside the template isn't found here, since a template's content is a separate
 * fragment.
 */
const loading = () => [...document.head.querySelectorAll('script')].map(script => script.getAttribute('src'));

test.each([
  ['shows its first page', 'navigationComplete', { menu: { id: 'tov.HomePage' } }],
  ['has shown it already', 'areYouReadyResponse', { webview: 'content' }],
])('the large scripts load when the main product %s', async (_, action, data) => {
  await open(['tov', 'velquist']);
  expect(loading()).toEqual([]);
  expect(shell.sentActions('areYouReady')).toMatchObject([{ data: { requestedWebview: 'content' } }]);
  shell.hear(action, data);
  await shell.run(200);
  expect(loading()).toEqual(['/large.js']);

  document.head.querySelector('script')!.dispatchEvent(new Event('error'));
  expect(loading()).toEqual([]);
  // Longer than the retry delay of 5000 ms, after which the removed script is added anew.
  await shell.run(6000);
  expect(loading(), 'after a failure').toEqual(['/large.js']);
});

test('they load at once without the main product, and later if its page never opens', async () => {
  await open(['velquist']);
  expect(loading()).toEqual(['/large.js']);

  // The head is only refilled before each test, so the first script must go by hand.
  document.head.querySelector('script')!.remove();
  await open(['tov']);
  expect(loading()).toEqual([]);
  await shell.run(15_000);
  expect(loading()).toEqual(['/large.js']);
});
