/*
 * Tests the forms for work details, elapsed times, clocks, absences and comments with the area's
 * store and a played server, but without a page around them. openForm starts the app, waits for
 * what the forms depend on, and only then creates the form. A test patches the controls in the
 * order in which a user would fill them, saves through sent and compares the body of the request.
 * Where somebody else's edit matters, change replaces the server's day between opening and saving.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { startApp } from '@tovira/testing';
import {
  LoadPtaEmployeeTimesheet,
  LoadPtaTransactionTypes,
  ptaFieldElement,
  PtaPath,
  PtaTimesheetDayPageEntered,
  PtaTimesheetPath as Path,
  selectPtaTransactionTypesLoaded,
  type PtaAccessibleElements,
  type PtaClockEntry,
  type PtaClockList,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import * as area from '../../timesheets.area';
import { primaryElapsedTimeOf } from '../day-changes.service';
import { WEEK, answerOf, playPta, workSummary } from '../testing';
import type { PtaEntryForm } from './entry-form';
import { PtaClockFormComponent } from './pta-clock-form.component';
import { PtaAttestationCommentComponent, PtaTimesheetSubmitCommentComponent } from './pta-comment-forms';
import { PtaElapsedTimeFormComponent } from './pta-elapsed-time-form.component';
import { PtaLtaDetailFormComponent } from './pta-lta-detail-form.component';
import { PtaTimesheetDetailFormPage } from './pta-timesheet-detail-form.page';

const day = workSummary(4);
/**
 * A stored time on the work day: at('08:00') is 2031-03-04T08:00:00.000Z, a local time written as
 * if it were UTC.
 */
const at = (time: string) => `2031-03-04T${time}:00.000Z`;
/** What a picker returns: today's date in the device's time zone. */
const picked = (time: string, today = '2030-01-15') => new Date(`${today}T${time}`).toISOString();

async function openForm<Form extends object>(
  component: Type<Form>,
  inputs: Partial<Form>,
  elements?: PtaAccessibleElements,
) {
  // The server plays the same day that the form gets, so both agree until a test calls change.
  const shown = (inputs as Partial<PtaEntryForm>).workSummary ?? day;
  const app = await startApp({ providers: [area.provideArea()], server: playPta([shown], elements) });
  app.store.dispatch(LoadPtaEmployeeTimesheet({ empName: 'E1', ...WEEK }));
  app.store.dispatch(PtaTimesheetDayPageEntered());
  app.store.dispatch(LoadPtaTransactionTypes());
  // The forms use the rights and the clock types while they are set up, so both waits come before
  // the component is created.
  await expect.poll(() => app.server.requests('GET', PtaPath.accessibleElements)).toHaveLength(1);
  await expect.poll(app.store.selectSignal(selectPtaTransactionTypesLoaded)).toBe(true);
  const fixture = TestBed.createComponent(component);
  // The inputs are assigned before the first change detection, so that ngOnInit sees them. Those
  // of the test come last and may replace the default day.
  const form = Object.assign(fixture.componentInstance, { workSummary: day }, inputs);
  await fixture.whenStable();
  // Returns the body of the request. As exactly one is expected after two saves, each use also
  // checks that the second save is ignored while the first is under way.
  const sent = async (path: string, save: () => void) => {
    app.server.on('POST', path, {});
    // A double tap.
    save();
    save();
    await expect.poll(() => app.server.requests('POST', path)).toHaveLength(1);
    return app.server.requests('POST', path)[0].body;
  };
  /** Somebody else changes the day while the form is open. */
  const change = (changes: Partial<PtaWorkSummary>) =>
    app.server.on('GET', Path.workSummaries, answerOf([{ ...shown, ...changes }]));
  return { app, form, sent, change };
}

