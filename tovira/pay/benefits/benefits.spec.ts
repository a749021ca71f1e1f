/*
 * Drives the benefits pages through a test app with a fake server, covering a failed load and its
 * retry, the enrollment banner, a link to a foreign company and the details page. Each test picks
 * its feature flags and server answers, then checks the visible text, the address or the requests
 * made.
 */
import { Location } from '@angular/common';
import { ME, openPage, refusal } from '@tovira/testing';
import * as area from '../pay.area';
import { BenefitsPath, type Benefit, type BenefitCompanySummary } from './benefits-api';
import { BenefitsCompanyChosen } from './benefits.slice';

const VIEW = 'CORE_MYSELF_CURRENT_BENEFITS_VIEW';
const ENROLL = 'BENEFITS_QUORIN_VIEW';
/**
 * Has an end for its coverage but none for its deduction, which the details test relies on.
 */
const dental: Benefit = {
  deductionCode: '100',
  benefitType: 'Dental',
  plan: 'Smile',
  employeeLastAmount: 11.2,
  coverageStart: '2024-01-01',
  coverageStop: '2024-12-31',
  deductionStart: '2023-03-01',
};
/**
 * Leaving out `benefits` gives a company in which the user isn't enrolled.
 */
const summary = (companyId: string, benefits?: Benefit[]): BenefitCompanySummary => ({
  companyId,
  currencyCode: 'CAD',
  benefits,
});

test('a failed load shows an error, and trying again lists the benefits of the chosen company', async () => {
  const app = await openPage('benefits', {
    area,
    flags: [VIEW],
    server: server => server.on('GET', BenefitsPath.summaries, refusal(500)),
  });
  await app.shows('communication hiccup');
  // A failure must not read as an empty result.
  expect(app.text()).not.toContain('no benefits');

  // OTHER comes first on purpose: the dental plan shows up only if the user's own company is
  // preferred to the first in the table.
  app.server.on('GET', BenefitsPath.summaries, [summary('OTHER'), summary(ME.companyId, [dental])]);
  // Answers the request that choosing OTHER sets off further down.
  app.server.on('GET', BenefitsPath.company, summary('OTHER'));
  // The template listens for this custom event, so a plain click isn't what is sent.
  (await app.find('pla-list-placeholder zuv-button')).dispatchEvent(new CustomEvent('zuvMenuTrigger'));
  await app.shows('Last: $11.20');

  app.store.dispatch(BenefitsCompanyChosen({ companyId: 'OTHER' }));
  await app.shows('You are not enrolled in benefits for this company.');
});

// The second address isn't a web address, so the page must offer a retry instead of the button.
test.each([
  ['https://benefits.example/start', 'Update my benefits'],
  ['javascript:alert(1)', 'didn’t load'],
])('a user who may only enroll, given %s, sees "%s" and no list', async (url, text) => {
  const app = await openPage('benefits', {
    area,
    flags: [ENROLL],
    server: server => server.on('GET', BenefitsPath.enrollment, { url }),
  });
  await app.shows(text);
  // Without the list flag, the summaries must not even be requested.
  expect(app.server.requests('GET', BenefitsPath.summaries)).toEqual([]);
});

test('a link to a company that doesn’t employ the user leads home, says why, and isn’t opened again with Back', async () => {
  // Starting on another page puts an entry in the history to which Back can return.
  const app = await openPage('settings', {
    area,
    flags: [VIEW],
    server: server => server.on('GET', BenefitsPath.company, refusal(404)),
  });
  await app.open('benefits/FOREIGN/100');
  await vi.waitFor(() => expect(app.url).toBe('/home'));
  expect(app.toasts).toEqual(['You don’t have permission to view this page.']);
  // Landing on the settings shows that home replaced the refused link instead of being added after
  // it.
  app.get(Location).back();
  await vi.waitFor(() => expect(app.url).toBe('/settings'));
});

test('the details page loads its company itself and shows a range only where there is an end', async () => {
  // Both plans share code and start date, so the first one, Smile, is expected.
  const benefits = [dental, { ...dental, plan: 'Second' }];
  const app = await openPage(`benefits/${ME.companyId}/100`, {
    area,
    flags: [VIEW],
    server: server => server.on('GET', BenefitsPath.company, summary(ME.companyId, benefits)),
  });
  await app.shows('Smile');
  expect(app.text()).toContain('Coverage start and stop dates');
  // With no deduction end, the label names a start date alone and not a range.
  expect(app.text()).toMatch(/Deduction start date\s*Mar 1, 2023/);
});
