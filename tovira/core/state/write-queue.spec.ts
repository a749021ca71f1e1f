/*
 * Checks the order in which writes are sent, and what becomes of them after a failure, a sign-out
 * or a change of page. Subjects take the place of the server, so a test decides when each request
 * is answered. They emit synchronously, so what an answer sets off has happened by the next line
 * and needs no waiting. The queue is one service for the whole app, which is why operators that
 * are injected separately still wait for each other.
 */
import { TestBed } from '@angular/core/testing';
import { AuthActions, ShowToast, ToastType, isOutcomeOf } from '@frame/contracts';
import { ShellDialogService } from '@frame/ui/shell-dialog.service';
import { createAction, props, type Action } from '@ngrx/store';
import { startApp } from '@tovira/testing';
import { Observable, Subject, catchError, map, mergeMap, of } from 'rxjs';
import { injectIsChanging, injectWriteQueue } from './write-queue';

const Save = createAction('Save', props<{ person: string; note: string }>());
const Saved = createAction('Saved', props<{ write: Action }>());

const Failed = createAction('Failed', props<{ write: Action; error: unknown }>());
const Submit = createAction('Submit', props<{ person: string }>());

/** The headers that a form and an effect give to a toast. */
interface Headers {
  form?: string;
  effect?: string;
}

/**
 * Each call makes a new object, so two drafts have equal contents but are separate writes.
 */
const draft = () => Save({ person: 'Ida', note: 'Draft' });
const change = () => Save({ person: 'Ida', note: 'Change' });
const other = () => Save({ person: 'Bo', note: 'Draft' });

/**
 * Runs one operator on requests that the test answers by hand. Without `queueOf`, all its writes
 * share one queue.
 */
async function start(queueOf?: (write: ReturnType<typeof Save>) => unknown) {
  const app = await startApp();
  const writes = new Subject<ReturnType<typeof Save>>();
  const sent: ReturnType<typeof Save>[] = [];
  const answers: Subject<void>[] = [];
  const outcomes: Action[] = [];
  // The queue calls this when a write's turn comes. A write that still waits is therefore missing
  // from `sent` and has no entry in `answers`.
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
    // Completing ends the turn, and the next write of the record is sent during this call. The
    // value alone would give an outcome but leave the others waiting.
    answers[index].complete();
  };
  return { app, writes, sent, answer, outcomes };
}

test.each([
  ['the same', [draft(), draft()]],
  ['different', [draft(), change()]],
])('on a slow server, the second of two writes waits for the first, also if they are %s', async (_, list) => {
  const { writes, sent, answer, outcomes } = await start();
  for (const write of list) writes.next(write);
  expect(sent).toEqual([list[0]]);
  // The second answer exists only once the first has let the second write go, so they must be
  // given in this order.
  for (const index of list.keys()) answer(index);
  expect(sent).toEqual(list);
  expect(list.map(write => outcomes.filter(outcome => isOutcomeOf(write, outcome)).length)).toEqual(list.map(() => 1));
});

test('writes for different people don’t wait for each other, if the effect tells them apart', async () => {
  const { writes, sent } = await start(({ person }) => person);
  for (const write of [draft(), other(), change()]) writes.next(write);
  // The change is Ida's, like the draft that has no answer yet, so it waits. Bo's write passes it.
  expect(sent).toEqual([draft(), other()]);
});

test('a write that waits at sign-out is not sent for the next user', async () => {
  const { app, writes, sent, answer } = await start();
  writes.next(draft());
  writes.next(change());
  // The queue forgets its turns before the first write is cancelled. That cancellation releases
  // the second write, which finds its turn gone and ends without being sent.
  app.store.dispatch(AuthActions.Logout());
  answer(0);
  expect(sent).toEqual([draft()]);
  // The operator has subscribed to the writes anew, so the next user's are sent as usual.
  writes.next(other());
  expect(sent).toEqual([draft(), other()]);
});

// Ida's and Bo's writes are both sent at once, so none is waiting. Two writes of Ida leave the
// second waiting, which calls for one message.
test.each([
  ['nothing if all changes are on their way', [draft(), other()], 0],
  ['that a change was still waiting', [draft(), change()], 1],
])('whoever signs out in the phone’s drawer is told %s', async (_, list, messages) => {
  const { app, writes } = await start(({ person }) => person);
  const shellDialog = Object.assign(TestBed.inject(ShellDialogService), { isNeededAfterSignOut: true });
  const tell = vi.spyOn(shellDialog, 'ask').mockResolvedValue(true);
  for (const write of list) writes.next(write);
  app.store.dispatch(AuthActions.Logout());
  expect(tell).toHaveBeenCalledTimes(messages);
});

