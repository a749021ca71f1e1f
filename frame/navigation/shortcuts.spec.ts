/*
 * Tests the shortcuts service without a shell: the test pushes the lists of links itself, and the
 * shell library's calls are replaced by spies. The first test sends links after the service has
 * been asked for them. The second lets storing fail, and checks both the stored value and the
 * report of the failure.
 */
import { TestBed } from '@angular/core/testing';
import { LoggerService, appSenderName, pageWindow } from '@frame/contracts';
import { LumenoCommon, b64DecodeJSON } from '@shell/common';
import { Subject } from 'rxjs';
import { ShortcutsService, availableQuicklinks$, isLumenoShortcut } from './shortcuts.service';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('shortcuts', () => {
  const page = {};
  const links = new Subject<{ id: string }[]>();
  let shortcuts: ShortcutsService;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        { provide: LoggerService, useValue: { debug: vi.fn(), error: vi.fn() } },
        { provide: pageWindow, useValue: page },
        { provide: appSenderName, useValue: 'ZUV_TOV' },
        { provide: availableQuicklinks$, useValue: links },
        { provide: isLumenoShortcut, useValue: (id: string) => id !== 'search' },
      ],
    });
    shortcuts = TestBed.inject(ShortcutsService);
  });

  test('returns only those of the shell, including later ones', async () => {
    // Both calls must come before the lists are sent, because a `Subject` doesn't repeat earlier
    // values to new subscribers.
    const all = shortcuts.getTovShorcuts();
    const pay = shortcuts.getTovShortcutById('pay');
    // This list settles `all` with only "time". It has no "pay", so the second promise waits for
    // the next list.
    links.next([{ id: 'search' }, { id: 'time' }]);
    links.next([{ id: 'search' }, { id: 'pay' }]);
    expect([await all, await pay]).toEqual([[{ id: 'time' }], { id: 'pay' }]);
  });

  test('stores the chosen ones in any script, and reports failures to the shell', async () => {
    const setUserData = vi.spyOn(LumenoCommon.DATA, 'setUserData').mockRejectedValue({ status: false, msg: 'full' });
    const fatalError = vi.spyOn(LumenoCommon.UI, 'fatalError').mockResolvedValue({ status: true } as never);
    shortcuts.upsertUserData([{ id: 'pay', label: 'Płaca' }]);
    // Runs the handlers of the rejected promise without moving the clock, so `Date.now()` below
    // still equals `loadedOn`.
    await vi.advanceTimersByTimeAsync(0);
    const { key, value } = setUserData.mock.calls[0]![2];
    expect([key, b64DecodeJSON(value)]).toEqual([
      'tov.shortcuts',
      { loadedOn: Date.now(), values: [{ id: 'pay', label: 'Płaca' }] },
    ]);
    expect(fatalError).toHaveBeenCalledWith(
      page,
      'ZUV_TOV',
      'fatal error set tov shortcuts {"status":false,"msg":"full"}',
    );
  });
});
