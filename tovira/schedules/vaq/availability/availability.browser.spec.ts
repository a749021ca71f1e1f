/*
 * Drives the availability page and its form against a test server, and checks both what is shown
 * and what is sent. Each test starts with `openAvailability`, whose server holds one availability,
 * Winter, and accepts updates. Some tests then replace a single answer of that server to play a
 * refusal, a failed load or a change by somebody else.
 */
import { TestBed } from '@angular/core/testing';
import { ShownData } from '@frame/state/shown-data';
import { refusal, type TestApp } from '@tovira/testing';
import { LoadAvailabilities, VaqSchedulePath as Path, type VaqAvailabilityRequest } from '@tovira/time/vaq';
import { openSchedules } from '../testing/test-schedules';
import { timeWindowOf } from './availability.helper';

/**
 * 02:00 isn't after 22:00, so `NIGHT` ends on the next day and is shown with "(+1d)". `MORNING`
 * stays within its day.
 */
const [NIGHT, MORNING] = [timeWindowOf('22:00', '02:00', true), timeWindowOf('06:00', '08:00', true)];
/**
 * Day 1 has the night window, day 2 has both windows and the other five have none.
 */
const days = [[NIGHT], [MORNING, NIGHT], [], [], [], [], []].map((details, index) => ({
  week: 0,
  dayOfTheWeek: index + 1,
  details,
}));

/** A server may leave out the others. */
const filledDays = days.filter(({ details }) => details.length);

/**
 * The list is sent with the two filled days only, so tests that expect seven days also prove that
 * the empty ones are filled in.
 */
const openAvailability = (availabilityEnabled = true) =>
  openSchedules('vaq-availability', 'VAQ_MYSELF_SCHEDULE_AVAILABILITY_VIEW', server =>
    server
      .on('GET', Path.availabilityConfiguration, { availabilityEnabled })
      .on('GET', Path.availabilities, [
        { id: 'a1', name: 'Winter', validFrom: '2020-01-06', validTo: null, days: filledDays },
      ])
      .on('PUT', Path.availability, {}),
  );

/**
 * Waits for the window form before pressing its button, and then for the availability form, so
 * that the test's next step finds the right form.
 */
async function inWindowForm(app: TestApp, button: string) {
  await app.find('vaq-availability-time-window form');
  await app.press(button);
  await app.find('vaq-availability-form');
}

test('an availability keeps its dates while one window is removed and another added', async () => {
  const app = await openAvailability();
  await app.pressForModal('Winter');
  await app.shows(
    /Monday ?10:00 pm - 2:00 am \(\+1d\) ?Preferred ?Tuesday ?6:00 am - 8:00 am, 1 more ?Wednesday ?Unavailable/,
  );
  // Monday has a single window, which opens directly instead of a list.
  await app.press('Monday');
  await inWindowForm(app, 'Delete');
  await app.shows(/Monday ?Unavailable/);
  // Sunday has no window, so this opens a new one. Pressing Done at once accepts the times it
  // suggests, 09:00 to 17:00.
  await app.press('Sunday');
  await inWindowForm(app, 'Done');
  await app.shows(/Sunday ?9:00 am - 5:00 pm/);
  await app.press('Save');
  // `expect.unreachable` throws while there is no request yet, which makes `waitFor` try again.
  const { body } = await vi.waitFor(
    () => app.server.requests<VaqAvailabilityRequest>('PUT', Path.availability)[0] ?? expect.unreachable(),
  );
  expect(body).toMatchObject({ name: 'Winter', validFrom: '2020-01-06', validTo: null });
  expect(body.days.map(({ details }) => details)).toEqual([
    [],
    [MORNING, NIGHT],
    [],
    [],
    [],
    [],
    [timeWindowOf('09:00', '17:00', false)],
  ]);
});

test.each([
  ['an error', refusal(400, { title: 'Not now.' })],
  ['a message', { messages: [{ error: true, text: 'Not now.' }] }],
])('an availability refused with %s stays as it was typed, also when the list has loaded again', async (_, answer) => {
  const app = await openAvailability();
  app.server.on('PUT', Path.availability, answer);
  await app.pressForModal('Winter');
  await app.fill('zuv-input', 'Harvest');
  await app.press('Save');
  await app.shows('Not now.');
  app.store.dispatch(LoadAvailabilities());
  // The second attempt waits until the list has been requested again. If that load replaced the
  // user's input, the name sent below would be Winter.
  await vi.waitFor(() => expect(app.server.requests('GET', Path.availabilities).length).toBeGreaterThan(3));
  app.server.on('PUT', Path.availability, {});
  await app.press('Save');
  await vi.waitFor(() => expect(app.toasts).toEqual(['Availability saved']));
  // Index 0 is the refused request and index 1 the repeated one.
  expect(app.server.requests<VaqAvailabilityRequest>('PUT', Path.availability)[1].body.name).toBe('Harvest');
});

test('saving keeps what somebody else has changed since the form opened', async () => {
  const app = await openAvailability();
  await app.pressForModal('Winter');
  await app.shows(/Monday ?10:00 pm/);
  // On the server, Tuesday loses its night window and the availability gets an end date, while the
  // open form still holds the former state.
  const changed = days.map(day => (day.dayOfTheWeek === 2 ? { ...day, details: [MORNING] } : day));
  app.server.on('GET', Path.availabilities, [
    { id: 'a1', name: 'Winter', validFrom: '2020-01-06', validTo: '2031-01-05', days: changed },
  ]);
  await app.press('Monday');
  await inWindowForm(app, 'Delete');
  await app.fill('zuv-input', 'Harvest');
  await app.press('Save');
  const { body } = await vi.waitFor(
    () => app.server.requests<VaqAvailabilityRequest>('PUT', Path.availability)[0] ?? expect.unreachable(),
  );
  expect(body).toMatchObject({ name: 'Harvest', validFrom: '2020-01-06', validTo: '2031-01-05' });
  // Only Monday, which the user emptied, differs from the server's new days. Tuesday must not
  // return to the two windows the form was showing.
  expect(body.days).toEqual(changed.map(day => (day.dayOfTheWeek === 1 ? { ...day, details: [] } : day)));
});

test('a list that fails to load again stays, unless the user may no longer see it', async () => {
  const app = await openAvailability();
  await app.shows('Winter');
  const failWith = (status: number) => {
    app.server.on('GET', Path.availabilities, refusal(status));
    app.store.dispatch(LoadAvailabilities());
  };
  // After a 400 the list stays and counts as outdated, whereas the 403 below must remove it from
  // the screen.
  failWith(400);
  await expect.poll(TestBed.inject(ShownData).isOutdated).toBe(true);
  expect(app.text()).toContain('Winter');
  failWith(403);
  await expect.poll(() => app.text()).not.toContain('Winter');
});

test('users who may not enter an availability are told so', async () => {
  const app = await openAvailability(false);
  await app.shows('Availability is not turned on for you');
  expect(app.text()).not.toContain('Winter');
});
