/*
 * Tests the timesheet pages from the outside: a test opens a route against the fake server,
 * dispatches store actions or sends events to controls, and then checks the screen, the toasts,
 * the address and the requests that arrived. To create a race or a change by somebody else, it
 * registers a new answer for a path halfway through, or holds a response back in a promise and
 * releases it later. Checks poll where the result arrives asynchronously. The expected totals
 * follow from the sample data, with 14h 0m for the user and 28h 0m for Tom.
 */
import { DialogService } from '@frame/ui/dialog.service';
import { ME, Reply, refusal, type FakeGateway, type ReceivedRequest } from '@tovira/testing';
import {
  MY_PERSONA,
  selectVaqTimesheetsState,
  vaqApiAddTimesheetDayNote,
  vaqApiAddTimesheetDayNoteFailure,
  vaqApiAddTimesheetDayNoteSuccess,
  vaqApiAddTimesheetEdit,
  vaqApiApproveTeamTimesheets,
  vaqApiDeleteTimesheetEdit,
  vaqApiLoadEmployeeTimesheetFailure,
  vaqApiLoadTeams,
  vaqApiLoadTeamTimesheet,
  vaqApiSaveTimesheetPunch,
  vaqApiSetTimesheetStatus,
  vaqApiSubmitTimesheet,
  VaqCompanySelected,
  VaqEmployeePersonaLoaded,
  vaqEmployeeTimesheetsLoadPreviousDay,
  vaqEmployeeTimesheetsRefresh,
  VaqPath,
  VaqTimesheetPath,
  type VaqNewNote,
  type VaqTeamRow,
  type VaqTimesheetConfigGroup,
  type VaqTimesheetStatus,
} from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { Subject, firstValueFrom, type Observable } from 'rxjs';
import { seenHoursOf, seenHoursOfTeam } from './core/totals';
import { VaqHelperService } from './core/vaq-helper.service';
import { VaqTaShiftService, VaqTeamsService } from './core/vaq-ta.services';
import { VaqTimesheetEditService } from './core/vaq-timesheet.services';
import {
  CONFIG,
  MANAGER,
  TRAINING,
  ZONE,
  day,
  entry,
  note,
  openTimesheets,
  punch,
  timesheetFor,
  type Scene,
} from './testing/test-timesheets';

const Path = VaqTimesheetPath;
const OWN = '/employee-timesheets?startDate=2024-02-19';
/**
 * The part after the bar is the employee's company, which ends up in the COID header of the
 * requests for them.
 */
const TOMS = '/employee-timesheets?plaEmployeeId=tom|A&startDate=2024-02-19';
const MINE = { personaId: 'me', startDate: '2024-02-19' };
/**
 * Computes the hours a user has seen from the same sample data that the fake server sends, so they
 * agree with the screen as long as the status and the hours per day are the defaults of the scene.
 * The cast is possible because timesheetFor reads only the params of the request.
 */
const seenOf = (personaId: string, status: VaqTimesheetStatus) =>
  seenHoursOf(timesheetFor({ params: { personaId, date: '2024-02-19' } } as never, { sheet: { status } }));
const approve = vaqApiSetTimesheetStatus({
  timesheet: MINE,
  status: 'APPROVED',
  seen: seenOf('me', 'NOT_SUBMITTED'),
});
/**
 * 'e1' is the default id of entry(). The default day parts hold no edits, so a timesheet that is
 * read after this deletion doesn't list it as an edit.
 */
const deleteEntry = vaqApiDeleteTimesheetEdit({ timesheet: MINE, date: '2024-02-20', dayPartIndex: 0, editId: 'e1' });
/**
 * Has its question mark already, so further parameters are appended with "&". Mar 1 belongs to the
 * period that starts on Feb 19.
 */
const DAY = '/vaq-timesheet-day?currentDate=2024-03-01';

