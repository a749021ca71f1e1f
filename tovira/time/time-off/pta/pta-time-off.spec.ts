/*
 * Tests PTA time off from formatting up to whole pages. Most tests open a page by its URL against
 * a server with prepared answers, act on rendered elements or dispatch store actions, and then
 * look at texts, toasts, posted bodies or recorded actions. Where the data on the server has to
 * change midway, a test registers another answer for the same path after the page has loaded.
 * Refusals with 504 stand for writes whose response was lost, so the app must find out from a
 * reload whether they were saved.
 */
import { mayLeavePage } from '@bindings/open-overlays';
import { openPage, refusal, startApp } from '@tovira/testing';
import { PtaFormName, PtaPath } from '../../pta';
import { LoadPtaAccessibleElements } from '../../pta/user-context/pta-user-context.slice';
import * as area from '../../time.area';
import { prepareRequestForSubmission } from './pta-request-rules';
import { PtaDayTimeRangePipe } from './pta-request-status';
import { PtaTimeOffElement, PtaTimeOffPath } from './pta-time-off-api';
import {
  CreatePtaTimeOffRequest,
  CreatePtaTimeOffRequestFail,
  CreatePtaTimeOffRequestSuccess,
  DecidePtaTimeOffDays,
  LoadPtaTimeOffRequestFail,
} from './pta-time-off.slice';

// Times are hours and minutes run together, as a number or a string: 800 is 8:00 and '1630' is
// 16:30. Midnight is 0, so it must not be mistaken for a missing time, and 30 is half past
// midnight. A missing end gives the fallback text, and no day at all gives null.
test.each([
  [{ from: 800, to: '1630' }, 'P 8:00 - 16:30'],
  [{ from: 0, to: 30 }, 'P 0:00 - 0:30'],
  [{ from: 800, to: null }, 'all day'],
  [null, null],
])('the times %o read %s', (day, text) => {
  expect(new PtaDayTimeRangePipe().transform(day, 'P', 'all day')).toBe(text);
});

test('a request has an entry for each day, with times only for part of a day', () => {
  const type = { name: 'VAC', locName: 'Vacation', fullDay: false, payCurrent: false };
  // The times carry an offset of +13:00, yet 09:05 must come out as 0905 whatever the time zone of
  // the machine. In US time zones the clocks go forward on 9 March 2031: midnight of the 8th plus
  // 48 hours is 01:00 on the 10th, so counting in steps of 24 hours could lose the last day.
  const values = {
    dateRange: { startDate: '2031-03-08', endDate: '2031-03-10' },
    startTime: '2031-01-01T09:05:00+13:00',
    endTime: '2031-01-01T13:00:00+13:00',
    comments: '',
    payCurrent: true,
  };
  const whole = prepareRequestForSubmission({ ...values, partialDay: false }, type, null).days;
  expect(whole.map(({ date }) => date)).toEqual(['2031-03-08', '2031-03-09', '2031-03-10']);
  // The form asks for payCurrent, but this type doesn't allow it, so payInAdv is null. A null
  // reason is sent as an empty object. The start and end times are still among the form's values
  // and must be left out for a whole day.
  expect(whole[0]).toMatchObject({ fullDay: true, payInAdv: null, reason: {} });
  expect(whole[0]).not.toHaveProperty('from');

  // The same values with a type that allows payCurrent: now the true from the form gets through.
  const [part] = prepareRequestForSubmission({ ...values, partialDay: true }, { ...type, payCurrent: true }, null).days;
  expect(part).toMatchObject({ fullDay: false, from: '0905', to: '1300', payInAdv: true });
});

test('a manager without time off of their own finds the team’s requests', async () => {
  const employee = { id: 7, name: 'E7', fullname: 'Otto Lind' };
  const days = [{ id: 1, date: '2031-03-05', status: 'PENDING', type: { name: 'VAC', locName: 'Vacation' } }];
  // Only the team flag is set and only the team's path gets an answer here, so the row has to come
  // from that request alone.
  const app = await openPage('/time-off-requests-list', {
    area,
    flags: ['PTA_TEAM_TIME_OFF_VIEW'],
    server: server =>
      server.on('GET', PtaTimeOffPath.teamRequests, {
        entities: [{ id: 1, value: { id: 1, employee, submitDate: '2031-02-01', days } }],
        index: 0,
        total: 1,
        hasMore: false,
      }),
  });
  await app.shows('Otto Lind');
});