describe('a work detail', () => {
  const detail = { id: 7, startTime: at('08:00'), endTime: at('16:00'), minutes: 480, rate: 20 };

  // From 08:00, 25 hours last until 09:00 on the next day, which makes 1500 minutes. An end at
  // 16:30 makes 510. An end at 03:00 after a start at 19:00 is taken as the next day and makes
  // 480.
  test.each([
    [{ hours: 25 }, { endTime: '2031-03-05T09:00:00.000Z', minutes: 1500 }],
    [{ endTime: at('16:30') }, { endTime: at('16:30'), minutes: 510 }],
    [
      { startTime: at('19:00'), endTime: at('03:00') },
      { startTime: at('19:00'), endTime: '2031-03-05T03:00:00.000Z', minutes: 480 },
    ],
  ])('keeps its times and its duration in step after %o', async (changes, expected) => {
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, { detail });
    form.form.patchValue(changes);
    expect(await sent(Path.details, () => form.save())).toMatchObject({ id: 7, ...expected });
  });

  // The times span 510 minutes but 480 are counted, so 30 are unpaid. An end at 16:45 gives 525
  // less 30, thus 495. Nine hours from 08:00 end at 17:00, and the break moves that to 17:30. A
  // new job clears the rate, since the old one belonged to the former job.
  test.each([
    [{ job: 'J2' }, { endTime: at('16:30'), minutes: 480, job: 'J2', rate: null }],
    [{ endTime: at('16:45') }, { endTime: at('16:45'), minutes: 495, rate: 20 }],
    [{ hours: 9 }, { endTime: at('17:30'), minutes: 540 }],
  ])('keeps its unpaid break after %o, and its rate unless its job changes', async (changes, expected) => {
    // The break has to survive an end at 08:15, which leaves 15 minutes and so less than the break
    // itself.
    const withBreak = { ...detail, endTime: at('16:30') };
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, { detail: withBreak });
    // The wheels of a time picker pass through other times.
    for (const endTime of [at('08:15'), at('16:30')]) form.form.patchValue({ endTime });
    form.form.patchValue(changes);
    expect(await sent(Path.details, () => form.save())).toMatchObject(expected);
  });

  test('shows the names of its codes', async () => {
    const job = { name: 'J1', locName: 'Joiner' };
    // The code fields show a row only if the user may see its element, so the job needs a right
    // here.
    const elements = { [ptaFieldElement('WorkDetails', 'job')]: 'ACT' as const };
    await openForm(PtaTimesheetDetailFormPage, { detail: { ...detail, job } }, elements);
    await expect.poll(() => document.body.textContent).toContain('Joiner');
  });

  // Both entries lack an end, so no duration can be worked out from their times. The stored 240 or
  // 0 minutes must be sent back as they are.
  test.each([
    ['an absence without times', 'WorkDetails', { minutes: 240 }],
    ['a flat premium', 'Premiums', { minutes: 0, startTime: at('08:00'), endTime: null }],
  ] as const)('changes only its code if it is %s', async (_, mode, changes) => {
    const untimed = { ...detail, startTime: null, endTime: null, ...changes };
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, { mode, detail: untimed });
    form.form.patchValue({ timeCode: 'T2' });
    expect(form.form.valid).toBe(true);
    expect(await sent(Path.details, () => form.save())).toMatchObject({
      timecode: 'T2',
      minutes: changes.minutes,
      startTime: untimed.startTime,
      endTime: null,
    });
  });

  // The last work ended on 5 March at 02:00:23, and a new entry starts there to the second. A
  // picked 02:30 stays on that date but has no seconds. With 4 March chosen for 23:00, the end at
  // 04:00 falls on the following day.
  test.each([
    ['goes on when the last one ended', {}, {}, '2031-03-05T02:00:23', '2031-03-05T04:00'],
    ['keeps its date at another time', { startTime: picked('02:30') }, {}, '2031-03-05T02:30:00', '2031-03-05T04:00'],
    [
      'has the chosen date',
      { startTime: picked('23:00') },
      { startDate: '2031-03-04' },
      '2031-03-04T23:00:00',
      '2031-03-05T04:00',
    ],
  ])('after the work of a night %s', async (_, time, date, startTime, endTime) => {
    const worked = { ...detail, startTime: at('22:00'), endTime: '2031-03-05T02:00:23.000Z' };
    const night = { ...day, workDetails: [worked] };
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, { workSummary: night });
    // Patched one by one, because the form adjusts other fields after each entry, and a single
    // patch would skip these steps.
    for (const entered of [time, date, { endTime: picked('04:00') }]) form.form.patchValue(entered);
    expect(await sent(Path.details, () => form.save())).toMatchObject({
      startTime: `${startTime}.000Z`,
      endTime: `${endTime}:00.000Z`,
    });
  });

  test('after the work of a night, at another time, is asked for its date', async () => {
    const worked = { ...detail, startTime: at('22:00'), endTime: '2031-03-05T02:00:00.000Z' };
    const { form } = await openForm(PtaTimesheetDetailFormPage, { workSummary: { ...day, workDetails: [worked] } });
    // After work that ended at 02:00, a start at 09:00 could be on either day, so the date is left
    // for the user to choose. The duration doesn't depend on it: 09:00 to 12:00 is 3 hours on
    // both.
    for (const entered of [{ startTime: picked('09:00') }, { endTime: picked('12:00') }]) form.form.patchValue(entered);
    expect(form.form.controls.startDate.errors).toEqual({ required: true });
    expect(form.form.value).toMatchObject({ hours: 3, minutes: 0 });
  });

  // The entry lies on 3 March, the day before the work day. A new end leaves the start alone, with
  // its 23 seconds. A new date moves both times by a day, and the start then begins at the full
  // minute.
  test.each([
    ['keeps its start when its end changes', { endTime: at('23:30') }, '2031-03-03T22:00:23', '2031-03-03T23:30'],
    ['moves with its date alone', { startDate: '2031-03-04' }, '2031-03-04T22:00:00', '2031-03-04T23:00'],
  ])('of the day before %s', async (_, changes, startTime, endTime) => {
    const times = { startTime: '2031-03-03T22:00:23.000Z', endTime: '2031-03-03T23:00:00.000Z' };
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, { detail: { ...detail, ...times, minutes: 60 } });
    form.form.patchValue(changes);
    expect(await sent(Path.details, () => form.save())).toMatchObject({
      startTime: `${startTime}.000Z`,
      endTime: `${endTime}:00.000Z`,
    });
  });

  test('keeps what the manager has corrected since the form opened', async () => {
    const { form, sent, change } = await openForm(PtaTimesheetDetailFormPage, { detail });
    // The form still holds the end at 16:00 and the rate of 20. The user touches only the team, so
    // the request must combine that with the manager's 17:00, 540 minutes and rate of 25.
    change({ workDetails: [{ ...detail, endTime: at('17:00'), minutes: 540, rate: 25 }] });
    form.form.patchValue({ team: 'T2' });
    expect(await sent(Path.details, () => form.save())).toMatchObject({
      startTime: at('08:00'),
      endTime: at('17:00'),
      minutes: 540,
      rate: 25,
      team: 'T2',
    });
  });

  test('if new, is on the work day at the times that the device showed', async () => {
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, {});
    // The picked time carries the date 15 January 2030 in the device's zone. Only its clock
    // reading may count, and the date has to come from the work day.
    form.form.patchValue({ startTime: picked('08:00'), hours: 8 });
    // The form has worked out this end itself: 8 hours after 08:00, on the date of the work day.
    expect(form.form.value).toMatchObject({ minutes: 0, endTime: picked('16:00', '2031-03-04') });
    expect(await sent(Path.details, () => form.save())).toMatchObject({
      id: null,
      startTime: at('08:00'),
      endTime: at('16:00'),
    });
  });

  // When the start moves from 08:00 to 09:00, either the duration or the end has to give way, and
  // the one entered last stays. Eight hours then end at 17:00, while an end at 15:00 leaves 6
  // hours.
  test.each([
    ['the hours, if they were entered last', [{ endTime: picked('15:00') }, { hours: 8, minutes: 0 }], 8, '17:00'],
    ['the end, if it was entered last', [{ hours: 8 }, { endTime: picked('15:00') }], 6, '15:00'],
  ])('keeps %s, when the start changes', async (_, entries, hours, end) => {
    const { form } = await openForm(PtaTimesheetDetailFormPage, {});
    for (const entered of [{ startTime: picked('08:00') }, ...entries, { startTime: picked('09:00') }])
      form.form.patchValue(entered);
    expect(form.form.value).toMatchObject({ hours, minutes: 0, endTime: expect.stringContaining(`T${end}`) });
  });

  test('asks for its date if a corrected start may be before or after midnight', async () => {
    const times = { startTime: at('22:00'), endTime: '2031-03-05T06:00:00.000Z' };
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, { detail: { ...detail, ...times } });
    // The work runs from 22:00 to 06:00, so 00:30 may be on either side of midnight and the form
    // doesn't guess. On 5 March, 00:30 to 06:00 makes 330 minutes.
    form.form.patchValue({ startTime: at('00:30') });
    expect(form.form.controls.startDate.errors).toEqual({ required: true });
    form.form.patchValue({ startDate: '2031-03-05' });
    expect(await sent(Path.details, () => form.save())).toMatchObject({
      startTime: '2031-03-05T00:30:00.000Z',
      endTime: times.endTime,
      minutes: 330,
    });
  });

  // On 9 March 2031, clocks in Toronto jump from 02:00 to 03:00. From 00:00 to 08:00 by the clock,
  // 7 hours pass, or 420 minutes, while the times sent keep their clock readings.
  test('is an hour shorter in the night in which the clocks go forward', async () => {
    vi.stubEnv('TZ', 'America/Toronto');
    // The zone applies to the whole process, so it is put back even if an expectation fails.
    onTestFinished(() => void vi.unstubAllEnvs());
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, {
      workSummary: workSummary(9),
    });
    form.form.patchValue({ startTime: picked('00:00'), endTime: picked('08:00') });
    expect(form.form.value).toMatchObject({ hours: 7, minutes: 0, endTime: picked('08:00') });
    expect(await sent(Path.details, () => form.save())).toMatchObject({
      startTime: '2031-03-09T00:00:00.000Z',
      endTime: '2031-03-09T08:00:00.000Z',
      minutes: 420,
    });
  });

  // On 2 November 2031, Toronto goes through the hour from 01:00 to 02:00 twice. Two hours after
  // midnight the clock shows 01:00 again, so the times alone would suggest 1 hour. The entered 2
  // hours must win and be sent as 120 minutes.
  test('keeps the hours that were entered for the night in which the clocks go back', async () => {
    vi.stubEnv('TZ', 'America/Toronto');
    onTestFinished(() => void vi.unstubAllEnvs());
    const { form, sent } = await openForm(PtaTimesheetDetailFormPage, {
      workSummary: { ...workSummary(2), workDate: '2031-11-02' },
    });
    form.form.patchValue({ startTime: picked('00:00') });
    form.form.patchValue({ hours: 2 });
    expect(form.form.value).toMatchObject({ hours: 2, minutes: 0, endTime: picked('01:00', '2031-11-02') });
    expect(await sent(Path.details, () => form.save())).toMatchObject({ minutes: 120 });
  });

  // The hours of a premium are independent of its times: 2 hours from 08:00 don't move the end
  // from 16:00 to 10:00. Emptied minutes become 0.
  test('of the kind premium keeps its end when the hours change', async () => {
    const { form } = await openForm(PtaTimesheetDetailFormPage, { mode: 'Premiums', detail });
    form.form.patchValue({ minutes: null, hours: 2 });
    expect(form.form.getRawValue()).toMatchObject({ minutes: 0, endTime: at('16:00') });
  });

  // With the right ACT the user can fill in the hours, so they are required. Without a right to
  // them the field can't be filled in, and requiring it would block the form for good.
  test.each([
    ['ACT', false],
    [undefined, true],
  ] as const)(
    'of the kind premium, with the right %s to its hours, is valid without them: %s',
    async (access, isValid) => {
      const hours = access && { [ptaFieldElement('Premiums', 'hours')]: access };
      const { form } = await openForm(PtaTimesheetDetailFormPage, { mode: 'Premiums' }, hours);
      expect(form.form.valid).toBe(isValid);
    },
  );
});

