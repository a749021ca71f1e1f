/*
 * Drives the swap pages in a running app against a server whose answers each test sets. `openSwap`
 * opens the review page and `decide` takes it through a whole decision, so those tests only vary
 * the answers. Much of the effort goes into writes whose response is refused or lost, where a
 * later read decides what the user is told. The rest covers the schedule comparison, the order of
 * lookups and the sending of a request.
 */
import { INBOX_ITEMS_PATH, InboxItemActionCompleted, PTA_SHIFT_SWAP_SOURCE } from '@tovira/communication';
import { refusal, startApp } from '@tovira/testing';
import {
  LoadFilterOptions,
  PostShiftSwap,
  PtaSchedulePath,
  selectFilterOptions,
  type PtaShiftSwap,
} from '@tovira/time/pta';
import { FormOpener } from '@tovira/ui';
import { addDays, isoDay } from '@tovira/ui/formats/local-days';
import * as area from '../../schedules.area';
import { hasBegun } from '../schedule-entries';
import { openPtaPage, shiftOn } from '../testing';
import { PtaShiftSwapRequestComponent } from './pta-shift-swap-request.component';

/**
 * The order of the branches matters: the decision's kind is an index, 0 for turning down and 1 for
 * agreeing. The two `affectedDate` values differ on purpose in form, ISO text and milliseconds as
 * text, since the decision has to read both. Month 2 in `Date.UTC` is March.
 */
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

/**
 * `selfHref` is encoded twice: `%252Fitems%252F7` decodes to `%2Fitems%2F7` and then to
 * `/items/7`, which the approval test expects to get back.
 */
const openSwap = (swap = SWAP) =>
  openPtaPage('pta-shift-swap-item-detail/44?status=todo&selfHref=%252Fitems%252F7', server =>
    server.on('GET', PtaSchedulePath.swap, swap),
  );

/** Plain tags don't emit the element's click event. */
const trigger = (button?: Element) => button?.dispatchEvent(new Event('zuvMenuTrigger'));

describe('the review page', () => {
  // Opens the page with `swap` and switches to `swapAfterwards` only when the decision arrives.
  // Reads after that, for the check or the reload, see the later state.
  async function decide(label: string, answer: object, swap = SWAP, swapAfterwards = swap) {
    const app = await openSwap(swap);
    app.server.on('POST', PtaSchedulePath.decision, () => {
      app.server.on('GET', PtaSchedulePath.swap, swapAfterwards);
      return answer;
    });
    // The buttons can be looked up only after the swap has loaded and its text is on the page.
    await app.shows(/Exception.*Too many hours/);
    trigger(
      [...app.page.querySelectorAll('pla-footer-buttons zuv-button')].find(button => button.textContent === label),
    );
    await app.shows(`${label}?`);
    trigger(await app.find('pta-swap-decision [data-automation=form-submit]'));
    // Waits for the request to arrive, as the body is read from it below.
    await expect.poll(() => app.server.requests('POST', PtaSchedulePath.decision)).toHaveLength(1);
    // A function and not a value, because the action may follow only after `decide` has returned.
    const handedBack = () => app.actions.find(({ type }) => type === InboxItemActionCompleted.type);
    return { app, body: app.server.requests('POST', PtaSchedulePath.decision)[0].body, handedBack };
  }
  // The fields that both kinds of request send. Times lose their seconds and zone, so
  // '2031-03-07T07:00:00Z' becomes '2031-03-07T07:00', and the untouched comment becomes null.
  const own = {
    busobjId: 44,
    nodeId: 2,
    comments: null,
    dateAffected: '2031-03-07T00:00',
    startTime: '2031-03-07T07:00',
  };

  test('an approval names both shifts and returns to the inbox', async () => {
    const { app, body, handedBack } = await decide('Agree', { messages: [] });
    // The co-worker's date started as milliseconds in text and must arrive in the same form as the
    // others.
    expect(body).toEqual({
      ...own,
      branch: 'YES',
      substituteDateAffected: '2031-03-10T00:00',
      substituteStartTime: '2031-03-10T07:00',
    });
    await expect.poll(() => app.toasts).toEqual(['Your answer was sent']);
    expect(handedBack()).toMatchObject({
      payload: { currentInboxStatus: 'todo', selfHref: '/items/7', shouldStayOnPage: false },
    });
  });

  test('another kind of request names one shift, and the server’s warnings are shown', async () => {
    // Neither message is marked as an error, so the decision is accepted and the texts replace the
    // success toast.
    const { app, body } = await decide('Turn down', { messages: [{ text: 'A' }, { text: 'B' }] }, { ...SWAP, type: 1 });
    expect(body).toEqual({ ...own, branch: 'NO' });
    await expect.poll(() => app.toasts).toEqual(['A,B']);
  });

  // A failed request gets a general text, while an answer that arrives with an error message shows
  // the server's own words.
  test.each([
    [refusal(500), 'Your answer couldn’t be sent. Please try again.'],
    [{ messages: [{ error: true, text: 'It has been withdrawn.' }] }, 'It has been withdrawn.'],
  ])('a decision that is refused with %j says why, and the page stays open', async (answer, reason) => {
    // The swap stays at node 2 after the post, so the check finds no decision and the failure
    // stands.
    const { app, handedBack } = await decide('Agree', answer);
    await app.shows(reason);
    expect(handedBack()).toBeUndefined();
    // The first one opened the page, and the second one looked for the decision.
    await expect.poll(() => app.server.requests('GET', PtaSchedulePath.swap)).toHaveLength(3);
  });

  // Without a node the status alone decides. Agreeing fits 'PENDING' and not 'REJECTED', and
  // turning down fits 'REJECTED'.
  test.each([
    ['Agree', 'PENDING', 'Your answer was sent'],
    ['Agree', 'REJECTED', 'We couldn’t confirm'],
    ['Turn down', 'REJECTED', 'Your answer was sent'],
  ] as const)('after a lost response to "%s", the swap is %s: "%s"', async (label, status, told) => {
    const { app } = await decide(label, refusal(504), SWAP, { ...SWAP, status, workflowNode: undefined });
    // Success appears as a toast and failure as text on the page, so both are searched.
    await expect.poll(() => app.toasts.join() + document.body.textContent).toContain(told);
  });
});