describe('whose timesheet is shown', () => {
  test.each(['/employee-timesheets', '/employee-timesheets?plaEmployeeId=tom|A', TOMS])(
    '%s loads its configuration too',
    async route => {
      const app = await openTimesheets(route);
      const personaId = route.includes('tom') ? 'tom' : 'me';
      await app.shows(personaId === 'tom' ? /Tom Ito.*28h 0m/ : /Timesheets.*14h 0m/);
      // Polled, because the configuration has its own request and the hours can be on the screen
      // before it arrives.
      await expect.poll(() => app.server.requests('GET', Path.configGroup).at(-1)?.params['personaId']).toBe(personaId);
    },
  );

  // After a change of jobs, another configuration applies than at the beginning of the period.
  test.each([
    ['of today in the current period', '/employee-timesheets', '2024-02-28'],
    ['of today also for a manager', '/employee-timesheets?plaEmployeeId=tom|A', '2024-02-28'],
    ['of today if the address names the current period', OWN, '2024-02-28'],
    ['of the day that is opened in another period', '/vaq-timesheet-day?currentDate=2024-02-14', '2024-02-14'],
  ])('its configuration is that %s', async (_what, route, date) => {
    // Only Date is faked, so the timers that polling depends on keep running. Noon without a zone
    // is local time, which makes it Feb 28 wherever the tests run. That day is inside Feb 19 to
    // Mar 3, so a request for the start of the period would be told apart from one for today.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-02-28T12:00') });
    onTestFinished(() => void vi.useRealTimers());
    const app = await openTimesheets(route);
    await expect.poll(() => app.server.requests('GET', Path.configGroup).at(-1)?.params['date']).toBe(date);
  });

  test('users without a persona read why there is no timesheet, without "Try again"', async () => {
    const app = await openTimesheets('/employee-timesheets', {
      // Replaces the two default personas with none, so there is nobody to request a timesheet
      // for.
      server: server => server.on('GET', VaqPath.myPersonas, []),
    });
    await app.shows('No timesheet configuration applies to this pay period.');
    expect(app.text()).not.toContain('Try again');
  });

  test('of an employee with two jobs in one company, it is that of the job in the address', async () => {
    const app = await openTimesheets(TOMS);
    await app.shows(/Tom Ito.*28h 0m/);
    // Only the persona differs from the address before. The sample data gives "second" one hour a
    // day instead of two, so 14h 0m can't be left over from the first job.
    await app.open(`${TOMS}&personaId=second`);
    await app.shows('14h 0m');
    expect(app.server.requests('GET', Path.timesheet).map(({ params }) => params['personaId'])).toEqual([
      'tom',
      'second',
    ]);
  });

  test('a manager of two companies sees an employee without choosing one first', async () => {
    const companies = [{ coId: 'A' }, { coId: 'B' }];
    const app = await openTimesheets('/employee-timesheets?plaEmployeeId=tom|A', {
      server: server =>
        server.on('GET', VaqPath.componentCompanies, { toa: companies, ta: companies, sched: companies }),
    });
    await app.shows(/Tom Ito.*28h 0m/);
    expect(app.server.requests('GET', Path.timesheet)[0].headers.get('COID')).toBe('A');
  });

  test('neither a late response nor choosing a company shows the manager’s timesheet under the employee’s name', async () => {
    // Does nothing until a request of the manager's own arrives; the handler below then replaces
    // it with the function that releases the response.
    let answerOwn = () => undefined as unknown;
    const late = (request: ReceivedRequest) =>
      request.params['personaId'] === 'tom'
        ? timesheetFor(request)
        : new Promise(resolve => (answerOwn = () => resolve(timesheetFor(request))));
    const app = await openTimesheets('/employee-timesheets');
    await app.shows('14h 0m');
    app.server.on('GET', Path.timesheet, late);
    app.store.dispatch(vaqEmployeeTimesheetsRefresh());
    // The reload has to reach the server before the page changes. Otherwise there would be no
    // response left to arrive late, and answerOwn would still do nothing.
    await expect.poll(() => app.server.requests('GET', Path.timesheet)).toHaveLength(2);
    await app.open(TOMS);
    await app.shows(/Tom Ito.*28h 0m/);
    // Released only now that Tom's hours are on the screen, so the response belongs to a timesheet
    // the user has left.
    answerOwn();
    app.store.dispatch(VaqCompanySelected({ product: 'ta', coId: 'B' }));
    app.server.on('PUT', Path.status, {});
    const seen = seenOf('tom', 'NOT_SUBMITTED');
    app.store.dispatch(
      vaqApiSetTimesheetStatus({ timesheet: { ...MINE, personaId: 'tom' }, status: 'APPROVED', seen }),
    );
    await expect.poll(() => app.toasts).toEqual(['Timesheet approved']);
    expect(app.server.requests('PUT', Path.status)[0].params['personaId']).toBe('tom');
    // The user's timesheet is read at the start and for the refresh. Tom's is read when it is
    // opened, before the approval and after it, so choosing a company adds no read of its own.
    expect(app.server.requests('GET', Path.timesheet).map(({ params }) => params['personaId'])).toEqual([
      'me',
      'me',
      'tom',
      'tom',
      'tom',
    ]);
    await app.shows(/Tom Ito.*28h 0m/);
  });

  test('the way back from a day leads to its period, the menu to today’s', async () => {
    const app = await openTimesheets(OWN);
    await app.shows('Mon, Feb 19');
    // The route names only the start. The page adds the end once it knows the period, and the
    // address is kept for later only after that.
    await expect.poll(() => app.url).toContain('endDate=2024-03-03');
    const period = app.url;
    await app.open('/vaq-timesheet-day?currentDate=2024-03-05');
    await app.shows('Tue, Mar 5');
    // This address still names Feb 19 to Mar 3, but Mar 5 was opened in between, so the period of
    // that day wins and the list starts on Mar 4.
    await app.open(period);
    await app.shows('Mon, Mar 4');
    await app.open(DAY);
    await app.shows('Fri, Mar 1');
    await app.open('/employee-timesheets');
    // Without a date in the address, neither the period of Mar 1 nor the one before it is kept:
    // the request asks for today.
    await expect.poll(() => app.server.requests('GET', Path.timesheet).at(-1)!.params['date']).toBe(isoDay());
  });
});

test('an address with another period is followed, also after a visit to another page', async () => {
  // The team page is only a stop on the way, and the default answers don't cover its teams; a
  // refusal is enough to get through it.
  const app = await openTimesheets(OWN, { server: server => server.on('GET', Path.teams, refusal(403)) });
  await app.shows('Mon, Feb 19');
  await app.open('/team-timesheets');
  await app.open('/employee-timesheets?startDate=2024-03-18');
  await app.shows('Mon, Mar 18');
  // Mar 18 is 28 days after the anchor of the sample data, so it starts a period itself and the
  // end is 13 days later.
  await expect.poll(() => app.url).toContain('startDate=2024-03-18&endDate=2024-03-31');
});

