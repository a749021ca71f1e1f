/*
 * Starts the handler against a fake shell on both platforms, sends two menu requests and compares
 * the answers. Only the labels of the native entries differ by platform.
 */
import { FakeShell } from '@shell/chrome/testing/fake-shell';
import type { MenuItem, MenuModule } from '@shell/chrome/menu-model';
import { getMenuItemMap } from '@shell/chrome/menu-tree';
import { ExampleHandler } from './example-handler';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test.each([
  ['android', ['Native Fragment', 'Native Fragment with parameters']],
  ['ios', ['Native iOS Screen', 'Native iOS Screen with parameters']],
] as const)('on %s every request gets the same menu, under a number of its own', async (platform, labels) => {
  vi.useFakeTimers();
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  const shell = new FakeShell(platform);
  // Not awaited: the handler listens only once `zuvReady` has resolved, so the shell runs before
  // the requests are sent.
  void new ExampleHandler(window).start();
  await shell.run(200);
  for (let count = 0; count < 2; count++) shell.hear('getMenuItems');

  const [first, second] = shell.sentActions('getMenuItemsResponse');
  // The counter is raised before use, so numbering starts at 1.
  expect([first!.requestID, second!.requestID]).toEqual([1, 2]);
  expect(second!.data).toEqual(first!.data);
  const items: MenuItem[] = [...getMenuItemMap((first!.data as MenuModule).menuItems).values()];
  expect(items.filter(({ type }) => type === 'NATIVE').map(({ label }) => label)).toEqual(labels);
});
