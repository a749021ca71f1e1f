/*
 * Opens the timesheet routes against a fake gateway and checks the text a user sees, the toasts
 * and the requests sent. The shared open() sets default answers, which a test replaces up front or
 * halfway, to imitate a server whose data has changed or whose response got lost. Tests then press
 * buttons or dispatch actions and poll until the outcome arrives. Two tests call the totals
 * functions directly, without a page. Many cases turn on one idea: the client compares what the
 * user has seen, or has tried to do, with what the server holds now.
 */
import { openPage, refusal, type FakeGateway } from '@tovira/testing';
import {
  ApprovePtmTimesheets,
  ChangePtmTimesheetFail,
  ChangePtmTimesheetSuccess,
  DeletePtmTimeEntry,
  OpenPtmTimesheet,
  PtmPath,
  PtmTimesheetPath as Path,
  SavePtmTimeEntry,
  SetManagerFilterGroupOptions,
  SetStatusFilter,
  ShowPtmTimesheet,
  SubmitPtmTimesheet,
  type PtmDayPart,
  type PtmTeamSummariesRequest,
  type PtmTimesheetManagerSettings,
} from '@tovira/time/ptm';
import * as area from '../timesheets.area';
import { getTotalBuckets, seenHoursOf, seenPayOf } from './employee/timesheet-totals';
import { SETTINGS, entry, timesheet } from './ptm-timesheets.testing';

type Flag = 'PTM_MYSELF_TIMESHEET_VIEW' | 'PTM_TEAM_TIMESHEET_VIEW';
const MANAGER: Flag[] = ['PTM_MYSELF_TIMESHEET_VIEW', 'PTM_TEAM_TIMESHEET_VIEW'];
/**
 * The date is the first day of the period in the fixture, which runs from March 2 to March 15.
 */
const PERIOD = 'employee-timesheets?currentDate=2020-03-02';

/**
 * Opens a route as employee 1, with the rights to the own and the team's timesheets unless `flags`
 * says otherwise.
 */
const open = (route: string, more: (server: FakeGateway) => unknown = () => undefined, flags = MANAGER) =>
  openPage(route, {
    area,
    flags,
    server: server => {
      // Employees 2 and 3 are on the approval list, so 4 is an outsider. A timesheet request
      // without an empId is answered for employee 1, because the own timesheet is requested that
      // way.
      server
        .on('GET', PtmPath.empIdByEeid, { empId: 1 })
        .on('GET', Path.teamMembers, { responses: [2, 3].map(empId => ({ empId, canApprove: true })) })
        .on('GET', Path.timesheet, ({ query: { empId = 1 } }) => ({
          responses: timesheet({ empId: Number(empId), employeeName: `Person ${empId}` }),
        }));
      // Runs after the defaults, so that a test's answer for the same path takes their place.
      more(server);
    },
  });

// Level 2 is left out of the input and must count as nothing: 1 + 0.5 = 1.5. With 0 regular hours
// the first bucket stays, as 0, instead of disappearing.
test('overtime of all levels is summed, also in a period without regular hours', () => {
  const hours = (totalRegHours: number) =>
    getTotalBuckets({ totalRegHours, totalOvertime1: 1, totalOvertime3: 0.5 }).map(({ hours }) => hours);
  expect([hours(8), hours(0)]).toEqual([
    [8, 1.5],
    [0, 1.5],
  ]);
});

