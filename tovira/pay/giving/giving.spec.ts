/*
 * Runs the giving page against a test server and checks what users see, which requests arrive and
 * which actions follow. A test opens the page with default answers, replaces single answers just
 * before the step that needs them, and then dispatches an action or submits a form. Many cases are
 * about a write whose answer is lost, where the app has to find out from the reloaded donations
 * whether it was made. Results arrive asynchronously, so they are mostly polled, and the checks
 * that something did not happen come after such a wait.
 */
import { isOutcomeOf } from '@frame/contracts';
import { Reply, openPage, refusal } from '@tovira/testing';
import * as area from '../pay.area';
import { DonationStatus, EDIT_NOT_ALLOWED, GivingPath, type Campaign, type Donation } from './giving-api';
import {
  ChangeDonation,
  DonationRefused,
  DonationSaved,
  OpenDonateModal,
  OpenEditDonationModal,
  StopDonation,
  SubmitDonation,
} from './giving.actions';
import { selectDonationYears } from './giving.slice';

/**
 * The slice adds the current year by itself, so the fixtures follow the clock instead of naming a
 * fixed year.
 */
const year = new Date().getFullYear();
/**
 * The pledged 250 is what the page is expected to show as total donations of £250.00, against a
 * goal of 1000 unless a test passes another.
 */
const campaign = (id: number, goal = 1000): Campaign => ({
  campaignId: String(id),
  name: `Campaign ${id}`,
  currencyCode: 'GBP',
  description: '',
  isTaxDeductible: false,
  goal,
  totalEmployeesPledged: 250,
  companyMatch: 50,
});
/**
 * The campaign is that of campaign(1), so that histories and forms opened from this donation find
 * their campaign.
 */
const donation = (status: DonationStatus): Donation => ({
  donationId: 'd1',
  campaignId: '1',
  campaignName: 'Campaign 1',
  companyId: 'C1',
  amount: 5,
  currencyCode: 'GBP',
  donationDate: '2024-01-01T00:00:00Z',
  isRecurring: true,
  status,
});
/**
 * The amount differs from the 5 in donation(), so a change with these details is a real one.
 */
const details = { amount: 25, companyId: 'C1', deductionStartDate: '2024-01-01T00:00:00Z' };

/**
 * The parameter is the whole reply for the campaign list, so a test can pass a refusal in its
 * place while the other lists still answer.
 */
const openGiving = (
  campaigns: object = { campaigns: [campaign(1), campaign(2, 0), campaign(3), campaign(4)], hasMore: false },
) =>
  openPage('giving', {
    area,
    flags: ['CORE_MYSELF_GIVING_VIEW', 'CORE_MYSELF_GIVING_EDIT'],
    // These are defaults. A later server.on for the same method and path takes over for the
    // requests that follow.
    server: server => {
      server.on('GET', GivingPath.campaigns, campaigns);
      server.on('GET', GivingPath.years, [{ year, total: 60, currencyCode: 'GBP' }]);
      server.on('GET', GivingPath.year, {
        scheduled: [donation(DonationStatus.PENDING)],
        processing: [donation(DonationStatus.SUBMITTED)],
        summary: { year, campaigns: [{ campaignId: '1', campaignName: 'Campaign 1', total: 60, currencyCode: 'GBP' }] },
      });
      server.on('GET', GivingPath.campaignYear, { scheduled: [], processing: [] });
    },
  });

test('the page shows three campaigns with their progress, and the donations of the year in the pay’s currency', async () => {
  const app = await openGiving();
  await app.shows('Campaign 3');
  await app.shows('YTD: £60.00');
  const text = app.text();
  // Four campaigns were sent, so the fourth is left to the link that shows them all.
  expect(text).not.toContain('Campaign 4');
  for (const shown of ['Goal: £1,000.00', 'Total donations: £250.00', 'View all', 'Jan 1, 2024'])
    expect(text).toContain(shown);
  // Both donations of the fixture are recurring, one scheduled and one processing, yet the label
  // is expected only once.
  expect(text.match(/Recurring/g)).toHaveLength(1);
});