test('while another period loads or has failed to load, the bar names that one, and the arrows start from it', async () => {
  const app = await openTimesheets(OWN);
  const bar = () => app.text('pla-date-range-toolbar .text');
  // The first button of the toolbar goes back and the last goes forward. Waiting for one that
  // isn't disabled keeps the event from being sent to an arrow that can't be used yet.
  const press = async (place: string) =>
    (await app.find(`pla-date-range-toolbar zuv-button:${place}-of-type:not([disabled])`)).dispatchEvent(
      new Event('zuvMenuTrigger'),
    );
  await app.shows('Mon, Feb 19');
  let answer!: (reply: unknown) => void;
  app.server.on('GET', Path.timesheet, () => new Promise(resolve => (answer = resolve)));
  await press('first');
  // While the timesheet is on its way the bar gives only the end, the day before the period that
  // was left.
  await expect.poll(bar).toBe('Until Feb 18, 2024');
  // The handler assigns answer when the request arrives, so calling it earlier would fail.
  await expect.poll(() => answer).toBeDefined();
  answer(refusal(403));
  await app.shows('couldn’t load');
  expect(bar()).toBe('Until Feb 18, 2024');
  app.server.on('GET', Path.timesheet, timesheetFor);
  // Forward from Feb 18 leads to the period of Feb 19. Had the arrows still started from the last
  // timesheet that loaded, the list would begin on Mar 4.
  await press('last');
  await app.shows('Mon, Feb 19');
  expect(bar()).toBe('Feb 19 – Mar 3, 2024');
});

test('the day arrows load only beyond the period', async () => {
  const app = await openTimesheets('/vaq-timesheet-day?currentDate=2024-02-20');
  await app.shows('1h 0m');
  for (const shown of ['Mon, Feb 19', 'Sun, Feb 18']) {
    app.store.dispatch(vaqEmployeeTimesheetsLoadPreviousDay());
    // The pattern ties the hours to the heading of the day, since "1h 0m" alone was already on the
    // screen before the step.
    await app.shows(new RegExp(`${shown}.*1h 0m`));
  }
  // Feb 19 comes from the period that Feb 20 loaded and needs no request. Feb 18 is in the period
  // before and needs the second one.
  expect(app.server.requests('GET', Path.timesheet).map(({ params }) => params['date'])).toEqual([
    '2024-02-20',
    '2024-02-18',
  ]);
});

test('a timesheet needs only its days and status', async () => {
  // Has a start time but no date of its own, and the same object is used for both days.
  const issue = { type: 'OUT', error: true, startTime: '2024-02-20T14:00:00Z', timeZone: 'America/New_York' };
  const days = ['2024-02-19', '2024-02-20'].map(date => ({
    date,
    type: 'TIME_CLOCK',
    notes: null,
    parts: [{ edits: null, punches: [], issues: [issue] }],
    details: [{ duration: 90, payType: null }],
    canEdit: true,
  }));
  const app = await openTimesheets(TOMS, {
    // Leaves out the persona and both dates of the period, and the days have null where lists are
    // usual. The page must fill the gaps: 2 * 90 minutes still add up to 3h 0m.
    server: server => server.on('GET', Path.timesheet, { days, status: 'NOT_SUBMITTED' }),
  });
  await app.shows(/Mon, Feb 19.*Tue, Feb 20/);
  await app.shows('3h 0m');
  expect(app.text('vaq-timesheet-decisions')).toContain('Approve');
  const dates = selectVaqTimesheetsState(await firstValueFrom(app.store)).timesheet.value?.days.flatMap(({ parts }) =>
    parts.flatMap(({ issues = [] }) => issues.map(({ date }) => date)),
  );
  // The start time is on Feb 20 in both cases, so the first date shows that an issue takes its
  // date from the day that holds it.
  expect(dates).toEqual(['2024-02-19', '2024-02-20']);
});

test.each<[string, string, Scene, RegExp]>([
  ['an employee', OWN, {}, /^Not submitted\s*Submit$/],
  ['a manager', TOMS, { sheet: { status: 'SUBMITTED' } }, /^Submitted\s*Reject\s*Approve$/],
  ['a manager, once approved', TOMS, { sheet: { status: 'APPROVED' } }, /^Approved\s*Unapprove$/],
  ['one without the flag', TOMS, { sheet: { status: 'APPROVED' }, flags: MANAGER.slice(0, -1) }, /^Approved$/],
  ['an employee, once approved', OWN, { sheet: { status: 'APPROVED' } }, /^Approved$/],
])('the status and the decisions for %s', async (_, route, scene, offered) => {
  const app = await openTimesheets(route, scene);
  await app.shows('Mon, Feb 19');
  // Status and decisions are compared as one text, so a button too many fails as well. Without
  // decisions the joining space would remain at the end, and the trim removes it for the patterns
  // that end in "Approved".
  expect(`${app.text('.status')} ${app.text('vaq-timesheet-decisions')}`.trim()).toMatch(offered);
});

