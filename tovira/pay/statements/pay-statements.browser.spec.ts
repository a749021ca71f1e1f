/*
 * Runs the pay pages in a browser against a fake server and checks the visible text, the store and
 * the requests. A test registers answers, opens a route, then often replaces an answer and
 * dispatches an action or presses a button. Since answers arrive asynchronously, changes are
 * awaited with `shows` or a poll before anything is checked for absence.
 */
import { openPage, refusal, type Situation } from '@tovira/testing';
import { expect, test } from 'vitest';
import * as area from '../pay.area';
import { PayHubRefreshed, RefreshPayHub } from '../store/pay-hub.actions';
import { PayStatementsPath, type PayStatementAnswer } from './pay-statements-api';
import { LoadMorePayStatements, LoadPayStatementPdf, RefreshPayStatements } from './pay-statements.actions';
import { getPayStatementPdf, getPayStatementsGroupedByYear } from './pay-statements.slice';

/**
 * The date doubles as `payId`, so statements of different days are different entries and the same
 * day on two pages is the same entry.
 */
const statement = (payDate: string): PayStatementAnswer => ({
  payId: payDate,
  coid: 'C1',
  payDate,
  netPay: 900,
  currencyCode: 'GBP',
});
/**
 * 32 hours at 28.125 make the 900 of the net pay. The null deductions must reach the page as an
 * empty list, because the views call `filter` on them.
 */
const details = { earnings: [{ name: 'Regular', amount: 900, hours: 32, rate: 28.125 }], deductions: null };
const open = (route: string, server: Situation['server']) =>
  openPage(route, { area, flags: ['CORE_MYSELF_PAY_VIEW', 'CORE_MYSELF_PAY_DETAILS_VIEW'], server });

test('overlapping pages are listed once, by the year of their day, and a refresh keeps them', async () => {
  const page = (hasMore: boolean, ...days: string[]) => ({ hasMore, statements: days.map(statement) });
  const app = await open('pay/statements', server =>
    server.on('GET', PayStatementsPath.list, page(true, '2024-01-15', '2024-01-01')),
  );
  await app.shows('January 15');
  // January 1 comes a second time here, as if the pages had shifted between the two requests.
  app.server.on('GET', PayStatementsPath.list, page(false, '2024-01-01', '2023-12-31'));
  app.store.dispatch(LoadMorePayStatements());
  await app.shows('December 31');
  await app.shows('January 15');
  // A first page that ends on January 15 and isn't the last says nothing about older days, so
  // January 1 and December 31 must stay in the list.
  app.server.on('GET', PayStatementsPath.list, page(true, '2024-01-29', '2024-01-15'));
  app.store.dispatch(RefreshPayStatements());
  await app.shows('January 29');

  // Reads the store as well as the text, since a duplicate row or a wrong order wouldn't show in a
  // search for text.
  const groups = app.store.selectSignal(getPayStatementsGroupedByYear)();
  expect(groups.map(({ year, statements }) => [year, statements.map(({ payDate }) => payDate.getDate())])).toEqual([
    [2024, [29, 15, 1]],
    [2023, [31]],
  ]);

  // The server has voided the one of January 15.
  app.server.on('GET', PayStatementsPath.list, page(true, '2024-01-29', '2024-01-01'));
  // The new page reaches from January 29 down to January 1. January 15 lies within that span but
  // is missing, so it goes; December 31 is older than the span and stays.
  app.store.dispatch(RefreshPayStatements());
  await expect.poll(() => app.text()).not.toContain('January 15');
  expect(app.text()).toContain('December 31');
});

// There are no earnings and no gross pay, so the one deduction is what makes the answer count as
// complete. The negative amount must survive the filter for this pay.
test('a pay that only refunds a deduction shows, without a year that the server doesn’t tell', async () => {
  const refund = { deductions: [{ name: 'Medical', amount: -84.5 }], summary: { NET_PAY: { amount: 84.5 } } };
  const app = await open('pay/statement/C1/2024-01-01', server =>
    server.on('GET', PayStatementsPath.one, { ...statement('2024-01-01'), netPay: 84.5, details: refund }),
  );
  await app.shows(/Medical\s*-£84.50/);
  expect(app.text()).not.toContain('YTD');
});

// Just the tax has a `ytdAmount`. In the yearly view the earnings and deductions therefore have
// neither items nor a total, and their sections are dropped along with their empty texts.
test('if the server sends only the taxes of the year, the page doesn’t say that nothing was earned', async () => {
  const taxes = [{ name: 'Income tax', amount: 100, ytdAmount: 700 }];
  // Of somebody who isn't paid by the hour.
  const summary = { TOTAL_HOURS: null };
  const app = await open('pay/statement/C1/2024-01-01', server =>
    server.on('GET', PayStatementsPath.one, { ...statement('2024-01-01'), details: { ...details, taxes, summary } }),
  );
  await app.press('YTD');
  const year = 'pla-statement-detail-content[data-automation="mobile.pay.ytd"]';
  await expect.poll(() => app.text(year)).toContain('£700.00');
  expect(app.text(year)).not.toMatch(/any earnings|any deductions/);
});

