import { TestBed } from '@angular/core/testing';
import { LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Actions } from '@ngrx/effects';
import { EMPTY, NEVER, lastValueFrom, of, throwError, toArray, type Observable } from 'rxjs';
import { WorkflowCancelled, WorkflowService, type WorkflowAnswer, type WorkflowSender } from './index';

const candidates = [
  { id: '1|C', fullName: 'Ada' },
  { id: '2|C', fullName: 'Bo' },
];

async function submit(send: WorkflowSender, choice: object = {}) {
  const alert = { present: async () => undefined, onWillDismiss: async () => choice };
  TestBed.configureTestingModule({
    providers: [
      { provide: AlertController, useValue: { create: async () => alert } },
      { provide: TranslationService, useValue: { instant: String } },
      { provide: LoggerService, useValue: { warn: vi.fn() } },
      { provide: Actions, useValue: NEVER },
    ],
  });
  const actions = TestBed.inject(WorkflowService).submit(send, {
    onSuccess: () => [{ type: 'saved' }, { type: 'reload' }],
    onPending: () => ({ type: 'pending' }),
    onFail: error => ({ type: error instanceof WorkflowCancelled ? 'cancelled' : 'failed' }),
  });
  return (await lastValueFrom(actions.pipe(toArray()))).map(({ type }) => type);
}

test.each<[string, Observable<unknown>, string[]]>([
  ['applied', of({ workflowStatus: 'applied' }), ['saved', 'reload']],
  ['pending', of({ workflowStatus: 'pending' }), ['pending']],
  ['refused', throwError(() => new Error('403')), ['failed']],
  ['empty', of(null), ['failed']],
  ['missing', EMPTY, ['failed']],
])('an answer that is %s', async (_name, answer, expected) => {
  expect(await submit(() => answer as Observable<WorkflowAnswer>)).toEqual(expected);
});

test.each([
  [{ role: 'confirm', data: { values: '2|C' } }, [[], [candidates[1]]], ['pending']],
  [{ role: 'backdrop' }, [[]], ['cancelled']],
])('asked for an approver, the user answers %j', async (choice, sent, expected) => {
  const send = vi.fn<WorkflowSender>(approvers =>
    of(
      approvers.length ? { workflowStatus: 'pending', approvers } : { workflowStatus: 'approverRequired', candidates },
    ),
  );
  expect(await submit(send, choice)).toEqual(expected);
  expect(send.mock.calls.map(([approvers]) => approvers)).toEqual(sent);
});
