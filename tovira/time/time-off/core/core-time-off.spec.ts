/*
 * Checks the request rules as plain functions first, and then the whole area in a started app with
 * a fake server. The app tests hold back the server's answer by keeping the promise's resolve
 * function, which lets them look at the state while a request is under way. Waiting is done by
 * polling, so the order of the steps within these tests matters.
 */
import { refusal, startApp } from '@tovira/testing';
import { FormOpener } from '@tovira/ui';
import * as area from '../../time.area';
import * as Rules from './core-request-rules';
import { CoreTimeOffRequestFormComponent } from './core-time-off-request-form.component';
import { CorePlanType, CoreTimeOffPath, planNameAmong, type CoreTimeOffPlan } from './core-time-off-api';
import {
  CreateCoreTimeOffRequest,
  CreateCoreTimeOffRequestFail,
  CreateCoreTimeOffRequestSuccess,
} from './core-time-off.slice';

/**
 * A plan with 100 of 108 earned hours left, 8 hours a day and no weekends; each test overrides
 * just the values it is about.
 */
const plan = (own: Partial<CoreTimeOffPlan> = {}): CoreTimeOffPlan => ({
  planCode: 'VAC',
  planName: 'Vacation',
  companyId: 'C1',
  companyName: 'Bracken',
  type: CorePlanType.Hours,
  available: 100,
  earned: 108,
  taken: 8,
  userCanView: true,
  isUnlimitedPto: false,
  includeWeekends: false,
  dailyHours: 8,
  ...own,
});

// The balance outranks the schedule: 12 hours on a balance of 10 warn of the balance, although 12
// is also less than the 16 scheduled. Without scheduled hours there is nothing to compare with.
// Unlimited plans and hidden balances don't warn, even where 12 exceeds 10.
test.each([
  [24, 16, {}, 'pellora.HoursExceedSchedHoursMsg'],
  [8, 16, {}, 'pellora.HoursAreLessThanSchedHrsMsg'],
  [16, 16, {}, null],
  [8, 0, {}, null],
  [12, 16, { available: 10 }, 'mobile.core.pto.warning.negativeBalance'],
  [12, 12, { available: 10, isUnlimitedPto: true }, null],
  [12, 12, { available: 10, userCanView: false }, null],
])('%i hours where %i are scheduled, on a plan with %j, warn of %s', (entered, scheduled, own, key) => {
  expect(Rules.warningKey(Rules.hoursWarnings(entered, scheduled, plan(own)))).toBe(key);
});

test('the scheduled hours follow the plan’s week, and are never negative', () => {
  const [friday, monday] = ['2031-03-07', '2031-03-10'];
  const hours = Rules.calculateTimeOffQuantityTotalHours;
  // Friday and Monday alone are 2 × 7.5 = 15 hours, all four days are 4 × 8 = 32, and a range that
  // ends before it starts gives 0.
  expect([hours(friday, monday, false, 7.5), hours(friday, monday, true, 8), hours(monday, friday, true, 8)]).toEqual([
    15, 32, 0,
  ]);
});

test('the same plan code in another company is another plan', () => {
  const plans = [plan({ planCode: 'SICK' }), plan()];
  expect(Rules.initialPlan(plans, { planCode: 'VAC', companyId: 'C1' })).toBe(plans[1]);
  // No plan has both this code and this company, so the first plan is chosen.
  expect(Rules.initialPlan(plans, { planCode: 'VAC', companyId: 'C2' })).toBe(plans[0]);
});

test('plans of the same name are told apart by their company', () => {
  const plans = [plan(), plan({ companyId: 'C2', companyName: 'Markets' }), plan({ planCode: 'S', planName: 'Sick' })];
  expect(plans.map(one => planNameAmong(one, plans))).toEqual(['Vacation (Bracken)', 'Vacation (Markets)', 'Sick']);
});

test('a request has local days, and no empty notes', () => {
  const request = Rules.prepareRequestForSubmission(
    plan(),
    { start: '2031-03-07', end: new Date(2031, 2, 10, 15) },
    16,
    '',
  );
  // Both dates become local midnight, and the 15:00 of the end is dropped. JavaScript itself would
  // read the string 2031-03-07 as midnight UTC, which is still 6 March in zones west of it.
  expect(request).toMatchObject({
    startDate: +new Date(2031, 2, 7),
    endDate: +new Date(2031, 2, 10),
    hoursRequested: 16,
  });
  expect(request).not.toHaveProperty('notes');
});

