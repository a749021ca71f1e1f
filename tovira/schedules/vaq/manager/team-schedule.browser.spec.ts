/*
 * Runs the manager's schedule pages in an app whose server is a fake gateway, and checks what is
 * shown, what is requested and what ends up in the store. weekOf builds the one-day week that the
 * gateway returns for whatever start date is asked, and openTeam opens a page with it and waits
 * until a known shift is visible. Tests then change the gateway's answers midway, or hold a
 * response back as an unresolved promise, to imitate changes by others, lost responses and slow
 * requests. The order therefore matters: a form has to be open, or a request under way, before the
 * answer is swapped or released. The recorded requests show which weeks were loaded and what was
 * really sent.
 */
import { TestBed } from '@angular/core/testing';
import { refusal, type TestApp, type FakeGateway } from '@tovira/testing';
import {
  CreateSchedule,
  DeleteShift,
  TeamScheduleNextWeek,
  VaqPath,
  VaqSchedulePath,
  type VaqShift,
  type VaqShiftRequest,
} from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { firstValueFrom } from 'rxjs';
import { ADA, OTHER_SAM, SAM, TEAMS, inSchedule, later, openSchedules, shift } from '../testing/test-schedules';
import * as Days from './schedule-day.selectors';
import { VaqShiftFormComponent } from './shift-form.component';

/**
 * The same path constants serve the fake gateway's handlers and the reading of its recorded
 * requests, so a handler and the check on it can't drift apart.
 */
const Path = VaqSchedulePath;

/**
 * Tests reach into this result by position: index 0 is Ada, who works for another team, 1 the Sam
 * without shifts, 2 the other Sam with the night shift, and 3 the open shift without a persona.
 * Changing the order breaks them. It has to build new objects on each call, because handlers
 * splice and push into what they get.
 */
function weekOf(date: string) {
  const of = (person: typeof ADA | undefined, parts: VaqShift[], complianceViolations: object[] = []) => ({
    persona: person && inSchedule(person),
    days: [{ parts, complianceViolations }],
  });
  // Runs past midnight, 22:00 to 06:00, which gives 8 hours. It refers to one violation that the
  // day lists, v1, and one that it doesn't, so counting has to look the ids up.
  const broken = { ...shift('night', date, '22:00', '06:00'), complianceViolations: [{ id: 'v1' }, { id: 'unknown' }] };
  const personaSchedules = [
    of(ADA, [shift('elsewhere', date, '08:00', '12:00', 'shop')]),
    of(SAM, []),
    of(
      OTHER_SAM,
      [broken],
      ['v1', 'v2'].map(id => ({ id, complianceRule: { id: 'long' } })),
    ),
    of(undefined, [shift('open', date, '09:00', '10:30')]),
  ];
  return [
    { id: 'week', status: 'DRAFT', scheduleTeam: { id: 'ovens' }, days: [{ id: 'monday', date, personaSchedules }] },
  ];
}

/**
 * Extra answers are registered after the default ones, so that a test can replace a default before
 * the app makes its first request.
 */
async function openTeam(route = 'team-schedule', answers?: (server: FakeGateway) => unknown) {
  const app = await openSchedules(route, 'VAQ_TEAM_SCHEDULE_VIEW', server => {
    server.on('GET', Path.teamSchedules, ({ query }) => weekOf(query['startDate'])).on('POST', Path.shifts, {});
    answers?.(server);
  });
  // Waiting for the night shift makes sure that the week has been loaded and rendered before a
  // test goes on. The \s also matches the no-break spaces that time formats may put before "pm".
  await app.shows(/10:00\spm - 6:00\sam \(\+1d\)/);
  return app;
}

/** By its place: the element gives its `aria-label` to the button inside it. */
const pressNextWeek = async (app: TestApp) =>
  (await app.find('vaq-week-strip > zuv-button.hydrated:last-child:not([disabled])')).click();