describe('an elapsed time', () => {
  // Has no ovrId at first, so a form opened with it can't recognise it by an id later.
  const primary = { ovrDate: day.workDate, minutes: 90, job: { name: 'J1', locName: 'Baker' } };

  test('needs a duration, and is sent together with the latest primary entry', async () => {
    const workSummary = { ...day, elapsedTimes: [primary] };
    const { form, sent, change } = await openForm(PtaElapsedTimeFormComponent, {
      workSummary,
      primaryElapsedTime: primaryElapsedTimeOf(workSummary),
    });
    // The primary entry falls from 90 to 60 minutes while the form is open, and the request has to
    // carry the 60.
    const corrected = { ...primary, minutes: 60 };
    change({ elapsedTimes: [corrected] });
    // Minus 30 minutes are refused with 0 hours but accepted with 1 hour, where the total is 30.
    // The check is about the sum, not about each field.
    form.form.patchValue({ durationMinutes: -30, durationHours: 0 });
    expect(form.form.controls.durationMinutes.errors).toEqual({ invalidDuration: true });
    form.form.patchValue({ durationHours: 1 });
    expect(await sent(Path.elapsedTimes, () => form.save())).toMatchObject({
      elapsedtimes: [corrected, { ovrId: null, minutes: 30, job: null }],
    });
  });

  test('is changed, and not added again, if somebody has added a second one since', async () => {
    const { form, sent, change } = await openForm(PtaElapsedTimeFormComponent, { elapsedTime: primary });
    // The entry had no id when the form opened, and now there are two with ids. The new duration
    // must go to the first, 5, and leave its job J2 from the meantime alone. As toMatchObject
    // compares the length of arrays, an additional entry in the request would fail the test.
    change({
      elapsedTimes: [
        { ...primary, ovrId: 5, job: { name: 'J2', locName: 'Packer' } },
        { ...primary, ovrId: 6 },
      ],
    });
    form.form.patchValue({ durationHours: 2, durationMinutes: 0 });
    expect(await sent(Path.elapsedTimes, () => form.save())).toMatchObject({
      elapsedtimes: [{ ovrId: 5, minutes: 120, job: 'J2' }],
    });
  });

  test('keeps what the user may only view', async () => {
    const viewOnly = Object.fromEntries(
      ['hours', 'job'].map(field => [ptaFieldElement('ElapsedDetails', field), 'VIEW' as const]),
    );
    const { form, sent } = await openForm(
      PtaElapsedTimeFormComponent,
      { elapsedTime: { ...primary, ovrId: 5 } },
      viewOnly,
    );
    // Disabled controls are missing from value, which shows that the field is locked. Its 90
    // minutes and its job must be sent all the same.
    expect(Object.keys(form.form.value)).not.toContain('durationMinutes');
    expect(await sent(Path.elapsedTimes, () => form.save())).toMatchObject({
      elapsedtimes: [{ ovrId: 5, minutes: 90, job: 'J1' }],
    });
  });
});

