/*
 * Runs the employee schedule page in a browser against a fake server, and checks what is on
 * screen, which requests were sent and which toasts appeared. openWeek sets up a week with one
 * shift in each of two teams, and the other helpers build on it to reach the next week or the swap
 * form. Tests replace single answers, either before the page opens or midway, to stage failures,
 * late replies and changed data. Since the app works asynchronously, they wait for a text or a
 * request count before the next step.
 */
import { refusal, type TestApp, type FakeGateway } from '@tovira/testing';
import {
  EmployeeScheduleNextWeek,
  LoadScheduleTeamConfigFailure,
  LoadVaqComponentCompanies,
  SelectEmployeeScheduleTeam,
  VaqPersonasLoaded,
  VaqSchedulePath,
} from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
import { ADA, CONFIG, SAM, TEAMS, later, openSchedules, shift } from '../testing/test-schedules';

const Path = VaqSchedulePath;

/**
 * Both shifts lie on the second day of the requested week: a night of 8 hours, and a sale of 2
 * hours that belongs to the shop. The totals and times in the tests below follow from these two.
 */
async function openWeek(answers?: (server: FakeGateway) => unknown) {
  const app = await openSchedules('employee-schedule', 'VAQ_MYSELF_SCHEDULE_VIEW', server => {
    server
      .on('GET', Path.employeeSchedule, ({ query }) => {
        // Not on its first day: in the team's zone, next week may already have begun.
        const date = later(query['startDate'], 1);
        return {
          days: [
            {
              id: date,
              date,
              parts: [shift('night', date, '22:00', '06:00'), shift('sale', date, '09:00', '11:00', 'shop')],
            },
          ],
          schedules: ['ovens', 'shop'].map(id => ({
            scheduleTeam: { id },
            status: 'POSTED',
            awaitsAcknowledgement: true,
          })),
        };
      })
      .on(
        'GET',
        Path.matches,
        ['sam1', 'sam2'].map(id => ({ id, preferredName: 'Sam' })),
      )
      .on('GET', Path.shiftsToSwap, ({ query }) => [
        shift(`of-${query['personaId']}`, later(query['startDate'], 1), '13:00', '15:00'),
      ])
      .on('POST', Path.changeRequests, {})
      .on('POST', Path.giveaways, {});
    // Runs after the defaults are registered, so a test can replace any of them with its own
    // answer.
    answers?.(server);
  });
  return app;
}

// Day 16 after the first Monday is the Wednesday two weeks later, so the page has to ask for the
// week that starts on day 14. The address also names the shop, so its 9:00 am shift shows and the
// night shift doesn't.
test('the page shows the week and the team in its address', async () => {
  const app = await openWeek();
  await app.shows('10:00 pm');
  const asked = () => app.server.requests('GET', Path.employeeSchedule).at(-1)!.query['startDate'];
  const monday = asked();
  await app.open(`employee-schedule?teamId=shop&date=${later(monday, 16)}`);
  await app.shows('9:00 am');
  expect([asked(), app.text().includes('10:00 pm')]).toEqual([later(monday, 14), false]);
});

test('the teams are requested once, and not again when other pages load the companies', async () => {
  const app = await openWeek();
  await app.shows('10:00 pm');
  app.store.dispatch(LoadVaqComponentCompanies({}));
  const loads = () => app.actions.filter(({ type }) => type === VaqPersonasLoaded.type);
  // Opening the page caused the first load and the dispatch the second. Counting the team requests
  // before both are through could miss a repeated one.
  await vi.waitFor(() => expect(loads()).toHaveLength(2));
  expect(app.server.requests('GET', Path.myTeams)).toHaveLength(1);
});

test('each day of a posted schedule leads to the co-workers on that day', async () => {
  // The start hour tells the days apart: day 0 begins at 10:00, day 1 at 11:00 and so on. The
  // user's own shifts are on day 1, so 11:00 am proves that the dialog opened on the day whose
  // link was pressed.
  const app = await openWeek(server =>
    server.on('GET', Path.coworkers, ({ query }) =>
      [0, 1, 2, 3, 4, 5, 6].map(day => {
        const date = later(query['startDate'], day);
        return { date, coworkers: [{ personaDetails: SAM, shifts: [shift('sam', date, `1${day}:00`, '18:00')] }] };
      }),
    ),
  );
  await app.press('Co-worker schedule');
  await app.shows(/11:00 am - 6:00 pm/);
});