/**
 * One entry for each request, in the order sent, so a week that is loaded again appears twice.
 * Tests use the first entry as the start of the week in which the page opened.
 */
const weeksAsked = (app: TestApp) =>
  app.server.requests('GET', Path.teamSchedules).map(({ query }) => query['startDate']);

/**
 * While no POST has been recorded, reading the body of the first one throws, and waitFor takes
 * that as a reason to try again. It returns the first shift of the first request, so it suits
 * tests that save once.
 */
async function savedShift(app: TestApp) {
  await app.find('vaq-shift-form form');
  await app.press('Save');
  return vi.waitFor(() => app.server.requests<VaqShiftRequest>('POST', Path.shifts)[0].body.shifts[0]);
}

// The page is opened for the team "ovens", so Ada's shift in "shop" must not count for it.
test("a day counts only the team's own shifts, and only assigned ones as coverage", async () => {
  const app = await openTeam();
  await app.shows('Compliance issues this week: 2');
  const state = await firstValueFrom(app.store);
  const day = { id: 'monday' };
  expect(Days.selectScheduleDayShifts()(state, day)?.map(({ name }) => name)).toEqual(['Sam', 'Unassigned']);
  // The night shift gives 480 minutes and the open one 90. Ada's 240 minutes in the other team are
  // left out.
  expect(Days.selectScheduledMinutesOfDay()(state, day)).toBe(480 + 90);
  // Of the two shifts counted above, just the night shift has an assignee, hence 1.
  expect(Days.selectDayCoverageLabel()(state, day)).toBe('1 / 4');
  // Ada is not listed, since she works that day, if for another team. The two Sams share a name,
  // so the id tells which one is meant.
  expect(Days.selectUnscheduledEmployeesOfDay()(state, day)).toEqual([{ preferredName: 'Sam', eeid: 'e-sam1' }]);
  // The shift refers to v1 and to an id that the day doesn't list. The day's v2 is not referred to
  // by the shift, so 1 remains, while the page's count for the week is 2.
  expect(Days.countShiftViolations()(state, { errorType: 'ERROR' })).toBe(1);
  expect(Days.selectShiftViolationRules()(state, { dayId: 'monday', shiftId: 'night', errorType: 'WARNING' })).toEqual(
    [],
  );
});

// From 18:00 on the day before to 07:00 on the day itself. The week still lists the shift under
// the later day, so the label has to compare the start with that day and not with the shift's own
// date.
test('a shift that starts the evening before is marked so under its day', async () => {
  const app = await openSchedules('team-schedule', 'VAQ_TEAM_SCHEDULE_VIEW', server =>
    server.on('GET', Path.teamSchedules, ({ query }) => {
      const [week] = weekOf(query['startDate']);
      const [day] = week.days;
      const early = shift('early', later(day.date, -1), '18:00', '07:00');
      day.personaSchedules[1].days[0].parts.push(early);
      return [week];
    }),
  );
  await app.shows(/6:00\spm \(-1d\) - 7:00\sam/);
});

// The night shift ends on the next date and the open one has no assignee: the two cases in which a
// form could lose something merely by being opened and saved.
test.each([
  ['10:00', 'night', 'e-sam2', '22:00', '06:00'],
  ['Unassigned', 'open', null, '09:00', '10:30'],
])('the shift "%s" is saved with the day, times and assignee that it had', async (row, id, eeId, start, end) => {
  const app = await openTeam();
  await app.pressForModal(row);
  await app.press('Edit');
  // The expected times are built from the week that the page asked for, since the fake week takes
  // its date from the request.
  const { startTime, endTime } = shift(id, weeksAsked(app)[0], start, end);
  const saved = await savedShift(app);
  // Parsed to milliseconds, so that two spellings of the same moment count as equal.
  expect([saved.id, saved.eeId, Date.parse(saved.startTime), Date.parse(saved.endTime)]).toEqual([
    id,
    eeId,
    Date.parse(startTime),
    Date.parse(endTime),
  ]);
});

