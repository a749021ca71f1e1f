/*
 * Runs the pages of the people area in a browser against a fake server, with re-authentication
 * mocked. By default setup makes the user the manager of a colleague and refuses the employment
 * request, so tests that need data change the server's answer and press "Try again". The mocked
 * authentication does nothing by itself: a test runs the captured callback to let the user
 * through. A table of dates for seniorityOf closes the file.
 */
import type { FeatureFlagId } from '@frame/feature-flags';
import { NavController } from '@ionic/angular/nav-controller';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { EmployeePath } from '@tovira/core/people';
import { ME, openPage, refusal } from '@tovira/testing';
import * as area from '../people.area';
import { seniorityOf } from './profile-sections';

/**
 * Shares the company of ME; the eeid of 7 is what the profile handler below recognises.
 */
const COLLEAGUE = { ...ME, eeid: '7', firstName: 'Ada', lastName: 'Moss', fullName: 'Ada Moss' };
const FLAGS: FeatureFlagId[] = ['CORE_CROSSLINK_TO_PROFILE', 'CORE_TEAM_VIEW'];

/**
 * The relation may also be a refusal, which makes the check of the manager role fail.
 */
async function setup(page: string, relation: object = { isManager: true }, hasConfirmedIdentity = true) {
  // Records the callback without running it, so a protected page stays closed until the test calls
  // it.
  const performHighRiskTask = vi.fn();
  // A mock function instead of a fixed value, so that a test can change the answer midway.
  const isConfirmed = vi.fn(() => hasConfirmedIdentity);
  const app = await openPage(`${page}/7%7C${ME.companyId}`, {
    area,
    flags: FLAGS,
    providers: [
      {
        provide: AuthManagementService,
        useValue: { performHighRiskTask, hasConfirmedIdentity: isConfirmed },
      },
    ],
    server: server => {
      server.on('GET', EmployeePath.relation, { employees: [] });
      server.on('GET', EmployeePath.profile, ({ params }) => (params['eeid'] === '7' ? COLLEAGUE : ME));
      server.on('GET', EmployeePath.employment, refusal(500));
      server.on('GET', EmployeePath.teamAssociation, relation);
      // Answers for the flags named in the header, or for FLAGS without one. A flag outside the
      // active list comes back inactive: CORE_TEAM_LICENSE_VIEW, for example.
      server.on('GET', '/api/v1/featureflags', ({ headers }) =>
        (headers.get('X-Feature-Flags')?.split(',') ?? FLAGS).map(key => ({
          key,
          active: [...FLAGS, 'CORE_TEAM_SALARY_VIEW'].includes(key),
        })),
      );
    },
  });
  return { app, performHighRiskTask, isConfirmed };
}

test('the employment page opens only after re-authenticating', async () => {
  const { app, performHighRiskTask } = await setup('person');
  await app.shows('Employment information');
  expect(performHighRiskTask).not.toHaveBeenCalled();
  await app.press('Employment information');
  await vi.waitFor(() => expect(performHighRiskTask).toHaveBeenCalledOnce());
  expect(app.url).toMatch(/^\/person/);
  // Plays a successful re-authentication by running the callback that openPage handed over.
  performHighRiskTask.mock.calls[0][0]();
  await vi.waitFor(() => expect(app.url).toMatch(/^\/employment/));
});

test('opened by its address, the employment page shows nothing before the user has confirmed their identity', async () => {
  const { app, performHighRiskTask, isConfirmed } = await setup('employment', { isManager: true }, false);
  await app.shows('Confirm that it’s you to continue');
  // Showing the prompt must not start the re-authentication; only the button may.
  expect(performHighRiskTask).not.toHaveBeenCalled();
  await app.press('Continue');
  // Changed before the callback runs, so that the page finds the identity confirmed when it
  // continues.
  isConfirmed.mockReturnValue(true);
  performHighRiskTask.mock.calls[0][0]();
  // The refused employment request produces this text, which shows that the page got past the
  // prompt.
  await app.shows('Try again');
});