test('a failure to load campaigns is not shown as an empty list', async () => {
  const app = await openGiving(refusal(500));
  await app.shows('communication hiccup');
  expect(app.text()).not.toContain('any active campaigns');
});

test('after a change whose response was lost, the page loads until the server answers', async () => {
  const app = await openGiving();
  await app.shows('YTD');
  // A function, so that each poll counts the requests anew.
  const yearRequests = () => app.server.requests('GET', GivingPath.years);
  // A 504 leaves open whether the server stopped the donation, so the app can't treat it as a
  // plain refusal.
  app.server.on('POST', GivingPath.stop, refusal(504));
  // The year's own donations still answer, but without the totals the reload as a whole must not
  // count as done.
  for (const path of [GivingPath.years, GivingPath.campaignYear]) app.server.on('GET', path, refusal(503));
  app.store.dispatch(StopDonation({ campaignId: '1' }));
  // Opening the page made one of these requests, so five means that four more followed the stop.
  await expect.poll(yearRequests).toHaveLength(5);
  // Until a reload succeeds, the donations from before the change stay on the page.
  expect(app.text()).toContain('Jan 1, 2024');
  // Now both requests succeed and the year is empty, so the old donation has to go. The longer
  // timeout leaves room for the wait before the next attempt.
  app.server.on('GET', GivingPath.years, []).on('GET', GivingPath.year, {});
  await expect.poll(() => app.text(), { timeout: 8000 }).not.toContain('Jan 1, 2024');
});

test('on a slow server, a second donation waits for the first, and each has its own outcome', async () => {
  const app = await openGiving();
  await app.shows('YTD');
  // Holds the resolver of each unanswered request, so the test decides when the server replies.
  const answers: ((reply: Reply) => void)[] = [];
  app.server.on('POST', GivingPath.donations, () => new Promise(resolve => answers.push(resolve)));
  const donate = (campaignId: string) => SubmitDonation({ donation: { ...details, campaignId, isRecurring: false } });
  // The action objects are kept, because isOutcomeOf needs the write itself to find the outcome
  // that belongs to it.
  const [first, second] = [donate('1'), donate('2')];
  for (const write of [first, second]) app.store.dispatch(write);
  // Both writes are dispatched, but only one request may be open. If they ran side by side, there
  // would be two resolvers here.
  await expect.poll(() => answers).toHaveLength(1);
  answers.pop()!(refusal(400));
  // Taking out the first resolver emptied the list, so the one found now belongs to the second
  // donation, which was sent although the first was refused.
  await expect.poll(() => answers).toHaveLength(1);
  answers.pop()!(new Reply(204));
  // The lists load again.
  await expect.poll(() => app.server.requests('GET', GivingPath.years)).toHaveLength(2);
  // Looks through the recorded actions for the one that answers this write. Comparing types alone
  // couldn't tell which donation was refused.
  const outcomeOf = (write: typeof first) => app.actions.find(action => isOutcomeOf(write, action))?.type;
  expect([first, second].map(outcomeOf)).toEqual([DonationRefused.type, DonationSaved.type]);
  // One request for each donation: the refused one isn't tried again.
  expect(app.server.requests('POST', GivingPath.donations)).toHaveLength(2);
});

test.each([
  ['donation', 'POST', GivingPath.donations],
  ['change of one', 'PUT', GivingPath.donation],
] as const)('a %s whose answer got lost is not made twice', async (_what, method, path) => {
  const app = await openGiving();
  await app.shows('YTD');
  // An equal donation is there already, and the list has neither ids nor companies.
  const { donationId: _id, companyId: _company, ...plain } = donation(DonationStatus.PENDING);
  // Matches the submitted donation in amount and campaign, which leaves the number of such rows as
  // the only sign that it was made.
  const made = { ...plain, amount: details.amount };
  app.server.on('GET', GivingPath.campaignYear, { scheduled: [made], processing: null });
  // The history changes before the refusal is returned: the server has done its work and just the
  // answer is lost. The count of equal rows goes from one to two.
  app.server.on(method, path, () => {
    app.server.on('GET', GivingPath.campaignYear, { scheduled: [made, made], processing: null });
    return refusal(504);
  });
  // Both kinds of write use the same details and campaign, so the same history can confirm either.
  const submit =
    method === 'PUT'
      ? ChangeDonation({ donation: donation(DonationStatus.PENDING), details })
      : SubmitDonation({ donation: { ...details, campaignId: '1', isRecurring: true } });
  app.store.dispatch(submit);
  await expect.poll(() => app.toasts).toHaveLength(1);
  // The toast marks the end of the check, so a repeated request would have been recorded by now.
  expect(app.server.requests(method, path)).toHaveLength(1);
});

