import { addDays, type Company, currencyOf, type Day, nextPayDay, type Person, today } from '@stand-ins/records';
import { type Donation, DonationStatus } from '@tovira/pay/giving/giving-api';

export interface CampaignRecord {
  campaignId: string;
  name: string;
  about: string;
  goal: number;
  /** The total donations of employees who can't sign in. */
  raised: number;
  companyMatch?: number;
  isTaxDeductible: boolean;
  end?: Day;
  deductionEnd?: Day;
}

type Row = [
  name: string,
  about: string,
  goal: number,
  raised: number,
  match: number,
  end?: number,
  deductionEnd?: number,
];

/** `end` and `deductionEnd` are in days from today. */
const ROWS: Row[] = [
  ['Community food bank', 'Keeps the shelves full for 900 households in our town.', 25_000, 14_320, 100, 45, 210],
  ['Books for every child', 'Gives each first grader in the district a shelf of their own.', 8000, 2150, 50, 12, 120],
  ['Colleague relief fund', 'Helps colleagues through illness, fire and flood.', 0, 31_480, 100],
  ['River clean-up', 'Pays for boats, gloves and skips on six weekends.', 4000, 4310, 0, 0, 100],
  ['Animal shelter', 'Builds twelve heated kennels.', 12_000, 5275, 25, 80, 180],
  ['Youth sports league', 'Covers fees and kit for children whose families cannot.', 6000, 980, 0, 30, 150],
  ['Neighborhood trees', 'Plants and waters 300 street trees.', 9000, 6640, 50, 150],
  ['Meals for seniors', 'Brings a warm meal and a visit, five days a week.', 15_000, 3890, 50, 60, 240],
  ['Children’s hospital wing', 'Furnishes rooms in which parents can stay the night.', 50_000, 47_200, 100, -20, 200],
  ['Winter coat drive', 'Bought 640 coats.', 10_000, 11_150, 50, -120, -90],
];

const dayAfter = (days?: number) => (days === undefined ? undefined : addDays(today(), days));

export const CAMPAIGNS: readonly CampaignRecord[] = ROWS.map(
  ([name, about, goal, raised, companyMatch, end, deductionEnd], index) => ({
    campaignId: String(101 + index),
    name,
    about,
    goal,
    raised,
    companyMatch: companyMatch || undefined,
    isTaxDeductible: index !== 2,
    end: dayAfter(end),
    deductionEnd: dayAfter(deductionEnd),
  }),
);

export const isOpen = ({ end }: CampaignRecord) => !end || end >= today();

/** An employee's pledge. The deductions are calculated from it and today's date. */
export interface Pledge {
  donationId: string;
  campaign: CampaignRecord;
  companyId: string;
  currencyCode: string;
  amount: number;
  isRecurring: boolean;
  start: Day;
  /** The last day on which something is deducted. */
  stoppedAfter?: Day;
}

/** The payroll for the next pay day is already closed, so its deductions are being processed. */
export const payDayAfterNext = (count: number): Day => addDays(nextPayDay(), 14 * count);

/** How many coming deductions of a recurring donation are listed. */
const COMING = 3;

/** All deductions that have been taken or are being processed, and the next ones. */
export function deductionsOf({ campaign, start, stoppedAfter, ...pledge }: Pledge): Donation[] {
  const closed = nextPayDay();
  const donations: Donation[] = [];
  const isTaken = (day: Day) => day <= (stoppedAfter ?? day) && day <= (campaign.deductionEnd ?? day);
  for (let day = start; isTaken(day); day = addDays(day, 14)) {
    const status =
      day < closed ? DonationStatus.FINALIZED : day === closed ? DonationStatus.SUBMITTED : DonationStatus.PENDING;
    donations.push({
      ...pledge,
      campaignId: campaign.campaignId,
      campaignName: campaign.name,
      donationDate: `${day}T00:00:00Z`,
      status,
    });
    if (!pledge.isRecurring || day >= addDays(closed, 14 * COMING)) break;
  }
  return donations;
}

function firstPledges(company: Company, person: Person): Pledge[] {
  if (person.isNewHire) return [];
  const pledge = (index: number, amount: number, isRecurring: boolean, payDays: number): Pledge => ({
    donationId: `${person.eeid}-${index}`,
    campaign: CAMPAIGNS[index],
    companyId: company.coid,
    currencyCode: currencyOf(company),
    amount,
    isRecurring,
    start: payDayAfterNext(payDays),
  });
  return [
    pledge(2, 5, true, -40),
    pledge(8, 12.5, true, -6),
    pledge(9, 50, false, -12),
    // Later than any new donation could start.
    pledge(4, 25, false, 6),
  ].filter(({ start }) => start >= person.hiredOn);
}

const pledges = new WeakMap<Person, Pledge[]>();

/** A person's pledges, in a list to which new ones are added. */
export function pledgesOf(company: Company, person: Person): Pledge[] {
  if (!pledges.has(person)) pledges.set(person, firstPledges(company, person));
  return pledges.get(person)!;
}

/** What one pay contains for all campaigns. */
export const donatedOn = (company: Company, person: Person, coid: string, payDay: Day): Donation[] =>
  pledgesOf(company, person)
    .filter(({ companyId }) => companyId === coid)
    .flatMap(deductionsOf)
    .filter(({ donationDate }) => donationDate.startsWith(payDay));