/** A shift that has begun can't be changed, and this week's may have. */
async function openNextWeek(answers?: (server: FakeGateway) => unknown) {
  const app = await openWeek(answers);
  await app.shows('10:00 pm');
  app.store.dispatch(EmployeeScheduleNextWeek());
  // The text alone isn't enough to wait for, as the first week shows 10:00 pm too; the second
  // request tells that the step was taken.
  await vi.waitFor(() => expect(app.server.requests('GET', Path.employeeSchedule)).toHaveLength(2));
  await app.shows('10:00 pm');
  return app;
}

/**
 * Leaves the swap form open for the night shift, with neither co-worker nor shift chosen.
 */
async function requestSwap() {
  const app = await openNextWeek();
  await app.press('10:00 pm');
  await app.find('vaq-my-shift-details');
  await app.press('Request a change');
  await app.press('Swap');
  return app;
}

/**
 * Picks an option by its position, counted from 1. It returns only when the sheet has gone,
 * because the next call would otherwise find the options of the old one.
 */
async function choose(app: TestApp, control: string, place: number) {
  (await app.find(`pla-select[formControlName=${control}]`)).click();
  (await app.find(`[role=radio]:nth-of-type(${place})`)).click();
  await expect.poll(() => document.querySelector('ion-action-sheet')).toBeNull();
}

test("shows the own team's shifts in the team's zone, and steps by whole weeks", async () => {
  const app = await openWeek();
  await app.shows('10:00 pm - 6:00 am (+1d)');
  await app.shows('8h 0m');
  // The 9:00 am shift belongs to the shop, so it must stay hidden while the ovens are shown.
  expect(app.text()).not.toContain('9:00 am');
  const weeks = () => app.server.requests('GET', Path.employeeSchedule).map(({ query }) => query);
  const [{ startDate, endDate }] = weeks();
  // ISO days sort as text in calendar order, so plain comparison tells whether today lies in the
  // week.
  expect(startDate <= isoDay() && isoDay() <= endDate).toBe(true);

  app.store.dispatch(EmployeeScheduleNextWeek());
  await vi.waitFor(() =>
    expect(weeks()).toEqual([
      { startDate, endDate },
      { startDate: later(startDate, 7), endDate: later(endDate, 7) },
    ]),
  );
});

test('if the selected team does not exist in the next week, another one is shown for that week', async () => {
  const app = await openWeek();
  await app.shows('10:00 pm');
  // Replaced only after the first week is on screen, so the team shown there is missing from the
  // next answer.
  app.server.on('GET', Path.myTeams, [TEAMS[1]]);
  app.store.dispatch(EmployeeScheduleNextWeek());
  await app.shows('9:00 am - 11:00 am');
  const weeks = app.server.requests('GET', Path.employeeSchedule).map(({ query }) => query['startDate']);
  // The other team must be loaded for the week the user stepped to, 7 days on, and not for the one
  // before.
  expect(weeks.at(-1)).toBe(later(weeks[0], 7));
});

test('the choice of a team marks the one that is shown', async () => {
  const app = await openWeek();
  // The three steps form a circle, each starting from the team the previous one chose, so every
  // entry is once the marked one and once the pressed one.
  for (const [shown, next] of [
    ['Team ovens', 'Team shop'],
    ['Team shop', 'All teams of Bakers'],
    ['All teams of Bakers', 'Team ovens'],
  ]) {
    await app.press(shown);
    const marked = await app.find('ion-action-sheet [aria-checked=true]');
    expect(marked.textContent.trim()).toBe(shown);
    await app.press(next);
    // The sheet must be gone before the next round, or its marked entry would be read again.
    await vi.waitUntil(() => !document.querySelector('ion-action-sheet'));
  }
});

// A null answer counts as an empty week with a total of zero, not as an error.
test('a week for which the server returns nothing has no shifts', async () => {
  const app = await openWeek(server => server.on('GET', Path.employeeSchedule, null));
  await app.shows('0h 0m');
});