// Opening the page accounts for one load. The 409 with this type means the donations on the screen
// are outdated, so a second load is expected; a plain 400 says nothing about them and causes none.
test.each([
  ['no longer possible', 2, refusal(409, { type: `https://errors.example${EDIT_NOT_ALLOWED}`, title: 'No' })],
  ['refused', 1, refusal(400)],
])('a change that is %s: the donations were loaded %i times', async (_what, loads, reply) => {
  const app = await openGiving();
  await app.shows('YTD');
  app.server.on('PUT', GivingPath.donation, reply);
  app.store.dispatch(ChangeDonation({ donation: donation(DonationStatus.PENDING), details }));
  // Both replies end in the same action, so the number of loads is what tells the two cases apart.
  await expect.poll(() => app.actions.map(({ type }) => type)).toContain(DonationRefused.type);
  await expect.poll(() => app.server.requests('GET', GivingPath.years)).toHaveLength(loads);
});

/**
 * Each company uses its id as its name too, and offers a single deduction date.
 */
const companiesPaying = (...ids: string[]) =>
  ids.map(companyId => ({ companyId, companyName: companyId, possibleDeductionDates: ['2024-01-01'] }));

test('a changed donation isn’t moved to another company’s pay', async () => {
  const app = await openGiving();
  // The company is left out, as the donation doesn't say whose pay it comes from. With C1 and C2
  // both possible, the form must ask instead of picking one.
  const { companyId: _company, ...pending } = donation(DonationStatus.PENDING);
  app.server.on('GET', GivingPath.campaign, campaign(1)).on('GET', GivingPath.companies, companiesPaying('C1', 'C2'));
  app.store.dispatch(OpenEditDonationModal({ donation: pending }));
  const form = await app.find('pla-edit-donation-form form');
  // Changes the amount, since an unchanged form would close without a request and prove nothing
  // about the company.
  (await app.find('pla-edit-donation-form [data-automation="preset-amount-2"]')).click();
  form.dispatchEvent(new Event('submit'));
  await app.shows(/Required.*This determines which payroll is used/);
  expect(app.server.requests('PUT', GivingPath.donation)).toEqual([]);
});

test('users who leave the form after a lost response are warned before they donate the same again', async () => {
  const app = await openGiving();
  app.server.on('GET', GivingPath.campaign, campaign(1)).on('GET', GivingPath.companies, companiesPaying('C1'));
  // Goes through the form both times, because the warning belongs to the form and wouldn't show up
  // by dispatching the write directly.
  const donate = async () => {
    app.store.dispatch(OpenDonateModal({ campaignId: '1' }));
    (await app.find('pla-donate-form [data-automation="preset-amount-2"]')).click();
    (await app.find('pla-donate-form form')).dispatchEvent(new Event('submit'));
  };
  app.server.on('POST', GivingPath.donations, () => {
    // The history is refused as well, so the app can't look up whether the donation was made and
    // has to say so.
    app.server.on('GET', GivingPath.campaignYear, refusal(400));
    return refusal(504);
  });
  await donate();
  await app.shows('We couldn’t confirm');
  await document.querySelector('ion-modal')!.dismiss();
  // Equal to what the form sends: the second preset amount is 25, and the donation is made once.
  const made = { ...donation(DonationStatus.PENDING), amount: 25, isRecurring: false };
  app.server.on('GET', GivingPath.campaignYear, { scheduled: [made] }).on('POST', GivingPath.donations, new Reply(204));
  await donate();
  await app.shows('A new one like this is already there');
  // Still just the first request, although the server would accept a second one by now. The
  // warning came before anything was sent.
  expect(app.server.requests('POST', GivingPath.donations)).toHaveLength(1);
});