test('a day in the list ends with a clock-out', async () => {
  // The first day ends with a meal, so only its start is shown. The third has punches without a
  // direction: the first counts as the start and the last as the end. In February 14:00 UTC is
  // 9:00 am in New York.
  const days = [
    ['CHECK_IN', 'MEAL_START', 'MEAL_END'] as const,
    ['CHECK_IN', 'CHECK_OUT'] as const,
    ['PUNCH', 'PUNCH'] as const,
  ].map((types, index) => {
    const date = `2024-02-${19 + index}`;
    return day(date, {
      parts: [{ punches: types.map((type, hour) => punch({ type, timestamp: `${date}T${14 + hour}:00:00Z` })) }],
    });
  });
  const app = await openTimesheets(OWN, { sheet: { days } });
  await app.shows(/Feb 19\s*9:00 am\s*Tue, Feb 20\s*9:00 am - 10:00 am\s*Wed, Feb 21\s*9:00 am - 10:00 am/);
});

/**
 * Changes single settings and keeps the rest of CONFIG, so a case differs from the ordinary day in
 * those alone.
 */
const withConfig = (changes: Partial<VaqTimesheetConfigGroup>): Scene => ({
  server: server => server.on('GET', Path.configGroup, { ...CONFIG, ...changes }),
});

// Punch types that are undefined still allow a punch, while an empty list forbids it. An amount is
// offered only where the day already has one. Notes don't depend on canEdit, but end at four.
test.each<[string, string, Scene, string[]]>([
  ['an empty day', '', {}, ['Add time', 'Add punch', 'Add note']],
  ['closed punches', '', { day: { canEditPunches: false } }, ['Add time', 'Add note']],
  ['no time codes', '', withConfig({ timeCodeSettings: [], punchTypes: undefined }), ['Add punch', 'Add note']],
  ['no punch types', '', withConfig({ punchTypes: [] }), ['Add time', 'Add note']],
  [
    'an amount alone',
    '',
    { day: { parts: [{ edits: [entry({ timeEditType: 'CURRENCY_EDIT', currency: 5 })] }] } },
    ['Add time', 'Add amount', 'Add punch', 'Add note'],
  ],
  [
    'three notes',
    '',
    { day: { canEdit: false, canEditPunches: false, notes: ['a', 'b', 'c'].map(note) } },
    ['Add note'],
  ],
  ['four notes', '', { day: { canEdit: false, canEditPunches: false, notes: ['a', 'b', 'c', 'd'].map(note) } }, []],
  ['a manager', '&plaEmployeeId=tom|A', {}, ['Add time', 'Add punch', 'Update scheduled shift', 'Add note']],
  ['a manager who may only look', '&plaEmployeeId=tom|A', { flags: ['VAQ_TEAM_EMPLOYEE_TIMESHEET_VIEW'] }, []],
])('what the day offers: %s', async (_, query, scene, offered) => {
  const app = await openTimesheets(DAY + query, scene);
  const state = app.store.selectSignal(selectVaqTimesheetsState);
  // The buttons depend on the configuration. Without this wait, the cases that expect nothing
  // would pass before anything could have been offered.
  await expect.poll(() => state().configGroup.loaded).toBe(true);
  await app.shows('Calculated time');
  await expect
    .poll(() => app.text().match(/Add (time|amount|punch|note)|Update scheduled shift/g) ?? [])
    .toEqual(offered);
});

test('two periods are approved one after the other, each for itself, and the address names the one on screen', async () => {
  // Collects a function for each approval that reaches the server; calling it sends the response.
  const answers: (() => void)[] = [];
  const app = await openTimesheets(TOMS, {
    sheet: { status: 'SUBMITTED' },
    server: server => server.on('PUT', Path.status, () => new Promise(resolve => answers.push(() => resolve({})))),
  });
  const press = async (selector: string) => (await app.find(selector)).dispatchEvent(new Event('zuvMenuTrigger'));
  // Inside this test the name stands for the selector of the last decision button and hides the
  // action of the same name above.
  const approve = 'pla-decision-button:last-of-type zuv-button:not([disabled])';
  await app.shows('Mon, Feb 19');
  await press(approve);
  // Moves on while the first approval is still unanswered, so its result arrives when another
  // period is on the screen.
  await press('pla-date-range-toolbar zuv-button:last-of-type:not([disabled])');
  await app.shows('Mon, Mar 4');
  await expect.poll(() => app.url).toContain('startDate=2024-03-04');
  await press(approve);
  await press('pla-date-range-toolbar zuv-button:last-of-type:not([disabled])');
  await app.shows('Mon, Mar 18');
  answers[0]();
  // The toast names the employee and the period, because the approval isn't for the one on the
  // screen any more.
  await expect.poll(() => app.toasts).toEqual([expect.stringMatching(/Ito, Feb 19.+Mar 3, 2024: Timesheet approved/)]);
  await expect.poll(() => answers).toHaveLength(2);
  expect(app.server.requests('PUT', Path.status).map(({ params }) => params['date'])).toEqual([
    '2024-02-19',
    '2024-03-04',
  ]);
  // Each is read again before it is approved, and the last one after that.
  expect(app.server.requests('GET', Path.timesheet).map(({ params }) => params['date'])).toEqual([
    '2024-02-19',
    '2024-02-19',
    '2024-03-04',
    '2024-03-04',
    '2024-03-18',
    '2024-03-18',
  ]);
});