test('a week that fails to load says so and loads on retry; a refused acknowledgement shows an error', async () => {
  const app = await openWeek(server =>
    server
      .on('GET', Path.myTeams, refusal(400))
      .on('POST', Path.acknowledgements, refusal(400, { title: 'Not posted.' })),
  );
  await app.shows('Try again');
  app.server.on('GET', Path.myTeams, [
    { id: 'ovens', name: 'Ovens', personaId: 'ada', timeZone: 'UTC', startDayOfWeek: 1 },
  ]);
  await app.press('Try again');
  await app.press('Acknowledge');
  await vi.waitFor(() => expect(app.toasts).toEqual(['Not posted.']));
  // The server may have it anyway, so the app looks for it, and the week loads again.
  await vi.waitFor(() => expect(app.server.requests('GET', Path.employeeSchedule)).toHaveLength(4));
});

test('whoever acknowledges a week in which a shift of the shown team has moved reads so first', async () => {
  const app = await openWeek(server => server.on('POST', Path.acknowledgements, {}));
  await app.shows('10:00 pm');
  // Replaces the week's answer with new start times for both shifts, as if someone had edited the
  // schedule while the page was open.
  const move = (night: string, sale: string) =>
    app.server.on('GET', Path.employeeSchedule, ({ query }) => {
      const date = later(query['startDate'], 1);
      const parts = [shift('night', date, night, '06:00'), shift('sale', date, sale, '11:00', 'shop')];
      return {
        days: [{ id: date, date, parts }],
        schedules: [{ scheduleTeam: { id: 'ovens' }, awaitsAcknowledgement: true }],
      };
    });
  // The shown team's night shift moves from 22:00 to 21:00. The first press therefore only reports
  // the change and shows the new time, and nothing is posted; the second press, made with the new
  // time on screen, goes through.
  move('21:00', '09:00');
  await app.press('Acknowledge');
  await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringContaining('changes in the meantime')]));
  await app.shows('9:00 pm');
  expect(app.server.requests('POST', Path.acknowledgements)).toEqual([]);
  await app.press('Acknowledge');
  await vi.waitFor(() => expect(app.toasts.at(-1)).toBe('Schedule acknowledged'));
  // This time only the shop's shift moves, from 9:00 to 10:00. It isn't shown, so the
  // acknowledgement is sent without another notice.
  move('21:00', '10:00');
  await app.press('Acknowledge');
  await vi.waitFor(() => expect(app.server.requests('POST', Path.acknowledgements)).toHaveLength(2));
});

test.each([
  ['confirmation', {}, 'Schedule acknowledged'],
  ['refusal', refusal(400, { title: 'Not posted.' }), 'Not posted.'],
])('a late %s of an acknowledgement says for which week it was', async (_, response, message) => {
  const app = await openWeek();
  let answer!: (body: object) => void;
  // The reply stays open until the test calls answer, which lets the user move on to the next week
  // while the acknowledgement is still under way.
  app.server.on('POST', Path.acknowledgements, () => new Promise(resolve => (answer = resolve)));
  await app.press('Acknowledge');
  await vi.waitFor(() => expect(answer).toBeDefined());
  app.store.dispatch(EmployeeScheduleNextWeek());
  await vi.waitFor(() => expect(app.server.requests('GET', Path.employeeSchedule)).toHaveLength(3));
  answer(response);
  // The toast must have a date range before the message, matched by a digit, a dash and a colon,
  // because the week on screen is no longer the one acknowledged.
  await vi.waitFor(() => expect(app.toasts).toEqual([expect.stringMatching(`\\d – .*: ${message}`)]));
});

// Both co-workers are called Sam, and only the ids sam1 and sam2 differ. Each one's shift carries
// its owner's id, so the request body reveals a mix-up.
test('of two co-workers with the same name, the chosen one gets the swap, never with the other’s shift', async () => {
  const app = await requestSwap();
  await choose(app, 'requestEmployee', 1);
  await choose(app, 'selectedEmployeeShift', 1);
  // Switching to the second Sam has to drop the shift chosen for the first, which is why
  // submitting now reports a required field.
  await choose(app, 'requestEmployee', 2);
  await app.press('Submit');
  await app.shows('Required');
  await choose(app, 'selectedEmployeeShift', 1);
  const submit = await app.find('[data-automation=form-submit]');
  // Two clicks in direct succession must lead to one request and one toast.
  submit.click();
  submit.click();
  await vi.waitFor(() => expect(app.toasts).toEqual(['Request sent']));
  expect(app.server.requests('POST', Path.changeRequests).map(({ body }) => body)).toEqual([
    {
      changes: [
        { scheduleDayPartId: 'night', fromId: 'ada', toId: 'sam2' },
        { scheduleDayPartId: 'of-sam2', fromId: 'sam2', toId: 'ada' },
      ],
      scheduleTeamId: 'ovens',
      comment: '',
      shiftSwapType: 'SELECT_EMPLOYEES',
    },
  ]);
});