test('users who come back to the employment page later have to confirm their identity again', async () => {
  const { app, isConfirmed } = await setup('employment');
  await app.shows('Try again');
  await app.open(`person/7%7C${ME.companyId}`);
  isConfirmed.mockReturnValue(false);
  // Going back returns to the page visited earlier instead of opening its address anew, so the
  // check has to happen on return as well.
  await app.get(NavController).pop();
  await app.shows('Confirm that it’s you to continue');
});

test('a manager does not see the hub of a mere colleague when checking their role fails', async () => {
  const { app } = await setup('person', refusal(500));
  await app.shows('Try again');
  // A failed role check must not be taken for a yes.
  expect(app.text()).not.toContain('Employment information');
  app.server.on('GET', EmployeePath.teamAssociation, { isManager: true });
  await app.press('Try again');
  await app.shows('Employment information');
});

test('users reach their own personal information if the profiles of colleagues are closed', async () => {
  // Opened without setup, because FLAGS contains the flags for colleagues' profiles that have to
  // be off here.
  const app = await openPage('person/myself', { area, flags: ['CORE_MYSELF_PROFILE_VIEW'] });
  await app.shows('Personal information');
});

test('until a person has loaded, the only spinner is where their name will be, so that nothing moves', async () => {
  const { app } = await setup('person');
  let answer!: (profile: object) => void;
  // The pending promise holds the page in its loading state until answer is called.
  app.server.on('GET', EmployeePath.profile, new Promise<object>(resolve => (answer = resolve)));
  // Not awaited yet: the spinner has to be examined while the profile is still pending.
  const opened = app.open(`person/8%7C${ME.companyId}`);
  await app.find('pla-display-header pla-list-spinner');
  expect(app.page.querySelectorAll('pla-list-spinner')).toHaveLength(1);
  answer({ ...COLLEAGUE, eeid: '8', fullName: 'Bea Lund' });
  await opened;
  await app.shows('Bea Lund');
});

test('a failed load of the employment page shows an error and can be retried', async () => {
  const { app } = await setup('employment');
  await app.shows('Try again');
  // The figures agree with each other: 20 an hour for 80 hours is 1600 per period, and 800 a week
  // for 52 weeks is 41600.
  const rates = { hourly: 20, weekly: 800, period: 1600, annual: 41600 };
  app.server.on('GET', EmployeePath.employment, {
    jobInfo: { payType: 'H', scheduledWorkHours: 80 },
    salaryInfo: { currencyCode: 'USD', rates },
  });
  await app.press('Try again');
  await app.shows('$41,600.00');
  await app.shows('Scheduled hours');
  expect(app.text()).not.toContain('Edit');
});

test('a manager who may not see the salary still sees the pay group and the scheduled hours', async () => {
  const { app } = await setup('employment');
  await app.shows('Try again');
  // The pay group and the hours are in jobInfo, so they have to survive a salaryInfo of null.
  app.server.on('GET', EmployeePath.employment, {
    jobInfo: { payType: 'H', payGroupCode: 'WEEKLY-1', scheduledWorkHours: 80 },
    salaryInfo: null,
  });
  await app.press('Try again');
  await app.shows('WEEKLY-1');
  await app.shows('Scheduled hours');
  expect(app.text()).not.toContain('Pay currency');
});

// A month counts only when its day is reached: from 15 March 2020 it is exactly 4 years, from 16
// March one day is missing, which leaves 3 years and 11 months. Less than a full month, or a date
// still to come, gives null.
test.each([
  ['2020-03-15', { years: 4, months: 0 }],
  ['2020-03-16', { years: 3, months: 11 }],
  ['2024-02-16', null],
  ['2024-04-01', null],
])('hired on %s, the seniority on 15 March 2024 is %j', (hireDate, expected) => {
  // Months count from 0 in this constructor, so 2 is March.
  expect(seniorityOf(hireDate, new Date(2024, 2, 15))).toEqual(expected);
});