// Only the note is edited here. The assignee and the inCharge flag in the request must come from
// the shift as it is on the server by then, not from what the form held when it opened.
test('a note on a shift that was handed over since the form opened leaves it with its new assignee', async () => {
  const app = await openTeam();
  await app.pressForModal('10:00');
  await app.press('Edit');
  await app.find('vaq-shift-form form');
  // Has to come after the form has opened, or the form would begin with the new assignee and there
  // would be no difference to notice.
  app.server.on('GET', Path.teamSchedules, ({ query }) => {
    const [week] = weekOf(query['startDate']);
    const [, sam, otherSam] = week.days[0].personaSchedules;
    // splice(0) empties the other Sam's list and returns what was in it, so the shift moves and
    // isn't duplicated.
    sam.days[0].parts = otherSam.days[0].parts.splice(0).map(part => ({ ...part, inCharge: true }));
    return [week];
  });
  await app.fill('zuv-textarea[formcontrolname]', 'Bring the keys');
  expect(await savedShift(app)).toMatchObject({
    id: 'night',
    eeId: 'e-sam1',
    inCharge: true,
    note: 'Bring the keys',
  });
});

// Here both sides have changed the times: the start moved on the server and the end in the form.
// Saving would overwrite the other change, so the form first shows the current times and sends
// nothing.
test('the times of a shift that was moved since the form opened are shown before they are replaced', async () => {
  const app = await openTeam();
  await app.pressForModal('10:00');
  await app.press('Edit');
  await app.find('vaq-shift-form form');
  app.server.on('GET', Path.teamSchedules, ({ query }) => {
    const [week] = weekOf(query['startDate']);
    const [shift] = week.days[0].personaSchedules[2].days[0].parts;
    // 3,600,000 milliseconds are one hour, so the start goes from 22:00 to 23:00, which the
    // message shows as 11:00 pm.
    Object.assign(shift, { startTime: new Date(Date.parse(shift.startTime) + 3_600_000).toISOString() });
    return [week];
  });
  await app.fill('[formcontrolname=endTime]', '05:00');
  await app.press('Save');
  await app.shows(/It’s now: 11:00.pm/);
  // Checked after the message has appeared. Before that, an empty list would merely mean that
  // saving had not got so far.
  expect(app.server.requests('POST', Path.shifts)).toEqual([]);
});

// The member list holds Ada alone, so the assignee of the night shift can't be found in it. The
// form must still name him and send his id, or saving would silently unassign the shift.
test('an assignee who is not in the team today keeps the shift', async () => {
  const app = await openTeam('team-schedule', server =>
    server.on('GET', Path.members, [{ preferredName: 'Ada', persona: inSchedule(ADA) }]),
  );
  await app.pressForModal('10:00');
  await app.press('Edit');
  await app.shows('assigned to Sam');
  expect(await savedShift(app)).toMatchObject({ id: 'night', eeId: 'e-sam2' });
});

// On this date clocks in New York go from 02:00 straight to 03:00. A start at 02:30 doesn't exist
// and falls on 03:30, so an end at 03:15 is before it, although 03:15 looks later than 02:30. An
// end at 04:00 leaves half an hour.
test('a shift that has no time left because daylight saving time begins stays in the form', async () => {
  await openTeam();
  const form = TestBed.createComponent(VaqShiftFormComponent).componentInstance;
  // The date and time zone must be in place before times are entered, because the check depends on
  // both. A plain function is enough for the time zone, as a signal is read by calling it.
  Object.assign(form, { date: '2031-03-09', timezone: () => 'America/New_York' });
  form.observeDayStatusesChange();
  const errorsUntil = (endTime: string) => {
    form.form.patchValue({ startTime: '02:30', endTime });
    return form.form.controls.endTime.errors;
  };
  expect([errorsUntil('03:15'), errorsUntil('04:00')]).toEqual([{ endBeforeStart: true }, null]);
});

