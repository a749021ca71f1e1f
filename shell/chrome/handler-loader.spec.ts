/*
 * Checks that `initHandlers` logs each handler that fails and goes on to the next.
 */
import { initHandlers } from './handler-loader';
import { FakeShell } from './testing/fake-shell';

test('a missing or broken handler doesn’t stop the next one from starting', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  vi.spyOn(console, 'info').mockImplementation(() => undefined);
  const shell = new FakeShell();
  const initHandler = vi.fn(() => Promise.resolve());
  // The cast hides that `initHandler` is missing, so calling it throws.
  const broken = { handler: {} as { initHandler: typeof initHandler } };
  // Every object inherits `toString`, so a lookup that ignored ownership would find a handler by
  // that name.
  window.importHandlers = ['toString', 'broken', 'good'];
  window.zuvHandlerModules = { broken, good: { handler: { initHandler } } };
  // Nothing is awaited before a handler is called, so the results can be checked at once.
  initHandlers(window);
  expect(initHandler).toHaveBeenCalledWith(window);
  expect(log.mock.calls).toEqual([['Failed to import toString handler'], ['Failed to import broken handler']]);
  expect(shell.logged.at(-1)).toMatchObject({ message: 'Successfully imported good handler' });
  vi.restoreAllMocks();
});
