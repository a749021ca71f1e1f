import { TestBed } from '@angular/core/testing';
import { InboxItemActionCompleted } from '@tovira/communication';
import { refusal, startApp } from '@tovira/testing';
import { LoadFilterOptions, PtaSchedulePath, selectFilterOptions, type PtaShiftSwap } from '@tovira/time';
import * as area from '../../schedules.area';
import { hasBegun } from '../schedule-entries';
import { openPtaPage, shiftOn } from '../testing';
import { PtaShiftSwapRequestComponent } from './pta-shift-swap-request.component';

const SWAP: PtaShiftSwap = {
  busObjId: 44,
  type: 2,
  status: 'EXCEPTION',
  requester: { name: 'E2', fullname: 'Tom Reed' },
  substitute: { id: 3, name: 'E3', fullname: 'Una Moss' },
  myShift: { startTime: '2031-03-07T07:00:00Z', endTime: '2031-03-07T15:30:00Z', affectedDate: '2031-03-07T00:00:00Z' },
  otherShift: {
    startTime: '2031-03-10T07:00:00Z',
    endTime: '2031-03-10T15:30:00Z',
    affectedDate: String(Date.UTC(2031, 2, 10)),
  },
  workflowNode: {
    nodeId: 2,
    branches: [
      ['NO', 'Turn down'],
      ['YES', 'Agree'],
    ],
  },
  violations: [{ severity: 'WARNING', violationMessage: 'Too many hours.' }],
};

const openSwap = (swap = SWAP) =>
  openPtaPage('pta-shift-swap-item-detail/44?status=todo&selfHref=%252Fitems%252F7', server =>
    server.on('GET', PtaSchedulePath.swap, swap),
  );

describe('the review page', () => {
  async function decide(label: string, answer: object, swap = SWAP) {
    const app = await openSwap(swap);
    app.server.on('POST', PtaSchedulePath.decision, answer);
    await app.shows(/Exception.*Too many hours/);
    await app.press(label);
    await app.shows(`${label}?`);
    await app.press(label);
    await expect.poll(() => app.toasts).toHaveLength(1);
    const handedBack = app.actions.find(({ type }) => type === InboxItemActionCompleted.type);
    return { toast: app.toasts[0], body: app.server.requests('POST', PtaSchedulePath.decision)[0].body, handedBack };
  }
  const own = {
    busobjId: 44,
    nodeId: 2,
    comments: null,
    dateAffected: '2031-03-07T00:00',
    startTime: '2031-03-07T07:00',
  };

  test('an approval names both shifts and returns to the inbox', async () => {
    expect(await decide('Agree', { messages: [] })).toMatchObject({
      toast: 'Your answer was sent',
      body: {
        ...own,
        branch: 'YES',
        substituteDateAffected: '2031-03-10T00:00',
        substituteStartTime: '2031-03-10T07:00',
      },
      handedBack: { payload: { currentInboxStatus: 'todo', selfHref: '/items/7', shouldStayOnPage: false } },
    });
  });

  test('another kind of request names one shift, and the server’s warnings are told', async () => {
    const { toast, body } = await decide(
      'Turn down',
      { messages: [{ text: 'A' }, { text: 'B' }] },
      { ...SWAP, type: 1 },
    );
    expect([toast, body]).toEqual(['A,B', { ...own, branch: 'NO' }]);
  });

  test('a decision that fails is told, and the page stays', async () => {
    const { toast, handedBack } = await decide('Agree', refusal(500));
    expect([toast, handedBack]).toEqual(['Your answer couldn’t be sent. Please try again.', undefined]);
  });
});

test('five weeks lie side by side with both shifts marked, after a failed load too', async () => {
  const app = await openSwap();
  // Plain tags have no methods.
  Object.assign(await app.find('zuv-modal'), { present: async () => undefined });
  app.server.on('GET', PtaSchedulePath.employeeSchedule, refusal(400));
  await app.press('Review');
  const retry = await app.find('pta-shift-swap-side-by-side pla-list-placeholder zuv-button');

  const schedules = ['2031-02-20', '2031-03-07', '2031-03-10'].map(day => shiftOn(day));
  app.server.on('GET', PtaSchedulePath.employeeSchedule, [{ schedules }]);
  retry.dispatchEvent(new Event('zuvMenuTrigger'));
  await app.find('.marked');
  expect(app.server.requests('GET', PtaSchedulePath.employeeSchedule).at(-1)?.query).toEqual({
    empName: 'E3',
    startDate: '02/21/2031',
    endDate: '03/27/2031',
  });
  expect(app.page.querySelectorAll('.day')).toHaveLength(35);
  expect(app.page.querySelectorAll('.filled')).toHaveLength(4);
  const markedDays = (column: string) =>
    [...app.page.querySelectorAll(`.marked:${column}`)].map(cell => cell.closest('.day')?.getAttribute('aria-label'));
  expect([markedDays('first-child'), markedDays('last-child')]).toEqual([['Fri, Mar 7'], ['Mon, Mar 10']]);
});

