import { TestBed } from '@angular/core/testing';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { MyselfDataService, type EmployeeRecord } from '../people';
import { ChatService } from './chat.service';
import { EmployeeChatService } from './employee-chat.service';

const allowed = { success: true, result: { userId: 'u-7' } };

test.each([
  ['opens', async () => allowed, null],
  ['is refused to the user in words', async () => ({ success: false, result: null }), 'mobile.search.noChatPermission'],
  [
    'shows an error if the messaging product does not respond',
    () => Promise.reject(new Error('500')),
    'mobile.core.error',
  ],
])('a chat with somebody found %s', async (_name, getEmployeeChatPermission, told) => {
  const [show, navigateToChatPage] = [vi.fn(), vi.fn()];
  TestBed.configureTestingModule({
    providers: [
      EmployeeChatService,
      { provide: MyselfDataService, useValue: {} },
      { provide: ChatService, useValue: { getEmployeeChatPermission, navigateToChatPage } },
      { provide: DialogService, useValue: { show } },
      { provide: TranslationService, useValue: { instant: (key: string) => key } },
      { provide: LoggerService, useValue: { error: vi.fn() } },
    ],
  });
  await TestBed.inject(EmployeeChatService).chatWithEmployee({ id: '7|1', fullName: 'Ana Lee' } as EmployeeRecord);
  expect(show.mock.calls.flat()).toEqual(told ? [told] : []);
  expect(navigateToChatPage).toHaveBeenCalledTimes(told ? 0 : 1);
});