test.each<[VaqTimesheetStatus, number]>([
  ['SUBMITTED', 1],
  ['NOT_SUBMITTED', 0],
])('processing the punches of a timesheet with the status %s asks %i times', async (status, times) => {
  const app = await openTimesheets(OWN, {
    sheet: { status, hasUnprocessedPunches: true },
    server: server => server.on('POST', Path.processPunches, {}),
  });
  // Has to be in place before the tap. Both cases end with the same toast, so only the number of
  // calls shows whether the user was asked.
  const confirm = vi.spyOn(app.get(DialogService), 'confirm').mockResolvedValue(true);
  (await app.find('zuv-banner zuv-button:not([disabled])')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.toasts).toEqual(['Punches processed']);
  expect(confirm).toHaveBeenCalledTimes(times);
});

test('while an entry is being saved, its timesheet can’t be submitted', async () => {
  const app = await openTimesheets(OWN);
  const submit = await app.find<HTMLZuvButtonElement>('pla-decision-button:last-of-type zuv-button');
  const isDisabled = () => submit.disabled;
  let save!: (answer: object) => void;
  app.server.on('POST', Path.edits, () => new Promise(resolve => (save = resolve)));
  // The button must be seen enabled first; otherwise its being disabled later wouldn't prove that
  // the save is the cause.
  await expect.poll(isDisabled).toBe(false);
  const addTimeBody = { timeEditType: 'DURATION_EDIT', timeCode: TRAINING, duration: 60 } as const;
  const hours = vaqApiAddTimesheetEdit({ timesheet: MINE, date: '2024-02-20', dayPartIndex: 0, addTimeBody });
  app.store.dispatch(hours);
  await expect.poll(isDisabled).toBe(true);
  // A tap that came before the button was disabled.
  app.store.dispatch(vaqApiSubmitTimesheet({ timesheet: MINE, days: [], seen: seenOf('me', 'NOT_SUBMITTED') }));
  // Once save is assigned, the entry is at the server and unanswered. That is the moment at which
  // no submission may have been sent.
  await expect.poll(() => save).toBeDefined();
  expect(app.server.requests('POST', Path.submit)).toEqual([]);
  // The submission wasn't dropped but waited: it goes out once the entry is answered, so the
  // server has the entry by then.
  save({});
  await expect.poll(() => app.server.requests('POST', Path.submit)).toHaveLength(1);
  await expect.poll(isDisabled).toBe(false);
});

test.each([
  ['the company’s text', 'These hours are true.'],
  ['no text', undefined],
])(
  'with %s, what the user confirms is submitted, also if the timesheet reloads meanwhile',
  async (_what, attestationText) => {
    const server = (gateway: FakeGateway) => gateway.on('GET', Path.configGroup, { ...CONFIG, attestationText });
    const app = await openTimesheets(OWN, { server });
    let confirm!: (answer: boolean) => void;
    // The answer of the dialog is held back, which leaves time for a reload between the question
    // and the confirmation.
    vi.spyOn(app.get(DialogService), 'confirm').mockReturnValue(new Promise(resolve => (confirm = resolve)));
    const submit = await app.find('pla-decision-button:last-of-type zuv-button:not([disabled])');
    submit.dispatchEvent(new Event('zuvMenuTrigger'));
    await expect.poll(() => confirm).toBeDefined();
    app.store.dispatch(vaqEmployeeTimesheetsRefresh());
    await expect.poll(() => app.server.requests('GET', Path.timesheet)).toHaveLength(2);
    // An enabled button means that the reload is over, so the confirmation below meets a timesheet
    // newer than the one the user was asked about.
    await app.find('pla-decision-button:last-of-type zuv-button:not([disabled])');
    confirm(true);
    await expect.poll(() => app.server.requests('POST', Path.submit)).toHaveLength(1);
  },
);

test.each([
  ['can take the approval back, isn’t asked', MANAGER, 0],
  ['can’t take the approval back, is asked', MANAGER.slice(0, -1), 1],
])('whoever approves a period that still runs, and %s', async (_who, flags, questions) => {
  // Feb 28 is before the end on Mar 3, so the period still runs. Only Date is faked, so polling
  // goes on as usual.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-02-28T12:00') });
  onTestFinished(() => void vi.useRealTimers());
  const app = await openTimesheets(TOMS, { flags, server: server => server.on('PUT', Path.status, {}) });
  const confirm = vi.spyOn(app.get(DialogService), 'confirm').mockResolvedValue(true);
  const button = await app.find<HTMLZuvButtonElement>('pla-decision-button zuv-button:not([disabled])');
  // A running period announces its end in front of the button, and the button is less prominent.
  expect([app.text('vaq-timesheet-decisions'), button.emphasis]).toEqual(['Until Mar 3Approve', 'mid']);
  button.dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.toasts).toEqual(['Timesheet approved']);
  expect(confirm).toHaveBeenCalledTimes(questions);
});