describe('loading a timesheet', () => {
  test('a day within the period loads nothing, the day after it does', async () => {
    const app = await open(PERIOD);
    await app.shows('8.00 hours');
    // March 15 is the last day of the loaded period and March 16 the first day after it. A null
    // empId means the user's own timesheet.
    for (const currentDay of ['2020-03-15', '2020-03-16'])
      app.store.dispatch(ShowPtmTimesheet({ empId: null, currentDay }));
    // The exact list matters: a request for March 15 would stand between these two.
    await expect
      .poll(() => app.server.requests('GET', Path.timesheet).map(({ query }) => query))
      .toEqual([{ date: '2020-03-02' }, { date: '2020-03-16' }]);
  });

  // Both routes have the same date, so a check of the period alone would keep Person 2 on the
  // page.
  test('a second employee in the same period is loaded', async () => {
    const app = await open(`${PERIOD}&empId=2`);
    await app.shows('Person 2');
    await app.open(`${PERIOD}&empId=3`);
    await app.shows('Person 3');
    expect(app.text()).not.toContain('Person 2');
  });

  test('the user’s own number is their own timesheet', async () => {
    const app = await open(`${PERIOD}&empId=1`);
    await app.shows('Submit');
    // The route says empId=1, which is the number the server gives for the user, so the request
    // goes out without an empId, just as for the own timesheet.
    expect(app.server.requests('GET', Path.timesheet)[0].query).toEqual({ date: '2020-03-02' });
  });

  // Each row breaks one condition: employee 4 isn't among the team members 2 and 3, the second
  // user lacks the team flag, and the third lacks the flag for their own timesheet.
  test.each<[string, string, Flag[]]>([
    ['somebody outside the approval list', `${PERIOD}&empId=4`, MANAGER],
    ['a team member without the right to the team', `${PERIOD}&empId=2`, ['PTM_MYSELF_TIMESHEET_VIEW']],
    ['the own timesheet without the right to it', PERIOD, ['PTM_TEAM_TIMESHEET_VIEW']],
  ])('%s is not loaded', async (_, route, flags) => {
    const app = await open(route, undefined, flags);
    await app.shows('You don’t have permission');
    // The message alone isn't enough: the timesheet must not even be requested.
    expect(app.server.requests('GET', Path.timesheet)).toEqual([]);
  });

  // Without the list it is unknown whether employee 2 may be opened, which is a different case
  // from a list that doesn't contain them.
  test('a failed approval list shows an error, not a missing permission', async () => {
    const app = await open(`${PERIOD}&empId=2`, server => server.on('GET', Path.teamMembers, refusal(500)));
    await app.shows('Something went wrong');
  });
});

// The times carry the offset +11:00 and must appear as written, 10:00 PM to 6:00 AM, whatever the
// time zone of the machine. The second entry starts on March 3 but belongs to March 2, hence the
// date behind its time. Amounts 70 and 99 belong to pay code 1, which is paid in hours; the
// pattern names only the 12.50 of pay code 21.
test('a day shows the clocks of the place of work, quantities, and amounts of entries that aren’t hours', async () => {
  const entries = [
    entry({ timeIn: '2020-03-02T22:00:00+11:00', timeOut: '2020-03-03T06:00:00+11:00' }),
    entry({ id: 'e2', timeIn: '2020-03-03T07:00:00+11:00', dayRegHours: 0, isMissingPunch: true }),
    entry({ id: 'e3', quantityGoods: 40, amount: 70 }),
    entry({ id: 'e4', payCodeId: 21, amount: 12.5, dayRegHours: 0 }),
    entry({ id: 'e5', amount: 99 }),
  ];
  // Takes away fields that the fixture fills in, so the page has to manage without them.
  const plain = entries.map(one => ({ ...one, date: undefined, kind: undefined, groups: undefined }));
  // No regular total is given, which shows as 0.00, and the overtime levels add up to 1 + 0.25 =
  // 1.25.
  const days = [{ date: '2020-03-02', totalDayOvertime1: 1, totalDayOvertime3: 0.25, entries: plain }];
  const app = await open('ptm-timesheet-day?currentDate=2020-03-02', server =>
    server.on('GET', Path.timesheet, { responses: { ...timesheet(), days } }),
  );
  await app.shows(
    /0\.00.*1\.25.*10:00.PM - 6:00.AM.*7:00.AM In \(Mar 3\).*Missing punch.*Pieces.*40.*Amount.*\$ 12\.50/,
  );
});

