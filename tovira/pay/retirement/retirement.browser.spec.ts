/*
 * Runs the retirement pages in a browser against a server whose answers each test sets. The tests
 * cover the gaps and odd types that an answer may have, the choice between two plans of one code,
 * and a change whose response fails. Feature flags are given per test, since Edit depends on one
 * of its own.
 */
import { openPage, refusal } from '@tovira/testing';
import * as area from '../pay.area';
import { ContributionGoalRule, ContributionType, RetirementPath } from './retirement-api';

test('without plans, whose lists may then be missing or null, the page says so', async () => {
  const app = await openPage('retirement-plans', {
    area,
    flags: ['CORE_MYSELF_PAY_RETIREMENT_VIEW'],
    // `companies` and the totals are missing and `plans` is null; all three have to be read as
    // empty lists.
    server: server => server.on('GET', RetirementPath.all, { plans: null }),
  });
  await app.shows('You aren’t enrolled in a retirement plan.');
});

test('of two plans with one code, only the present one can be changed, because a change names only the code', async () => {
  // The years are counted from today, because the present plan is found by comparing start days
  // with the current date; fixed years would stop fitting.
  const nextYear = new Date().getFullYear() + 1;
  const plan = (year: number) => ({
    companyId: 'C1',
    deductionCode: '401K',
    employeeDescription: `Plan of ${year}`,
    eePayPerContributionType: ContributionType.AMOUNT,
    eePayPerContributionAmt: 25,
    eeUseEeRate: true,
    deductionStartDate: `${year}-01-01`,
  });
  // Next year's plan comes first, so simply taking the first match would pick the wrong one to
  // change.
  const plans = [nextYear, nextYear - 1].map(plan);
  const app = await openPage(`retirement-plans/401K/companies/C1?from=${nextYear}-01-01`, {
    area,
    flags: ['CORE_MYSELF_PAY_RETIREMENT_VIEW', 'CORE_MYSELF_PAY_RETIREMENT_UPDATE'],
    server: server => server.on('GET', RetirementPath.all, { companies: [{ id: 'C1', name: 'Bracken' }], plans }),
  });
  // Ionic may keep a page that was left in the document, hidden, so the search is limited to the
  // visible one.
  const edit = () => app.page.querySelector('.ion-page:not(.ion-page-hidden) pla-app-bar [aria-label=Edit]');
  await app.shows(`Plan of ${nextYear}`);
  expect(edit()).toBeNull();
  await app.open(`retirement-plans/401K/companies/C1?from=${nextYear - 1}-01-01`);
  await app.shows(`Plan of ${nextYear - 1}`);
  expect(edit()).not.toBeNull();
});

test('a plan with a numeric code, and without a goal or an employer’s contribution, can be changed, even if the response is lost', async () => {
  const plan = {
    companyId: 'C1',
    deductionCode: 403,
    employeeDescription: 'Savings',
    eePayPerContributionType: ContributionType.AMOUNT,
    eePayPerContributionAmt: 25,
    eeGoalRule: ContributionGoalRule.YEARLY,
    eeMaxGoalAmt: null,
    eeUseEeRate: true,
    deductionStartDate: '2024-01-01T00:00:00Z',
  };
  const app = await openPage('retirement-plans/403/companies/C1', {
    area,
    flags: ['CORE_MYSELF_PAY_RETIREMENT_VIEW', 'CORE_MYSELF_PAY_RETIREMENT_UPDATE'],
    server: server => {
      server.on('GET', RetirementPath.all, { companies: [{ id: 'C1', name: 'Bracken' }], plans: [plan] });
      server.on('PUT', RetirementPath.one, () => {
        // The amount is stored before the refusal, so the server already holds 30 when the page is
        // told 504, and a later read finds it.
        plan.eePayPerContributionAmt = 30;
        return refusal(504);
      });
    },
  });
  await app.shows('Jan 1, 2024');
  // The plan has no employer amounts at all; they are read as zero, which hides the employer's
  // part.
  expect(app.text()).not.toContain('Employer');
  await app.pressForModal('Edit');
  await app.fill('pla-retirement-contribution-form input', '30');
  await app.press('Submit');
  // An array has to match in length too, so a repeated request would fail this.
  await expect
    .poll(() => app.server.requests('PUT', RetirementPath.one))
    .toMatchObject([{ body: { data: { amountOrPercent: 30 } } }]);
  // The form has to close in spite of the 504.
  await expect.poll(() => document.querySelector('ion-modal')).toBeNull();
});
