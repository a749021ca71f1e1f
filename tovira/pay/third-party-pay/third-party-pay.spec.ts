/*
 * Opens the real pages with set flags and server answers, and checks the text a user would see.
 */
import { openPage } from '@tovira/testing';
import { expect, test } from 'vitest';
import * as area from '../pay.area';
import { ThirdPartyPayPath, VANTREL } from './third-party-pay-api';

/**
 * The net pay of -10 means an unknown amount with Vantrel and a real one with other systems. There
 * are no deductions.
 */
const statement = { coid: 'C1', payId: 'T1', payDate: '2024-04-01', netPay: -10, earningsSummary: 50, taxesSummary: 5 };

// Vantrel drops the missing deductions and the negative net pay. The other system keeps both, but
// loses the taxes because its payroll is outside the USA.
test.each([
  [{ sourceSystem: VANTREL, isPayrollInUsa: true }, ['Earnings (gross pay)', 'Taxes']],
  [{ sourceSystem: 'OTHER', isPayrollInUsa: false }, ['Earnings (gross pay)', 'Deductions', 'Net pay']],
])('the summary of a statement with %o', async (source, labels) => {
  const app = await openPage('pay/third-party-pay/C1/details/T1', {
    area,
    flags: ['CORE_MYSELF_PAY_THIRD_PARTY_PAY_DETAIL_YTD'],
    server: server => server.on('GET', ThirdPartyPayPath.one, { ...statement, ...source }),
  });
  const view = await app.find('pla-third-party-pay-summary-view');
  expect([...view.querySelectorAll('dt')].map(label => label.textContent)).toEqual(labels);
});

test('a payment whose taxes are not listed does not claim that there were none', async () => {
  // Covers both signs of an unknown amount, -1 and null, and a tax total of 5 whose list is empty.
  const unknown = { netPay: -1, earningsSummary: -1, deductionsSummary: null, taxesSummary: 5, taxes: [] };
  const app = await openPage('pay/third-party-pay/C1/details/T1', {
    area,
    server: server => server.on('GET', ThirdPartyPayPath.one, { ...statement, ...unknown, sourceSystem: VANTREL }),
  });
  // Waiting for this text first ensures that the check for absent texts doesn't pass on a page
  // that is still loading.
  await app.shows('any pay distribution information');
  expect(app.text()).not.toMatch(/No taxes|any earnings|any deductions/);
});

test('a year without a summary says so', async () => {
  const app = await openPage('pay/third-party-pay/C1/statements', {
    area,
    flags: ['CORE_MYSELF_PAY_THIRD_PARTY_PAY_VIEW'],
    server: server => {
      server.on('GET', ThirdPartyPayPath.history, [statement]);
      server.on('GET', ThirdPartyPayPath.yearSummary, []);
    },
  });
  // One pattern spans both tabs: the payment's date in the list, then the empty message of the
  // summary.
  await app.shows(/Apr 1, 2024.*You don't have any third party pay history/);
});

// The only payment is from 2024, so 2019 matches no year and the list falls back to all of them.
test('a company without payments in the chosen year shows its other years', async () => {
  const app = await openPage('pay/third-party-pay/C1/statements?year=2019', {
    area,
    flags: ['CORE_MYSELF_PAY_THIRD_PARTY_PAY_VIEW'],
    server: server => server.on('GET', ThirdPartyPayPath.history, [statement]),
  });
  await app.shows('Apr 1, 2024');
});