test('a tap on an unscheduled employee adds a shift for them', async () => {
  const app = await openTeam('vaq-schedule-day/monday');
  (await app.find('zuv-list-item')).click();
  expect(await savedShift(app)).toMatchObject({ eeId: 'e-sam1' });
});

// A 504 doesn't tell whether the shift was made. The form therefore keeps its input, and trying
// again looks for the shift in a freshly loaded week before sending anything.
test('a new shift whose response was lost stays in its form, and is not made again', async () => {
  const app = await openTeam('vaq-schedule-day/monday', server => server.on('POST', Path.shifts, refusal(504)));
  await vi.waitFor(() => expect(app.text('zuv-list-item')).toContain('Sam'));
  // The listener is added before the tap, so that the event can't be missed. The text is filled in
  // once the modal has been presented.
  const isOpen = new Promise(resolve => document.addEventListener('ionModalDidPresent', resolve, { once: true }));
  (await app.find('zuv-list-item')).click();
  await isOpen;
  await app.fill('zuv-textarea[formcontrolname]', 'Bring the keys');
  await app.press('Save');
  await app.shows('confirm');
  expect((await app.find<HTMLTextAreaElement>('zuv-textarea[formcontrolname] textarea')).value).toBe('Bring the keys');
  // Takes the shift from the request itself, so that the one found on the server later has the
  // same values.
  const [{ shifts }] = app.server.requests<VaqShiftRequest>('POST', Path.shifts).map(({ body }) => body);
  app.server.on('GET', Path.teamSchedules, ({ query }) => {
    const [week] = weekOf(query['startDate']);
    // The id comes after the spread of the sent shift, so that nothing in the request can replace
    // it.
    const made = {
      ...shift('made', week.days[0].date, '09:00', '17:00'),
      ...shifts[0],
      id: 'made',
      note: shifts[0].note!,
    };
    week.days[0].personaSchedules[1].days[0].parts.push(made);
    return [week];
  });
  await app.press('Try again');
  await vi.waitFor(() => expect(app.toasts).toEqual(['Shift created']));
  // Still the one request from the first attempt: the second found the shift and reported success
  // without another POST.
  expect(app.server.requests('POST', Path.shifts)).toHaveLength(1);
});

// With the form closed, a bare reason would not say what it is about. The message has to name the
// person and the times as well.
test('whoever leaves a shift while it is being sent is told later whose shift was refused', async () => {
  const app = await openTeam('vaq-schedule-day/monday');
  let refuse!: (answer: unknown) => void;
  // The response stays open until the test calls refuse, which leaves time to close the form.
  app.server.on('POST', Path.shifts, () => new Promise(resolve => (refuse = resolve)));
  // The row of the Sam without a shift. Until it has its text, this would press the other Sam's shift.
  await vi.waitFor(() => expect(app.text('zuv-list-item')).toContain('Sam'));
  await app.pressForModal('Sam');
  await app.press('Save');
  // refuse is set when the request reaches the gateway. Leaving before that would test a form that
  // hasn't sent anything yet.
  await vi.waitFor(() => expect(refuse).toBeDefined());
  (await app.find('vaq-shift-form [data-automation=form-dismiss]')).click();
  await app.press('Leave');
  // The modal must be gone before the refusal arrives, or the form could still show it itself.
  await vi.waitUntil(() => !document.querySelector('ion-modal'));
  refuse(refusal(400, { title: 'No licence.' }));
  await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringMatching(/, Sam, 9:00.*5:00.*”: No licence\./)]));
});