describe('a clock', () => {
  // A transfer to job J1 at the hour of its index, so clock(1) is at 01:00. Location and extData
  // are filled so that a test can see whether they are kept or cleared.
  const clock = (index: number): PtaClockEntry => ({
    index,
    type: { id: 2, name: 'JOB', locName: 'JOB' },
    time: at(`0${index}:00`),
    data: 'J1',
    location: '1,2',
    extData: 'x',
  });
  const workSummary = { ...day, clocks: { workSummaryId: 4, clocks: [clock(0), clock(1)] } };
  // What adding a clock of the type ON at 09:30 should give. The index is left out, as it depends
  // on the other clocks.
  const added = { type: { id: 0, name: 'ON', locName: 'ON' }, time: at('09:30'), data: null };

  test('is appended, and needs data only for a transfer', async () => {
    const { form, sent } = await openForm(PtaClockFormComponent, { workSummary });
    // The type is in lower case to check that case doesn't matter. JOB takes its data from a list,
    // and none is chosen yet, so the form is invalid until the type changes to ON.
    form.form.patchValue({ type: 'job', time: '2030-01-15T09:30:00+00:00' });
    expect(form.form.valid).toBe(false);
    form.form.patchValue({ type: 'on' });
    expect(await sent(Path.clocks, () => form.save())).toMatchObject({
      clocks: [clock(0), clock(1), { index: 2, type: { name: 'ON' }, time: at('09:30'), data: null }],
    });
  });

  test.each([
    ['there is no list for its type', 'TRANSFER', 'ACT'],
    ['the user may only view it', 'JOB', 'VIEW'],
  ] as const)('needs no data if %s, and keeps what it has', async (_, name, access) => {
    const stored = { ...clock(1), type: { id: 3, name, locName: name } };
    const elements = { [ptaFieldElement('Clocks', 'data')]: access };
    const { form, sent } = await openForm(PtaClockFormComponent, { workSummary, clock: stored }, elements);
    // Choosing ON empties the data. When the stored type is chosen again, J1 has to come back,
    // because in both cases the user has no field in which to enter it.
    form.form.patchValue({ type: 'ON' });
    form.form.patchValue({ type: name, time: at('05:00') });
    expect(await sent(Path.clocks, () => form.save())).toMatchObject({
      clocks: [clock(0), { type: { name }, data: 'J1' }],
    });
  });

  const punched = { ...clock(2), type: { id: 0, name: 'OFF', locName: 'OFF' } };
  const newTime = { time: at('05:00') };

  // The form opens with the clocks 0 and 1. A row gives the server's clocks at the time of saving,
  // the index of the edited clock or undefined for a new one, and the list that should be sent.
  // After a lost response the entered clock is already on the server and must not appear twice.
  test.each<[string, PtaClockEntry[], number | undefined, Partial<PtaClockEntry>[]]>([
    ['added after a punch on the phone', [clock(1), punched], undefined, [clock(1), punched, added]],
    ['added again after a lost response', [clock(1), { ...clock(2), ...added }], undefined, [clock(1), added]],
    ['changed after an earlier clock was deleted', [clock(1), punched], 1, [newTime, punched]],
    ['changed again after a lost response', [clock(0), { ...clock(1), ...newTime }], 1, [clock(0), newTime]],
  ])('%s leaves the day’s other clocks as they are now', async (_what, latest, changed, expected) => {
    const edited = changed === undefined ? undefined : clock(changed);
    const { form, sent, change } = await openForm(PtaClockFormComponent, { workSummary, clock: edited });
    // Clocks are numbered by position, so after the deletion of clock 0 the former clock 1 has
    // index 0 and the punch has index 1. Matching by index alone would change the punch.
    change({ clocks: { workSummaryId: 4, clocks: latest.map((one, index) => ({ ...one, index })) } });
    form.form.patchValue(edited ? newTime : { type: 'on', time: '2030-01-15T09:30:00+00:00' });
    const { clocks } = (await sent(Path.clocks, () => form.save())) as PtaClockList;
    expect(clocks).toMatchObject(expected.map((one, index) => ({ ...one, index })));
  });

  test('shows the name of its type, even if that is no longer offered', async () => {
    // The type MEAL isn't among those offered, so its name can only come from the stored clock.
    const meal = { ...clock(1), type: { id: 9, name: 'MEAL', locName: 'Lunch' } };
    await openForm(PtaClockFormComponent, { workSummary, clock: meal });
    await expect.poll(() => document.body.textContent).toContain('Lunch');
  });

  test('is moved to the next day with its corrected time', async () => {
    const clocks = [
      { ...clock(0), type: { id: 1, name: 'ON', locName: 'ON' }, time: at('08:00') },
      { ...clock(1), type: { id: 0, name: 'OFF', locName: 'OFF' }, time: at('16:00') },
    ];
    const workSummary = { ...day, clocks: { workSummaryId: 4, clocks } };
    const { form, sent } = await openForm(PtaClockFormComponent, { workSummary, clock: clocks[1] });
    // The clock-off moves from 16:00 to 00:10. That is before the clock-on at 08:00, so the form
    // puts it on 5 March, although nobody has touched the date.
    form.form.patchValue({ time: at('00:10') });
    expect(await sent(Path.clocks, () => form.save())).toMatchObject({
      clocks: [clocks[0], { time: '2031-03-05T00:10:00.000Z' }],
    });
    // The dot before AM matches whichever kind of space the formatter puts there.
    await expect.poll(() => document.body.textContent).toMatch(/Mar 5, 12:10.AM” was sent/);
  });

  test('keeps its date if the user may only view it, where the form would ask for it', async () => {
    const elements = { [ptaFieldElement('Clocks', 'date')]: 'VIEW' as const };
    const { form, sent } = await openForm(PtaClockFormComponent, { workSummary, clock: clock(1) }, elements);
    // With this time the form would leave the date for the user to choose. A user who may only
    // view it couldn't, and the form would stay invalid, so the stored 4 March is kept.
    form.form.patchValue({ time: at('22:00') });
    expect(await sent(Path.clocks, () => form.save())).toMatchObject({ clocks: [clock(0), { time: at('22:00') }] });
  });

  test('if new, has the present time only on today’s page', async () => {
    // Only Date is faked. Real timers are needed for the polling in openForm.
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2031-03-05T19:24') });
    onTestFinished(() => void vi.useRealTimers());
    const today = { ...workSummary, workDate: '2031-03-05T00:00:00Z' };
    const yesterdays = await openForm(PtaClockFormComponent, { workSummary });
    expect(yesterdays.form.form.value).toMatchObject({ date: '2031-03-04', time: null });
    // openForm starts an app of its own, so the second form is created directly in the one already
    // running.
    const todays = TestBed.createComponent(PtaClockFormComponent);
    todays.componentInstance.workSummary = today;
    await todays.whenStable();
    expect(todays.componentInstance.form.value.time).toContain('T19:24');
  });

  // An OFF at 06:00 is earlier than the clock-on at 22:00 and so belongs to 5 March. One at 15:30
  // is later than 07:00 and stays on the work day, even if it is entered a day late.
  test.each([
    ['a night shift', '22:00', '06:00', '2031-03-05T06:00:00.000Z'],
    ['a day shift, forgotten until the next day', '07:00', '15:30', at('15:30')],
  ])('that ends %s is on the work day, unless it is earlier than the clock on', async (_, begun, time, expected) => {
    const on = { ...clock(0), type: { id: 1, name: 'ON', locName: 'ON' }, time: at(begun) };
    const { form, sent } = await openForm(PtaClockFormComponent, {
      workSummary: { ...day, clocks: { workSummaryId: 4, clocks: [on] } },
    });
    form.form.patchValue({ type: 'off', time: `2030-01-15T${time}:00+00:00` });
    expect(await sent(Path.clocks, () => form.save())).toMatchObject({ clocks: [on, { time: expected }] });
  });

  test('is sent with the clocks on screen if the server doesn’t return the day', async () => {
    const { form, sent, change } = await openForm(PtaClockFormComponent, { workSummary });
    // Under another id, the reloaded days don't include work summary 4. There are no latest clocks
    // to apply the edit to, so those on screen are used.
    change({ id: 5 });
    form.form.patchValue({ type: 'on', time: '2030-01-15T09:30:00+00:00' });
    expect(await sent(Path.clocks, () => form.save())).toMatchObject({ clocks: [clock(0), clock(1), added] });
  });

  test('keeps its seconds when only its code changes', async () => {
    const punched = { ...clock(0), time: '2031-03-04T08:00:45Z' };
    const { form, sent } = await openForm(PtaClockFormComponent, {
      workSummary: { ...day, clocks: { workSummaryId: 4, clocks: [punched] } },
      clock: punched,
    });
    form.form.patchValue({ data: 'J2' });
    // The time must be sent just as it was stored, with its 45 seconds and without added
    // milliseconds.
    expect(await sent(Path.clocks, () => form.save())).toMatchObject({ clocks: [{ time: punched.time, data: 'J2' }] });
  });

  test('is changed in its place and loses its location', async () => {
    const { form, sent } = await openForm(PtaClockFormComponent, { workSummary, clock: clock(1) });
    form.form.patchValue({ date: '2031-03-05' });
    // Unlike toMatchObject, toEqual also fails on additional fields. The edited clock loses its
    // location and extData, while clock 0 keeps both.
    expect(await sent(Path.clocks, () => form.save())).toEqual({
      workSummaryId: 4,
      clocks: [clock(0), { ...clock(1), time: '2031-03-05T01:00:00.000Z', location: null, extData: null }],
    });
  });
});

