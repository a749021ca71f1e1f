import { COMPANIES, demoUser, periodPay } from '@stand-ins/records';
import { DonationStatus } from '@tovira/pay/giving/giving-api';
import { expect, test } from 'vitest';
import { payrollsOf } from './payroll';
import { deductionsOf, pledgesOf } from './pledges';
import { cents, sumOf } from './tax-rules';

test.each(['zoe.marchetti', 'jose.alvarez', 'owen.castellanos', 'lukasz.wisniewski'])('the pay of %s adds up', name => {
  const { company, user } = demoUser(structuredClone(COMPANIES), name);
  for (const payroll of payrollsOf(company, user)) {
    for (const { netPay, details } of payroll.statements) {
      expect(cents(sumOf(details.earnings) - sumOf(details.taxes) - sumOf(details.deductions))).toBe(netPay);
      expect(sumOf(details.directDeposit)).toBe(netPay);
      expect(sumOf(details.earnings.map(item => ({ amount: item.ytdAmount! })))).toBe(
        details.summary.GROSS_PAY?.ytdAmount,
      );
    }
    const [last] = payroll.statements;
    const ofYear = payroll.statements.filter(({ payDate }) => payDate.startsWith(last.payDate.slice(0, 4)));
    expect(last.details.summary.NET_PAY?.ytdAmount).toBe(sumOf(ofYear.map(({ netPay }) => ({ amount: netPay }))));
    expect(sumOf(last.details.earnings.filter(({ code }) => code !== 'BON'))).toBe(periodPay(payroll.job));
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