// Two comments are saved in turn, the second while the first has no response. The success of the
// first must neither close the second form nor be taken for its result.
test('a form is answered only for its own change, also while the one before it is still being sent', async () => {
  const app = await openTeam('vaq-schedule-day/monday');
  const answers: ((reply: unknown) => void)[] = [];
  // Keeps the resolvers in the order of the requests, so index 0 answers the first comment and
  // index 1 the second.
  app.server.on('PUT', Path.dayNote, () => new Promise(resolve => answers.push(resolve)));
  const comment = async (text: string) => {
    await app.pressForModal('Add comment');
    await app.fill('vaq-day-comment zuv-textarea', text);
    await app.press('Save');
  };
  await comment('Large order');
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  (await app.find('vaq-day-comment [data-automation=form-dismiss]')).click();
  await app.press('Leave');
  await vi.waitUntil(() => !document.querySelector('ion-modal'));
  await comment('Small order');
  answers[0]({});
  await vi.waitFor(() => expect(answers).toHaveLength(2));
  await vi.waitFor(() => expect(document.querySelector('ion-toast')?.header).toMatch(/^Comment, \w+/));
  // The second form is still open after the first comment has been reported as saved.
  await app.find('vaq-day-comment');
  answers[1](refusal(400, { title: 'The week is closed.' }));
  await app.shows('The week is closed.');
  // The refusal is shown in the open form, so the list of toasts has nothing but the first
  // comment's success.
  expect(app.toasts).toEqual([expect.stringMatching(/^Comment, .+: Comment saved$/)]);
  expect(app.server.requests<{ comment: string }>('PUT', Path.dayNote).map(({ body }) => body.comment)).toEqual([
    'Large order',
    'Small order',
  ]);
});

// Besides the late message, this checks that the button can't be pressed again while the request
// is under way.
test('posting takes one tap, and is told with the week if the manager has gone on to another one', async () => {
  const app = await openTeam('team-schedule', server =>
    server.on('GET', Path.scheduleList, () => {
      // The list gives a week by its start and end date and without its days, so the fake week is
      // reshaped: its one day becomes the start, and the end is 6 days later.
      const [{ days, ...week }] = weekOf(isoDay());
      return [{ ...week, startDate: days[0].date, endDate: later(days[0].date, 6) }];
    }),
  );
  let answer!: (body: object) => void;
  app.server.on('PUT', Path.status, () => new Promise(resolve => (answer = resolve)));
  await app.press('Post');
  await vi.waitFor(() => expect(answer).toBeDefined());
  const button = await app.find<HTMLButtonElement>('zuv-banner zuv-button');
  await vi.waitFor(() => expect(button.disabled).toBe(true));
  await pressNextWeek(app);
  // The following week has to be on display before the answer comes, or the manager would not have
  // moved on yet.
  await app.shows('10:00');
  answer({ status: 'POSTED' });
  // A digit in the header stands for the dates of the week that was posted, which is no longer the
  // one on the page.
  await vi.waitFor(() => expect(document.querySelector('ion-toast')?.header).toMatch(/\d/));
});

test('a shift whose deletion is refused stays open and says why', async () => {
  const app = await openTeam('team-schedule', server =>
    server.on('DELETE', Path.shift, refusal(400, { title: 'The week is closed.' })),
  );
  await app.pressForModal('10:00');
  await app.press('Delete');
  const confirm = await app.find('ion-alert button:last-of-type');
  confirm.click();
  await app.shows('The week is closed.');
  expect(app.toasts).toEqual([]);
});

// After a 504 the deletion may or may not have happened. The week is read again, and the missing
// shift settles it.
test('a deletion whose response was lost counts as a success if the shift is gone', async () => {
  const app = await openTeam('team-schedule', server =>
    server.on('DELETE', Path.shift, () => {
      // Replaced inside the DELETE handler, so that a reading after the deletion finds the shift
      // gone, while the page opened with it. Index 2 is the other Sam, who has the night shift.
      server.on('GET', Path.teamSchedules, ({ query }) => {
        const [week] = weekOf(query['startDate']);
        week.days[0].personaSchedules.splice(2, 1);
        return [week];
      });
      return refusal(504);
    }),
  );
  await app.pressForModal('10:00');
  await app.press('Delete');
  (await app.find('ion-alert button:last-of-type')).click();
  await vi.waitFor(() => expect(app.toasts).toEqual(['Shift deleted']));
  await vi.waitUntil(() => !document.querySelector('ion-modal'));
});