test('a second request waits for the first, and each has its own answer', async () => {
  const app = await startApp({ area });
  const error = { shouldDisplay: true, message: 'Blocked period.' };
  let refuse!: (answer: unknown) => void;
  // The answer stays open until refuse is called, which keeps the first request under way.
  app.server.on('POST', CoreTimeOffPath.requests, () => new Promise(resolve => (refuse = resolve)));
  const [first, second] = [8, 16].map(hours =>
    CreateCoreTimeOffRequest(Rules.prepareRequestForSubmission(plan(), { start: 0, end: 0 }, hours, '')),
  );
  for (const write of [first, second]) app.store.dispatch(write);
  const sent = () => app.server.requests('POST', CoreTimeOffPath.requests).map(({ body }) => body);
  // Both requests have been dispatched, but just the first has reached the server.
  await expect.poll(sent).toEqual([first.payload]);
  // Has to happen before the first is refused: the second is sent after that, and would otherwise
  // wait for an answer that never comes.
  app.server.on('POST', CoreTimeOffPath.requests, {});
  refuse(refusal(400, error));
  await expect.poll(() => app.actions).toContainEqual(CreateCoreTimeOffRequestSuccess({ write: second }));
  // The failure carries the first request and the success the second, so neither sender can take
  // the other's answer for its own.
  expect(app.actions).toContainEqual(
    CreateCoreTimeOffRequestFail({ write: first, error: expect.objectContaining({ status: 400, error }) }),
  );
  expect(sent()).toEqual([first.payload, second.payload]);
});

test('whoever leaves a request while it is being sent is told later which days were refused', async () => {
  const app = await startApp({ area });
  let refuse!: (answer: unknown) => void;
  app.server
    .on('GET', CoreTimeOffPath.requestablePlans, [plan()])
    .on('POST', CoreTimeOffPath.requests, () => new Promise(resolve => (refuse = resolve)));
  // Not awaited, because the test goes on working with the form while it is open.
  void app.get(FormOpener).open(async () => CoreTimeOffRequestFormComponent);
  // The balance appears once a plan is selected, so from here on the hours can be worked out from
  // the days.
  await app.shows('100 hours available');
  const days = { start: '2031-03-07', end: '2031-03-10' };
  (await app.find('zuv-date-range-picker')).dispatchEvent(new CustomEvent('zuvRangeChange', { detail: days }));
  (await app.find('[data-automation=form-submit]')).dispatchEvent(new Event('zuvMenuTrigger'));
  await expect.poll(() => app.server.requests('POST', CoreTimeOffPath.requests)).toHaveLength(1);
  // Not 0, although the user submits as soon as they have chosen the days.
  expect(app.server.requests('POST', CoreTimeOffPath.requests)[0]).toMatchObject({ body: { hoursRequested: 16 } });
  (await app.find('[data-automation=form-dismiss]')).click();
  await app.press('Leave');
  // The refusal must come after the modal has gone; the message then has to reach the user as a
  // toast.
  await expect.poll(() => document.querySelector('ion-modal')).toBeNull();
  refuse(refusal(400, { shouldDisplay: true, message: 'Blocked period.' }));
  // The date format may put special spaces around the dash, and \s matches those too.
  const told = /^“Request time off, Mar 7\s–\s10, 2031”: Blocked period\.$/;
  await expect.poll(() => app.toasts).toEqual([expect.stringMatching(told)]);
});

test('the balances show hours as hours, money as money, and nothing of a hidden balance', async () => {
  const app = await startApp({ area, flags: ['CORE_MYSELF_TIME_OFF_VIEW'] });
  const money = plan({ planName: 'Wellness', type: CorePlanType.Currency, earned: 500, taken: 0, available: 500 });
  // The number 77 belongs to the hidden plan alone, so finding it anywhere in the text would mean
  // that its balance is shown.
  app.server.on('GET', CoreTimeOffPath.summary, {
    plans: [plan(), money, plan({ userCanView: false, available: 77 })],
  });
  await app.open('/time-off-balances');
  await app.shows(/Earned ?108.00 hours.*Wellness.*Earned ?\$500.00/);
  expect(app.text()).not.toContain('77');
});
