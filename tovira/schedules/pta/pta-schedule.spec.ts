/*
 * Tests the schedule pages in a started app against a fake gateway. Most tests open a page, act
 * through the store, an element's event or the address, and then check the requests, the text or
 * the toasts. As loads and rendering are asynchronous, they wait with `app.shows` or `expect.poll`
 * before checking anything that could be true too early.
 */
import { TestBed } from '@angular/core/testing';
import { refusal, startApp, type FakeGateway } from '@tovira/testing';
import {
  ClaimBillboardShift,
  LoadMorePtaGroupSchedules,
  PtaScheduleElement,
  PtaSchedulePath,
  PtaScheduleViewChosen,
  type PtaScheduleDay,
} from '@tovira/time/pta';
import { firstValueFrom } from 'rxjs';
import { PtaScheduleService } from './pta-schedule.service';
import { openPtaPage, shiftOn } from './testing';

/**
 * `rest` comes last, so a test can replace each of the defaults.
 */
const day = (date: string, rest: Partial<PtaScheduleDay> = {}): PtaScheduleDay => ({
  workDate: `${date}T00:00:00Z`,
  schedules: [],
  billboardShifts: [],
  ...rest,
});
const openShiftOn = (day: string) => ({ ...shiftOn(day), id: 7 });
/**
 * An absence has an `ltaDetail` and no times, and its row reads "Full day" and "Vacation".
 */
const vacation = { workDate: '', ltaDetail: { timeCode: { name: 'VAC', locName: 'Vacation' } } };
/**
 * Each day stands for one case: a shift, an absence, an absence with an open shift, a holiday, and
 * an open shift alone. The expected `menus` below follow this order.
 */
const WEEK = [
  day('2031-03-03', { schedules: [shiftOn('2031-03-03')] }),
  day('2031-03-04', { schedules: [vacation] }),
  day('2031-03-05', { schedules: [vacation], billboardShifts: [openShiftOn('2031-03-05')] }),
  day('2031-03-06', { holiday: 'Founders’ Day' }),
  day('2031-03-07', { billboardShifts: [openShiftOn('2031-03-07')] }),
];
/**
 * Returns the server, so that a test can chain further answers.
 */
const withWeek = (server: FakeGateway) =>
  server.on('GET', PtaSchedulePath.myWeek, WEEK).on('GET', PtaSchedulePath.calendarLink, { url: 'https://x.example' });

test('days that don’t say which ones they are are those of the week', async () => {
  // The second day gets its date from its shift. The first and the third can only be dated by
  // position, and the third also has null instead of a list.
  const plain = [{ schedules: [] }, { schedules: [shiftOn('2031-03-04')] }, { schedules: null }];
  await startApp({ server: server => server.on('GET', PtaSchedulePath.myWeek, plain) });
  const week = { startDate: '2031-03-03', endDate: '2031-03-09' };
  const days = await firstValueFrom(TestBed.inject(PtaScheduleService).getWeek(week));
  expect(days.map(({ workDate }) => workDate.slice(0, 10))).toEqual(['2031-03-03', '2031-03-04', '2031-03-05']);
});

// With all rights, the first day has a menu for its shift, and the third and fifth have one for
// their open shifts. Without `SWAP` the first loses its menu, and without `BILLBOARD` the other
// two do. The absence on the third day gives it no menu of its own.
test.each([
  { without: [], menus: [true, false, true, false, true] },
  { without: [PtaScheduleElement.SWAP], menus: [false, false, true, false, true] },
  { without: [PtaScheduleElement.BILLBOARD], menus: [true, false, false, false, false] },
])('a row has a menu if it can be swapped or has open shifts; without $without', async ({ without, menus }) => {
  const app = await openPtaPage('employee-schedule', withWeek, { without });
  await app.shows(/7:00\s*–\s*15:30\s*Joiner.*Full day\s*Vacation.*Not scheduled\s*Holiday: Founders’ Day/);
  await expect
    .poll(() => [...app.page.querySelectorAll('.row')].map(row => !!row.querySelector('zuv-button')))
    .toEqual(menus);
});