// The day lies 21 days ahead, so the current week can't contain it by chance.
test('a day page opened by its address finds the week of the day', async () => {
  const day = later(isoDay(), 21);
  const app = await openSchedules(`vaq-schedule-day/monday?teamId=shop&date=${day}`, 'VAQ_TEAM_SCHEDULE_VIEW', server =>
    server.on('GET', Path.teamSchedules, ({ query }) => weekOf(query['startDate'])),
  );
  // This is Ada's shift in "shop", which is visible because the address selects that team.
  await app.shows('8:00 am');
  const [{ params, query }] = app.server.requests('GET', Path.teamSchedules);
  expect(params['teamId']).toBe('shop');
  // Dates written as year-month-day sort as text in the order of time, so plain comparison works.
  // The first request is the one checked: no other week may be loaded before it.
  expect(query['startDate'] <= day && day <= query['endDate']).toBe(true);
  (await app.find('ion-back-button')).click();
  await vi.waitFor(() => expect(app.url).toContain(`/team-schedule?teamId=shop&date=${day}`));
});

// Goes from a day page to the team page and on to another team and date, to show that the address
// decides and not what the store still holds.
test('the page shows the whole week and the team in its address, whatever was looked at before', async () => {
  const app = await openTeam();
  const asked = () => {
    const { params, query } = app.server.requests('GET', Path.teamSchedules).at(-1)!;
    return [params['teamId'], query['startDate'], query['endDate']];
  };
  const [, monday, sunday] = asked();
  // Day 23 from the start of the week falls in the week of days 21 to 27, so the range moves by 21
  // days at both ends.
  await app.open(`vaq-schedule-day/other?teamId=shop&date=${later(monday, 23)}`);
  await vi.waitFor(() => expect(asked()).toEqual(['shop', later(monday, 21), later(sunday, 21)]));
  await app.open(`team-schedule?teamId=shop&date=${later(monday, 23)}`);
  await app.shows('Team shop');
  expect(asked()).toEqual(['shop', later(monday, 21), later(sunday, 21)]);
  // 14 days on is itself the first day of a week, so here the range has to begin at the very date
  // in the address.
  await app.open(`team-schedule?teamId=ovens&date=${later(monday, 14)}`);
  await vi.waitFor(() => expect(asked()).toEqual(['ovens', later(monday, 14), later(sunday, 14)]));
  await app.shows('10:00');
});

// Holding back the teams leaves the page between two weeks: the strip already shows the new dates,
// and shifts of the old week must be gone.
test('the arrows and the choice of a team change the address, where the last schedule is no longer shown', async () => {
  const app = await openTeam();
  const [week] = weeksAsked(app);
  let answer!: (teams: object) => void;
  app.server.on('GET', Path.managedTeams, () => new Promise(resolve => (answer = resolve)));
  await pressNextWeek(app);
  await vi.waitFor(() => expect(app.url).toContain(`date=${later(week, 7)}`));
  const monday = await app.find('vaq-week-strip > button');
  // Number drops a leading zero, as in "05", since the strip shows the day as 5.
  await vi.waitFor(() => expect(monday.textContent).toContain(String(Number(later(week, 7).slice(-2)))));
  expect(app.text()).not.toContain('10:00');
  answer(TEAMS);
  await app.shows('10:00');
  // One request for the first week and one for the second, so the change of week did not load the
  // costs twice.
  expect(app.server.requests('GET', Path.cost)).toHaveLength(2);

  await app.press('Team ovens');
  await app.press('Team shop');
  await vi.waitFor(() => expect(app.url).toMatch(/teamId=shop/));
  // Choosing another team keeps the week that the arrow led to.
  expect(app.url).toContain(`date=${later(week, 7)}`);
});

