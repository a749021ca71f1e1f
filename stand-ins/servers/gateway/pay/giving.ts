/*
 * Lets employees donate to campaigns from their pay. What is stored are pledges; the single
 * donations, with their dates and states, are derived from them by `deductionsOf` at each request.
 * The reading routes filter these by state and year and add them up, while the writing routes add
 * a pledge or set its `stoppedAfter`. Routes for a person's own donations go through `ownPledges`,
 * which refuses other people, and new or changed pledges must pass `checked` first.
 */
import { randomUUID } from 'node:crypto';
import { type Company, currencyOf, isUser, nextPayDay, today, type User } from '@stand-ins/records';
import {
  type Campaign,
  type CampaignDonations,
  type CampaignsAnswer,
  type Donation,
  type DonationCompany,
  type DonationDetails,
  DonationStatus,
  type DonationYearTotal,
  EDIT_NOT_ALLOWED,
  GivingPath,
  MAX_DONATION_AMOUNT,
  type NewDonation,
  type YearDonations,
} from '@tovira/pay/giving/giving-api';
import { badRequest, forbidden, notFound, Refusal } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { payrollsOf } from './payroll';
import {
  type CampaignRecord,
  CAMPAIGNS,
  deductionsOf,
  isOpen,
  payDayAfterNext,
  type Pledge,
  pledgesOf,
} from './pledges';
import { cents, sumOf } from './tax-rules';

/**
 * A page of campaigns has a fixed size; the request gives only its number.
 */
const PAGE_SIZE = 6;
const { PENDING, SUBMITTED, FINALIZED } = DonationStatus;

interface Params {
  eeid: string;
  year: string;
  campaignId: string;
  donationId: string;
}
/**
 * The part of a request that the functions below need, so a Fastify request can be passed as it
 * is.
 */
interface Asker {
  company: Company;
  user: User;
  params: Params;
}

const yearOf = ({ donationDate }: Donation) => Number(donationDate.slice(0, 4));
const thisYear = () => Number(today().slice(0, 4));
const having = (donations: Donation[], status: DonationStatus) => donations.filter(one => one.status === status);
/**
 * Expects the donations in order of date and returns the newest first. `filter` has made a new
 * array, so `reverse` doesn't disturb the caller's.
 */
const processedIn = (donations: Donation[], year: number) =>
  having(donations, FINALIZED)
    .filter(one => yearOf(one) === year)
    .reverse();
/**
 * Takes the first pending deduction, so it relies on `deductionsOf` returning them in order of
 * date. Undefined means that nothing more is scheduled.
 */
const nextDayOf = (pledge?: Pledge) => pledge && having(deductionsOf(pledge), PENDING).at(0)?.donationDate.slice(0, 10);

/** The payroll of a second job needs changes one pay day earlier. */
const companiesOf = (asker: Asker): DonationCompany[] =>
  payrollsOf(asker.company, asker.user).map(({ coid, companyName }, index) => ({
    companyId: coid,
    companyName,
    currencyCode: currencyOf(asker.company),
    possibleDeductionDates: [1, 2, 3, 4].map(count => `${payDayAfterNext(count + index)}T00:00:00Z`),
  }));

/**
 * Returns just the checked fields, ready to be spread into a pledge, and throws at the first
 * problem. `pledge` is given only when an existing donation is changed.
 */
function checked(
  asker: Asker,
  campaign: CampaignRecord,
  { amount, companyId, deductionStartDate }: Partial<DonationDetails> = {},
  pledge?: Pledge,
) {
  // Comparing with `cents` refuses fractions of a cent: 10.25 passes, 10.255 doesn't.
  if (typeof amount !== 'number' || amount <= 0 || amount > MAX_DONATION_AMOUNT || amount !== cents(amount))
    throw badRequest('This amount cannot be donated.');
  const company = companiesOf(asker).find(one => one.companyId === companyId);
  if (!company) throw badRequest('This company doesn’t pay you.');
  const start = deductionStartDate?.slice(0, 10) ?? '';
  // A changed donation may keep its next date although that is no longer offered, provided that
  // the company stays the same.
  const isKept = pledge?.companyId === companyId && nextDayOf(pledge) === start;
  // Every text starts with an empty one, so a missing date would match the first offer. No date
  // starts with "-", so it is refused instead.
  if (!isKept && !company.possibleDeductionDates.some(date => date.startsWith(start || '-')))
    throw badRequest('A donation cannot start on this date.');
  // Without an end of deductions, the start is compared with itself and passes.
  if (start > (campaign.deductionEnd ?? start)) throw badRequest('The campaign’s deductions end before this date.');
  return { amount, companyId: company.companyId, currencyCode: currencyOf(asker.company), start };
}

