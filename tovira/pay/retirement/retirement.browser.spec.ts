import { openPage, refusal } from '@tovira/testing';
import * as area from '../pay.area';
import { ContributionGoalRule, ContributionType, RetirementPath } from './retirement-api';

test('without plans, whose lists may then be missing or null, the page says so', async () => {
  const app = await openPage('retirement-plans', {
    area,
    flags: ['CORE_MYSELF_PAY_RETIREMENT_VIEW'],
    server: server => server.on('GET', RetirementPath.all, { plans: null }),
  });
  await app.shows('You aren’t enrolled in a retirement plan.');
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
        plan.eePayPerContributionAmt = 30;
        return refusal(504);
      });
    },
  });
  await app.shows('Jan 1, 2024');
  expect(app.text()).not.toContain('Employer');
  await app.pressForModal('Edit');
  await app.fill('pla-retirement-contribution-form input', '30');
  await app.press('Submit');
  await expect
    .poll(() => app.server.requests('PUT', RetirementPath.one))
    .toMatchObject([{ body: { data: { amountOrPercent: 30 } } }]);
  await expect.poll(() => document.querySelector('ion-modal')).toBeNull();
});
