import { randomUUID } from 'node:crypto';
import { ENGINE_FORMS, type EngineForm, type FormData } from '@stand-ins/form-engine/forms';
import { addMonths, type Company, type Day, fullName, type Person, today } from '@stand-ins/records';
import type { FederalTaxSettings, StateTaxSettings } from '@tovira/pay/model-my-pay/model-my-pay-api';
import { HOME_STATE } from './work-states';

/** A withholding form that somebody has signed. */
export interface Submission {
  id: string;
  form: EngineForm;
  data: FormData;
  day: Day;
  /** Submitted on paper, so there is no PDF. */
  isOnPaper?: boolean;
}

interface WithholdingFile {
  /** The newest first. */
  submissions: Submission[];
  /** The number of forms that are waiting for approval. */
  pending: number;
}

const FEDERAL_W4 = 'usa/federal/w4';
const HOME_STATE_FORM = 'usa/md/mw507';
/** The W-4 and the home state's form have been different since then. */
const NEW_FORMS_SINCE = '2020-01-01';
/** People who work in another state, by `eeid`. */
export const ELSEWHERE: Partial<
  Record<string, { workState: string; state: StateTaxSettings; hasOutdatedStateForm: boolean }>
> = {
  // Gwen Thackeray works from home. Colorado uses the W-4, and she has elected something else for the state.
  '410031': {
    workState: 'CO',
    state: { useFederalElections: false, filingStatus: 'M', additionalWithholding: 40 },
    hasOutdatedStateForm: false,
  },
};
const STATUS_CODES: Record<string, string> = { Married: 'M', 'Married filing jointly': 'M', 'Head of household': 'H' };

export const formsOf = ({ country }: Company) =>
  ENGINE_FORMS.filter(({ path }) => path.startsWith(country.toLowerCase()));

export const numberIn = (data: FormData, field: string) => Number(String(data[field] ?? '').replace(',', '.'));

/**
 * The elections on which the pay statements are based: single, without any claims. Who was hired in the United States
 * before the forms changed hasn't signed the new ones.
 */
function firstSubmissions(company: Company, person: Person): Submission[] {
  const [federal, local] = formsOf(company);
  if (person.isNewHire || !federal || !local) return [];
  const submitted = (form: EngineForm, day: Day, totalClaimAmount: string, isOnPaper = false): Submission => {
    const all: FormData = {
      fullName: fullName(person),
      filingStatus: 'Single',
      allowancesCount: '0',
      totalClaimAmount,
    };
    const data = Object.fromEntries(form.fields.map(({ name }) => [name, all[name]]));
    return { id: randomUUID(), form, data, day, isOnPaper };
  };
  if (company.country === 'USA' && person.hiredOn < NEW_FORMS_SINCE)
    return [federal, local].map(form => submitted(form, person.hiredOn, '', true));
  const monthsAgo = (count: number) => addMonths(today(), -count);
  return [
    submitted(federal, monthsAgo(5), '16000'),
    submitted(local, monthsAgo(9), '18500'),
    submitted(federal, monthsAgo(11), '15700', true),
  ];
}

const files = new WeakMap<Person, WithholdingFile>();

export function withholdingFileOf(company: Company, person: Person): WithholdingFile {
  if (!files.has(person)) files.set(person, { submissions: firstSubmissions(company, person), pending: 0 });
  return files.get(person)!;
}

/** What a person in the United States has chosen on their last forms, and which of these have a successor. */
export function signedElectionsOf(company: Company, person: Person) {
  const { submissions } = withholdingFileOf(company, person);
  const last = (path: string) => submissions.find(({ form }) => form.path === path);
  const isOutdated = (submission?: Submission) => !!submission && submission.day < NEW_FORMS_SINCE;
  const [w4, stateForm] = [last(FEDERAL_W4), last(HOME_STATE_FORM)];
  const statusIn = (submission?: Submission) => STATUS_CODES[String(submission?.data['filingStatus'])] ?? 'S';
  const { data: federal = {} } = w4 ?? {};
  const { data: state = {} } = stateForm ?? {};
  return {
    federal: {
      filingStatus: statusIn(w4),
      has2020FederalW4: !isOutdated(w4),
      exemptFromIncomeTax: !!federal['isExempt'],
      socTaxExempt: false,
      medicareTaxExempt: false,
      additionalWithholding: numberIn(federal, 'additionalAmount'),
      ...(!isOutdated(w4) && {
        dependentAmount: numberIn(federal, 'dependentAmount'),
        otherIncome: numberIn(federal, 'otherIncome'),
        deductionAmount: numberIn(federal, 'deductionAmount'),
      }),
    } satisfies FederalTaxSettings,
    workState: HOME_STATE,
    state: {
      useFederalElections: false,
      filingStatus: statusIn(stateForm),
      exempt: !!state['isExempt'],
      totalAllowancesClaimed: numberIn(state, 'allowancesCount'),
      additionalWithholding: numberIn(state, 'additionalAmount'),
    } satisfies StateTaxSettings,
    hasOutdatedStateForm: isOutdated(stateForm),
    ...ELSEWHERE[person.eeid],
  };
}