test('if the permissions are refused, the hub says so, and requests them again only when asked to', async () => {
  const app = await openPage('/time-off', {
    area,
    flags: ['PTA_MYSELF_TIME_OFF_VIEW'],
    server: server =>
      server
        .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
        .on('GET', PtaPath.userLocale, { time12h: false })
        .on('GET', PtaTimeOffPath.types, [])
        .on('GET', PtaTimeOffPath.requests, { entities: [], index: 0, hasMore: false })
        .on('GET', PtaTimeOffPath.balances, { entities: [], index: 0, hasMore: false })
        .on('GET', PtaPath.accessibleElements, refusal(403)),
  });
  await app.shows('Something went wrong');
  // Exactly one request is expected: a page that asked again by itself after the 403 would have
  // recorded more.
  expect(app.actions.filter(({ type }) => type === LoadPtaAccessibleElements.type)).toHaveLength(1);
  // Takes the place of the refusal, so that the next request for the permissions succeeds.
  app.server.on('GET', PtaPath.accessibleElements, {
    mapOfAccessibleFormElements: { [PtaFormName.TIME_OFF_CALENDAR]: { [PtaTimeOffElement.BALANCES]: 'VIEW' } },
  });
  const tryAgain = await app.find('pta-time-off-balances-list-summary zuv-button');
  // The app's templates listen for zuvMenuTrigger on these buttons, so the tests dispatch that
  // event instead of a click.
  tryAgain.dispatchEvent(new CustomEvent('zuvMenuTrigger'));
  await app.find('pta-time-off-balances-list');
});

/**
 * Opens the manager's detail page of request 7 with pending days, and gives the same answer to
 * every decision that is posted. Each id is also the day of March: [3, 4] gives 2031-03-03 and
 * 2031-03-04. The date has a fixed zero before the id, so ids must stay between 1 and 9.
 */
const openDecision = (answer: object, dayIds = [1]) => {
  const type = { name: 'VAC', locName: 'Vacation' };
  const days = dayIds.map(id => ({ id, date: `2031-03-0${id}`, status: 'PENDING', type, fullDay: true }));
  const employee = { id: 7, name: 'E7', fullname: 'Otto Lind' };
  return openPage('/pta-time-off-requests-detail-manager/7', {
    area,
    flags: ['PTA_TEAM_TIME_OFF_VIEW'],
    server: server =>
      server
        .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
        .on('GET', PtaPath.userLocale, { time12h: false })
        .on('GET', PtaPath.accessibleElements, {
          mapOfAccessibleFormElements: { [PtaFormName.TIME_OFF_CALENDAR]: { [PtaTimeOffElement.DECIDE]: 'ACT' } },
        })
        .on('GET', PtaTimeOffPath.request, {
          timeOffRequestDto: { id: 7, employee, submitDate: '2031-02-01', days },
        })
        .on('POST', PtaTimeOffPath.decision, answer),
  });
};

test('the comment of a denial that failed isn’t offered for an approval', async () => {
  const app = await openDecision(refusal(503));
  (await app.find('zuv-checkbox')).dispatchEvent(new CustomEvent('zuvCheckboxChanged', { detail: { checked: true } }));
  const ask = async (button: string) => {
    // The buttons are told apart by position: the first denies, the last approves.
    (await app.find(`pla-footer-buttons zuv-button:${button}`)).dispatchEvent(new CustomEvent('zuvMenuTrigger'));
    return app.find<HTMLInputElement>('ion-alert input, input.alert-input');
  };
  const comment = await ask('first-child');
  comment.value = 'Too many are away';
  // Setting the value from a script fires no input event, so the app would not learn of the text
  // without this one.
  comment.dispatchEvent(new Event('input', { bubbles: true }));
  await app.press('OK');
  // The toast shows that the refusal has arrived. Asking again before that would not test what is
  // left after a failure.
  await expect.poll(() => app.toasts).toHaveLength(1);
  expect((await ask('last-child')).value).toBe('');
  await app.press('Cancel');
  await app.shows('Full day');
});

