/*
 * Runs chatWithEmployee against a faked permission answer and checks its two visible outcomes, a
 * dialog or the chat page. Each case gives the answer, the expected text key or null, and whether
 * the chat opens.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { MyselfDataService, type EmployeeRecord } from '../people';
import { ChatService } from './chat.service';
import { EmployeeChatService } from './employee-chat.service';

@Component({ template: '' })
class AnyPage {}

/**
 * Has no preferences, so the first case also shows that their absence doesn't block a chat.
 */
const allowed = { success: true, result: { userId: 'u-7' } };

test.each<[name: string, getEmployeeChatPermission: () => Promise<object>, told: string | null, opens?: boolean]>([
  ['opens', async () => allowed, null, true],
  [
    'doesn’t open over another page that the user has opened meanwhile',
    async () => {
      // Navigates while the permission request is still pending, so the page remembered at the
      // start is no longer shown when the answer arrives.
      await TestBed.inject(Router).navigateByUrl('/pay');
      return allowed;
    },
    null,
  ],
  ['is refused to the user in words', async () => ({ success: false, result: null }), 'mobile.search.noChatPermission'],
  [
    'shows an error if the messaging product does not respond',
    () => Promise.reject(new Error('500')),
    'mobile.core.error',
  ],
])('a chat with somebody found %s', async (_name, getEmployeeChatPermission, told, opens = false) => {
  const [show, navigateToChatPage] = [vi.fn(), vi.fn()];
  TestBed.configureTestingModule({
    providers: [
      EmployeeChatService,
      provideRouter([{ path: '**', component: AnyPage }]),
      { provide: MyselfDataService, useValue: {} },
      { provide: ChatService, useValue: { getEmployeeChatPermission, navigateToChatPage } },
      { provide: DialogService, useValue: { show } },
      { provide: TranslationService, useValue: { instant: (key: string) => key } },
      { provide: LoggerService, useValue: { error: vi.fn() } },
    ],
  });
  // The cast is enough because the method reads just these two fields.
  await TestBed.inject(EmployeeChatService).chatWithEmployee({ id: '7|1', fullName: 'Ana Lee' } as EmployeeRecord);
  // Comparing the whole list of arguments also catches a second dialog. The faked translation
  // returns the key, so no real texts are needed.
  expect(show.mock.calls.flat()).toEqual(told ? [told] : []);
  expect(navigateToChatPage).toHaveBeenCalledTimes(opens ? 1 : 0);
});
