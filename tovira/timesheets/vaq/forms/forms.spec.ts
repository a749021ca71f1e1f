/*
 * Checks what the timesheet forms send to the server, with the component under test created on its
 * own beside an opened day page. openForm opens the page, keeps it in the shared app variable and
 * creates the component; a test then patches the controls, calls the save method and reads the
 * request body through sentTo. Local times are five hours behind UTC in winter and four in summer,
 * so the expected instants shift accordingly. Several picker values carry a date in 2031, to show
 * that only their time of day counts.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { refusal, type ReceivedRequest, type TestApp } from '@tovira/testing';
import { VaqPunchDetailComponent, VaqTimesheetPath, type VaqTimeEdit, type VaqTimesheetPunch } from '@tovira/time/vaq';
import {
  CONFIG,
  MILES,
  TRAVEL,
  ZONE,
  choice,
  entry,
  openTimesheets,
  punch,
  timesheetFor,
  type Scene,
} from '../testing/test-timesheets';
import { VaqIssueResolutionComponent } from './vaq-issue-resolution.component';
import { VaqScheduledShiftFormComponent } from './vaq-scheduled-shift-form.component';
import { VaqPunchFormComponent } from './vaq-punch-form.component';
import { VaqTimeEditFormComponent } from './vaq-time-edit-form.component';

const Path = VaqTimesheetPath;
let app: TestApp;

async function openForm<T extends object>(component: Type<T>, date: string, inputs: Partial<T> = {}, scene?: Scene) {
  app = await openTimesheets(`/vaq-timesheet-day?currentDate=${date}`, scene);
  // The forms read the timesheet from the store once, while they are constructed, so the page must
  // have loaded it first.
  await app.shows('Add punch');
  const fixture = TestBed.createComponent(component);
  // Assigned before the first change detection, because ngOnInit may already read the inputs.
  Object.assign(fixture.componentInstance, inputs);
  await fixture.whenStable();
  return fixture;
}

async function sentTo(path: string) {
  // Exactly one request must have arrived. A second one makes this fail, which is how the tests
  // below show that an early or repeated save sent nothing.
  await expect.poll(() => app.server.requests('POST', path)).toHaveLength(1);
  return app.server.requests<Record<string, unknown>>('POST', path)[0].body;
}

describe('the punch form', () => {
  const openPunchForm = async (date: string, given?: VaqTimesheetPunch) =>
    (await openForm(VaqPunchFormComponent, date, { date, timeZone: ZONE, timesheetConfigGroup: CONFIG, punch: given }))
      .componentInstance;

  test('a punch needs a time, falls on the day whatever date the picker holds, and is sent once', async () => {
    const form = await openPunchForm('2024-03-05');
    form.form.patchValue({ selectedPunch: 'BREAK_START' });
    form.addPunch();
    form.form.patchValue({ time: '2031-07-01T14:30:00-04:00' });
    form.addPunch();
    form.addPunch();
    // The picker said 14:30 at -04:00, but 14:30 on March 5 is winter time, at -05:00, which makes
    // 19:30 UTC.
    const timestamp = '2024-03-05T19:30:00.000Z';
    expect(await sentTo(Path.punches)).toEqual({
      timestamp,
      type: 'BREAK_START',
      timeZone: ZONE,
      manuallyCreated: true,
      timestampUser: timestamp,
      deleted: false,
      lmMap: null,
    });
  });

  test.each<[string, VaqTimesheetPunch['type'], string, string | undefined, string]>([
    ['a clock-out before the clock-in is on the next day', 'CHECK_OUT', '06:30', undefined, '2024-03-06T11:30'],
    ['a clock-out keeps the date that the user chose', 'CHECK_OUT', '06:30', '2024-03-05', '2024-03-05T11:30'],
    ['a clock-out after the clock-in is on the day', 'CHECK_OUT', '23:00', undefined, '2024-03-06T04:00'],
    ['a meal before the clock-in is on the day', 'MEAL_START', '06:30', undefined, '2024-03-05T11:30'],
    ['a punch without a type is on the day', 'PUNCH', '06:30', undefined, '2024-03-05T11:30'],
    ['a clock-in can be on the day before', 'CHECK_IN', '23:55', '2024-03-04', '2024-03-05T04:55'],
  ])('%s', async (_, selectedPunch, time, date, timestamp) => {
    // The clock-in is at 18:00 local time. A clock-out at 06:30 is earlier in the day, so it moves
    // to March 6, 11:30 UTC; one at 23:00 stays on March 5, which is 04:00 UTC on March 6. A meal
    // or a punch without a type doesn't move.
    const day = { parts: [{ punches: [punch({ timestamp: '2024-03-05T23:00:00Z' })] }] };
    const inputs = { date: '2024-03-05', timeZone: ZONE, timesheetConfigGroup: CONFIG };
    const form = (await openForm(VaqPunchFormComponent, inputs.date, inputs, { day })).componentInstance;
    form.form.patchValue({ selectedPunch, time: `2031-07-01T${time}:00-04:00` });
    // Set after the time, since a new time suggests a date and the user's own choice has to win
    // over it.
    if (date) form.form.patchValue({ date });
    form.addPunch();
    expect(await sentTo(Path.punches)).toMatchObject({ timestamp: `${timestamp}:00.000Z` });
  });

  // The columns are the case, the id of the punch that is opened, the times typed one after
  // another, and the date and time expected at the end. Undefined means that the date stays empty
  // and the form invalid: 12:10 AM for the clock-in could belong to either day, so no date is
  // chosen until 10:10 PM settles it.
  test.each<[string, string, string[], string | undefined]>([
    ['clock-out 2:24 PM → 12:10 AM', '2024-03-05T14:24', ['00:10'], '2024-03-06T00:10'],
    ['clock-out 2:24 PM → 12:10 AM → 2:20 PM', '2024-03-05T14:24', ['00:10', '14:20'], '2024-03-05T14:20'],
    ['clock-out 6:00 AM the next day → 9:00 AM', '2024-03-06T06:00', ['09:00'], '2024-03-06T09:00'],
    ['clock-out 6:00 AM the next day → 11:30 PM', '2024-03-06T06:00', ['23:30'], '2024-03-05T23:30'],
    ['clock-in 10:00 PM → 9:15 PM', '2024-03-05T22:00', ['21:15'], '2024-03-05T21:15'],
    ['clock-in 10:00 PM → 12:10 AM, which may be on either day', '2024-03-05T22:00', ['00:10'], undefined],
    ['clock-in 10:00 PM → 12:10 AM → 10:10 PM', '2024-03-05T22:00', ['00:10', '22:10'], '2024-03-05T22:10'],
  ])('corrects the date with the time: %s', async (_, stored, times, corrected) => {
    // 8:00 AM to 2:24 PM, and from 10:00 PM to 6:00 AM.
    const punches = ['2024-03-05T08:00', '2024-03-05T14:24', '2024-03-05T22:00', '2024-03-06T06:00'].map(
      (time, index) => punch({ id: time, type: index % 2 ? 'CHECK_OUT' : 'CHECK_IN', timestamp: `${time}:00-05:00` }),
    );
    const inputs = {
      date: '2024-03-05',
      timeZone: ZONE,
      timesheetConfigGroup: CONFIG,
      punch: punches.find(({ id }) => id === stored)!,
    };
    const { form } = (await openForm(VaqPunchFormComponent, inputs.date, inputs, { day: { parts: [{ punches }] } }))
      .componentInstance;
    for (const time of times) form.patchValue({ time: `2024-03-05T${time}:00-05:00` });
    expect([form.valid, `${form.value.date}T${form.value.time!.slice(11, 16)}`]).toEqual(
      corrected ? [true, corrected] : [false, `T${times.at(-1)}`],
    );
  });

  test('a corrected punch keeps its corrected time', async () => {
    // The form starts from timestampUser, 20:00 UTC, and sends it as both times, so changing only
    // the type doesn't bring the recorded time back.
    const form = await openPunchForm('2024-03-05', punch({ timestampUser: '2024-03-05T20:00:00Z' }));
    form.form.patchValue({ selectedPunch: 'BREAK_START' });
    form.addPunch();
    const timestamp = '2024-03-05T20:00:00.000Z';
    expect(await sentTo(Path.punches)).toMatchObject({ timestamp, timestampUser: timestamp });
  });

  test('a punch is not sent if the user has changed its date back', async () => {
    const form = await openPunchForm('2024-03-05', punch());
    // Moved away and back, the date equals the stored one again, so the first addPunch has nothing
    // to send. Only the change of type makes a request.
    for (const date of ['2024-03-06', '2024-03-05']) form.form.patchValue({ date });
    form.addPunch();
    form.form.patchValue({ selectedPunch: 'BREAK_START' });
    form.addPunch();
    expect(await sentTo(Path.punches)).toMatchObject({ type: 'BREAK_START' });
  });

  // On November 3 at 06:30 UTC it is 1:30 for the second time, an hour after the first 1:30 at
  // 05:30 UTC, so an untouched time must keep its instant instead of being worked out from the
  // clock again. On March 10 at 06:00 summer time has begun, so the picker's -05:00 gives way to
  // -04:00 and the result is 10:00 UTC.
  test.each([
    ['drops the seconds', '2024-03-05T19:30:45Z', undefined, '2024-03-05T19:30:00.000Z'],
    [
      'keeps the second 1:30 of the night on which the clocks go back',
      '2024-11-03T06:30:00Z',
      undefined,
      '2024-11-03T06:30:00.000Z',
    ],
    [
      'reads a new time in the zone of the day',
      '2024-03-10T06:00:00Z',
      '2024-03-10T06:00:00-05:00',
      '2024-03-10T10:00:00.000Z',
    ],
  ])('a change %s, and keeps the other labor metrics', async (_, timestamp, time, sent) => {
    const lmMap = { JOB: choice('COOK'), ORDER: '17', UNLISTED: choice('OLD') };
    const form = await openPunchForm(timestamp.slice(0, 10), punch({ timestamp, type: 'TRANSFER', lmMap }));
    if (time) form.form.patchValue({ time });
    form.formGroup.controls['ORDER'].setValue('18');
    form.addPunch();
    expect(await sentTo(Path.punches)).toMatchObject({ id: 'p1', timestamp: sent, lmMap: { ...lmMap, ORDER: '18' } });
  });
});

describe('the time entry form', () => {
  type Values = Parameters<VaqTimeEditFormComponent['fields']['patchValue']>[0];
  // With this preference the form takes a duration as one decimal number of hours, in
  // durationHourMinute.
  const inDecimals: Scene = {
    server: server => server.on('GET', Path.preferences, { durationTimeFormatDisplayOption: 'HOURS' }),
  };
  // From 22:00 to 06:00; the end is earlier than the start, so it falls on the next day. The table
  // below uses it on the two nights on which the clocks change.
  const night = {
    timeCode: TRAVEL.code,
    hourlyStartTime: '2031-01-01T22:00:00-05:00',
    hourlyEndTime: '2031-01-01T06:00:00-05:00',
  };

  // Decimal hours aren't rounded to whole minutes: 0.33 × 60 = 19.8. On March 9 the night runs
  // from 03:00 to 10:00 UTC, seven hours, because the clocks go forward; on November 2 it runs
  // from 02:00 to 11:00 UTC, nine hours, because they go back.
  test.each<[string, string, Values, object, Scene?]>([
    [
      'hours and minutes',
      '2024-03-05',
      { durationHour: 1, durationMinute: 30 },
      { timeEditType: 'DURATION_EDIT', duration: 90 },
    ],
    ['minutes alone', '2024-03-05', { durationMinute: 20 }, { duration: 20 }],
    ['decimal hours', '2024-03-05', { durationHourMinute: 0.33 }, { duration: 19.8 }, inDecimals],
    [
      'a number',
      '2024-03-05',
      { timeCode: MILES.code, numericDuration: 3 },
      { timeEditType: 'NUMERIC_EDIT', numeric: '3.00' },
    ],
    [
      'a night of seven hours',
      '2024-03-09',
      night,
      { startTime: '2024-03-10T03:00:00.000Z', endTime: '2024-03-10T10:00:00.000Z' },
    ],
    [
      'an hour after midnight',
      '2024-03-05',
      {
        ...night,
        startDate: '2024-03-06',
        hourlyStartTime: '2031-01-01T01:00:00-05:00',
        hourlyEndTime: '2031-01-01T02:00:00-05:00',
      },
      { startTime: '2024-03-06T06:00:00.000Z', endTime: '2024-03-06T07:00:00.000Z' },
    ],
    [
      'a night of nine hours',
      '2024-11-02',
      night,
      { startTime: '2024-11-03T02:00:00.000Z', endTime: '2024-11-03T11:00:00.000Z' },
    ],
  ])('saves %s, and nothing while it is empty', async (_, date, values, body, scene) => {
    const form = (await openForm(VaqTimeEditFormComponent, date, {}, scene)).componentInstance;
    form.save();
    form.fields.patchValue(values);
    form.save();
    expect(await sentTo(Path.edits)).toMatchObject(body);
    expect(await sentTo(Path.edits)).not.toHaveProperty('id');
  });

  // Only the fields in the third column are patched, and the rest comes from the stored entry. An
  // end of 00:30 is before the start at 14:00, so it goes to March 6, 05:30 UTC. A duration of -90
  // is -1 hour and -30 minutes; with -15 minutes it becomes -60 - 15 = -75.
  test.each<[string, Partial<VaqTimeEdit>, Values, object]>([
    [
      'after midnight keeps its date',
      { timeEditType: 'HOURLY_TIME_EDIT', startTime: '2024-03-06T10:30:00Z', endTime: '2024-03-06T14:00:00Z' },
      { hourlyEndTime: '2031-01-01T10:00:00-05:00' },
      { startTime: '2024-03-06T10:30:00.000Z', endTime: '2024-03-06T15:00:00.000Z' },
    ],
    [
      'before midnight ends on the next day after a correction',
      { timeEditType: 'HOURLY_TIME_EDIT', startTime: '2024-03-05T19:00:00Z', endTime: '2024-03-05T21:00:00Z' },
      { hourlyEndTime: '2024-03-05T00:30:00-05:00' },
      { startTime: '2024-03-05T19:00:00.000Z', endTime: '2024-03-06T05:30:00.000Z' },
    ],
    [
      'by hours keeps them although its time code now asks for times',
      { timeCode: TRAVEL, duration: 120 },
      { durationHour: 3 },
      { timeEditType: 'DURATION_EDIT', duration: 180 },
    ],
    ['with a negative duration can be changed', { duration: -90 }, { durationMinute: -15 }, { duration: -75 }],
  ])('an entry %s, and stays in its part of the day', async (_, changes, values, body) => {
    const edit = entry(changes);
    // The entry sits in the second part, so the request has to name index 1; an index of 0 would
    // mean another part of the day.
    const day = { parts: [{}, { edits: [edit] }] };
    const form = (await openForm(VaqTimeEditFormComponent, '2024-03-05', { edit }, { day })).componentInstance;
    form.fields.patchValue(values);
    form.save();
    expect(await sentTo(Path.edits)).toMatchObject(body);
    expect(app.server.requests('POST', Path.edits)[0].params).toMatchObject({ dayPartIndex: '1' });
  });

  test('an entry saved untouched keeps its minutes and its labor metrics', async () => {
    const labor = {
      job: choice('COOK'),
      project: choice('OLD'),
      customLmValues: Object.entries({ UNLISTED: '17', ORDER: '17', TOOLS: [choice('SAW'), choice('DRILL')] }).map(
        ([code, value]) => ({ value, laborMetric: { id: `m-${code}`, code } }),
      ),
    };
    // Twenty minutes are a third of an hour, and 0.33 would come back as 19.8 minutes, so an
    // untouched duration has to be sent as it was stored and not be worked out from the rounded
    // decimal.
    (
      await openForm(VaqTimeEditFormComponent, '2024-03-05', { edit: entry({ duration: 20, ...labor }) }, inDecimals)
    ).componentInstance.save();
    expect(await sentTo(Path.edits)).toMatchObject({ id: 'e1', duration: 20, ...labor });
  });
});

test('a change keeps what somebody else has changed since the form opened', async () => {
  const scene: Scene = {
    day: {
      parts: [
        {
          edits: [entry({ job: choice('BAKER') })],
          punches: [punch({ type: 'TRANSFER', lmMap: { JOB: choice('BAKER') } })],
        },
      ],
    },
  };
  // The form opens with COOK while the timesheet already says BAKER. Only the duration is changed,
  // so the job must be taken from the current entry; sending the one the form opened with would
  // undo the other change.
  const shown = entry({ job: choice('COOK') });
  const hours = (await openForm(VaqTimeEditFormComponent, '2024-03-05', { edit: shown }, scene)).componentInstance;
  hours.fields.patchValue({ durationHour: 5, durationMinute: 0 });
  hours.save();
  expect(await sentTo(Path.edits)).toMatchObject({ id: 'e1', duration: 300, job: choice('BAKER') });

  const inputs = {
    date: '2024-03-05',
    timeZone: ZONE,
    timesheetConfigGroup: CONFIG,
    punch: punch({ type: 'TRANSFER', lmMap: { JOB: choice('COOK') } }),
  };
  const clock = (await openForm(VaqPunchFormComponent, '2024-03-05', inputs, scene)).componentInstance;
  clock.form.patchValue({ time: '2024-03-05T09:00:00-05:00' });
  clock.addPunch();
  const timestamp = '2024-03-05T14:00:00.000Z';
  expect(await sentTo(Path.punches)).toMatchObject({
    id: 'p1',
    type: 'TRANSFER',
    timestamp,
    timestampUser: timestamp,
    lmMap: { JOB: choice('BAKER') },
  });
});

test('times that somebody else has changed since the form opened are replaced only once the user has seen them', async () => {
  const [opened, moved] = ['2024-03-05T16:00:00Z', '2024-03-05T15:00:00Z'];
  const edit = { timeEditType: 'HOURLY_TIME_EDIT', startTime: opened, endTime: '2024-03-05T20:00:00Z' } as const;
  const scene = {
    day: {
      parts: [{ edits: [entry({ ...edit, startTime: moved })], punches: [punch({ timestamp: moved })] }],
    },
  };
  const hours = await openForm(VaqTimeEditFormComponent, '2024-03-05', { edit: entry(edit) }, scene);
  hours.componentInstance.fields.patchValue({ hourlyEndTime: '2024-03-05T17:00:00-05:00' });
  // The form opened with a start at 11:00 AM, but the timesheet now has 10:00 AM. The first save
  // therefore only shows the current times and sends nothing. The second one sends the start that
  // the form opened with, 16:00 UTC, and the new end, 22:00 UTC.
  hours.componentInstance.save();
  await expect.poll(() => hours.nativeElement.textContent).toMatch(/It’s now: .*10:00.am - 3:00.pm/);
  expect(app.server.requests('POST', Path.edits)).toEqual([]);
  hours.componentInstance.save();
  expect(await sentTo(Path.edits)).toMatchObject({
    startTime: '2024-03-05T16:00:00.000Z',
    endTime: '2024-03-05T22:00:00.000Z',
  });

  const inputs = { date: '2024-03-05', timeZone: ZONE, timesheetConfigGroup: CONFIG };
  const clock = await openForm(
    VaqPunchFormComponent,
    inputs.date,
    { ...inputs, punch: punch({ timestamp: opened }) },
    scene,
  );
  clock.componentInstance.form.patchValue({ time: '2024-03-05T09:00:00-05:00' });
  clock.componentInstance.addPunch();
  await expect.poll(() => clock.nativeElement.textContent).toMatch(/It’s now: .*10:00.am/);
  expect(app.server.requests('POST', Path.punches)).toEqual([]);
});

// The shift runs from 22:00 on March 4 to 06:00 on March 5, which is 03:00 to 11:00 UTC; the last
// column is left out where the end stays at 11:00 UTC. Choosing night, at 21:00, keeps the start
// on the evening before, 02:00 UTC, while late, at 14:00, goes to March 5 and ends at midnight,
// 05:00 UTC on March 6.
test.each([
  ['unchanged', {}, '2024-03-05T03:00'],
  ['at 11:00 PM', { customStartTime: '2024-03-04T23:00:00-05:00' }, '2024-03-05T04:00'],
  [
    'until 11:00 PM on that evening',
    { customEndTime: '2024-03-04T23:00:00-05:00' },
    '2024-03-05T03:00',
    '2024-03-05T04:00',
  ],
  ['as one of the night shifts', { shift: 'night' }, '2024-03-05T02:00'],
  ['as one of the late shifts, which is on the day', { shift: 'late' }, '2024-03-05T19:00', '2024-03-06T05:00'],
  [
    'from 5:00 AM on the date that the manager chooses',
    { customStartTime: '2024-03-04T05:00:00-05:00', date: '2024-03-05' },
    '2024-03-05T10:00',
  ],
])('a scheduled shift that begins the evening before is saved %s', async (_, changes, startTime, endTime?: string) => {
  const scene: Scene = {
    day: { parts: [{ scheduleStartTime: '2024-03-05T03:00:00Z', scheduleEndTime: '2024-03-05T11:00:00Z' }] },
    server: server =>
      server.on('GET', Path.shifts, [
        { id: 'night', description: 'Night', startTime: '21:00', endTime: '06:00' },
        { id: 'late', description: 'Late', startTime: '14:00', endTime: '00:00' },
      ]),
  };
  const fixture = await openForm(VaqScheduledShiftFormComponent, '2024-03-05', {}, scene);
  // Patched in the order written, so the date in the last case is set after the time, whose own
  // value says March 4.
  for (const [name, value] of Object.entries(changes)) fixture.componentInstance.form.patchValue({ [name]: value });
  fixture.componentInstance.save();
  await expect.poll(() => app.server.requests('PUT', Path.scheduledShift)).toHaveLength(1);
  expect(app.server.requests('PUT', Path.scheduledShift)[0].body).toEqual({
    startTime: `${startTime}:00.000Z`,
    endTime: `${endTime ?? '2024-03-05T11:00'}:00.000Z`,
  });
});

test('the missing end of a night shift is put on the next day', async () => {
  // The shift starts at 22:00 on March 9. An end at 06:00 is earlier in the day, so it belongs to
  // March 10, where summer time has begun: 10:00 UTC.
  const issue = {
    date: '2024-03-09',
    type: 'OUT',
    error: true,
    startTime: '2024-03-10T03:00:00Z',
    timeZone: ZONE,
  };
  // The only type on offer, and it fits an OUT issue, so the form selects it by itself and the
  // test has to give just the time.
  const resolutionTypes = [{ code: 'ADD', nameKey: 'Add', issueTypes: ['OUT'], supplies: 'TIME' as const }];
  const form = (await openForm(VaqIssueResolutionComponent, issue.date, { issue, issueTypes: [], resolutionTypes }))
    .componentInstance;
  form.form.patchValue({ punchTime: '2031-01-01T06:00:00-05:00' });
  form.resolve();
  expect(await sentTo(Path.resolutions)).toMatchObject({
    issue: { type: 'OUT', startTime: issue.startTime },
    resolutionType: 'ADD',
    punchTime: '2024-03-10T10:00:00.000Z',
  });
});

test.each([
  ['its identifier', { breakIdentifier: 'second' }],
  ['no identifier, as it was listed', {}],
])(
  'of two missed breaks, the resolved one is sent with %s, and after a lost response the other doesn’t count',
  async (_what, fields) => {
    // Both breaks have the same type and start, so breakIdentifier is the one thing that can tell
    // them apart.
    const missed = { type: 'BREAK', error: true, startTime: '2024-03-05T17:00:00Z', timeZone: ZONE };
    const [issue, other] = [fields, { breakIdentifier: 'first' }].map(more => ({
      ...missed,
      ...more,
      date: '2024-03-05',
    }));
    const resolutionTypes = [{ code: 'EXCUSE', nameKey: 'Excuse' }];
    const form = await openForm(VaqIssueResolutionComponent, issue.date, { issue, issueTypes: [], resolutionTypes });
    // The resolution takes effect although its response is lost: from then on the day lists only
    // the other break. That one must not be mistaken for the resolved break, or no success would
    // be reported.
    app.server.on('POST', Path.resolutions, () => {
      const day = { parts: [{ issues: [other] }] };
      app.server.on('GET', Path.timesheet, (request: ReceivedRequest) => timesheetFor(request, { day }));
      return refusal(504);
    });
    form.componentInstance.resolve();
    expect((await sentTo(Path.resolutions))['issue']).toEqual({ ...missed, ...fields });
    await expect.poll(() => app.toasts).toEqual([expect.stringContaining('Issue resolved')]);
  },
);

// canEditPunch offers both buttons. canEdit alone offers just Edit, and only for the punch with
// labor metrics. For a punch from the time clock nothing is offered, even with canEditPunch.
test.each([
  [{ canEditPunch: true }, ['Edit', 'Delete']],
  [{ canEdit: true }, []],
  [{ canEdit: true, punch: punch({ lmMap: { JOB: choice('COOK') } }) }, ['Edit']],
  [{ canEditPunch: true, fromTimeClock: true }, []],
])('the punch detail with %j offers %j', async (inputs, offered) => {
  const fixture = await openForm(VaqPunchDetailComponent, '2024-03-05', { punch: punch(), ...inputs });
  const buttons = (fixture.nativeElement as HTMLElement).querySelectorAll('pla-bar-actions button');
  expect([...buttons].map(button => button.textContent.trim())).toEqual(offered);
});