test('a day that the manager has left out stays left out after a refusal and a failed reload', async () => {
  const app = await openDecision(refusal(503), [1, 2]);
  // The first checkbox belongs to day 1, so only day 2 remains to be decided.
  (await app.find('zuv-checkbox')).dispatchEvent(new CustomEvent('zuvCheckboxChanged', { detail: { checked: false } }));
  const button = await app.find<HTMLZuvButtonElement>('pla-footer-buttons zuv-button:last-child');
  const approve = async () => {
    // The button is disabled while the request is sent or isn't up to date, and an event
    // dispatched then would prove nothing.
    await expect.poll(() => button.disabled).toBe(false);
    button.dispatchEvent(new CustomEvent('zuvMenuTrigger'));
    await app.press('OK');
  };
  await approve();
  await expect.poll(() => app.toasts).toHaveLength(1);
  // Fakes a reload that failed. The page then no longer holds current data, which the disabled
  // button shows.
  app.store.dispatch(LoadPtaTimeOffRequestFail({ id: 7, error: refusal(503) }));
  await expect.poll(() => button.disabled).toBe(true);
  // Being online again makes the page load the request once more, and approve waits until that has
  // enabled the button.
  window.dispatchEvent(new Event('online'));
  await approve();
  const sent = () => app.server.requests('POST', PtaTimeOffPath.decision).map(({ body }) => body);
  const decision = { todIdsToApprove: [2], todIdsToDeny: [], comments: '' };
  // Both bodies must be equal. Had the reload reset the checkboxes, the second would approve [1,
  // 2].
  await expect.poll(sent).toEqual([decision, decision]);
});

test('the notice of a decision names only the days that were decided', async () => {
  const app = await openDecision({ messages: [] }, [3, 4, 5, 6]);
  await app.shows('Full day');
  const approveRequest = { todIdsToApprove: [3, 4, 6], todIdsToDeny: [], comments: '' };
  // Dispatched directly, so that the ids can have a gap. Days 3 and 4 are neighbours and become a
  // range, 6 stands alone, and 5 is still pending and must not be named. In the pattern, \s
  // accepts any kind of space around the dash, such as the thin ones that Intl can put there.
  app.store.dispatch(DecidePtaTimeOffDays({ id: 7, approveRequest }));
  await expect
    .poll(() => app.toasts)
    .toEqual([expect.stringMatching(/^Mar 3\s–\s4, 2031, Mar 6, 2031: Days approved$/)]);
});

test('a tapped notification asks before a comment is lost', async () => {
  const app = await openDecision({});
  (await app.find('zuv-checkbox')).dispatchEvent(new CustomEvent('zuvCheckboxChanged', { detail: { checked: true } }));
  (await app.find('pla-footer-buttons zuv-button')).dispatchEvent(new CustomEvent('zuvMenuTrigger'));
  const comment = await app.find<HTMLInputElement>('input.alert-input');
  comment.value = 'Too many are away';
  // The order matters: "Discard" removes the prompt, so "Keep editing" has to come first.
  for (const [answer, mayLeave] of [
    ['Keep editing', false],
    ['Discard', true],
  ] as const) {
    // Not awaited yet, because the promise settles only after one of the buttons below has been
    // pressed.
    const isLeaving = mayLeavePage();
    await app.press(answer);
    expect(await isLeaving).toBe(mayLeave);
    expect(comment.isConnected && comment.value === 'Too many are away').toBe(!mayLeave);
  }
});