test('of a part after midnight the night shift is outlined, not the shift of the next day', async () => {
  const myShift = { ...SWAP.myShift, startTime: '2031-03-08T02:30:00Z', endTime: '2031-03-08T04:00:00Z' };
  const app = await openSwap({ ...SWAP, myShift });
  Object.assign(await app.find('zuv-modal'), { present: async () => undefined });
  const schedules = [shiftOn('2031-03-07', '22:00', '04:00', '2031-03-08'), shiftOn('2031-03-08')];
  app.server.on('GET', PtaSchedulePath.employeeSchedule, [{ schedules }]);
  await app.press('Review');
  await app.find('.filled');
  const outlined = [...app.page.querySelectorAll('.selected')];
  expect(outlined.map(cell => cell.closest('.day')?.getAttribute('aria-label'))).toEqual(['Fri, Mar 7']);
});

test.each([
  ['2001-03-07', '2099-03-07T12:00:00Z', false],
  ['2099-03-07', '2001-03-07T12:00:00Z', true],
  ['2001-03-07', undefined, true],
  ['2099-03-07', undefined, false],
])('a shift of %s with the instant %s has begun: %s', (day, startInstant, expected) => {
  expect(hasBegun({ ...shiftOn(day), startInstant })).toBe(expected);
});

test('a late answer to an older lookup does not replace the newer one', async () => {
  const app = await startApp({ area });
  const answers: Record<string, () => void> = {};
  app.server.on(
    'GET',
    PtaSchedulePath.lookup,
    ({ query: { searchTokens } }) =>
      new Promise(answer => (answers[searchTokens] = () => answer({ entities: [{ locName: searchTokens }] }))),
  );
  for (const searchTokens of ['old', 'new']) {
    app.store.dispatch(LoadFilterOptions({ searchTokens, workDate: '2031-03-07T00:00:00Z', filterType: 'team' }));
  }
  await expect.poll(() => Object.keys(answers)).toHaveLength(2);
  answers['new']();
  answers['old']();
  await expect.poll(() => app.actions.filter(({ type }) => type.endsWith('Filter Options Success'))).toHaveLength(2);
  expect(app.store.selectSignal(selectFilterOptions)()).toEqual([{ locName: 'new' }]);
});

test('a request is sent once, and its refusal is told although the user has left', async () => {
  const app = await startApp({ area });
  let refuse: (() => void) | undefined;
  app.server.on('POST', PtaSchedulePath.swaps, () => new Promise(answer => (refuse = () => answer(refusal(500)))));
  const fixture = TestBed.createComponent(PtaShiftSwapRequestComponent);
  const form = fixture.componentInstance;
  form['mine'].resetTimes(shiftOn('2031-03-07'));
  form['onSelectShiftChange']({
    coworker: { empName: 'E3', empId: 3, fullName: 'Una Moss' },
    shift: shiftOn('2031-03-08'),
  });
  form['coWorker'].timeChange('12:00', false);
  form['handleButtons']('Cancel');
  expect(app.server.requests('POST', PtaSchedulePath.swaps)).toEqual([]);
  form['handleButtons']('Acknowledge');
  form['handleButtons']('Acknowledge');
  fixture.destroy();

  await expect.poll(() => refuse).toBeDefined();
  refuse!();
  await expect.poll(() => app.toasts).toEqual(['The shift swap couldn’t be sent. Please try again.']);
  expect(app.server.requests('POST', PtaSchedulePath.swaps).map(({ body }) => body)).toEqual([
    {
      type: 2,
      substitute: { name: 'E3', id: 3, fullname: 'Una Moss' },
      myShift: { startTime: '2031-03-07T07:00', endTime: '2031-03-07T15:30' },
      otherShift: { startTime: '2031-03-08T07:00', endTime: '2031-03-08T12:00' },
      clientDate: expect.stringMatching(/^[\d-]{10}T\d\d:\d\d$/),
    },
  ]);
});

test('a refused request comes back as it was sent, and can be sent again', async () => {
  const app = await startApp({ area });
  const answers = [{ messages: [{ error: true, text: 'Too late.' }] }, { messages: [] }];
  app.server.on('POST', PtaSchedulePath.swaps, () => answers.shift());
  const form = TestBed.createComponent(PtaShiftSwapRequestComponent).componentInstance;
  const present = vi.fn();
  Object.assign(form, { modal: () => ({ present, dismiss: vi.fn() }) });
  const messages: string[] = [];
  form.requestSuccess.subscribe(message => messages.push(message));
  await form.openModal(shiftOn('2031-03-07'));
  form['onSelectShiftChange']({
    coworker: { empName: 'E3', empId: 3, fullName: 'Una Moss' },
    shift: shiftOn('2031-03-08'),
  });
  form['comments'].set('Dentist');
  form['handleButtons']('Acknowledge');
  await expect.poll(() => present.mock.calls).toHaveLength(2);
  form['handleButtons']('Acknowledge');
  await expect.poll(() => messages).toEqual(['Too late.', expect.stringContaining('sent')]);
  expect(present).toHaveBeenCalledTimes(2);
  const sent = app.server.requests<{ comments: string }>('POST', PtaSchedulePath.swaps);
  expect(sent.map(({ body }) => body.comments)).toEqual(['Dentist', 'Dentist']);
});
