/*
 * Drives the timesheet pages, their store and their API service against a scripted server, and
 * checks the screen, the toasts and the requests. A typical page test opens an address, waits for
 * a text that shows that the week has arrived, and only then swaps the server's answers and
 * presses a button or dispatches an action. This order matters: the first answer is what the user
 * has seen, and the later one is what has changed since. Where responses are lost or refused, the
 * week on the server decides whether a write counts as done.
 */
import { TestBed } from '@angular/core/testing';
import { isOutcomeOf } from '@frame/contracts';
import { DialogService } from '@frame/ui/dialog.service';
import { openPage, refusal, startApp } from '@tovira/testing';
import {
  AuthorizePtaWorkSummaries,
  DeletePtaEntry,
  LoadPtaEmployeeTimesheet,
  LoadPtaEmployeeTimesheetFail,
  PTA_CODE_FIELDS,
  PtaAttestRequestSuccess,
  PtaTimesheetPath as Path,
  PtaTimesheetsApiService,
  PtaTimesheetWriteFail,
  PtaTimesheetWriteSuccess,
  SavePtaDetail,
  SavePtaElapsedTimes,
  SendPtaAttestReply,
  SetPtaAbsent,
  SetPtaPartialAbsent,
  SubmitPtaTimeApprovals,
  type PtaCodeNames,
} from '@tovira/time/pta';
import { FormOpener } from '@tovira/ui';
import { firstValueFrom } from 'rxjs';
import * as area from '../timesheets.area';
import { injectAttestationRequests } from './attestation-requests';
import { attestationSteps, getStatus } from './day/day-status';
import { WEEK, answerOf, playPta, workSummary } from './testing';

const flags = ['PTA_MYSELF_TIMESHEET_VIEW', 'PTA_TEAM_TIMESHEET_VIEW', 'PTM_TEAM_TIMESHEET_VIEW'] as const;
const error = { error: true, text: 'A clock off is missing.' };
/**
 * Puts the employee and the week into the address, from which `ShownTimesheet` takes them. Here
 * "E1" is the user, who gets the decisions on their own week, and "E2" is somebody else, whose
 * week opens in the team view.
 */
const query = (empName: string) => new URLSearchParams({ empName, ...WEEK });

// The first row pairs an error with an approved attestation, so it would fail if the attestation
// were looked at first. In the third row the exception has `error: false`, so it doesn't count as
// an error, and the attestation decides.
test.each([
  [workSummary(3, { exceptions: [error] }, 'APPROVE'), 'STATUS_ERROR'],
  [workSummary(3, { exceptions: [error, error] }), 'STATUS_ERROR_PLURAL'],
  [workSummary(3, { exceptions: [{ ...error, error: false }] }, 'SHOWN'), 'STATUS_PENDING'],
  [workSummary(3), 'AUTH_ONLY'],
])('errors come before the attestation in the status of a day (%#)', (day, status) => {
  expect(getStatus(day)).toBe(status);
});

// The flag may be a boolean or the text "true". The last two rows differ only in the error: it
// takes away AUTHORIZE, but the manager can still reply to the rejection.
test.each([
  ['true', false, workSummary(3, {}, 'SHOWN'), ['REJECT', 'APPROVE']],
  [true, false, workSummary(3, {}, 'REJECT'), ['RESOLVED']],
  ['yes', false, workSummary(3, {}, 'PENDING'), []],
  [true, true, workSummary(3, {}, 'PENDING'), []],
  [true, true, workSummary(3, {}, 'REJECT'), ['AUTHORIZE', 'REPLY']],
  [true, true, workSummary(3, { exceptions: [error] }, 'REJECT'), ['REPLY']],
])('each side gets its own steps of an attestation (%#)', (flag, isTeamView, day, steps) => {
  expect(attestationSteps(flag, isTeamView, day, true).map(([step]) => step)).toEqual(steps);
});