// In the first case the hours are the same and only the status has moved on. In the second the
// hours are gone, but somebody has approved already, so the tap counts as done and doesn't warn.
test.each<[string, Scene]>([
  ['the employee has submitted', { sheet: { status: 'SUBMITTED' } }],
  ['somebody else has changed and approved', { sheet: { status: 'APPROVED' }, day: { details: [] } }],
])('a manager’s first tap approves hours that %s meanwhile', async (_what, scene) => {
  const app = await openTimesheets(TOMS, { sheet: { status: 'NOT_SUBMITTED' } });
  app.server.on('PUT', Path.status, {});
  await app.shows('28h 0m');
  // Registered after 28h 0m is on the screen: the manager still looks at the old timesheet, and
  // the read before the approval gets the new one.
  app.server.on('GET', Path.timesheet, (request: ReceivedRequest) => timesheetFor(request, scene));
  (await app.find('pla-decision-button:last-of-type zuv-button:not([disabled])')).dispatchEvent(
    new Event('zuvMenuTrigger'),
  );
  await expect.poll(() => app.toasts).toEqual([expect.stringContaining('approved')]);
});

test('hours that the manager hasn’t seen aren’t approved: they read the new ones first, and the next tap approves', async () => {
  const app = await openTimesheets(TOMS, { sheet: { status: 'SUBMITTED' } });
  app.server.on('PUT', Path.status, {});
  const approve = async () =>
    (await app.find('pla-decision-button:last-of-type zuv-button:not([disabled])')).dispatchEvent(
      new Event('zuvMenuTrigger'),
    );
  await app.shows('28h 0m');
  // Adds the minutes to each of the 14 days. With 60 a day has 180 minutes, which makes 42h 0m in
  // total.
  const add = (minutes: number) =>
    app.server.on('GET', Path.timesheet, (request: ReceivedRequest) =>
      timesheetFor(request, {
        sheet: { status: 'SUBMITTED' },
        day: { details: [entry({ duration: 120 + minutes })] },
      }),
    );
  add(60);
  await approve();
  await expect.poll(() => app.toasts).toEqual([expect.stringContaining('changes in the meantime')]);
  await app.shows('42h 0m');
  // The first tap only brought the new hours to the screen, and no approval was sent.
  expect(app.server.requests('PUT', Path.status)).toEqual([]);
  // Tom is clocked in.
  add(61);
  // Each day now has 181 minutes where the manager saw 180. Such a small growth is accepted,
  // unlike the hour a day before; otherwise the hours of somebody at work could hardly be
  // approved.
  await approve();
  await expect.poll(() => app.toasts.at(-1)).toBe('Timesheet approved');
});

// The object in each row is what the next read returns after the write. The toast depends on
// whether that state fits what was asked for: a rejection doesn't fit an approval, so the outcome
// stays open.
test.each([
  ['the entry is gone', deleteEntry, {}, 'Deleted'],
  ['the timesheet is approved', approve, { status: 'APPROVED' }, 'Timesheet approved'],
  ['somebody else has rejected it', approve, { status: 'REJECTED' }, 'We couldn’t confirm that your change was saved.'],
] as const)('after a lost response the server is asked: %s', async (_state, write, sheet, toast) => {
  const app = await openTimesheets(OWN);
  await app.shows('14h 0m');
  // Plays a server that has handled the write while its response got lost: it changes what the
  // next read returns and then answers with 504.
  const loseAnswer = () => {
    app.server.on('GET', Path.timesheet, (request: ReceivedRequest) => timesheetFor(request, { sheet }));
    return refusal(504);
  };
  app.server.on('DELETE', Path.edit, loseAnswer).on('PUT', Path.status, loseAnswer);
  app.store.dispatch(write);
  await expect.poll(() => app.toasts).toEqual([expect.stringContaining(toast)]);
});

test('a punch of the evening before the pay period is found in the period before, if its response was lost', async () => {
  // 03:00 UTC is 10 pm of Feb 18 in New York. The punch thus belongs to the period of Feb 5 to Feb
  // 18, although its UTC date is the first day of the next one.
  const made = { type: 'CHECK_IN', timestamp: '2024-02-19T03:00:00Z' } as const;
  const request = { ...made, timeZone: ZONE, manuallyCreated: true, timestampUser: null, deleted: false, lmMap: null };
  const app = await openTimesheets(OWN);
  await app.shows('14h 0m');
  app.server.on('POST', Path.punches, () => {
    // Only a read before Feb 19 returns the punch; dates in this format can be compared as text.
    // Looking just in the period that the action names would not find it.
    app.server.on('GET', Path.timesheet, (read: ReceivedRequest) =>
      timesheetFor(
        read,
        read.params['date'] < '2024-02-19'
          ? { day: { parts: [{ punches: [punch({ ...made, time: made.timestamp })] }] } }
          : {},
      ),
    );
    return refusal(504);
  });
  app.store.dispatch(vaqApiSaveTimesheetPunch({ timesheet: MINE, request, type: 'add' }));
  await expect.poll(() => app.toasts).toEqual([expect.stringContaining('Punch saved')]);
});

