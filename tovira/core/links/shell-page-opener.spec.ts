/*
 * Checks the double tap limit of `ShellPageOpener` with a simulated clock, replacing the shell's
 * navigation by a spy that counts the calls.
 */
import { TestBed } from '@angular/core/testing';
import { SenderName, appSenderName } from '@frame/contracts';
import { LumenoCommon } from '@shell/common';
import { ShellPageOpener } from './shell-page-opener.service';

test('a double tap opens a page once, and a later tap opens it again', () => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({ providers: [{ provide: appSenderName, useValue: SenderName.ZUV_TOV }] });
  const forward = vi.spyOn(LumenoCommon.NAV, 'forward').mockResolvedValue({} as never);
  const pages = TestBed.inject(ShellPageOpener);
  const chat = { id: 'vocora.chat', label: 'Ida', url: 'https://chat.example/chat' };
  pages.open(chat);
  pages.open(chat);
  expect(forward).toHaveBeenCalledTimes(1);
  // Fake timers also move `Date.now()`, so 600 ms passes the limit of 500 ms without any waiting.
  vi.advanceTimersByTime(600);
  pages.open(chat);
  expect(forward).toHaveBeenCalledTimes(2);
  vi.useRealTimers();
  vi.restoreAllMocks();
});
