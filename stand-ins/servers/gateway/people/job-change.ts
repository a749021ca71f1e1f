/*
 * Turns a requested job or pay change into complete new terms, and into text for the approver.
 * checkReason has to run first, because the later steps read the payroll part and the effective
 * date without checking that they are there. termsAfter lays the job fields and the pay group over
 * the old terms, then settles the hours and last the pay, which depends on both. differences and
 * describeChange each compare the old terms with the new ones, one for storing and one for
 * reading. Input that breaks a rule throws badRequest, and nothing is stored here.
 */
import { addMonths, findPerson, fullName, hasLeft, managersOf, today } from '@stand-ins/records';
import type { Code } from '@tovira/core/people/employees-api';
import { COMMENT_MAX_LENGTH, type JobChange, type JobTerms, RateFrequency } from '@tovira/people/job/job-api';
import { stepsInForce } from '@tovira/people/job/pay-rates';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { FieldChange } from '../../inbox';
import { badRequest } from '../../problem';
import { basisOf, payTypeOf, ratesOf, type Terms } from './career';
import { catalogOf, codeOfText, EMPLOYEE_TYPES, PAY_TYPES, REASONS, weeksIn, WORK_TIMES } from './job-catalog';
import type { Subject } from './personnel-file';

const MOST_WEEKLY_HOURS = 60;

/**
 * The comparison is strict, so a code sent as a number doesn't match a text code and is refused.
 */
function known<Item extends Code>(list: Item[], code: unknown, what: string): Item {
  const item = list.find(candidate => candidate.code === code);
  if (!item) throw badRequest(`The ${what} is not known.`);
  return item;
}
/**
 * Null, undefined and empty text all mean "none" and give null; any other code must be in the
 * list.
 */
const knownOrNone = <Item extends Code>(list: Item[], code: unknown, what: string) =>
  code ? known(list, code, what) : null;

/** Checks the fields that all changes have, and returns the description of the reason. */
export function checkReason({ job, person }: Subject, change: JobChange | undefined): string {
  // The payroll part is required even when only the job changes, because termsAfter and withHours
  // destructure it.
  if (!change?.payroll || (!change.job && !change.salary))
    throw badRequest('The request changes neither job nor salary.');
  if (hasLeft(person)) throw badRequest('This employee has left the company.');
  // Dates written as year, month and day sort as text in the order of time. The pattern is tested
  // first, so that the comparisons with the day of hire and the latest day can rely on this.
  const { effectiveDate, comments = '' } = change;
  if (
    !/^\d{4}-\d\d-\d\d$/.test(effectiveDate) ||
    !(effectiveDate >= job.hiredOn && effectiveDate <= addMonths(today(), 60))
  ) {
    throw badRequest('The effective date must lie between the day of hire and five years from now.');
  }
  if (comments.length > COMMENT_MAX_LENGTH) throw badRequest('The comment is too long.');
  return known(REASONS, change.reasonCode, 'reason').description;
}

/** The requested terms. Refuses terms that aren't in the company's catalog. */
export function termsAfter(subject: Subject, before: Terms, change: JobChange): Terms {
  const catalog = catalogOf(subject.company);
  // The default covers undefined only. A null is a request to have no pay group, which leaves pay
  // period and currency as they were.
  const { payGroupCode = before.payGroupCode } = change.payroll;
  // They may keep a pay group that is no longer offered.
  const payGroup =
    payGroupCode === before.payGroupCode ? null : knownOrNone(catalog.payGroups, payGroupCode, 'pay group');
  // Later spreads win: the old terms are the base, job fields replace them, and the pay group
  // comes last. Without a new pay group, payGroup is null and the old period and currency remain.
  const terms: Terms = {
    ...before,
    ...(change.job && jobTerms(subject, change.job)),
    payGroupCode,
    payPeriodCode: payGroup?.payFrequency?.code ?? before.payPeriodCode,
    currencyCode: payGroup?.currencyCode ?? before.currencyCode,
  };
  // Hours go first, because withPay needs them to convert between kinds of pay.
  return withPay(subject, before, withHours(before, terms, change), change);
}