test('a second note is sent after the first is answered, and each outcome names its own', async () => {
  // Replaced once the first note is at the server, and then lets the test choose when that note
  // fails.
  let refuse = () => undefined as unknown;
  const app = await openTimesheets(DAY);
  await app.shows('1h 0m');
  // The first note waits for its refusal while the second would succeed at once, so any mix-up of
  // the two outcomes would show.
  app.server.on<VaqNewNote>('POST', Path.notes, ({ body }: ReceivedRequest<VaqNewNote>) =>
    body.text === 'first'
      ? new Promise(resolve => (refuse = () => resolve(new Reply(400, { translationKey: 'error.timesheet.locked' }))))
      : {},
  );
  const [first, second] = ['first', 'second'].map(text =>
    vaqApiAddTimesheetDayNote({ timesheet: MINE, addDayNote: { date: '2024-03-01', text }, isManager: false }),
  );
  app.store.dispatch(first);
  app.store.dispatch(second);
  // Both notes are dispatched, but only one request is out while the first is unanswered.
  await expect.poll(() => app.server.requests('POST', Path.notes)).toHaveLength(1);
  refuse();
  // The refused note brings no toast here. Its failure action carries the write, which tells it
  // apart from the second note.
  await expect.poll(() => app.toasts).toEqual(['Note added']);
  expect(app.actions).toContainEqual(vaqApiAddTimesheetDayNoteFailure({ write: first, error: expect.anything() }));
  expect(app.actions).toContainEqual(vaqApiAddTimesheetDayNoteSuccess({ write: second }));
  // A note for oneself is sent with MY_PERSONA, although the action names the timesheet of "me".
  expect(app.server.requests('POST', Path.notes).map(({ params }) => params['personaId'])).toEqual([
    MY_PERSONA,
    MY_PERSONA,
  ]);
  // At the start, before each note and after it.
  await expect.poll(() => app.server.requests('GET', Path.timesheet)).toHaveLength(5);
});

test.each([
  [
    Path.timesheet,
    new Reply(400, { translationKey: 'error.timesheet.noConfigGroup' }),
    'No timesheet configuration applies',
  ],
  [Path.configGroup, refusal(404), 'We couldn’t load this timesheet.'],
  [VaqPath.employeePersona, refusal(403, { title: 'Not in your team.' }), 'Not in your team.'],
])('a failure of %s shows an error, and a retry fixes it', async (path, failure, message) => {
  const app = await openTimesheets(TOMS, { server: server => server.on('GET', path, failure) });
  await app.shows(message);
  // A refusal with 403 would be the same the next time, so it offers no retry; the other two do.
  expect(app.text().includes('Try again')).toBe(failure.status !== 403);
  // The least that a good answer needs for each path: a configuration without time codes and a
  // persona with just an id are enough to show the hours.
  const sound = {
    [Path.timesheet]: timesheetFor,
    [Path.configGroup]: { laborMetricSettings: [] },
    [VaqPath.employeePersona]: { id: 'tom' },
  };
  app.server.on('GET', path, sound[path]);
  app.store.dispatch(vaqEmployeeTimesheetsRefresh());
  await app.shows('28h 0m');
});

test('a timesheet that fails to reload stays on the screen, and loads again when the network is back', async () => {
  const app = await openTimesheets(OWN);
  await app.shows('14h 0m');
  app.server.on('GET', Path.timesheet, refusal(500));
  app.store.dispatch(vaqEmployeeTimesheetsRefresh());
  // The hours are on the screen before the reload too, so the check below means something only
  // after the failure has reached the store.
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(vaqApiLoadEmployeeTimesheetFailure.type);
  await app.shows('14h 0m');
  const loads = () => app.server.requests('GET', Path.timesheet).length;
  // Counted after the failure and compared as "more than", so the test doesn't depend on how many
  // requests the failed reload took.
  const before = loads();
  window.dispatchEvent(new Event('online'));
  await expect.poll(loads).toBeGreaterThan(before);
});

test('requests go to the chosen company, but those for an employee to their own', async () => {
  const app = await openTimesheets(TOMS, {
    server: server => {
      for (const path of [Path.teams, Path.shifts, Path.history, Path.laborMetrics]) server.on('GET', path, []);
    },
  });
  await app.shows('28h 0m');
  // Company C is neither of the two chosen below, so its header can come only from the employee.
  app.store.dispatch(VaqEmployeePersonaLoaded({ persona: { id: 'ito', componentCompany: { coId: 'C' } } }));
  // Subscribing to the observable sends the request. By the time it has a value, the last request
  // for the path is the one to examine.
  const ask = async (path: string, answer$: Observable<unknown>) => {
    await firstValueFrom(answer$);
    return app.server.requests('GET', path).at(-1)?.headers.get('COID');
  };
  // Two rounds show that the headers for teams and labor metrics follow a change of company, while
  // those for the employee's shifts and history stay at C.
  for (const coId of ['A', 'B']) {
    app.store.dispatch(VaqCompanySelected({ product: 'ta', coId }));
    expect(await ask(Path.teams, app.get(VaqTeamsService).getAllTeams())).toBe(coId);
    expect(await ask(Path.shifts, app.get(VaqTaShiftService).getAllShifts('ito'))).toBe('C');
    const history$ = app.get(VaqTimesheetEditService).getTimesheetHistoryForPersona('2031-03-02', '2031-03-08', 'ito');
    expect(await ask(Path.history, history$)).toBe('C');
    // Returns nothing that could be awaited, so its header is polled for.
    app.get(VaqHelperService).VaqApiLoadAllLaborMetrics();
    const coIds = () => app.server.requests('GET', Path.laborMetrics).map(({ headers }) => headers.get('COID'));
    await expect.poll(() => coIds().at(-1)).toBe(coId);
  }
});