test("a tap on the co-worker's shifts while they are loading offers them as soon as they arrive", async () => {
  const app = await requestSwap();
  // Set once the form is open, so only the list loaded for the chosen co-worker is slow.
  app.server.on('GET', Path.shiftsToSwap, async ({ query }) => {
    // The selector shows an empty list if there is still nothing after 500 ms.
    await new Promise(resolve => setTimeout(resolve, 700));
    return [shift('late', later(query['startDate'], 1), '13:00', '15:00')];
  });
  await choose(app, 'requestEmployee', 1);
  // This click comes before the shifts have arrived; the option found next must appear without
  // another click.
  (await app.find('pla-select[formControlName=selectedEmployeeShift]')).click();
  await app.find('ion-action-sheet [role=radio]');
});

test('changes of a shift can be requested as soon as the settings of its team have loaded after a failure', async () => {
  const app = await openNextWeek(server => server.on('GET', Path.configuration, refusal(400)));
  await app.pressForModal('10:00 pm');
  // The element is kept and checked again at the end, so the button has to become enabled in the
  // dialog that is already open.
  const button = await app.find<HTMLZuvButtonElement>('vaq-my-shift-details zuv-button');
  expect(button.disabled).toBe(true);
  // Puts a network failure in place of the server's refusal; with the answer repaired, the
  // browser's online event then has to trigger the new attempt.
  app.store.dispatch(LoadScheduleTeamConfigFailure({ scheduleTeamId: 'ovens', error: new Error('No network') }));
  app.server.on('GET', Path.configuration, CONFIG);
  window.dispatchEvent(new Event('online'));
  await expect.poll(() => button.disabled).toBe(false);
});

// The request belongs to the shop, while all teams are selected and no single team's settings
// apply to the page.
test('with all teams shown, a request says whether the manager of its own team has to approve it', async () => {
  const person = ({ id, employee }: typeof ADA) => ({ id, preferredName: employee.firstName });
  const app = await openNextWeek(server =>
    server.on('GET', Path.changeRequests, {
      requests: [
        {
          id: 'swap',
          type: 'SHIFT_SWAP',
          status: 'PENDING',
          stage: 'RECEIVER',
          scheduleTeam: { id: 'shop', name: 'Team shop' },
          submitter: person(ADA),
          receiver: person(SAM),
          changes: [],
          notes: [],
        },
      ],
      approvals: [{ id: 'step', request: { id: 'swap' }, status: 'PENDING', timestamp: new Date().toISOString() }],
    }),
  );
  app.store.dispatch(SelectEmployeeScheduleTeam({ teamId: 'ALL' }));
  await app.press('More');
  await app.press('Change requests');
  await app.press('Ada → Sam');
  await app.shows('Your manager has to approve');
});

test("with all teams shown, a give-away goes to the shift's own team", async () => {
  const app = await openNextWeek();
  // Waiting for the single team's 8 hours first makes sure that the 10 hours below, 8 for the
  // night and 2 for the sale, result from the switch to all teams.
  await app.shows('8h 0m');
  app.store.dispatch(SelectEmployeeScheduleTeam({ teamId: 'ALL' }));
  await app.shows(/10h 0m.*Team shop/);
  // Co-workers are looked up for one team, so the link must be gone while all are shown.
  expect(app.text()).not.toContain('Co-worker schedule');
  await app.press('More');
  await app.press('Request a change');
  // The second shift is the shop's sale. A give-away names no receiver, so toId is null, and the
  // team sent must be the shop.
  await choose(app, 'myShift', 2);
  await choose(app, 'changeType', 1);
  await app.press('Submit');
  await vi.waitFor(() =>
    expect(app.server.requests('POST', Path.giveaways).map(({ body }) => body)).toEqual([
      {
        changes: [{ scheduleDayPartId: 'sale', fromId: 'ada', toId: null }],
        scheduleTeam: { id: 'shop' },
        comment: '',
      },
    ]),
  );
});