// March 4 lies in the period but has no entry in `days`, the lists are null, and the view is
// spelled "Detail" instead of "DETAIL". The form for a new entry must open all the same.
test('an answer without empty days and lists, in another case, still takes new time', async () => {
  const settings = { ...SETTINGS, timesheetView: 'Detail', overtime: null, reasonCodes: null };
  const app = await open('ptm-timesheet-day?currentDate=2020-03-04', server =>
    server.on('GET', Path.timesheet, { responses: { ...timesheet(), settings } }),
  );
  (await app.find('pla-section-heading zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => document.body.textContent).toMatch(/Add timesheet detail.*Pay code/);
});

// Walks through four outcomes on one page: a refusal shows its title, a failure inside a
// successful response shows its description, a lost response is reported as unconfirmed, and an
// empty answer counts as success.
test('a refused change and an approval that fails within a successful response show an error; an empty one doesn’t', async () => {
  const app = await open(`${PERIOD}&empId=2`, server =>
    server
      .on('POST', Path.open, refusal(403, { title: 'Closed.' }))
      .on('POST', Path.approve, { responses: { failures: [{ empId: 2, description: 'A punch is missing.' }] } }),
  );
  await app.shows('Person 2');
  const key = { empId: 2, date: '2020-03-02' };
  app.store.dispatch(OpenPtmTimesheet(key));
  await expect.poll(() => app.toasts).toEqual(['Closed.']);
  // `seen` is keyed by employee. The fixture's hours equal those the server returns for employee
  // 2, so the approval isn't held back as outdated.
  const approval = { timesheets: [key], approvalStatusId: 3, seen: { 2: seenPayOf(timesheet()) } };
  app.store.dispatch(ApprovePtmTimesheets(approval));
  await expect.poll(() => app.toasts.at(-1)).toBe('A punch is missing.');

  // The server still returns status 1 for the timesheet, so nothing proves that the approval
  // arrived. The next test has the same 504 with the opposite outcome.
  app.server.on('POST', Path.approve, refusal(504));
  app.store.dispatch(ApprovePtmTimesheets(approval));
  await expect.poll(() => app.toasts.at(-1)).toContain('couldn’t confirm');

  // An answer without `responses` has no failures to report.
  app.server.on('POST', Path.approve, {});
  app.store.dispatch(ApprovePtmTimesheets(approval));
  await expect.poll(() => app.toasts.at(-1)).toContain('Timesheet approved');
});

test('an approval whose response was lost is found on the timesheet', async () => {
  const app = await open(`${PERIOD}&empId=2`);
  await app.shows('Person 2');
  // The timesheet changes to status 3 only when the approval arrives. Changed earlier, it would be
  // found approved before anything was sent, and the lost response would go untested.
  app.server.on('POST', Path.approve, () => {
    app.server.on('GET', Path.timesheet, { responses: timesheet({ empId: 2, statusId: 3 }) });
    return refusal(504);
  });
  const timesheets = [{ empId: 2, date: '2020-03-02' }];
  app.store.dispatch(ApprovePtmTimesheets({ timesheets, approvalStatusId: 3, seen: { 2: seenPayOf(timesheet()) } }));
  // Exactly one toast: the 504 itself must not be reported along the way.
  await expect.poll(() => app.toasts).toEqual([expect.stringContaining('Timesheet approved')]);
});

// The page still shows 8 hours as open while the server has 9, already approved. Pressing the
// button reads the timesheet first, so the wish is found fulfilled and nothing is posted.
test('hours that somebody else has changed and approved meanwhile are neither approved again nor reported', async () => {
  const app = await open(`${PERIOD}&empId=2`);
  await app.shows('Person 2');
  app.server.on('GET', Path.timesheet, { responses: timesheet({ empId: 2, statusId: 3, totalRegHours: 9 }) });
  (await app.find('pla-decision-button:last-of-type zuv-button')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.toasts).toEqual(['Timesheet approved']);
  expect(app.server.requests('POST', Path.approve)).toEqual([]);
});

// Pay code 21 isn't paid in hours, so 45 against 46 is a visible difference. Pay code 1 is, so 200
// against 210 must leave the result equal; otherwise a manager would be told of a change that the
// page doesn't show.
test('an allowance is part of what a manager has seen; the pay for hours isn’t, because the page doesn’t show it', () => {
  const seenWith = (changes: Partial<PtmDayPart>) =>
    seenPayOf(timesheet({ days: [{ date: '2020-03-02', entries: [entry(changes)] }] }));
  const allowance = { payCodeId: 21, dayRegHours: 0 };
  expect(seenWith({ ...allowance, amount: 45 })).not.toEqual(seenWith({ ...allowance, amount: 46 }));
  expect(seenWith({ amount: 200 })).toEqual(seenWith({ amount: 210 }));
});

test.each([
  ['approves', `${PERIOD}&empId=2`, Path.approve, 'Timesheet approved'],
  ['submits', PERIOD, Path.submit, 'Timesheet submitted'],
])('whoever %s hours that have changed reads the new ones first', async (_what, route, path, done) => {
  const app = await open(route, server => server.on('POST', path, {}));
  await app.shows('8.00 hours');
  // Finds the button anew for each press and takes it only when enabled, since it may be disabled
  // while a decision is being handled.
  const decide = async () =>
    (await app.find('pla-decision-button:last-of-type zuv-button:not([disabled])')).dispatchEvent(
      new Event('zuvMenuTrigger'),
    );
  const days = [{ date: '2020-03-02', entries: [entry({ dayRegHours: 9 })] }];
  app.server.on('GET', Path.timesheet, { responses: timesheet({ empId: 2, days, totalRegHours: 9 }) });
  // The first press compares the 8 hours on the page with the 9 on the server: it warns, shows the
  // new hours and posts nothing.
  await decide();
  await expect.poll(() => app.toasts).toEqual([expect.stringContaining('changes in the meantime')]);
  await app.shows('9.00 hours');
  expect(app.server.requests('POST', path)).toEqual([]);
  // Now the page and the server agree on 9 hours, so the same press goes through.
  await decide();
  await expect.poll(() => app.toasts.at(-1)).toBe(done);
  // `seen` serves the comparison in the client and must not be part of the request.
  expect(app.server.requests('POST', path)[0].body).not.toHaveProperty('seen');
});

test('while one approval is being sent, the next period can be approved; its toast names the first', async () => {
  // Resolves the pending approval. The test calls it at a moment of its choice, which keeps the
  // request open while the page moves on.
  let answer: ((response: object) => void) | undefined;
  // Maps the first day of each period to its last, so the server can answer for the date that is
  // asked for.
  const periods = { '2020-03-02': '2020-03-15', '2020-03-16': '2020-03-29' };
  const app = await open(`${PERIOD}&empId=2`, server =>
    server
      .on('POST', Path.approve, () => new Promise(resolve => (answer = resolve)))
      .on('GET', Path.timesheet, ({ query: { date } }: { query: { date: keyof typeof periods } }) => ({
        responses: timesheet({ empId: 2, employeeName: 'Person 2', start: date, end: periods[date] }),
      })),
  );
  const press = async (selector: string) => (await app.find(selector)).dispatchEvent(new Event('zuvMenuTrigger'));
  const approve = 'pla-decision-button:last-of-type zuv-button';
  await press(approve);
  await app.find(`${approve}[aria-busy=true]`);
  await press('pla-date-range-toolbar zuv-button:last-of-type');
  // The first approval is still unanswered here, yet the button of the next period is neither busy
  // nor disabled: the busy state belongs to one timesheet and not to the page.
  await app.find(`${approve}[aria-busy=false]:not([disabled])`);
  answer!({ responses: { failures: [] } });
  // The page has moved on to the period from March 16, so the toast has to name the employee and
  // the period it is about.
  await expect
    .poll(() => app.toasts)
    .toEqual([expect.stringMatching(/^Person 2, Mar 2.+15, 2020: Timesheet approved/)]);
});

test('a new entry whose response was lost is not made twice', async () => {
  const app = await open(PERIOD, server => server.on('POST', Path.saveEntry, refusal(504)));
  await app.shows('8.00 hours');
  const date = '2020-03-02';
  // Sent twice without a change, as when a user repeats a save that seemed to fail.
  const sent = {
    empId: 1,
    date,
    kind: 'DETAIL',
    payCodeId: 3,
    duration: 2,
    groups: {},
    reasonCode: '',
    notes: '',
  } as const;
  app.store.dispatch(SavePtmTimeEntry(sent));
  // The server's data may change only after the first attempt has failed; otherwise that attempt
  // could already find the entry, and the repeat would prove nothing.
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(ChangePtmTimesheetFail.type);
  // Matches `sent` in day, pay code and duration, but has an id that the page doesn't know yet.
  const made = entry({ id: 'e2', payCodeId: 3, duration: 2 });
  app.server.on('GET', Path.timesheet, { responses: timesheet({ days: [{ date, entries: [entry(), made] }] }) });
  app.store.dispatch(SavePtmTimeEntry(sent));
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(ChangePtmTimesheetSuccess.type);
  // The one request is that of the first attempt; the repeat succeeded without another.
  expect(app.server.requests('POST', Path.saveEntry)).toHaveLength(1);
});

test('an entry that has got a new id is not mistaken for a deleted one', async () => {
  const app = await open(PERIOD, server => server.on('POST', Path.deleteEntry, refusal(404)));
  await app.shows('8.00 hours');
  // The entry e1 is gone, but "changed" is neither e1 nor in `otherIds`. It may be e1 under a new
  // id, so the missing id doesn't prove the deletion.
  const days = [{ date: '2020-03-02', entries: ['changed', 'other'].map(id => entry({ id })) }];
  app.server.on('GET', Path.timesheet, { responses: { ...timesheet(), days } });
  app.store.dispatch(DeletePtmTimeEntry({ empId: 1, date: '2020-03-02', id: 'e1', otherIds: ['other'] }));
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(ChangePtmTimesheetFail.type);
});

test('a deletion and a submission whose response was lost are done if the server has them', async () => {
  const app = await open(PERIOD, server =>
    server.on('POST', Path.deleteEntry, refusal(504)).on('POST', Path.submit, refusal(400)),
  );
  await app.shows('8.00 hours');
  const days = [{ date: '2020-03-02', entries: [] }];
  const submitted = timesheet({ days, statusId: 2 });
  // The server now has no entries and status 2, which is what both actions want. So even the
  // submission refused with 400 counts as done.
  app.server.on('GET', Path.timesheet, { responses: submitted });
  const key = { empId: 1, date: '2020-03-02' };
  app.store.dispatch(DeletePtmTimeEntry({ ...key, id: 'e1', otherIds: [] }));
  // Taken from the new state, without entries, so that the submission isn't stopped because of
  // changed hours.
  app.store.dispatch(SubmitPtmTimesheet({ ...key, seen: seenHoursOf(submitted) }));
  await expect
    .poll(() => app.toasts)
    .toEqual([expect.stringContaining('Time entry deleted'), expect.stringContaining('Timesheet submitted')]);
});

test('new filters load the first page again and show as chips', async () => {
  const options = [4, 5].map(id => ({ id, code: `D${id}`, description: `Department ${id}` }));
  const settings: PtmTimesheetManagerSettings = {
    currentDate: '2020-03-04',
    payCycles: [{ name: 'Biweekly', policies: [7] }],
    filterGroups: [{ groupNumber: 2, groupName: 'Department', groupCaption: 'Department', options }],
    approvalList: [2],
  };
  // "ot" must be shown as Overtime, while a type such as "Standby" is shown as it is.
  const lines = ['ot', 'Standby'].map(type => ({ payCode: 'WORK', type, hours: 2 }));
  const app = await open('team-timesheets', server =>
    server
      .on('GET', Path.managerSettings, { responses: settings })
      .on('POST', Path.payCycleSummary, { responses: { start: '2020-03-02', end: '2020-03-15', statuses: [] } })
      .on<PtmTeamSummariesRequest>('POST', Path.teamSummaries, ({ body }) => {
        // Any status filter empties the list, which makes the effect of the filter visible as "0
        // employees".
        const items = body.status ? [] : [{ empId: 2, employeeName: 'Ola', lines }];
        return { responses: { items, hasMore: false, employeeCount: items.length } };
      }),
  );
  await app.shows(/1 employee.*Ola.*2\.00 hours.*Work - Overtime.*Work - Standby/);
  app.store.dispatch(SetManagerFilterGroupOptions([{ groupNumber: 2, options }]));
  app.store.dispatch(SetStatusFilter(2));
  await app.shows(/Department\(2\).*Status.*0 employees.*No timesheets match/);
  // The last request starts at page 1 again and sends the options as ids under their group number.
  // Date and policies come from the manager settings, as the test itself chooses no pay cycle.
  expect(app.server.requests('POST', Path.teamSummaries).at(-1)?.body).toEqual({
    date: '2020-03-04',
    policies: [7],
    status: 2,
    page: 1,
    pageSize: 20,
    groups: { 2: [4, 5] },
  });
});