test('a donation that is submitted unchanged is not replaced by a new one', async () => {
  const app = await openGiving();
  const { companyId: _company, ...pending } = donation(DonationStatus.PENDING);
  // With one paying company there is nothing to ask, so the missing company can't be what holds
  // the request back.
  app.server.on('GET', GivingPath.campaign, campaign(1)).on('GET', GivingPath.companies, companiesPaying('C1'));
  app.store.dispatch(OpenEditDonationModal({ donation: pending }));
  (await app.find('pla-edit-donation-form form')).dispatchEvent(new Event('submit'));
  // The form closes as if it had saved; the check below shows that no request was made.
  await expect.poll(() => document.querySelector('ion-modal')).toBeNull();
  expect(app.server.requests('PUT', GivingPath.donation)).toEqual([]);
});

test('a recurring donation is changed from its first coming deduction, which the server may list under the next year', async () => {
  // Months 1 to 3 give the first of January, February and March of next year, all for the same
  // donation.
  const coming = (month: number) => ({ ...donation(DonationStatus.PENDING), donationDate: `${year + 1}-0${month}-01` });
  const app = await openPage(`giving/years/${year}/history/1`, {
    area,
    flags: ['CORE_MYSELF_GIVING_VIEW', 'CORE_MYSELF_GIVING_EDIT'],
    server: server => {
      server.on('GET', GivingPath.campaign, campaign(1)).on('GET', GivingPath.companies, companiesPaying('C1'));
      // The current year answers with an empty 204, and other years with the three deductions, so
      // the page has to look beyond the year in its address.
      server.on('GET', GivingPath.campaignYear, ({ params }) =>
        Number(params['year']) === year ? new Reply(204) : { scheduled: [1, 2, 3].map(coming) },
      );
      server.on('PUT', GivingPath.donation, new Reply(204));
    },
  });
  await app.shows('Mar 1');
  // The last item is the one for March, deliberately not the first deduction.
  [...document.querySelectorAll<HTMLElement>('pla-scheduled-donations zuv-list-item')]
    .at(-1)!
    .dispatchEvent(new CustomEvent('zuvListItemClicked'));
  (await app.find('pla-edit-donation-form [data-automation="preset-amount-2"]')).click();
  (await app.find('pla-edit-donation-form form')).dispatchEvent(new Event('submit'));
  // March was clicked, but the change has to start on January 1. Starting in March would leave the
  // two earlier deductions at the old amount.
  await expect
    .poll(() => app.server.requests('PUT', GivingPath.donation))
    .toMatchObject([{ body: { amount: 25, companyId: 'C1', deductionStartDate: `${year + 1}-01-01` } }]);
});

test('users who can’t donate read about a campaign, although the gateway refuses them the paying companies', async () => {
  const app = await openPage('giving', {
    area,
    flags: ['CORE_MYSELF_GIVING_VIEW'],
    server: server => {
      server.on('GET', GivingPath.campaigns, { campaigns: [campaign(1)] }).on('GET', GivingPath.campaign, campaign(1));
      // The refused companies must not keep the campaign itself from being shown.
      server
        .on('GET', GivingPath.years, [])
        .on('GET', GivingPath.year, {})
        .on('GET', GivingPath.companies, refusal(403));
    },
  });
  await app.shows('Campaign 1');
  app.store.dispatch(OpenDonateModal({ campaignId: '1' }));
  await app.shows('You can’t donate through payroll');
});

test('donors can choose the current year even if nothing has been deducted in it yet', async () => {
  const app = await openGiving();
  // Replaces the totals after the page has opened, so the year has to be loaded again through the
  // address below.
  app.server.on('GET', GivingPath.years, [{ year: year - 1, total: 60 }]);
  await app.open(`giving?year=${year - 1}`);
  // The server sent only last year. The selector adds the current one and sorts in descending
  // order.
  await expect.poll(() => app.store.selectSignal(selectDonationYears)()).toEqual([year, year - 1]);
});
