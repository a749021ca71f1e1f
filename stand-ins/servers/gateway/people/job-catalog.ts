/*
 * Supplies the codes that a job change can choose from: constants that all companies share, and a
 * catalog derived from the people of one company. catalogOf builds that catalog on the first call
 * and returns the same object afterwards, so later changes to people don't alter it. Codes of jobs
 * and departments are computed from their text by codeOfText, which lets other code get from a job
 * title back to its catalog entry.
 */
import { type Company, currencyOf, type Job, today } from '@stand-ins/records';
import type { Code } from '@tovira/core/people/employees-api';
import {
  GenericCodeType,
  type JobGroup,
  type JobRecord,
  type OrgLevel,
  type PayGroup,
  type PayScale,
} from '@tovira/people/job/job-api';

const code = (code: string, description: string): Code => ({ code, description });
/**
 * Each run of other characters becomes one hyphen, also at the end: "Crew Lead" gives CREW-LEAD
 * and "Lead (Night)" gives LEAD-NIGHT-. Texts that differ only in case or punctuation share a
 * code.
 */
export const codeOfText = (text: string) => text.toUpperCase().replace(/[^A-Z0-9]+/g, '-');

export const PAY_PERIOD = code('B', 'Every two weeks');
const MONTHLY = code('M', 'Monthly');
export const PAY_PERIODS = [PAY_PERIOD, MONTHLY];
/**
 * A month counts as 52 / 12, about 4.33 weeks. Any code but the monthly one counts as two weeks.
 */
export const weeksIn = (payPeriodCode: string) => (payPeriodCode === MONTHLY.code ? 52 / 12 : 2);

export const REASONS = [
  code('PROMO', 'Promotion'),
  code('MERIT', 'Merit increase'),
  code('MARKET', 'Market adjustment'),
  code('TRANSFER', 'Transfer'),
  code('HOURS', 'Change of hours'),
  code('REORG', 'Reorganization'),
];

export const PAY_TYPES = [code('H', 'Hourly'), code('S', 'Salaried')];
export const WORK_TIMES = [code('F', 'Full time'), code('P', 'Part time')];
export const EMPLOYEE_TYPES = [code('REG', 'Permanent'), code('TMP', 'Temporary'), code('APP', 'Apprentice')];

/** The descriptions in the first two lists are translation keys of the app. */
export const GENERIC_CODES: Record<GenericCodeType, Code[]> = {
  [GenericCodeType.SalaryOrHourly]: [code('H', 'pellora.Hourly'), code('S', 'pellora.Salary')],
  [GenericCodeType.FullOrPartTime]: [code('F', 'pellora.FullTime'), code('P', 'pellora.PartTime')],
  [GenericCodeType.EmployeeType]: EMPLOYEE_TYPES,
};

/** Job groups and pay groups depend on how people are paid. */
export const groupCodeOf = ({ payBasis }: Pick<Job, 'payBasis'>) => (payBasis === 'hourly' ? 'OPS' : 'OFFICE');

interface JobCatalog {
  jobGroups: JobGroup[];
  jobs: JobRecord[];
  orgLevels: OrgLevel[];
  payGroups: PayGroup[];
  payScales: PayScale[];
}

/**
 * Keyed by the company object itself, so a catalog can be collected together with its company.
 */
const catalogs = new WeakMap<Company, JobCatalog>();

/** The jobs in a company. Created once, because a job continues to exist when nobody has it any more. */
export function catalogOf(company: Company): JobCatalog {
  if (!catalogs.has(company)) catalogs.set(company, makeCatalog(company));
  return catalogs.get(company)!;
}

function makeCatalog(company: Company): JobCatalog {
  const held: Job[] = company.people.flatMap(person => [person, ...(person.otherJobs ?? [])]);
  // Jobs that are gone drop out of the offered jobs, but their departments stay, because orgLevels
  // below reads held.
  const offered = held.filter(({ unusual }) => !unusual?.isJobGone);
  const distinct = (texts: string[]) => [...new Set(texts)];
  const heldJobs = distinct(offered.map(job => job.jobTitle)).map(title => {
    const holders = offered.filter(job => job.jobTitle === title);
    // The empty array makes flatMap skip holders without a scale. One holder with a scale is
    // enough to put the whole job on pay scales.
    const payScalesCodes = distinct(holders.flatMap(({ unusual }) => unusual?.payScaleCode ?? []));
    return {
      ...code(codeOfText(title), title),
      jobGroupCodes: distinct(holders.map(groupCodeOf)),
      usePayScales: payScalesCodes.length > 0,
      payScalesCodes,
    };
  });
  // Adds jobs whether or not somebody holds them. With an empty list of scales, as for Trainer,
  // withPay finds no scale to accept for the entry.
  const onScales = (title: string, payScalesCodes: string[]) => ({
    ...code(codeOfText(title), title),
    jobGroupCodes: ['OPS'],
    usePayScales: true,
    payScalesCodes,
  });

  // The tables start on 1 July of last or next year. Whatever today is, LEAD therefore has one
  // table that has begun and one still to come, while NIGHT has none that has begun.
  const year = Number(today().slice(0, 4));
  // Four steps, 1.5 apart: steps(27) gives 27, 28.5, 30 and 31.5, numbered from 1.
  const steps = (first: number) => [0, 1, 2, 3].map(index => ({ stepNo: index + 1, stepAmount: first + index * 1.5 }));
  const payGroup = (group: string, description: string, payFrequency = PAY_PERIOD, country = company.country) => ({
    ...code(group, description),
    currencyCode: currencyOf({ country }),
    payFrequency,
  });
  // The ABROAD group takes its currency from this country. Choosing it changes the currency of the
  // terms, and withPay then expects the pay in that currency.
  const neighbour = company.country === 'CAN' ? 'USA' : 'CAN';
  return {
    jobGroups: [code('OPS', 'Operations'), code('OFFICE', 'Office and management')],
    jobs: [...heldJobs, onScales('Crew Lead', ['LEAD', 'NIGHT']), onScales('Trainer', [])].sort((a, b) =>
      a.description.localeCompare(b.description, 'en'),
    ),
    orgLevels: [
      {
        level: '1',
        label: 'Department',
        values: distinct(held.map(job => job.department))
          .sort()
          .map(name => code(codeOfText(name), name)),
      },
    ],
    payGroups: [
      payGroup('OPS', 'Hourly staff'),
      payGroup('OFFICE', 'Salaried staff'),
      payGroup('MONTHLY', 'Paid monthly', MONTHLY),
      payGroup('ABROAD', neighbour === 'CAN' ? 'Staff in Canada' : 'Staff in the United States', PAY_PERIOD, neighbour),
    ],
    payScales: [
      {
        ...code('LEAD', 'Crew leads'),
        frequency: 'hourly',
        stepInfos: [
          { effectiveDate: `${year + 1}-07-01`, paySteps: steps(28) },
          { effectiveDate: `${year - 1}-07-01`, paySteps: steps(27) },
        ],
      },
      {
        ...code('NIGHT', 'Night leads, from next summer'),
        frequency: 'hourly',
        stepInfos: [{ effectiveDate: `${year + 1}-07-01`, paySteps: steps(31) }],
      },
      // Doesn't say that its amounts are hourly.
      {
        ...code('INSPECT', 'Quality inspectors'),
        stepInfos: [{ effectiveDate: `${year - 1}-07-01`, paySteps: steps(22) }],
      },
    ],
  };
}