test('the code summary adds up both ways, with missing cells as nothing', async () => {
  const app = await startApp();
  // Columns are hour types and rows are time codes. The second row holds a null and lacks its
  // second cell, and both must count as 0: REG is 400 + 0, OT is 30 + 0, WRK is 400 + 30, and TRN
  // is 0.
  app.server.on('GET', Path.codeSummary, {
    cols: ['REG', 'OT'],
    rows: ['WRK', 'TRN'],
    matrix: [{ row: [400, 30] }, { row: [null] }],
  });
  const { hourType, timeCode } = await firstValueFrom(
    app.get(PtaTimesheetsApiService).getCodeSummary('E1', WEEK.startDate, WEEK.endDate),
  );
  expect([hourType.minutes, ...hourType.details.map(({ minutes }) => minutes)]).toEqual([430, 400, 30]);
  expect([timeCode.minutes, ...timeCode.details.map(({ minutes }) => minutes)]).toEqual([430, 430, 0]);
});

test('a week that the server names in milliseconds begins on the same day on every device', async () => {
  vi.stubEnv('TZ', 'America/New_York');
  onTestFinished(() => void vi.unstubAllEnvs());
  // Proves that the time zone has taken effect: midnight UTC on 3 March is still 19:00 on 2 March
  // in New York. Without this check, the test could pass on a device in UTC even if the days were
  // read in local time.
  expect(new Date('2031-03-03T00:00Z').getDate()).toBe(2);
  const app = await startApp({ area });
  const [from, to] = [Date.UTC(2031, 2, 3), Date.UTC(2031, 2, 9)];
  const timesheet = app.get(PtaTimesheetsApiService).normalizeEmployeeTimesheet({ from, to, workSummaries: [] }, 'E1');
  expect(timesheet).toMatchObject({ startDate: '2031-03-03', endDate: '2031-03-09' });
});