test('a failure to load the list is not shown as an empty list', async () => {
  const app = await open('pay/statements', server => server.on('GET', PayStatementsPath.list, refusal(500)));
  await app.shows('Try again');
  expect(app.text()).not.toContain('no pay history');
});

// The third answer has a net pay of 900 but empty lists and no gross pay. The service treats that
// as a failure, so the page offers another try instead of claiming that nothing was deducted.
test.each([
  { firstAnswer: 'a refusal', answer: refusal(500) },
  { firstAnswer: 'an answer without the statement', answer: {} },
  {
    firstAnswer: 'an answer with a net pay only',
    answer: { ...statement('2024-01-01'), details: { ...details, earnings: [] } },
  },
])('a statement opened by its address loads after $firstAnswer, in its own currency', async ({ answer }) => {
  const app = await open('pay/statement/C1/2024-01-01', server => server.on('GET', PayStatementsPath.one, answer));
  await app.shows('Try again');
  app.server.on('GET', PayStatementsPath.one, { ...statement('2024-01-01'), details });
  await app.press('Try again');
  await app.shows('Paid on January 1, 2024');
  await vi.waitFor(() => expect(app.text('[data-automation=pay-earning-item-0]')).toContain('£900.00'));
  // The rate keeps its three decimals; rounded to pence it would no longer multiply to 900.
  await app.shows('32 hours at £28.125');
  await app.shows('No taxes were deducted');
});

// The buffers differ in length, so the size tells which answer is in the store. The second load
// must replace a PDF that had already loaded successfully.
test('a broken PDF can be loaded again', async () => {
  const app = await open('pay', server => server.on('GET', PayStatementsPath.pdf, new ArrayBuffer(1)));
  const size = () => app.store.selectSignal(getPayStatementPdf({ coid: 'C1', payId: 'P1' }))().value?.byteLength;
  app.store.dispatch(LoadPayStatementPdf({ coid: 'C1', payId: 'P1' }));
  await expect.poll(size).toBe(1);
  app.server.on('GET', PayStatementsPath.pdf, new ArrayBuffer(2));
  app.store.dispatch(LoadPayStatementPdf({ coid: 'C1', payId: 'P1' }));
  await expect.poll(size).toBe(2);
});

test('the hub shows statements whose details failed, and keeps them after a failed refresh', async () => {
  const app = await open('pay', server => {
    server.on('GET', PayStatementsPath.summary, { nextPayDate: null, statements: [statement('2024-01-01')] });
    server.on('GET', PayStatementsPath.one, refusal(500));
  });
  await app.shows('View all');
  expect(app.text()).not.toMatch(/next regular pay|Model my pay|Direct deposit/i);

  app.server.on('GET', PayStatementsPath.summary, refusal(500));
  app.store.dispatch(RefreshPayHub());
  // "View all" is already on the page, so without waiting for the end of the refresh the next
  // check would pass before the failure had arrived.
  await expect.poll(() => app.actions).toContainEqual(PayHubRefreshed());
  await app.shows('View all');
  expect(app.text()).not.toContain('Try again');

  const loads = () => app.server.requests('GET', PayStatementsPath.summary).length;
  // Counted before the event, so that the poll proves a further request and not an earlier one.
  const before = loads();
  window.dispatchEvent(new Event('online'));
  await expect.poll(loads).toBeGreaterThan(before);
});

// The service turns a 404 into an empty summary, which leads to the welcome text and not to an
// error.
test('a new hire reads that there is no pay yet, even if the server answers 404', async () => {
  const app = await open('pay', server => server.on('GET', PayStatementsPath.summary, refusal(404)));
  await app.shows('Your first pay will show here.');
});

test('refreshing the hub updates the breakdown of a corrected pay', async () => {
  // Makes the summary and the details agree on one net pay: 900 gives a gross pay of 1,000, and
  // 850 gives 950.
  const serve =
    (netPay: number): Situation['server'] =>
    server => {
      const corrected = { ...statement('2024-01-01'), netPay };
      server.on('GET', PayStatementsPath.summary, { nextPayDate: null, statements: [corrected] });
      const summary = { GROSS_PAY: { amount: netPay + 100 }, TAXES: { amount: 100 }, NET_PAY: { amount: netPay } };
      server.on('GET', PayStatementsPath.one, { ...corrected, details: { ...details, summary } });
    };
  const app = await open('pay', serve(900));
  await app.shows('£1,000.00');
  // Replaces the answers on the running server, so the next refresh meets the corrected pay.
  serve(850)!(app.server);
  app.store.dispatch(RefreshPayHub());
  // The summary brings 850 without details while the store holds 900, so the old details are
  // dropped and loaded again. If they were kept, £1,000.00 would stay on the page.
  await app.shows('£950.00');
});