test('the week begins on the user’s first weekday and steps by calendar days over a change of the clocks', async () => {
  const app = await openPtaPage('employee-schedule', withWeek, { firstDayOfTheWeekName: 'Sunday' });
  await app.shows('Joiner');
  // Takes the latest request, because opening the page has already loaded a week.
  const asked = () => app.server.requests('GET', PtaSchedulePath.myWeek).at(-1)?.query;
  // 2031-11-01 is a Saturday, so with Sunday as the first weekday its week begins on 2031-10-26.
  await app.open('employee-schedule?date=2031-11-01');
  await expect.poll(asked).toEqual({ startDate: '2031-10-26', endDate: '2031-11-01' });
  // The second button steps forward. Where the clocks go back on 2031-10-26, seven times 24 hours
  // from midnight would end at 23:00 on 1 November, a day too early. Counting calendar days gives
  // 2 November.
  (await app.find('pla-date-range-toolbar zuv-button:nth-of-type(2)')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(asked).toEqual({ startDate: '2031-11-02', endDate: '2031-11-08' });
  expect(app.url).toContain('date=2031-11-02');
});

test('without the rights there is neither a switch to the co-workers nor a calendar link', async () => {
  const without = [PtaScheduleElement.CO_WORKERS, PtaScheduleElement.SHARE];
  const app = await openPtaPage('employee-schedule', withWeek, { without });
  // Chooses the view directly in the store, as there is no button for it. That the user's own open
  // shifts still appear shows that the store doesn't grant the view without the right.
  app.store.dispatch(PtaScheduleViewChosen({ view: 'coWorkers' }));
  await app.shows('Open shifts');
  expect(app.page.querySelector('ion-title button, zuv-button[aria-label="Share my schedule"]')).toBeNull();
});

test('a claim whose response was lost counts as a success if the shift is among the user’s own', async () => {
  const app = await openPtaPage('employee-schedule', withWeek);
  await app.shows('Open shifts');
  const shift = openShiftOn('2031-03-07');
  // The handler first adds the shift to the user's week and then refuses with 504, as if the
  // server had made the claim and only the response was lost. The page's first load has already
  // been answered with `WEEK` by then.
  app.server.on('POST', PtaSchedulePath.claim, () => {
    app.server.on('GET', PtaSchedulePath.myWeek, [day('2031-03-07', { schedules: [shift] })]);
    return refusal(504);
  });
  app.store.dispatch(ClaimBillboardShift({ shift }));
  await expect.poll(() => app.toasts).toEqual(['The shift is yours']);
});

// A message with `error: false` is a notice and is appended to the success toast. One with `error:
// true` refuses the claim although a normal answer arrived, so there is no success toast, just as
// after a 500.
test.each([
  [{ messages: [] }, ['The shift is yours']],
  [{ messages: [{ error: false, text: 'Over 40 hours.' }] }, ['The shift is yours – Over 40 hours.']],
  [{ messages: [{ error: true, text: 'This shift is no longer open.' }] }, []],
  [refusal(500), []],
])('each claim of an open shift is sent, and the week loads again after the answer %j', async (answer, toasts) => {
  const app = await openPtaPage('employee-schedule', withWeek);
  await app.shows('Open shifts');
  app.server.on('POST', PtaSchedulePath.claim, () => Promise.resolve(answer));
  // The 18:00 shift is not in `WEEK`, so its appearance proves that the week was loaded again. Its
  // times also differ from those of the claimed shifts, so neither claim can be taken for a
  // success by looking at this week.
  app.server.on('GET', PtaSchedulePath.myWeek, [
    day('2031-03-07', { schedules: [shiftOn('2031-03-07', '18:00', '22:00')] }),
  ]);
  // Both claims are dispatched without waiting in between. The second must neither cancel the
  // first nor be ignored, hence the two requests in order and the toasts twice.
  for (const id of [5, 6]) app.store.dispatch(ClaimBillboardShift({ shift: { ...shiftOn('2031-03-07'), id } }));
  await app.shows('18:00');
  const claims = () => app.server.requests('POST', PtaSchedulePath.claim).map(({ params }) => Object.values(params));
  await expect.poll(claims).toEqual([['5'], ['6']]);
  await expect.poll(() => app.toasts).toEqual([...toasts, ...toasts]);
});

test('a co-worker’s day shows only what the user may see', async () => {
  // The answer holds both the job and the project, so it is up to the page to leave out the
  // project.
  const schedules = [{ ...shiftOn('2031-03-03'), job: 'Glazier', project: 'Secret' }];
  const page = { entities: [{ empName: 'E2', fullName: 'Tom Reed', schedules }], index: 0, hasMore: false };
  const app = await openPtaPage(
    'employee-schedule',
    server => withWeek(server).on('GET', PtaSchedulePath.coWorkers, page),
    {
      without: [PtaScheduleElement.CO_WORKER_PROJECT],
    },
  );
  app.store.dispatch(PtaScheduleViewChosen({ view: 'coWorkers' }));
  (await app.find('pta-team-schedule-list zuv-list-item')).dispatchEvent(new Event('zuvListItemClicked'));
  await app.shows(/Mon Mar 03, 2031.*7:00 – 15:30.*Glazier/);
  // Checked only after "Glazier" has appeared. Before that, the text would be missing for the
  // wrong reason.
  expect(app.text()).not.toContain('Secret');
});

test('a manager with both products gets this one, page by page, with a day’s shifts in one line', async () => {
  const rows = [
    {
      empName: 'E2',
      fullName: 'Tom Reed',
      schedules: [shiftOn('2031-03-03', '09:00', '13:00'), shiftOn('2031-03-03', '14:00', '18:00')],
    },
    { empName: 'E3', fullName: 'Una Moss', schedules: [shiftOn('2031-03-03')] },
    { empName: 'E2', fullName: 'Tom Reed', schedules: [shiftOn('2031-03-04')] },
  ];
  const app = await openPtaPage(
    'team-schedule',
    server =>
      server.on('GET', PtaSchedulePath.teams, { entities: [] }).on('GET', PtaSchedulePath.team, ({ query }) => {
        // Index 0 returns the first row and says that there is more. Any other index returns the
        // remaining two rows and ends the list.
        const index = Number(query['index']);
        return { entities: index ? rows.slice(1) : [rows[0]], index, hasMore: !index };
      }),
    { flags: ['PTA_TEAM_SCHEDULE_VIEW', 'VAQ_TEAM_SCHEDULE_VIEW'] },
  );
  await app.shows(/9:00 – 13:00\s*,\s*14:00 – 18:00/);
  app.store.dispatch(LoadMorePtaGroupSchedules({ group: 'team' }));
  await app.shows(/Tom Reed.*Una Moss.*Tom Reed/);
  // The three rows cover two days, 3 and 4 March, hence two headings. Tom Reed appears under both.
  expect(app.page.querySelectorAll('pta-team-schedule-list pla-section-heading')).toHaveLength(2);
  expect(app.page.querySelector('ion-title button')).toBeNull();
});

test('a manager finds the team and the week of the address, also if only the address changes', async () => {
  // There are two teams because the header shows the team button only if there is more than one.
  const teams = [5, 6].map(id => ({ id, name: `T${id}`, locName: `Team ${id}` }));
  const app = await openPtaPage(
    'team-schedule?teamId=5&date=2031-03-05',
    server =>
      server
        .on('GET', PtaSchedulePath.teams, { entities: teams })
        .on('GET', PtaSchedulePath.team, { entities: [], index: 0, hasMore: false }),
    { flags: ['PTA_TEAM_SCHEDULE_VIEW'] },
  );
  const asked = () => app.server.requests('GET', PtaSchedulePath.team).at(-1)?.query;
  await app.shows('Team 5');
  // 5 March 2031 is a Wednesday, so the week starts on Monday the 3rd. The team is compared as a
  // string, because that is how it appears in the request's query.
  await expect.poll(asked).toMatchObject({ startDate: '2031-03-03', teamId: '5' });
  // The page stays the same and only its parameters change, so the new team and week must be
  // picked up from the address: 12 March belongs to the week from the 10th.
  await app.open('team-schedule?teamId=6&date=2031-03-12');
  await app.shows('Team 6');
  await expect.poll(asked).toMatchObject({ startDate: '2031-03-10', teamId: '6' });
});