test('"Authorize all" leaves out days that are locked, have errors, or are empty and not over yet', async () => {
  // Only `Date` is faked, so the timers that polling relies on keep running. The clock stands at
  // the morning of 7 March, which makes the 3rd a day that is over, the 7th one that has begun,
  // and the 8th and 9th days to come.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2031-03-07T09:00') });
  onTestFinished(() => void vi.useRealTimers());
  const days = [
    workSummary(3, { wrkMins: 0 }),
    workSummary(4, { readOnly: true }),
    workSummary(5, { exceptions: [error] }),
    workSummary(6),
    workSummary(7, { wrkMins: 0 }),
    workSummary(8, { wrkMins: 0 }),
    workSummary(9),
  ];
  const app = await openPage(`/employee-timesheets?${query('E2')}`, { area, flags, server: playPta(days) });
  app.server.on('POST', Path.authorize, {});
  // Four of the seven days have the default 480 minutes, the 4th, 5th, 6th and 9th, which makes
  // 1920 minutes or 32:00.
  await app.shows('32:00');
  expect(app.actions).toContainEqual(expect.objectContaining({ payload: { vaq: false, pta: true, ptm: true } }));
  (await app.find('pla-decision-button:last-of-type zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.toasts).toEqual(['Time authorized, except for days with errors or warnings']);
  // The 3rd is empty but over, so it can be authorized as a day without work. The 7th and 8th are
  // empty and may still get hours. The 9th is also to come, but it has hours already and is
  // included.
  expect(app.server.requests('POST', Path.authorize)[0].body).toEqual({ workSummaryIds: [3, 6, 9], authorized: true });
});

test.each([
  ['every open day has errors', { exceptions: [error] }, 'Days with errors or warnings must be corrected first.'],
  ['the week is still to come', { wrkMins: 0 }, 'There’s no time to authorize yet.'],
])('if %s, nothing is authorized, and the manager is told why', async (_reason, day, told) => {
  // The locked day has the same content as the open one but can't be authorized anyway, so the 5th
  // alone determines which reason the manager reads.
  const days = [workSummary(4, { ...day, readOnly: true }), workSummary(5, day)];
  const app = await openPage(`/employee-timesheets?${query('E2')}`, { area, flags, server: playPta(days) });
  app.server.on('POST', Path.authorize, {});
  await app.shows('Authorize all');
  (await app.find('pla-decision-button:last-of-type zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.toasts).toEqual([told]);
  expect(app.server.requests('POST', Path.authorize)).toEqual([]);
});

// In the second and fourth rows the only day is read-only, which makes `isLocked` true, and
// neither side is offered a decision.
test.each([
  ['E1', workSummary(3, {}, 'PENDING'), ['Confirm all days', 'Submit']],
  ['E1', workSummary(3, { readOnly: true }), []],
  ['E2', workSummary(3, {}, 'PENDING'), ['Unauthorize all', 'Authorize all']],
  ['E2', workSummary(3, { readOnly: true }), []],
])('the decisions on a week (%#)', async (empName, day, offered) => {
  const app = await openPage(`/employee-timesheets?${query(empName)}`, { area, flags, server: playPta([day]) });
  await app.shows('8:00');
  const buttons = [...app.page.querySelectorAll('pta-timesheet-decisions zuv-button')];
  expect(buttons.map(({ textContent }) => textContent.trim())).toEqual(offered);
});

// While both days are pending, neither carries the text. As soon as the 3rd is approved, the 4th
// is the exception in the week and says so.
test.each([
  ['PENDING', 0],
  ['APPROVE', 1],
] as const)('beside a day with the state %s, %i pending days say that they aren’t confirmed', async (state, count) => {
  const days = [workSummary(3, {}, state), workSummary(4, {}, 'PENDING')];
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta(days) });
  await app.shows('16:00');
  expect(app.text().match(/Not confirmed yet/g) ?? []).toHaveLength(count);
});

test.each([
  [{}, ['Add', 'Add', 'Add absence', 'Add work', 'Add']],
  [{ daily: false }, ['Add', 'Add']],
  [{ readOnly: true }, []],
])('a day with %o offers %o', async (changes, offered) => {
  const app = await openPage(`/pta-timesheet-day?${query('E1')}&workDate=2031-03-04`, {
    area,
    flags,
    server: playPta([workSummary(4, changes)]),
  });
  // Waits for the text of an empty section, because it shows that the day has loaded. The
  // read-only row expects no buttons, which a page that is still loading could fulfil as well.
  await app.shows('No premiums');
  expect(
    [...app.page.querySelectorAll('pla-section-heading :is(zuv-button, button)')].map(({ textContent }) =>
      textContent.trim(),
    ),
  ).toEqual(offered);
});

test('somebody with two jobs opens the record of the second one', async () => {
  // Gives the second record the date of the first, so that the date alone can't tell them apart.
  // Without `workSummaryId` in the query, `ShownTimesheet` falls back to the first record of the
  // day, which has 8:00 instead of 75 minutes, or 1:15.
  const { workDate } = workSummary(4);
  const app = await openPage(`/pta-timesheet-day?${query('E1')}&workDate=2031-03-04&workSummaryId=5`, {
    area,
    flags,
    server: playPta([workSummary(4), workSummary(5, { workDate, wrkMins: 75 })]),
  });
  await app.shows('1:15');
});

test('while a saved entry may be missing on the screen, no form opens for another one', async () => {
  const open = vi.fn();
  const app = await openPage(`/pta-timesheet-day?${query('E1')}&workDate=2031-03-04`, {
    area,
    flags,
    server: playPta([workSummary(4)]),
    providers: [{ provide: FormOpener, useValue: { open } }],
  });
  await app.shows('8:00');
  const reload = () => app.store.dispatch(LoadPtaEmployeeTimesheet({ empName: 'E1', ...WEEK }));
  // After a failed load the timesheet isn't current, although the old days are still there.
  // `settled` waits for a current one, so a form that is asked for now has to wait too.
  app.server.on('GET', Path.workSummaries, refusal(400));
  reload();
  await expect.poll(() => app.actions.some(({ type }) => type === LoadPtaEmployeeTimesheetFail.type)).toBe(true);
  const add = await app.find('pla-section-heading zuv-button');
  add.dispatchEvent(new Event('zuvMenuTrigger'));
  // The busy state shows that the press has been handled. Only then does it mean anything that no
  // form has opened.
  await expect.poll(() => add.getAttribute('aria-busy')).toBe('true');
  expect(open).not.toHaveBeenCalled();
  // The new answer has 75 minutes instead of 480, so the call below shows two things: the earlier
  // press is carried out once the load succeeds, and the form gets the fresh record, not the one
  // on screen when the button was pressed.
  app.server.on('GET', Path.workSummaries, answerOf([workSummary(4, { wrkMins: 75 })]));
  reload();
  await expect
    .poll(() => open.mock.calls)
    .toEqual([[expect.anything(), { workSummary: expect.objectContaining({ wrkMins: 75 }) }]]);
});

test('a deleted entry’s page is left as soon as the timesheet has reloaded', async () => {
  const detail = { id: 9, startTime: null, endTime: null, minutes: 480, rate: null };
  const app = await openPage(`/pta-work-detail?${query('E1')}&workDate=2031-03-04&entryType=WorkDetails&id=9`, {
    area,
    flags,
    server: playPta([workSummary(4, { workDetails: [detail] })]),
    providers: [{ provide: DialogService, useValue: { confirm: async () => true } }],
  });
  // The deletion itself succeeds, but from that moment on the week can't be loaded. Swapping the
  // answer inside the handler makes sure that it is the reload after the deletion that fails, not
  // an earlier one.
  app.server.on('POST', Path.deleteEntry, () => {
    app.server.on('GET', Path.workSummaries, refusal(400));
    return {};
  });
  await app.press('Delete');
  await app.shows('We couldn’t load the timesheet.');
  // This week no longer contains entry 9. Its page has nothing left to show, so the app goes to
  // the day.
  app.server.on('GET', Path.workSummaries, answerOf([workSummary(4)]));
  app.store.dispatch(LoadPtaEmployeeTimesheet({ empName: 'E1', ...WEEK }));
  await expect.poll(() => app.url).toContain('/pta-timesheet-day');
});

// A refusal comes in two shapes: as a failed response with a title, or as a successful response
// with a message marked `error: true`. Both must have the same effect.
test.each([
  refusal(400, { title: 'This day is approved time off.' }),
  { messages: [{ error: true, text: 'This day is approved time off.' }] },
])('refused changes show the reason, the week reloads, and it isn’t authorized without them (%#)', async refused => {
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta([workSummary(4)]) });
  await app.shows('8:00');
  app.server
    .on('POST', Path.absent, refused)
    .on('POST', Path.authorize, refusal(0))
    .on('GET', Path.workSummaries, answerOf([workSummary(4, { wrkMins: 75 })]));
  // The minutes are those that the reload brings, 75 and not 480, so a difference in hours can't
  // be the reason why the authorization is held back.
  const authorize = () =>
    app.store.dispatch(
      AuthorizePtaWorkSummaries({
        empName: 'E1',
        ...WEEK,
        minutes: { 4: 75 },
        workSummaryIds: [4],
        authorized: true,
      }),
    );
  app.store.dispatch(SetPtaAbsent({ workSummaryId: 4, timecodeName: 'SICK' }));
  // Dispatched right behind the absence, before its refusal is known. The authorization was meant
  // for the day with that change, so it must fail with the change instead of approving the day as
  // it was.
  authorize();
  await expect
    .poll(() => app.toasts)
    .toEqual(['This day is approved time off.', expect.stringContaining('a change you made just before')]);
  await app.shows('1:15');
  expect(app.server.requests('POST', Path.authorize)).toEqual([]);
  // The same request on its own does reach the server, where it gets no response. The different
  // toast shows that the first one was stopped by the refused change and not by this endpoint.
  authorize();
  await expect.poll(() => app.toasts.at(-1)).toContain('couldn’t confirm');
});