function withHours(before: Terms, terms: Terms, { payroll: { scheduledHours } }: JobChange): Terms {
  // Hours may be left out while the pay period stays the same. Once it changes, 80 hours for two
  // weeks would wrongly be read as 80 hours a month, so new ones are demanded, except from
  // somebody who had none.
  if (scheduledHours === undefined) {
    if (before.scheduledHours && terms.payPeriodCode !== before.payPeriodCode)
      throw badRequest('The scheduled hours of the new pay period are missing.');
    return terms;
  }
  const weeks = weeksIn(terms.payPeriodCode);
  // Written as a negation so that NaN is refused too; null becomes 0 and is refused as well. The
  // limit is 60 * 2 = 120 hours for two weeks and about 260 for a month.
  if (!(Number(scheduledHours) > 0 && Number(scheduledHours) <= MOST_WEEKLY_HOURS * weeks))
    throw badRequest(`Scheduled hours must lie between 0 and ${MOST_WEEKLY_HOURS * weeks} for a pay period.`);
  // For example, 80 hours in two weeks make 40 a week, and 130 hours a month make 130 / (52 / 12)
  // = 30.
  return { ...terms, scheduledHours, weeklyHours: roundDecimal(scheduledHours! / weeks) };
}

function withPay({ company }: Subject, before: Terms, terms: Terms, { effectiveDate, salary = {} }: JobChange): Terms {
  const catalog = catalogOf(company);
  // Without a currency in the request, the old one is assumed. Moving to a pay group with another
  // currency therefore fails unless the request names the new currency.
  const { currencyCode = before.currencyCode } = salary;
  if (currencyCode !== terms.currencyCode) throw badRequest(`The pay must be in ${terms.currencyCode}.`);
  // Any key in salary counts as a new pay, even if its value equals the old one.
  const isSamePay = !Object.keys(salary).length;
  // A title that is no longer in the catalog finds no job and is then treated like a job without
  // pay scales.
  const job = catalog.jobs.find(({ code }) => code === codeOfText(terms.jobTitle));
  // Fields missing from the request come from the old pay: a lone rate of 25 for somebody paid by
  // the hour stays an hourly rate.
  let { rate, frequency }: Pick<JobTerms['salary'], 'rate' | 'frequency'> = {
    rate: ratesOf(before)[basisOf(before)],
    frequency: basisOf(before),
    ...salary,
  };
  // On a scale, the step sets rate and frequency and overrides those in the request. Somebody who
  // keeps both title and pay is exempt, so that a mere change of manager, for example, doesn't
  // require a valid step.
  if (job?.usePayScales && !(isSamePay && terms.jobTitle === before.jobTitle)) {
    const scales = catalog.payScales.filter(({ code }) => job.payScalesCodes?.includes(code));
    const scale = known(scales, salary.payScaleCode ?? before.payScale?.code, 'pay scale');
    const stepNo = salary.stepNo ?? before.payStep?.stepNo;
    // Looked up for the effective date, because a step number has different amounts in different
    // tables: step 2 of LEAD is 28.5 in the earlier one and 29.5 in the later one.
    const step = stepsInForce(scale, effectiveDate)?.find(one => one.stepNo === stepNo);
    if (!step) throw badRequest('The pay scale has no such step on the effective date.');
    [rate, frequency] = [step.stepAmount, scale.frequency ?? 'hourly'];
    // Writes into terms, which termsAfter or withHours has newly created; before stays as it was
    // and can still be compared.
    [terms.payScale, terms.payStep] = [{ code: scale.code, description: scale.description }, step];
  } else if (!job?.usePayScales && terms.jobTitle !== before.jobTitle) [terms.payScale, terms.payStep] = [null, null];

  // A rate carried over from the old terms has to pass as well. The negated comparison also
  // catches NaN.
  if (typeof rate !== 'number' || !(rate > 0) || !Object.values<string>(RateFrequency).includes(frequency))
    throw badRequest('The pay rate is not valid.');
  const hasSameHours = terms.scheduledHours === before.scheduledHours && terms.payPeriodCode === before.payPeriodCode;
  // When nothing that affects pay has changed, the old agreed pay and rate are kept instead of
  // being converted anew, so they can't show up as differences. An untouched payStep is still the
  // same object, which is why comparing by identity works.
  if (isSamePay && hasSameHours && terms.payBasis === before.payBasis && terms.payStep === before.payStep) return terms;
  // agreedPay keeps the amount in the unit it was agreed in, while payRate below holds the same
  // pay on the basis that the new terms use.
  const agreed = { ...terms, agreedPay: { rate, frequency } };
  const payRate = ratesOf(agreed)[basisOf(terms)];
  if (!payRate) throw badRequest('Without scheduled hours, this pay can’t be converted.');
  return { ...agreed, payRate };
}