// Each row gives the status found after the decision, the answer to the POST, a part of the toast
// and, optionally, the comment saved with the day. That comment is by default the one that was
// sent. An approval after a 504 therefore counts as the manager's own, while a denial leaves the
// outcome unconfirmed. In the last row the saved comment is 'No', so the approval belongs to
// somebody else.
test.each([
  ['whose approval was saved although the response was lost', 'Approved', refusal(504), 'Days approved'],
  ['that another manager denied while the response was lost', 'Denied', refusal(504), 'couldn’t confirm'],
  ['that another manager approved first', 'Approved', { messages: [{ error: true, text: 'Too late.' }] }, 'Too late.'],
  [
    'that another manager approved with a comment of their own',
    'Approved',
    refusal(409, { title: 'Too late.' }),
    'Too late.',
    'No',
  ],
])('a day %s shows as %s', async (_what, status, response, toast, conclusionComment = 'Have fun') => {
  const type = { name: 'VAC', locName: 'Vacation' };
  const requestWith = (status: string) => ({
    timeOffRequestDto: {
      id: 7,
      employee: { id: 7, name: 'E7', fullname: 'Otto Lind' },
      submitDate: '2031-02-01',
      days: [{ id: 1, date: '2031-03-05', status, type, fullDay: true, conclusionComment }],
    },
  });
  const app = await openPage('/pta-time-off-requests-detail-manager/7', {
    area,
    flags: ['PTA_TEAM_TIME_OFF_VIEW'],
    server: server =>
      server
        .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
        .on('GET', PtaPath.userLocale, { time12h: false })
        .on('GET', PtaPath.accessibleElements, { mapOfAccessibleFormElements: {} })
        .on('GET', PtaTimeOffPath.request, requestWith('PENDING'))
        .on('POST', PtaTimeOffPath.decision, response),
  });
  await app.shows('Pending');
  // Registered only after "Pending" is shown, so the first load sees the old status and the reload
  // after the decision sees the new one.
  app.server.on('GET', PtaTimeOffPath.request, requestWith(status.toUpperCase()));
  const approveRequest = { todIdsToApprove: [1], todIdsToDeny: [], comments: 'Have fun' };
  app.store.dispatch(DecidePtaTimeOffDays({ id: 7, approveRequest }));
  await app.shows(status);
  expect(app.toasts.join()).toContain(toast);
});

// Each row changes the day that the server lists after the lost response. A reason that is missing
// there doesn't count as a difference, but another reason does, and so does an end at 1500 instead
// of 1300.
test.each([
  [{}, true],
  [{ reason: undefined }, true],
  [{ to: 1500 }, false],
  [{ reason: { name: 'CARE' } }, false],
])('a new request with %o in the list counts as the one whose response was lost: %s', async (changes, isSame) => {
  const app = await startApp({ area });
  const type = { name: 'SICK', locName: 'Sick leave' };
  const reason = { name: 'ILL', desc: null, locName: 'Illness' };
  // The server lists the times as numbers, 905, whereas the request is sent with '0905', so the
  // comparison has to treat the two as equal.
  const day = { id: 1, date: '2031-03-10', type, status: 'PENDING', from: 905, to: 1300, reason, ...changes };
  let entities: object[] = [];
  // A function, so that each GET reads the current entities: none before the POST, one after it.
  app.server
    .on('GET', PtaTimeOffPath.requests, () => ({ entities, index: 0, hasMore: false }))
    .on('POST', PtaTimeOffPath.requests, () => {
      // The request is saved before the 504 is returned, which is what a lost response looks like
      // from the app.
      entities = [{ id: 1, value: { id: 1, employee: { name: 'E1' }, days: [day] } }];
      return refusal(504);
    });
  const values = {
    dateRange: { startDate: '2031-03-10', endDate: '2031-03-10' },
    partialDay: true,
    startTime: '2031-01-01T09:05:00Z',
    endTime: '2031-01-01T13:00:00Z',
    comments: '',
    payCurrent: null,
  };
  app.store.dispatch(
    CreatePtaTimeOffRequest(
      prepareRequestForSubmission(values, { ...type, fullDay: false, payCurrent: false }, reason),
    ),
  );
  const outcome = isSame ? CreatePtaTimeOffRequestSuccess : CreatePtaTimeOffRequestFail;
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(outcome.type);
});