test('whoever confirms days whose hours have changed reads the new ones first', async () => {
  const app = await openPage(`/employee-timesheets?${query('E1')}`, {
    area,
    flags,
    server: playPta([workSummary(4, {}, 'PENDING')]),
    providers: [{ provide: DialogService, useValue: { confirm: async () => true } }],
  });
  await app.shows('8:00');
  // The page has shown 480 minutes, and the server now has 300. The first press therefore sends
  // nothing and names the new 5:00. By the second press the user has seen these hours, and the
  // confirmation goes out.
  app.server
    .on('POST', Path.attestations, {})
    .on('GET', Path.workSummaries, answerOf([workSummary(4, { wrkMins: 300 })]));
  // Matches enabled buttons only, so that a press doesn't go to one that is blocked while the days
  // are outdated or being changed.
  const confirm = async () =>
    (await app.find('pla-decision-button zuv-button:not([disabled])')).dispatchEvent(new Event('zuvMenuTrigger'));
  await confirm();
  await app.shows(/changes in the meantime.*5:00/);
  expect(app.server.requests('POST', Path.attestations)).toEqual([]);
  await confirm();
  await app.shows('Days confirmed');
});

// Only a change to something that the manager could see on the page counts, which is why the same
// kind of premium matters on the day page but not in the week. In the last row the day is
// authorized on the server already, so the aim is reached even though the hours went from 480 to
// 300.
test.each([
  ['a premium was added, and the page shows it', 'pta-timesheet-day', { premiums: [{ minutes: 60, rate: 2 }] }, true],
  ['a premium was added, but the page doesn’t show it', 'employee-timesheets', { premiums: [{ minutes: 60 }] }, false],
  ['hours have changed', 'employee-timesheets', { wrkMins: 300 }, true],
  ['somebody else has changed and authorized hours', 'employee-timesheets', { wrkMins: 300, authorized: true }, false],
])('a manager authorizes a day on which meanwhile %s', async (_what, page, changes, isTold) => {
  const app = await openPage(`/${page}?${query('E2')}&workDate=2031-03-04`, {
    area,
    flags,
    server: playPta([workSummary(4)]),
  });
  await app.shows('8:00');
  app.server.on('POST', Path.authorize, {}).on('GET', Path.workSummaries, answerOf([workSummary(4, changes)]));
  (await app.find('pla-decision-button:last-of-type zuv-button:not([disabled])')).dispatchEvent(
    new Event('zuvMenuTrigger'),
  );
  await expect
    .poll(() => app.toasts)
    .toEqual([expect.stringContaining(isTold ? 'changes in the meantime' : 'Time authorized')]);
});