test('the team: marks for issues, rows that stay while they load again, approval of what is submitted without any, and a row opens its period', async () => {
  // A submitted row without issues, with 90 minutes that appear as 1h 30m; a case overrides only
  // what it is about.
  const row = (id: string, more: Partial<VaqTeamRow>) => ({
    persona: { id, employee: { eeId: id, coId: 'A', firstName: id, lastName: 'Ito', preferredName: id } },
    status: 'SUBMITTED',
    totalMinutes: 90,
    exceptionTotal: 0,
    errorTotal: 0,
    ...more,
  });
  // Ann is ready for approval, Tom has issues and Eve is approved already.
  const employeeTimesheetSummaryRows = [
    row('ann', {}),
    row('tom', { exceptionTotal: 2, errorTotal: 1 }),
    row('eve', { status: 'APPROVED' }),
  ];
  const team = {
    startDate: '2024-02-19',
    endDate: '2024-03-03',
    // The manager is in their own team, with two jobs.
    bucketSummary: {
      buckets: [],
      employeeTimesheetSummaryRows: [...employeeTimesheetSummaryRows, row('me', {}), row(ME.eeid, {})],
    },
  };
  const app = await openTimesheets('/team-timesheets', {
    server: server =>
      server
        .on(
          'GET',
          Path.teams,
          ['t1', 't2'].map(id => ({ id, name: id })),
        )
        .on('GET', Path.payGroups, { payGroups: [], configGroups: [] })
        .on('GET', Path.teamTimesheet, team),
  });
  // Three rows are submitted without issues, but two of them are the manager's own and don't
  // count, which leaves Ann.
  await app.shows('Submitted without issues: 1');
  await app.shows(/tom\s*1h 30m, Submitted\s*Exception\s*Error/);
  expect(app.server.requests('GET', Path.payGroups)[0].query).toMatchObject({
    teamUuids: 't1,t2',
    isAdminTeam: 'false',
  });

  // Holds the reads back until the test emits, and one emission answers those that are waiting.
  const answer = new Subject<typeof team>();
  app.server.on('GET', Path.teamTimesheet, () => firstValueFrom(answer));
  // Loads the same period again, so the old rows stay while the answer is awaited. A request for
  // another date, as below, removes them at once, since they would stand under the wrong period.
  app.store.dispatch(vaqApiLoadTeams());
  await expect.poll(() => app.server.requests('GET', Path.teamTimesheet)).toHaveLength(2);
  expect(app.text('vaq-team-timesheets')).toContain('tom');
  app.store.dispatch(vaqApiLoadTeamTimesheet({ date: '2024-03-04' }));
  await expect.poll(() => app.text('vaq-team-timesheets')).not.toContain('tom');
  expect(app.text('pla-date-range-toolbar .text')).toBe('From Mar 4, 2024');
  answer.next(team);
  await app.shows(/tom\s*1h 30m/);
  await expect.poll(() => app.url).toContain('date=2024-03-04');

  // One team, then all of them again: the address no longer names the one.
  app.server.on('GET', Path.teamTimesheet, team);
  app.store.dispatch(vaqApiLoadTeamTimesheet({ teamUuids: 't1' }));
  await expect.poll(() => app.url).toContain('teamUuids=t1');
  app.store.dispatch(vaqApiLoadTeamTimesheet({ teamUuids: 't1,t2' }));
  await expect.poll(() => app.url).not.toContain('teamUuids');
  expect(app.server.requests('GET', Path.teamTimesheet).at(-1)!.query).toMatchObject({ teamUuids: 't1,t2' });
  // From the menu
  await app.open('/team-timesheets');
  await expect
    .poll(() => app.server.requests('GET', Path.teamTimesheet).at(-1)!.query)
    .toMatchObject({ date: isoDay(), teamUuids: 't1,t2' });

  // Somebody else has approved Eve's hours meanwhile.
  const seen = seenHoursOfTeam(employeeTimesheetSummaryRows as VaqTeamRow[]);
  app.server.on('POST', Path.teamApproval, refusal(403, { title: 'Not yours.' }));
  app.store.dispatch(vaqApiApproveTeamTimesheets({ startDate: '2024-02-19', seen: { ann: seen['ann'] } }));
  await expect.poll(() => app.toasts).toEqual(['Not yours.']);
  // The server has approved only some of them.
  app.server.on('POST', Path.teamApproval, new Reply(207, {}));
  app.store.dispatch(vaqApiApproveTeamTimesheets({ startDate: '2024-02-19', seen }));
  await expect.poll(() => app.toasts.at(-1)).toContain('We couldn’t save your change');
  // Eve is left out because her row is approved already. Tom's issues don't hold him back here,
  // since his hours were named in the action.
  expect(app.server.requests('POST', Path.teamApproval).at(-1)!.body).toMatchObject({ personaIds: ['ann', 'tom'] });
  // The second row is Tom's. It opens the period that the team's answer starts with, Feb 19,
  // although the last request was for today.
  (await app.find('vaq-team-timesheets zuv-list-item:nth-child(2)')).dispatchEvent(
    new CustomEvent('zuvListItemClicked'),
  );
  await app.shows(/Tom Ito.*28h 0m.*Mon, Feb 19/);
});