// Both absences end on 5 March at 02:00. The first starts on the work day at 22:00 and crosses
// midnight; the second starts at 01:00 with the next day chosen as its date.
test.each([
  ['past midnight', {}, '22:00', '2031-03-04T22:00'],
  ['after midnight', { startDate: '2031-03-05' }, '01:00', '2031-03-05T01:00'],
])('an absence %s needs both times or none', async (_, date, start, expected) => {
  const { form, sent } = await openForm(PtaLtaDetailFormComponent, {});
  form.form.patchValue(date);
  const { timeCode, startTime, endTime } = form.form.controls;
  timeCode.setValue('SICK');
  expect(form.form.valid).toBe(true);
  // Setting a value from code leaves a control pristine, so the mark that a user's own entry would
  // leave is set by hand.
  endTime.markAsDirty();
  endTime.setValue(picked('02:00'));
  expect(startTime.errors).toEqual({ required: true });
  startTime.setValue(picked('02:00'));
  expect(endTime.errors).toEqual({ startEqualsEnd: true });
  startTime.setValue(picked(start));
  // An absence is sent in epoch milliseconds of the device's local time, unlike work details,
  // whose local times are written as if they were UTC.
  expect(await sent(Path.partialAbsent, () => form.save())).toMatchObject({
    startTime: +new Date(expected),
    endTime: +new Date('2031-03-05T02:00'),
  });
});