test('two approvals at the same time each get their own outcome', async () => {
  const app = await startApp({ providers: [area.provideArea()] });
  // Neither message is marked as an error, so the approval still succeeds, and their texts are
  // joined into its outcome.
  const messages = [{ text: 'Early' }, { text: 'Late' }];
  app.server.on('POST', Path.attestations, { messages }).on('POST', Path.workmail, refusal(500));
  // There is no component here to supply an injection context, so the test supplies one itself.
  const send = TestBed.runInInjectionContext(() => injectAttestationRequests(() => null));
  const texts = ['pta.timesheets.replied', 'pta.timesheets.reply_failed'] as const;
  // Both are under way before either is awaited. The failure of the reply must not reach the
  // approval, nor the messages of the approval the reply.
  const [approval, reply] = await Promise.all([
    send(SubmitPtaTimeApprovals({ attestApprovals: { timeApprovals: [] } }), texts),
    send(SendPtaAttestReply({ sendWorkmailDto: { attestationId: 1, message: 'No' } }), texts),
  ]);
  expect(reply).toMatchObject({ failed: true, text: expect.stringContaining('couldn’t be sent') });
  expect(approval).toMatchObject({ failed: false, text: 'Early,Late' });
});

test('while an approval is being sent, another week opens without its outcome', async () => {
  let answer: ((response: object) => void) | undefined;
  const app = await openPage(`/employee-timesheets?${query('E1')}`, {
    area,
    flags,
    // Keeps the response to the confirmation open until the test calls `answer`, so that the week
    // can be changed while the request is still under way.
    server: server =>
      playPta([workSummary(3, {}, 'PENDING')])(server).on(
        'POST',
        Path.attestations,
        () => new Promise(resolve => (answer = resolve)),
      ),
    providers: [{ provide: DialogService, useValue: { confirm: async () => true } }],
  });
  await app.shows('8:00');
  const press = async (selector: string) =>
    (await app.find(`${selector} zuv-button`)).dispatchEvent(new Event('zuvMenuTrigger'));
  await press('pta-timesheet-decisions');
  // The resolver exists only once the request has arrived. Moving on earlier could change the week
  // before anything was sent.
  await expect.poll(() => answer).toBeDefined();
  await press('pla-date-range-toolbar');
  await expect.poll(() => app.url).toContain('startDate=2031-02-24&endDate=2031-03-02');
  answer!({ messages: [] });
  // The outcome belongs to a week that is no longer shown. So the toast begins with the dates of
  // that week, and the banner check below makes sure that the new week doesn't display it as its
  // own.
  await expect.poll(() => app.toasts).toEqual([expect.stringMatching(/^Mar 3.+9, 2031: Days confirmed/)]);
  expect(app.page.querySelector('zuv-banner')).toBeNull();
});