test('five weeks are shown side by side with both shifts marked, even after a failed load', async () => {
  const app = await openSwap();
  // The first load has to fail for the retry button to appear. The answer is replaced before the
  // button is used.
  app.server.on('GET', PtaSchedulePath.employeeSchedule, refusal(400));
  await app.press('Review');
  const retry = await app.find('pta-shift-swap-side-by-side pla-list-placeholder zuv-button');

  // 20 February is one day before the range and must not show. The same answer serves both
  // columns, so the two remaining shifts fill four cells.
  const schedules = ['2031-02-20', '2031-03-07', '2031-03-10'].map(day => shiftOn(day));
  app.server.on('GET', PtaSchedulePath.employeeSchedule, [{ schedules }]);
  retry.dispatchEvent(new Event('zuvMenuTrigger'));
  await app.find('.marked');
  // 21 February to 27 March makes 8 + 27 = 35 days and begins two weeks before the shift on 7
  // March.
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

test('for a part that begins after midnight, the night shift is outlined and not the next day’s', async () => {
  // This part, from 02:30 to 04:00 on 8 March, lies inside the night shift that began at 22:00 on
  // 7 March. Matching by calendar day alone would pick the shift of 8 March.
  const myShift = { ...SWAP.myShift, startTime: '2031-03-08T02:30:00Z', endTime: '2031-03-08T04:00:00Z' };
  const app = await openSwap({ ...SWAP, myShift });
  const schedules = [shiftOn('2031-03-07', '22:00', '04:00', '2031-03-08'), shiftOn('2031-03-08')];
  app.server.on('GET', PtaSchedulePath.employeeSchedule, [{ schedules }]);
  await app.press('Review');
  await app.find('.filled');
  const outlined = [...app.page.querySelectorAll('.selected')];
  expect(outlined.map(cell => cell.closest('.day')?.getAttribute('aria-label'))).toEqual(['Fri, Mar 7']);
});

// Years far from the present keep the result independent of the day on which the test runs.
test.each([
  ['2001-03-07', true],
  ['2099-03-07', false],
])('a shift of %s has begun: %s', (day, expected) => {
  expect(hasBegun(shiftOn(day))).toBe(expected);
});

test('a late response to an older lookup does not replace the newer one', async () => {
  const app = await startApp({ area });
  // Holds one function per search text that releases its response, so the test sets the order of
  // the answers.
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
  // Both requests must be under way before either is answered, or there would be no overlap to
  // test.
  await expect.poll(() => Object.keys(answers)).toHaveLength(2);
  answers['new']();
  answers['old']();
  // Both lookups succeed, as the older one isn't cancelled. It is the state that must keep the
  // newer result.
  await expect.poll(() => app.actions.filter(({ type }) => type.endsWith('Filter Options Success'))).toHaveLength(2);
  expect(app.store.selectSignal(selectFilterOptions)()).toEqual([{ locName: 'new' }]);
});

// The request names co-worker 3, so a waiting swap with 3 proves that it arrived, and one with 4
// doesn't.
test.each([
  ['this one', 3, ['Your shift swap request was sent']],
  ['one with another co-worker', 4, []],
])('after a lost response, the request counts as sent if %s waits for a decision', async (_, id, toasts) => {
  const app = await startApp({ area });
  // Sent without seconds and zone, unlike the times in `SWAP`, so the match also depends on
  // comparing up to the minute.
  const [myShift, otherShift] = ['07', '10'].map(day => ({
    startTime: `2031-03-${day}T07:00`,
    endTime: `2031-03-${day}T15:30`,
  }));
  app.server
    .on('POST', PtaSchedulePath.swaps, refusal(504))
    .on('GET', INBOX_ITEMS_PATH, { items: [{ source: PTA_SHIFT_SWAP_SOURCE, businessObjectId: '44' }], hasMore: false })
    .on('GET', PtaSchedulePath.swap, { ...SWAP, substitute: { ...SWAP.substitute, id } });
  const shiftSwap = {
    type: SWAP.type,
    substitute: SWAP.substitute,
    myShift,
    otherShift,
    comments: undefined,
    clientDate: '2031-03-01T08:00',
  };
  app.store.dispatch(PostShiftSwap({ shiftSwap }));
  // Waits for the outcome first. Otherwise the case without toasts would pass before anything had
  // happened.
  await expect
    .poll(() => app.actions.map(({ type }) => type))
    .toContainEqual(expect.stringMatching(/Post.*(Success|Fail)/));
  await expect.poll(() => app.toasts).toEqual(toasts);
});

test('a refused request stays as it was sent, and can be sent again', async () => {
  // Only shifts that haven't begun can be swapped.
  const [mine, other] = [30, 31].map(days => isoDay(addDays(new Date(), days)));
  const app = await openPtaPage('employee-schedule', server => server.on('GET', PtaSchedulePath.myWeek, []));
  // `shift` takes the answers off in turn: the first post is refused and the second accepted.
  const answers = [{ messages: [{ error: true, text: 'Too late.' }] }, { messages: [] }];
  app.server.on('POST', PtaSchedulePath.swaps, () => answers.shift());
  app.server
    .on('GET', PtaSchedulePath.substitutes, {
      entities: [{ empName: 'E3', empId: 3, fullName: 'Una Moss' }],
      index: 0,
      total: 1,
      hasMore: false,
    })
    .on('GET', PtaSchedulePath.employeeSchedule, [{ schedules: [shiftOn(other)] }]);
  void app.get(FormOpener).open(async () => PtaShiftSwapRequestComponent, { shift: shiftOn(mine) });
  const submit = async () => {
    trigger(await app.find('pta-shift-swap-request [data-automation=form-submit]'));
  };
  // The form is still empty, so this attempt must stop at the validation. The two bodies expected
  // at the end show that it sent nothing.
  await submit();
  await app.shows('Required');

  trigger(await app.find('pta-shift-swap-request [role=group]:last-of-type > zuv-button'));
  (await app.find('pta-shift-swap-select-coworker zuv-list-item')).dispatchEvent(new Event('zuvListItemClicked'));
  trigger(await app.find('pta-shift-swap-side-by-side .cell > zuv-button'));
  await app.shows(/You take.*Una Moss/);
  await submit();
  await app.press('Acknowledge');
  await app.shows('Too late.');
  await submit();
  await app.press('Acknowledge');
  await expect.poll(() => app.toasts).toEqual(['Your shift swap request was sent']);
  // `clientDate` depends on the clock, so only its form is checked.
  const body = {
    type: 2,
    substitute: { name: 'E3', id: 3, fullname: 'Una Moss' },
    myShift: { startTime: `${mine}T07:00`, endTime: `${mine}T15:30` },
    otherShift: { startTime: `${other}T07:00`, endTime: `${other}T15:30` },
    clientDate: expect.stringMatching(/^[\d-]{10}T\d\d:\d\d$/),
  };
  // Equal bodies show that the refusal left the user's choices in the form.
  expect(app.server.requests('POST', PtaSchedulePath.swaps).map(sent => sent.body)).toEqual([body, body]);
});