describe('writes of one record that different effects send', () => {
  const Approve = createAction('Approve', props<{ people: string[] }>());

  async function startEffects() {
    await startApp();
    const sent: string[] = [];
    const outcomes: Action[] = [];
    const answers: Record<string, Subject<void>> = {};
    // Notes the request when it is subscribed to, not when it is created, so one that `ifSaved`
    // holds back doesn't appear in `sent`.
    const request = (type: string) =>
      new Observable<void>(observer => {
        sent.push(type);
        return (answers[type] = new Subject()).subscribe(observer);
      });
    const addEffect = <Write extends Action>(recordOf: (write: Write) => unknown) => {
      const queueWrites = TestBed.runInInjectionContext(injectWriteQueue);
      const writes = new Subject<Write>();
      // A save is sent even if an earlier one failed. The other types pass the record on, so they
      // go through `ifSaved`.
      const sendOn = queueWrites<Write>(
        (write, ifSaved) =>
          (write.type === Save.type ? request(write.type) : ifSaved(request(write.type))).pipe(
            map(() => Saved({ write })),
            catchError((error: unknown) => of(Failed({ write, error }))),
          ),
        recordOf,
      );
      writes.pipe(sendOn).subscribe(outcome => outcomes.push(outcome));
      return writes;
    };
    const saves = addEffect<ReturnType<typeof Save>>(({ person }) => person);
    const submissions = addEffect<ReturnType<typeof Submit>>(({ person }) => person);
    const approvals = addEffect<ReturnType<typeof Approve>>(({ people }) => people);
    const isChanging = TestBed.runInInjectionContext(() => injectIsChanging(() => 'Ida'));
    return { saves, submissions, approvals, sent, outcomes, answers, isChanging };
  }

  test('are sent in the order in which the user made them, and others don’t wait', async () => {
    const { saves, submissions, approvals, sent, answers, isChanging } = await startEffects();
    saves.next(draft());
    submissions.next(Submit({ person: 'Ida' }));
    approvals.next(Approve({ people: ['Bo', 'Ida'] }));
    // Bo's save waits for the approval, which names Bo too, and the approval waits for Ida's save
    // and submission. One answer at a time therefore releases exactly one request.
    saves.next(other());
    expect(sent).toEqual(['Save']);
    for (const type of ['Save', 'Submit', 'Approve']) {
      expect(isChanging()).toBe(true);
      answers[type].next();
      answers[type].complete();
    }
    // Bo's save is still open, but it doesn't name Ida.
    expect(isChanging()).toBe(false);
    expect(sent).toEqual(['Save', 'Submit', 'Approve', 'Save']);
  });

  test('a record isn’t sent on without a change that was to be saved first, but with the next try it is', async () => {
    const { saves, submissions, sent, outcomes, answers } = await startEffects();
    saves.next(draft());
    submissions.next(Submit({ person: 'Ida' }));
    // `catchError` turns this into a Failed action, which marks the save's turn as failed before
    // it ends. The submission then gets an error instead of its request.
    answers['Save'].error('refused');
    expect(sent).toEqual(['Save']);
    expect(outcomes.at(-1)).toMatchObject({ error: { translationKey: 'mobile.common.earlierChangeFailed' } });
    // The failed save has left the queue, so this submission has nothing earlier to check.
    submissions.next(Submit({ person: 'Ida' }));
    expect(sent).toEqual(['Save', 'Submit']);
  });
});

test.each([
  ['nothing if the user has stayed', 'Week 1', {}, undefined],
  ['what the page showed', 'Week 2', {}, 'Week 1'],
  ['the form, if there is one', 'Week 2', { form: 'New note' }, 'New note'],
  ['what the effect says', 'Week 2', { form: 'New note', effect: 'Ida' }, 'Ida'],
])('above its text, a toast about a write names %s', async (_, shownLater, { form, effect }: Headers, header) => {
  await startApp();
  const writes = new Subject<ReturnType<typeof Save>>();
  const answer = new Subject<void>();
  const toast = ShowToast({ id: 'saved', type: ToastType.Success, message: 'Saved', header: effect });
  const emitted: Action[] = [];
  // Read when the write is taken and again for the toast. A different value by then means that the
  // user has moved on.
  let shown = 'Week 1';
  TestBed.runInInjectionContext(injectWriteQueue)(
    (write: ReturnType<typeof Save>) => answer.pipe(mergeMap(() => [Saved({ write }), toast])),
    () => 'note',
    () => shown,
  )(writes).subscribe(action => emitted.push(action));
  // The queue spreads the write over its own `headerOf`, so the form's wins. Without a form,
  // nothing is added.
  writes.next({ ...draft(), ...(form && { headerOf: () => form }) });
  shown = shownLater;
  answer.next();
  // The first action is the outcome, the second the toast. With "Week 2" shown and no other
  // header, it gets "Week 1".
  expect(emitted[1]).toEqual(ShowToast({ ...toast.payload, header }));
});