test('a reply whose response was lost counts as sent if the server has it', async () => {
  // An older reply already has the same text, so finding "No" on the server proves nothing by
  // itself. The new reply must still be sent, once, and be recognized as an additional one.
  const replies: { replyDate: string; message: string }[] = [{ replyDate: '2025-03-03T08:00:00Z', message: 'No' }];
  const server = playPta([]);
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server });
  app.server
    .on('GET', Path.workSummaries, () => answerOf([workSummary(4, { attestMessage: replies })]))
    .on('POST', Path.workmail, () => {
      // Storing the reply before refusing plays a request that arrived but whose response was
      // lost. The week is built anew for each GET, so a later load includes the reply.
      replies.push({ replyDate: '2025-03-04T08:00:00Z', message: 'No' });
      return refusal(0);
    });
  const send = TestBed.runInInjectionContext(() => injectAttestationRequests(() => null));
  const texts = ['pta.timesheets.replied', 'pta.timesheets.reply_failed'] as const;
  const outcome = () => send(SendPtaAttestReply({ sendWorkmailDto: { attestationId: 4, message: 'No' } }), texts);
  expect(await outcome()).toMatchObject({ failed: false });
  expect(app.server.requests('POST', Path.workmail)).toHaveLength(1);
});

test('an approval and a deletion whose response was lost are done if the server has them', async () => {
  const detail = { id: 9, startTime: null, endTime: null, minutes: 480, rate: null };
  const days = [workSummary(3, { workDetails: [detail] }, 'PENDING')];
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta(days) });
  await app.shows('8:00');
  // The server's state after both writes: the 3rd is approved, and detail 9 is gone. Each POST
  // below is answered with a 504 all the same, so only this week can show what has happened.
  const done = [workSummary(3, {}, 'APPROVE')];
  playPta(done)(app.server);
  for (const path of [Path.attestations, Path.deleteEntry]) app.server.on('POST', path, refusal(504));
  const approval = { id: 30, state: 'APPROVE', comment: null } as const;
  const day = { empName: 'E1', day: '2031-03-03' };
  // The last deletion names record 4, which the week doesn't contain. An entry that is missing
  // along with its whole record is no proof of a deletion, so this one fails.
  const outcomes = [
    [SubmitPtaTimeApprovals({ attestApprovals: { timeApprovals: [approval] } }), PtaAttestRequestSuccess],
    [DeletePtaEntry({ ...day, workSummaryId: 3, entryType: 'WorkDetails', id: 9 }), PtaTimesheetWriteSuccess],
    [DeletePtaEntry({ ...day, workSummaryId: 4, entryType: 'WorkDetails', id: 9 }), PtaTimesheetWriteFail],
  ] as const;
  for (const [write, outcome] of outcomes) {
    app.store.dispatch(write);
    await expect.poll(() => app.actions.find(action => isOutcomeOf(write, action))?.type).toBe(outcome.type);
  }
});

test('hours that somebody else has corrected since the form opened are told before they are replaced', async () => {
  const detail = { id: 9, startTime: '2031-03-03T08:00:00Z', endTime: '2031-03-03T16:00:00Z', minutes: 480, rate: 20 };
  // The form was opened with 8:00 to 16:00 and 480 minutes, passed as `shown`, while the server
  // now has a start at 9:00 and 420 minutes.
  const corrected = { ...detail, startTime: '2031-03-03T09:00:00Z', minutes: 420 };
  const noCodes = Object.fromEntries(PTA_CODE_FIELDS.map(field => [field, null])) as PtaCodeNames;
  const days = [workSummary(3, { workDetails: [corrected] })];
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta(days) });
  await app.shows('8:00');
  app.server.on('POST', Path.details, { messages: [] });
  const later = { endTime: '2031-03-03T17:00:00.000Z', minutes: 540 };
  const payload = {
    empName: 'E1',
    day: '2031-03-03',
    detail: { ...detail, ...noCodes, ...later, workSummaryId: 3, entryType: 'WorkDetails', rate: 20 },
    shown: detail,
  } as const;
  // Two separate actions with the same payload, so that `isOutcomeOf` can tell the outcome of the
  // first save from that of the second.
  const [first, second] = [SavePtaDetail(payload), SavePtaDetail(payload)];
  const outcomeOf = (write: typeof first) => app.actions.find(action => isOutcomeOf(write, action));
  app.store.dispatch(first);
  // The first save is held back and names the current times. The dots in the pattern accept
  // whichever space the locale puts before AM and PM.
  await expect
    .poll(() => outcomeOf(first))
    .toMatchObject({
      payload: { error: { translationParams: { now: expect.stringMatching(/^9:00.AM – 4:00.PM$/) } } },
    });
  app.store.dispatch(second);
  await expect.poll(() => outcomeOf(second)?.type).toBe(PtaTimesheetWriteSuccess.type);
  // Just one request went out, that of the second save. It keeps the start at 8:00 from the form,
  // so a user who has been told may replace the correction: 8:00 to 17:00 is 540 minutes.
  expect(app.server.requests('POST', Path.details).map(({ body }) => body)).toMatchObject([
    { startTime: '2031-03-03T08:00:00.000Z', endTime: later.endTime, minutes: 540 },
  ]);
});