// The remaining team has another first day of the week. Its week around the requested date begins
// one day earlier than that of the former team, so the second request starts 6 days after the
// first and not 7.
test('if the selected team does not exist in the next week, another one is shown for that week', async () => {
  const app = await openTeam();
  app.server.on('GET', Path.managedTeams, [{ ...TEAMS[1], startDayOfWeek: 7 }]);
  app.store.dispatch(TeamScheduleNextWeek());
  const [week] = weeksAsked(app);
  await vi.waitFor(() => expect(weeksAsked(app)).toEqual([week, later(week, 6)]));
});

test('a manager in two companies begins with a team of the chosen one', async () => {
  const millers = { coId: 'C2', name: 'Millers' };
  const app = await openSchedules('team-schedule', 'VAQ_TEAM_SCHEDULE_VIEW', server =>
    server
      .on('GET', VaqPath.componentCompanies, { toa: [], ta: [], sched: [ADA.componentCompany, millers] })
      .on('GET', Path.managedTeams, [TEAMS[0], { ...TEAMS[1], componentCompany: millers }])
      .on('GET', Path.teamSchedules, []),
  );
  // The second entry is Millers, the company of the second team.
  (await app.find('ion-action-sheet [role=radio]:nth-of-type(2)')).click();
  await app.shows('Team shop');
  await vi.waitFor(() =>
    expect(app.server.requests('GET', Path.teamSchedules).map(({ params }) => params['teamId'])).toEqual(['shop']),
  );
  // The first sheet must have left the page, or the check below could find its entries instead of
  // those of the team choice.
  await vi.waitUntil(() => !document.querySelector('ion-action-sheet'));
  await app.press('Team shop');
  expect((await app.find('ion-action-sheet [aria-checked=true]')).textContent).toContain('Team shop');
});

test('if a week can’t be created, the manager learns which one, also once they have gone on to another', async () => {
  const app = await openTeam();
  let refuse!: (answer: unknown) => void;
  app.server.on('POST', Path.schedules, () => new Promise(resolve => (refuse = resolve)));
  const [left] = weeksAsked(app);
  app.store.dispatch(CreateSchedule({ scheduleTeamId: 'ovens', startDate: left, endDate: later(left, 6) }));
  await vi.waitFor(() => expect(refuse).toBeDefined());
  app.store.dispatch(TeamScheduleNextWeek());
  await vi.waitFor(() => expect(weeksAsked(app)).toHaveLength(2));
  refuse(refusal(400, { title: 'The week is closed.' }));
  // The digit and the dash belong to the range of dates, which names the week that was left.
  await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringMatching(/\d – .*: The week is closed\./)]));
});

// A change normally reloads its week once the response is there. By then another week is shown, so
// that one must be loaded instead.
test('the response to a change does not bring back a week that the manager has left', async () => {
  const app = await openTeam();
  let answer!: (body: object) => void;
  const late = new Promise(resolve => (answer = resolve));
  app.server.on('DELETE', Path.shift, () => late);
  const [left] = weeksAsked(app);
  app.store.dispatch(
    DeleteShift({ shiftId: 'night', week: { scheduleTeamId: 'ovens', startDate: left, endDate: later(left, 6) } }),
  );
  app.store.dispatch(TeamScheduleNextWeek());
  await vi.waitFor(() => expect(weeksAsked(app)).toHaveLength(2));
  answer({});
  // The third entry is the reload after the response, and it asks for the week on display, 7 days
  // after the one in which the shift was deleted.
  await vi.waitFor(() => expect(weeksAsked(app)).toEqual([left, later(left, 7), later(left, 7)]));
});