test('a refused rejection isn’t reported as accepted after the user has left its form and its day', async () => {
  const app = await startApp({ providers: [area.provideArea()], server: playPta([day]) });
  const fixture = TestBed.createComponent(PtaAttestationCommentComponent);
  const form = fixture.componentInstance;
  let tellInToast!: () => void;
  // The answer stays pending until tellInToast is called, and then resolves to undefined, which
  // the form can't tell from an accepted one.
  form.answer = () => new Promise(resolve => (tellInToast = () => resolve(undefined)));
  // Access in brackets reaches protected members, which TypeScript refuses with a dot.
  form['form'].setValue({ comment: 'Too few hours' });
  form['save']();
  // The form has to be gone before the answer arrives, as this is when a toast might replace its
  // own message.
  fixture.destroy();
  tellInToast();
  // The run must have ended first, because an empty list of toasts proves nothing while it is
  // still pending.
  await expect.poll(form['submission'].busy).toBe(false);
  expect(app.toasts).toEqual([]);
});

test('a week whose hours have changed isn’t submitted before the form has shown the new ones', async () => {
  const { app, form, sent, change } = await openForm(PtaTimesheetSubmitCommentComponent, {
    week: { empName: 'E1', ...WEEK },
  });
  await expect.poll(() => document.body.textContent).toContain('8:00');
  change({ wrkMins: 540 });
  // Saved directly and not through sent, which would wait for a request. The form still refers to
  // 480 minutes while the server has 540, so this save may only bring the new hours on screen.
  form.save();
  await expect.poll(() => document.body.textContent).toContain('9:00');
  expect(app.server.requests('POST', Path.weeklyTimesheet)).toEqual([]);
  // The form now shows the 9 hours that the server has, so saving again goes through.
  expect(await sent(Path.weeklyTimesheet, () => form.save())).toMatchObject({ weekStartsFrom: WEEK.startDate });
});
