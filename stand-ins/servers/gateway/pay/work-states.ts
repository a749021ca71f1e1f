/*
 * Holds the choices and rates for state and local taxes. Small input definitions are combined into
 * one form per work state, and each state that taxes income also carries its tax-free amount and
 * rate, which the tax calculation reads by state code. A separate list gives places with their
 * local taxes, grouped by living or working there. The input and tax objects are shared between
 * entries, so changing one in place would change it wherever it is used.
 */
import {
  type FilingStatus,
  type LocalTax,
  type StateTaxInput,
  StateTaxInputType as Type,
} from '@tovira/pay/model-my-pay/model-my-pay-api';

/**
 * The codes follow a pattern that electionsOf relies on: the first letter is the status, and a
 * final 2 means two jobs.
 */
export const W4_STATUSES: FilingStatus[] = [
  { filingStatusCode: 'S', twoJobsFilingStatusCode: 'S2', text: 'Single or married filing separately' },
  { filingStatusCode: 'M', twoJobsFilingStatusCode: 'M2', text: 'Married filing jointly', hasSpouse: true },
  { filingStatusCode: 'H', twoJobsFilingStatusCode: 'H2', text: 'Head of household' },
];

export const EARLIER_STATUSES: FilingStatus[] = [
  { filingStatusCode: 'S', text: 'Single' },
  { filingStatusCode: 'M', text: 'Married' },
];

/**
 * Passes on only the code and the text, so the codes for two jobs aren't offered for a state. The
 * default 'S' has to be in every list that is given here.
 */
const status = (statuses: FilingStatus[]): StateTaxInput => ({
  id: 'StateFilingStatus',
  type: Type.list,
  text: 'mobile.common.stateFilingStatus',
  defaultValue: 'S',
  options: statuses.map(({ filingStatusCode, text }) => ({ code: filingStatusCode, text })),
});
const exempt: StateTaxInput = {
  id: 'Exempt',
  type: Type.boolean,
  text: 'mobile.pay.modelMyPay.exemptFromStateTax',
  defaultValue: false,
};
const allowances: StateTaxInput = {
  id: 'TotalAllowancesClaimed',
  type: Type.number,
  text: 'mobile.pay.modelMyPay.totalAllowancesClaimed',
  defaultValue: 0,
};
/**
 * Has no default value, unlike the other inputs, so it starts out empty.
 */
const moreAllowances: StateTaxInput = {
  id: 'AdditionalAllowances',
  type: Type.number,
  text: 'mobile.pay.modelMyPay.additionalAllowances',
};
/**
 * Virginia uses a copy with `wholeDollars`, which leaves the shared object as it is for the other
 * states.
 */
const extra: StateTaxInput = {
  id: 'AdditionalStateWithholding',
  type: Type.currency,
  text: 'mobile.pay.modelMyPay.AdditionalWithholding',
  defaultValue: 0,
};
const likeFederal: StateTaxInput = {
  id: 'UseFederalSettings',
  type: Type.boolean,
  text: 'mobile.pay.modelMyPay.useFederalElections',
  defaultValue: true,
};

/**
 * Also the fallback when a pay has no work state, so WORK_STATES must keep an entry for it.
 */
export const HOME_STATE = 'MD';
/**
 * The same inputs in the same order as in the current Maryland entry. Only the list of statuses
 * differs.
 */
export const EARLIER_HOME_FORM = [exempt, status(EARLIER_STATUSES), allowances, extra];

/**
 * Without `tax`, as for Florida and Texas, taxesOn adds no line for state income tax.
 */
interface WorkState {
  name: string;
  inputs: StateTaxInput[];
  /** The tax-free income, and the tax rate above it. */
  tax?: [taxFree: number, rate: number];
}

/** The states in which the made-up companies withhold taxes. */
export const WORK_STATES = new Map<string, WorkState>([
  ['CO', { name: 'Colorado', inputs: [likeFederal], tax: [5000, 0.044] }],
  ['FL', { name: 'Florida', inputs: [] }],
  [HOME_STATE, { name: 'Maryland', inputs: [exempt, status(W4_STATUSES), allowances, extra], tax: [3200, 0.0475] }],
  ['PA', { name: 'Pennsylvania', inputs: [exempt, extra], tax: [0, 0.0307] }],
  ['TX', { name: 'Texas', inputs: [] }],
  [
    'VA',
    {
      name: 'Virginia',
      inputs: [allowances, moreAllowances, { ...extra, wholeDollars: true }, exempt],
      tax: [8500, 0.0575],
    },
  ],
]);

/**
 * Keeps the rate next to the tax it belongs to. Rates are fractions, so 0.0296 is 2.96%.
 */
type RatedTax = LocalTax & { rate: number };

/**
 * Assumes a resident's tax that the employee pays. `more` is spread last so that it can override
 * both flags.
 */
const tax = (
  taxCode: string,
  description: string,
  typeDescription: string,
  rate: number,
  more?: Partial<LocalTax>,
): RatedTax => ({ taxCode, description, typeDescription, rate, isNonResident: false, isEmployerTax: false, ...more });
const frederick = tax('MDFRE', 'Frederick County', 'County tax', 0.0296);
const montgomery = tax('MDMON', 'Montgomery County', 'County tax', 0.032);
const visitor = tax('MDNON', 'Maryland nonresident tax', 'County tax', 0.0225, { isNonResident: true });
const HOME = 'Where you live';
const WORK = 'Where you work';

/**
 * The keys of `groups` are the headings themselves. A place without local taxes has an empty
 * object, so a reader can't count on either heading being there.
 */
export const PLACES: { address: string; state: string; county: string; groups: Record<string, RatedTax[]> }[] = [
  {
    address: '400 Millrace Road, Frederick, MD 21701',
    state: 'MD',
    county: 'Frederick',
    groups: { [HOME]: [frederick, montgomery], [WORK]: [frederick, visitor] },
  },
  {
    address: '18 Tanyard Street, Rockville, MD 20850',
    state: 'MD',
    county: 'Montgomery',
    groups: { [HOME]: [montgomery, frederick], [WORK]: [visitor] },
  },
  {
    address: '75 Foundry Street, Pittsburgh, PA 15222',
    state: 'PA',
    county: 'Allegheny',
    groups: {
      [HOME]: [
        tax('PAPIT', 'City of Pittsburgh', 'City tax', 0.01),
        tax('PAPSD', 'Pittsburgh School District', 'School tax', 0.02),
      ],
      [WORK]: [
        tax('PAPNR', 'City of Pittsburgh', 'City tax', 0.01, { isNonResident: true }),
        tax('PAPET', 'Payroll expense tax', 'City tax', 0.0055, { isEmployerTax: true }),
      ],
    },
  },
  { address: '2 Quarry Road, Laporte, PA 18626', state: 'PA', county: 'Sullivan', groups: {} },
];