test('a changed entry whose response was lost is done if the server has it, also with times in its own format', async () => {
  const detail = { id: 9, startTime: '2031-03-03T08:00:00Z', endTime: '2031-03-03T16:00:00Z', minutes: 480, rate: 20 };
  const elapsed = { ovrId: 5, ovrDate: '2031-03-03T00:00:00Z', minutes: 60 };
  const noCodes = Object.fromEntries(PTA_CODE_FIELDS.map(field => [field, null])) as PtaCodeNames;
  const days = [workSummary(3, { workDetails: [detail], elapsedTimes: [elapsed] })];
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta(days) });
  await app.shows('8:00');
  const day = { empName: 'E1', day: '2031-03-03', workSummaryId: 3 };
  const later = { endTime: '2031-03-03T17:00:00.000Z', minutes: 540 };
  // The detail is sent without a rate, while the server keeps 20, and its start time comes back
  // without milliseconds. Neither difference may make the saved entry look unsaved.
  const writes = [
    SavePtaDetail({
      ...day,
      detail: { ...detail, ...noCodes, ...later, workSummaryId: 3, entryType: 'WorkDetails', rate: null },
      shown: detail,
    }),
    SavePtaElapsedTimes({
      ...day,
      elapsedTimes: { empId: 1, worksDate: elapsed.ovrDate, elapsedtimes: [{ ...elapsed, ...noCodes, minutes: 90 }] },
      shown: elapsed,
    }),
  ];
  // Puts both changes into the week and then answers with a 504, as if the response had been lost
  // after saving.
  const save = () => {
    const saved = { workDetails: [{ ...detail, ...later }], elapsedTimes: [{ ...elapsed, minutes: 90 }] };
    app.server.on('GET', Path.workSummaries, answerOf([workSummary(3, saved)]));
    return refusal(504);
  };
  for (const path of [Path.details, Path.elapsedTimes]) app.server.on('POST', path, save);
  for (const write of writes) {
    // Goes back to the unchanged week before each write. The answer from `save` contains both
    // changes, so otherwise the second write would find its 90 minutes there before it had sent
    // anything.
    app.server.on('GET', Path.workSummaries, answerOf(days));
    app.store.dispatch(write);
    await expect
      .poll(() => app.actions.find(action => isOutcomeOf(write, action))?.type)
      .toBe(PtaTimesheetWriteSuccess.type);
  }
});

test('a rejection that the server refuses at the second try is done if it has the same comment', async () => {
  // The day is rejected already, as after a first try that got through. A refusal of the same
  // comment then means that the work is done, but with another comment the user's new text hasn't
  // been saved, and the refusal stands.
  const days = [workSummary(3, {}, 'REJECT')];
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta(days) });
  await app.shows('8:00');
  app.server.on('POST', Path.attestations, { messages: [{ error: true, text: 'Answered already.' }] });
  const send = TestBed.runInInjectionContext(() => injectAttestationRequests(() => null));
  const reject = (comment: string) =>
    send(SubmitPtaTimeApprovals({ attestApprovals: { timeApprovals: [{ id: 30, state: 'REJECT', comment }] } }), [
      'pta.timesheets.rejected',
      'pta.timesheets.reject_failed',
    ]);
  expect(await reject('Too few')).toMatchObject({ failed: false });
  expect(await reject('Too many')).toMatchObject({ failed: true, text: 'Answered already.' });
});