function jobTerms({ company, person }: Subject, job: Partial<JobTerms['job']>): Partial<Terms> {
  const catalog = catalogOf(company);
  // Only the part before a vertical bar identifies the manager: "12|x" is looked up as "12".
  const manager = findPerson(company, job.managerId?.split('|')[0]);
  if (job.managerId && (!manager || hasLeft(manager))) throw badRequest('The manager is not known.');
  // Prevents circles. If A manages B and B manages C, A can't report to C, because A is among the
  // managers of C; nor can A report to A.
  if (manager && [manager, ...managersOf(company, manager)].includes(person))
    throw badRequest('Nobody can report to somebody of their own team.');
  // Each reader returns just the terms it is responsible for, so whatever wasn't sent shows
  // through from the old terms in termsAfter.
  const read: { [Name in keyof JobTerms['job']]: (value: JobTerms['job'][Name]) => Partial<Terms> } = {
    jobCode: code => ({ jobTitle: known(catalog.jobs, code, 'job').description }),
    jobGroupCode: code => ({ jobGroupCode: knownOrNone(catalog.jobGroups, code, 'job group')?.code ?? null }),
    // An absent level leaves the department alone, an empty code clears it, and an unknown code is
    // refused.
    orgLevels: ({ 1: code }) =>
      code === undefined
        ? {}
        : { department: knownOrNone(catalog.orgLevels[0]!.values, code, 'department')?.description ?? '' },
    salaryOrHourlyCode: code => ({ payBasis: known(PAY_TYPES, code, 'pay type').code === 'H' ? 'hourly' : 'salaried' }),
    fullOrPartTimeCode: code => ({ workTime: knownOrNone(WORK_TIMES, code, 'working time') }),
    employeeTypeCode: code => ({ employeeType: knownOrNone(EMPLOYEE_TYPES, code, 'employee type') }),
    alternateTitle: alternateTitle => ({ alternateTitle }),
    employeeNumber: employeeNumber => ({ employeeNumber }),
    managerId: () => ({ manager }),
  };
  const names = Object.keys(read) as (keyof typeof read)[];
  // Only undefined means "not sent". A null reaches its reader, which either clears the field or
  // refuses it.
  const sent = names.filter(name => job[name] !== undefined);
  return Object.assign({}, ...sent.map(name => read[name](job[name] as never))) as Partial<Terms>;
}

/**
 * Compares by content, because codes and steps are objects and an equal one may come from another
 * list. Returns the new values only.
 */
export function differences(before: Terms, after: Terms): Partial<Terms> {
  const names = Object.keys(after) as (keyof Terms)[];
  const changed = names.filter(name => JSON.stringify(before[name]) !== JSON.stringify(after[name]));
  return Object.fromEntries(changed.map(name => [name, after[name]]));
}

/**
 * 30 has none, 28.5 has one and 21.1234 has four; money shows at least two, so 28.5 becomes 28.50.
 */
const decimalsOf = (amount: number) => String(amount).split('.')[1]?.length ?? 0;

/** The request as text, for the approver. */
export function describeChange(
  { company }: Subject,
  before: Terms,
  after: Terms,
  { effectiveDate }: JobChange,
  reason: string,
) {
  const { jobGroups, payGroups } = catalogOf(company);
  // Hourly rates may have four decimals.
  const money = (amount: number, { currencyCode }: Terms) =>
    amount ? `${amount.toFixed(Math.max(2, decimalsOf(amount)))} ${currencyCode}` : null;
  const fields = (readers: Record<string, (terms: Terms) => string | null | undefined>): FieldChange[] =>
    Object.entries(readers)
      .map(([name, read]) => ({ name, oldValue: read(before), newValue: read(after) }))
      .filter(({ oldValue, newValue }) => oldValue !== newValue);
  const groups = [
    {
      name: 'Request',
      changes: [
        { name: 'Effective date', newValue: effectiveDate },
        { name: 'Reason', newValue: reason },
      ],
    },
    {
      name: 'Job',
      changes: fields({
        Job: terms => terms.jobTitle,
        'Job group': terms => jobGroups.find(({ code }) => code === terms.jobGroupCode)?.description,
        'Alternate title': terms => terms.alternateTitle,
        'Hourly or salaried': terms => payTypeOf(terms).description,
        'Full or part time': terms => terms.workTime?.description,
        'Employee type': terms => terms.employeeType?.description,
        'Employee number': terms => terms.employeeNumber,
        Manager: terms => terms.manager && fullName(terms.manager),
        Department: terms => terms.department,
      }),
    },
    {
      name: 'Pay',
      changes: fields({
        'Hourly rate': terms => money(ratesOf(terms).hourly, terms),
        'Annual pay': terms => money(ratesOf(terms).annual, terms),
        'Pay currency': terms => terms.currencyCode,
        'Pay scale': terms => terms.payScale?.description,
        'Pay step': terms => terms.payStep?.stepNo.toString(),
        'Pay group': terms => payGroups.find(({ code }) => code === terms.payGroupCode)?.description,
        'Scheduled hours': terms => terms.scheduledHours?.toString(),
      }),
    },
  ];
  // Drops the job or pay group when nothing in it changed; the request group always has its two
  // entries.
  return groups.filter(({ changes }) => changes.length);
}
