/*
 * Checks that the statements of a payroll agree with themselves, with the job and with the
 * donations, that new ones appear as the clock moves on, and that a change of job counts from its
 * effective day. Each test clones the companies and works on its own user. The last two tests
 * change the clock or the job midway, so their reads before and after have to stay in that order.
 */
import { addDays, COMPANIES, dailyHoursOn, demoUser, periodPay, today } from '@stand-ins/records';
import { DonationStatus } from '@tovira/pay/giving/giving-api';
import { expect, onTestFinished, test, vi } from 'vitest';
import { Career } from '../people/career';
import { timeOffOf } from '../time/time-off';
import { payrollsOf } from './payroll';
import { deductionsOf, pledgesOf } from './pledges';
import { cents, sumOf } from './tax-rules';

test.each(['zoe.marchetti', 'jose.alvarez', 'owen.castellanos', 'lukasz.wisniewski'])('the pay of %s adds up', name => {
  const { company, user } = demoUser(structuredClone(COMPANIES), name);
  for (const payroll of payrollsOf(company, user)) {
    for (const { netPay, details } of payroll.statements) {
      expect(cents(sumOf(details.earnings) - sumOf(details.taxes) - sumOf(details.deductions))).toBe(netPay);
      // A payroll without accounts is not paid by deposit, so its deposit lines have to add up to
      // 0 instead of the net pay.
      expect(sumOf(details.directDeposit)).toBe(payroll.accounts.length ? netPay : 0);
      expect(sumOf(details.earnings.map(item => ({ amount: item.ytdAmount! })))).toBe(
        details.summary.GROSS_PAY?.ytdAmount,
      );
    }
    // Statements run from newest to oldest, so the first one carries the highest totals for the
    // year.
    const [last] = payroll.statements;
    // The year is that of the pay date, not of the days worked: a pay on 1 January belongs to the
    // new year.
    const ofYear = payroll.statements.filter(({ payDate }) => payDate.startsWith(last.payDate.slice(0, 4)));
    expect(last.details.summary.NET_PAY?.ytdAmount).toBe(sumOf(ofYear.map(({ netPay }) => ({ amount: netPay }))));
    // A bonus comes on top of the pay for the period. The remaining lines may divide that pay in
    // different ways but have to add up to it.
    expect(sumOf(last.details.earnings.filter(({ code }) => code !== 'BON'))).toBe(periodPay(payroll.job));
    // Only finalized donations of this company in the year of the last pay count. Without a GIVE
    // line the deducted total is taken as 0, which then requires that there are no such donations.
    const donations = pledgesOf(company, user)
      .filter(({ companyId }) => companyId === payroll.coid)
      .flatMap(deductionsOf)
      .filter(
        ({ donationDate, status }) =>
          status === DonationStatus.FINALIZED && donationDate.startsWith(last.payDate.slice(0, 4)),
      );
    expect(last.details.deductions.find(({ code }) => code === 'GIVE')?.ytdAmount ?? 0).toBe(sumOf(donations));
  }
});

test('a server that runs over New Year pays on 1 January, and adds the time off that is earned then', () => {
  // Registered before the clock is changed, so the real time returns even if an expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  // Months count from 0, so 11 is December.
  vi.setSystemTime(new Date(2026, 11, 31, 12));
  const { company, user } = demoUser(structuredClone(COMPANIES), 'zoe.marchetti');
  // Read before the clock moves, as the last expectation measures what was added since.
  const earned = timeOffOf(user).earned('VAC');
  expect(payrollsOf(company, user)[0].statements[0].payDate).toBe('2026-12-18');
  vi.setSystemTime(new Date(2027, 0, 1, 12));
  // Asks again with the same company and user, as a running server would. The pay of 1 January, 14
  // days after the last, has to be in front, and being the first of its year it starts the yearly
  // total afresh.
  const { statements } = payrollsOf(company, user)[0];
  expect(statements.slice(0, 2).map(({ payDate }) => payDate)).toEqual(['2027-01-01', '2026-12-18']);
  expect(statements[0].details.summary.NET_PAY?.ytdAmount).toBe(statements[0].netPay);
  expect(timeOffOf(user).earned('VAC')).toBe(earned + 10);
});

test('a change of pay and hours leaves the past as it was', () => {
  const { company, user } = demoUser(structuredClone(COMPANIES), 'zoe.marchetti');
  const [payroll] = payrollsOf(company, user);
  // The old rate is taken out before the change is added, so the comparison does not depend on
  // what happens to the user.
  const [yesterday, { payRate }] = [addDays(today(), -1), user];
  const career = Career.of({ company, person: user, coid: payroll.coid, job: user, isSelf: false, isManaged: true });
  // Takes effect today, so yesterday has to keep 8 hours while today has 30 / 5 = 6. The payroll
  // was fetched before the change and still has to give the right rate for both days.
  career.add({ effectiveDate: today(), reason: 'Merit increase', changes: { payRate: 99, weeklyHours: 30 } });
  expect([yesterday, today()].map(day => dailyHoursOn(user, day))).toEqual([8, 6]);
  expect([yesterday, today()].map(day => payroll.jobOn(day).payRate)).toEqual([payRate, 99]);
});