test('the first elapsed time of a day can still be deleted after somebody has added a second one', async () => {
  const elapsed = (ovrId: number, minutes: number) => ({ ovrId, ovrDate: '2031-03-03T00:00:00Z', minutes });
  const days = [workSummary(3, { elapsedTimes: [elapsed(5, 60), elapsed(6, 15)] })];
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta(days) });
  await app.shows('8:00');
  app.server.on('POST', Path.deleteEntry, {});
  const day = { empName: 'E1', day: '2031-03-03' };
  // Without an id, the deletion means the first elapsed time of the day. The request must name it,
  // 5, and leave alone the 15 minutes with the id 6.
  app.store.dispatch(DeletePtaEntry({ ...day, workSummaryId: 3, entryType: 'ElapsedDetails', id: null }));
  await expect
    .poll(() => app.server.requests('POST', Path.deleteEntry).map(({ body }) => body))
    .toEqual([{ workSummaryId: 3, entryType: 'ElapsedDetails', id: 5 }]);
});

test('an absence whose response was lost is not added twice', async () => {
  const app = await openPage(`/employee-timesheets?${query('E1')}`, { area, flags, server: playPta([workSummary(4)]) });
  await app.shows('8:00');
  app.server.on('POST', Path.partialAbsent, refusal(504));
  const day = { empName: 'E1', day: '2031-03-04' };
  const absence = { workSummaryId: 4, timecodeName: 'SICK', startTime: null, endTime: null, comments: null };
  const outcomeOf = async () => {
    // Creates a new action for each try, because the outcome of the first one stays in the list of
    // actions and would otherwise be found again.
    const write = SetPtaPartialAbsent({ ...day, partialAbsentDto: absence });
    app.store.dispatch(write);
    // `expect.fail` throws while there is no outcome yet, which makes `waitFor` try again.
    return vi.waitFor(() => app.actions.find(action => isOutcomeOf(write, action))?.type ?? expect.fail());
  };
  expect(await outcomeOf()).toBe(PtaTimesheetWriteFail.type);
  const timecode = { id: 1, name: 'SICK', locName: 'Sick' };
  // The first try failed because the week showed no absence. Now it has appeared, so the second
  // try counts as done without another request.
  app.server.on(
    'GET',
    Path.workSummaries,
    answerOf([
      workSummary(4, { workDetails: [{ id: 9, startTime: null, endTime: null, minutes: 480, rate: null, timecode }] }),
    ]),
  );
  expect(await outcomeOf()).toBe(PtaTimesheetWriteSuccess.type);
  expect(app.server.requests('POST', Path.partialAbsent)).toHaveLength(1);
});

test('the team list continues after a page of employees without time', async () => {
  // Only the last of the 31 employees, number 30, has time. The first page of 30 therefore yields
  // no rows, and the list must fetch the next one by itself to show anything.
  const employee = (id: number) => ({
    employee: { id, name: `E${id}`, fullname: `Worker ${id}` },
    timesheet: answerOf(id < 30 ? [] : [workSummary(3), workSummary(4, { exceptions: [error] })]),
    timeAttestations: [workSummary(3, {}, 'SHOWN').timeAttestation],
  });
  const app = await openPage('/team-timesheets', {
    area,
    flags,
    // The index arrives as text, so the handler turns it into a number before adding 30; otherwise
    // "30" and 30 would be joined to "3030".
    server: server =>
      playPta([])(server)
        .on('GET', Path.managedTeams, {
          entities: [{ id: 1, name: 'T1', locName: 'Bakery' }],
          index: 0,
          hasMore: false,
        })
        .on('GET', Path.teamWorkSummaries, ({ query: { index } }: { query: Record<string, string> }) => ({
          entities: Array.from({ length: 31 }, (_, id) => employee(id)).slice(+index, +index + 30),
        })),
  });
  // Two days of 480 minutes make 16:00. One has an error, neither is authorized, and the single
  // attestation is still unconfirmed. The optional spaces allow for the way the texts of
  // neighbouring elements are joined.
  await app.shows(/Worker 30 ?1 error ?Employee hasn’t confirmed 1 day yet ?2 days not authorized yet ?16:00/);
  expect(app.page.querySelectorAll('zuv-list-item')).toHaveLength(1);
});