/** A picture of hills under a sun, in the campaign's own colour. */
function pictureOf({ campaignId }: CampaignRecord): string {
  // The colour follows from the id, so a campaign looks the same each time. Id 12 gives 804 % 360
  // = 84, and the sun then stands at 60 + 84 = 144.
  const hue = (Number(campaignId) * 67) % 360;
  const fill = (lightness: number) => `fill="hsl(${hue} 45% ${lightness}%)"`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 128"><path ${fill(88)} d="M0 0h360v128H0z"/><circle cx="${60 + (hue % 240)}" cy="46" r="22" fill="#fff"/><path ${fill(62)} d="M0 84q90-52 190-6t170-20v70H0z"/><path ${fill(38)} d="M0 100q110 24 200-6t160 4v30H0z"/></svg>`;
}

export const givingArea: MakeGatewayArea = ({ origin }) => {
  // Returns the array into which the routes below put new pledges, so `pledgesOf` must hand out
  // the stored one, not a copy.
  function ownPledges({ company, user, params }: Asker): Pledge[] {
    if (params.eeid !== user.eeid) throw forbidden('Donations are private.');
    return pledgesOf(company, user);
  }

  // Sorts the deductions of all pledges together, which `processedIn` needs; `flatMap` has made a
  // new array, so nothing stored is reordered.
  const ownDonations = (asker: Asker) =>
    ownPledges(asker)
      .flatMap(deductionsOf)
      .sort((one, other) => one.donationDate.localeCompare(other.donationDate));

  function findCampaign(campaignId: string | undefined): CampaignRecord {
    const campaign = CAMPAIGNS.find(one => one.campaignId === campaignId);
    if (!campaign) throw notFound('No such campaign.');
    return campaign;
  }

  function present(company: Company, campaign: CampaignRecord): Campaign {
    const { campaignId, name, about, goal, raised, companyMatch, isTaxDeductible, end, deductionEnd } = campaign;
    // Counts the pledges of all users in the company, not just those of the reader, so the total
    // is the same for everybody.
    const given = company.people
      .filter(isUser)
      .flatMap(person => pledgesOf(company, person))
      .filter(pledge => pledge.campaign === campaign)
      .map(deductionsOf)
      // Of what is still to come, only the next deduction counts.
      .flatMap(all => [...all.filter(({ status }) => status !== PENDING), ...having(all, PENDING).slice(0, 1)]);
    return {
      campaignId,
      name,
      currencyCode: currencyOf(company),
      goal,
      companyMatch,
      isTaxDeductible,
      imageUrl: `${origin()}/gateway/${company.alias}/giving-pictures/${campaignId}`,
      description: `<p><strong>${about}</strong></p><p>All that you give reaches the cause: the company bears the costs of the campaign.</p>`,
      // Some end at a time, others with the day.
      campaignEndDate: end && (Number(campaignId) % 2 ? end : `${end}T23:59:59`),
      deductionEndDate: deductionEnd,
      totalEmployeesPledged: cents(raised + sumOf(given)),
    };
  }

  return {
    routes(gateway) {
      gateway.get<{ Querystring: { page?: string } }>(GivingPath.campaigns, ({ company, query }): CampaignsAnswer => {
        // A missing page becomes NaN and is refused like 0 or 1.5.
        const page = Number(query.page);
        if (!Number.isInteger(page) || page < 1) throw badRequest('"page" must be a number from 1.');
        // Campaigns that have ended are left out before the pages are cut, so each page but the
        // last is full.
        const open = CAMPAIGNS.filter(isOpen);
        return {
          campaigns: open.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE).map(one => present(company, one)),
          hasMore: open.length > page * PAGE_SIZE,
        };
      });
      gateway.get<{ Params: Params }>(GivingPath.campaign, ({ company, params }) =>
        present(company, findCampaign(params.campaignId)),
      );
      gateway.get<{ Params: Params }>(
        '/giving-pictures/:campaignId',
        { config: { public: true } },
        ({ params }, reply) => reply.type('image/svg+xml').send(pictureOf(findCampaign(params.campaignId))),
      );
      gateway.get<{ Params: Params }>(GivingPath.companies, request => {
        // Called for its check alone: it throws if the path names another employee.
        ownPledges(request);
        return companiesOf(request);
      });

      gateway.get<{ Params: Params }>(GivingPath.years, (request): DonationYearTotal[] => {
        const donations = ownDonations(request);
        // The current year is offered even if nothing has been processed in it, but somebody
        // without donations gets no years at all. With finalized donations in 2029 and 2030, the
        // list in 2031 is 2029, 2030, 2031.
        const years = new Set(donations.length ? [...having(donations, FINALIZED).map(yearOf), thisYear()] : []);
        return [...years].map(year => ({
          year,
          total: sumOf(processedIn(donations, year)),
          currencyCode: currencyOf(request.company),
        }));
      });
      gateway.get<{ Params: Params }>(GivingPath.year, (request): YearDonations => {
        const [donations, year] = [ownDonations(request), Number(request.params.year)];
        // Future donations are listed in the current year, even if the pay day is in the next one.
        const coming = year === thisYear() ? donations : [];
        // Totals go through all campaigns, including those that have ended, and the ones without a
        // processed donation in this year are dropped below.
        const totals = CAMPAIGNS.map(({ campaignId, name }) => ({
          campaignId,
          campaignName: name,
          total: sumOf(processedIn(donations, year).filter(one => one.campaignId === campaignId)),
          currencyCode: currencyOf(request.company),
        }));
        return {
          scheduled: having(coming, PENDING),
          processing: having(coming, SUBMITTED),
          summary: { year, campaigns: totals.filter(({ total }) => total > 0) },
        };
      });
      gateway.get<{ Params: Params }>(GivingPath.campaignYear, (request): CampaignDonations => {
        const [campaign, year] = [findCampaign(request.params.campaignId), Number(request.params.year)];
        const donations = ownDonations(request).filter(one => one.campaignId === campaign.campaignId);
        // Only the processed donations depend on the year; scheduled ones are returned for
        // whichever year is asked.
        const [scheduled, processed] = [having(donations, PENDING), processedIn(donations, year)];
        return {
          scheduled,
          processing: having(donations, SUBMITTED),
          processed,
          yearTotal: { year, total: sumOf(processed), currencyCode: currencyOf(request.company) },
          donationsHaveEnded: !isOpen(campaign) && !scheduled.length,
        };
      });

      gateway.post<{ Params: Params; Body?: Partial<NewDonation> }>(GivingPath.donations, (request, reply) => {
        const own = ownPledges(request);
        const campaign = findCampaign(request.body?.campaignId);
        const isRecurring = request.body?.isRecurring;
        // Ended campaigns take no new donations, but a change to an existing one isn't checked for
        // this.
        if (!isOpen(campaign)) throw badRequest('This campaign has ended.');
        if (typeof isRecurring !== 'boolean') throw badRequest('"isRecurring" is missing.');
        // `checked` runs before `push`, so a refused donation leaves nothing behind.
        own.push({ donationId: randomUUID(), campaign, isRecurring, ...checked(request, campaign, request.body) });
        return reply.code(204).send();
      });
      gateway.put<{ Params: Params; Body?: Partial<DonationDetails> }>(GivingPath.donation, (request, reply) => {
        const own = ownPledges(request);
        const pledge = own.find(({ donationId }) => donationId === request.params.donationId);
        if (!pledge) throw notFound('No such donation.');
        // Once no deduction is pending, there is nothing left to change, and the type of this
        // refusal lets the app recognise the case.
        if (!nextDayOf(pledge))
          throw new Refusal(409, { type: origin() + EDIT_NOT_ALLOWED, title: 'The donation is no longer scheduled.' });
        // Past deductions must not change, so the old pledge ends and a new one starts.
        own.push({ ...pledge, donationId: randomUUID(), ...checked(request, pledge.campaign, request.body, pledge) });
        // Set only after the new pledge has been checked and copied. A refused change therefore
        // leaves the old pledge running, and the copy doesn't take over this end.
        pledge.stoppedAfter = nextPayDay();
        return reply.code(204).send();
      });
      gateway.post<{ Params: Params }>(GivingPath.stop, (request, reply) => {
        const campaign = findCampaign(request.params.campaignId);
        // Stops all of the user's pledges to the campaign. `??=` keeps an end that is already set,
        // so stopping twice, or stopping after a change, doesn't prolong an older pledge. Having
        // none is no error.
        for (const pledge of ownPledges(request))
          if (pledge.campaign === campaign) pledge.stoppedAfter ??= nextPayDay();
        return reply.code(204).send();
      });
    },
  };
};
