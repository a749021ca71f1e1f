import { TestBed } from '@angular/core/testing';
import { AuthActions, isOutcomeOf } from '@frame/contracts';
import { createAction, props, type Action } from '@ngrx/store';
import { startApp } from '@tovira/testing';
import { Subject, map, type Observable } from 'rxjs';
import { injectWriteQueue } from './write-queue';

const Save = createAction('Save', props<{ person: string; note: string }>());
const Saved = createAction('Saved', props<{ write: Action }>());

const draft = () => Save({ person: 'Ida', note: 'Draft' });
const change = () => Save({ person: 'Ida', note: 'Change' });
const other = () => Save({ person: 'Bo', note: 'Draft' });

async function start(queueOf?: (write: ReturnType<typeof Save>) => unknown) {
  const app = await startApp();
  const writes = new Subject<ReturnType<typeof Save>>();
  const sent: ReturnType<typeof Save>[] = [];
  const answers: Subject<void>[] = [];
  const outcomes: Action[] = [];
  const send = (write: ReturnType<typeof Save>): Observable<Action> => {
    sent.push(write);
    const answer = new Subject<void>();
    answers.push(answer);
    return answer.pipe(map(() => Saved({ write })));
  };
  const queueWrites = TestBed.runInInjectionContext(injectWriteQueue);
  writes.pipe(queueWrites(send, queueOf)).subscribe(outcome => outcomes.push(outcome));
  const answer = (index: number) => {
    answers[index].next();
    answers[index].complete();
  };
  return { app, writes, sent, answer, outcomes };
}

test.each([
  ['a repeated one is sent once', [draft(), draft()], [0]],
  ['a different one waits for its turn', [draft(), change()], [0, 1]],
  ['going back to what was sent first is a change, too', [draft(), change(), draft()], [0, 1, 2]],
])('of writes on a slow server, %s, and each has its outcome', async (_rule, list, expected) => {
  const { writes, sent, answer, outcomes } = await start();
  for (const write of list) writes.next(write);
  expect(sent).toEqual([list[0]]);
  for (const index of expected.keys()) answer(index);
  expect(sent).toEqual(expected.map(index => list[index]));
  expect(list.map(write => outcomes.filter(outcome => isOutcomeOf(write, outcome)).length)).toEqual(list.map(() => 1));
});

test('the same write can be sent again as soon as its outcome is known', async () => {
  const { writes, sent, answer } = await start();
  for (const index of [0, 1]) {
    writes.next(draft());
    answer(index);
  }
  expect(sent).toHaveLength(2);
});

test('writes for different people don’t wait for each other, if the effect tells them apart', async () => {
  const { writes, sent } = await start(({ person }) => person);
  for (const write of [draft(), other(), change()]) writes.next(write);
  expect(sent).toEqual([draft(), other()]);
});

test('a write that waits at sign-out is not sent for the next user', async () => {
  const { app, writes, sent, answer } = await start();
  writes.next(draft());
  writes.next(change());
  app.store.dispatch(AuthActions.Logout());
  answer(0);
  expect(sent).toEqual([draft()]);
  writes.next(other());
  expect(sent).toEqual([draft(), other()]);
});
