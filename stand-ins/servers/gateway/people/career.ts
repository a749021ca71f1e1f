/*
 * Keeps the history of a job as a list of dated steps and derives everything else from it. The
 * first step holds the full terms at hiring, and later ones hold only what changed, so the terms
 * on a day come from laying the steps over each other in date order. A made-up past is worked out
 * backwards from today's pay when a career is first asked for, and new steps are then added to it
 * in memory. Adding a step also writes today's terms back to the shared job record, on which other
 * areas depend.
 */
import {
  addDays,
  addMonths,
  currencyOf,
  type Day,
  findPerson,
  fullName,
  type Job,
  type Person,
  today,
} from '@stand-ins/records';
import type { Code, EmploymentAnswer, PayRates, PayStep } from '@tovira/core/people/employees-api';
import { type Change, HistoryType, type JobHistoryRecord } from '@tovira/people/history/history-api';
import { ratesFrom } from '@tovira/people/job/pay-rates';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import {
  catalogOf,
  codeOfText,
  EMPLOYEE_TYPES,
  groupCodeOf,
  PAY_PERIODS,
  PAY_TYPES,
  weeksIn,
  WORK_TIMES,
} from './job-catalog';
import type { Subject } from './personnel-file';

/** A person's terms of employment. */
export interface Terms extends Pick<Job, 'jobTitle' | 'department' | 'payBasis' | 'payRate' | 'weeklyHours'> {
  manager: Person | undefined;
  alternateTitle: string | null;
  employeeNumber: string | null;
  jobGroupCode: string | null;
  payGroupCode: string | null;
  /** That of the pay group. */
  payPeriodCode: string;
  /**
   * Part of the terms, so that each entry in the pay history shows the currency that applied then.
   */
  currencyCode: string;
  /** For one pay period. Null for people without scheduled hours. */
  scheduledHours: number | null;
  /** The pay as it was agreed. `payRate` is the same by the hour or year, but rounded. Null if they don't differ. */
  agreedPay: { rate: number; frequency: keyof PayRates } | null;
  workTime: Code | null;
  employeeType: Code | null;
  payScale: Code | null;
  payStep: PayStep | null;
}

interface Step {
  /**
   * Numbered in the order in which steps were added. After a backdated step, this is no longer the
   * order of their dates.
   */
  id: string;
  effectiveDate: Day;
  reason: string;
  /** Contains only the changed terms, so that steps that were approved in a different order don't undo each other. */
  changes: Partial<Terms>;
}

/**
 * Any basis other than hourly counts as yearly.
 */
export const basisOf = ({ payBasis }: Pick<Terms, 'payBasis'>) => (payBasis === 'hourly' ? 'hourly' : 'annual');

/** A rate that can't be calculated, such as by the hour without scheduled hours, is 0. */
export function ratesOf(terms: Terms): PayRates {
  // The agreed pay comes first, because deriving the other rates from the rounded `payRate` would
  // add its rounding error to them.
  const { rate, frequency } = terms.agreedPay ?? { rate: terms.payRate, frequency: basisOf(terms) };
  // The zeros come first, so a rate that ratesFrom leaves out stays 0.
  return { hourly: 0, weekly: 0, period: 0, annual: 0, ...ratesFrom(rate, frequency, terms) };
}
/**
 * Relies on the order of PAY_TYPES, with hourly first.
 */
export const payTypeOf = ({ payBasis }: Terms) => PAY_TYPES[payBasis === 'hourly' ? 0 : 1]!;

/**
 * Keyed by the job object itself, so added steps last only as long as that object is in use. A
 * copy of a job would start again with the made-up past.
 */
const careers = new WeakMap<Job, Career>();

/** A person's job from the day they were hired. Its terms are the sum of all steps that have taken effect. */
export class Career {
  private readonly steps: Step[];

  /**
   * The only way to get a career, since the constructor is private. Everybody who asks for the
   * same job shares one instance and sees the steps that others have added.
   */
  static of(subject: Subject): Career {
    if (!careers.has(subject.job)) careers.set(subject.job, new Career(subject));
    return careers.get(subject.job)!;
  }

  private constructor(private readonly subject: Subject) {
    // Nothing sorts the steps here, so they are taken in the order in which madeUpPast returns
    // them, with the hire first.
    this.steps = madeUpPast(subject).map((step, index) => ({ id: String(index + 1), ...step }));
  }

  termsOn(day: Day): Terms {
    // People who are hired for a future date already have their initial terms.
    const inForce = this.steps.filter((step, index) => index === 0 || step.effectiveDate <= day);
    // Later steps overwrite earlier ones term by term. A change of department in March and a raise
    // in June both show in July, as neither mentions the other's term.
    return Object.assign({}, ...inForce.map(({ changes }) => changes));
  }

  add(step: Omit<Step, 'id'>): void {
    // The length works as a source of new IDs because steps are never removed.
    this.steps.push({ id: String(this.steps.length + 1), ...step });
    // The other methods read the steps in date order. The sort is stable, so of two steps for the
    // same day, the one added later wins.
    this.steps.sort((a, b) => a.effectiveDate.localeCompare(b.effectiveDate));
    this.publish();
  }

  /** Copies today's terms into the records that all other areas read. */
  publish(): void {
    const { person, job } = this.subject;
    // Takes the terms as of today, so a step with a future date reaches the records only when this
    // runs on or after that day.
    const { jobTitle, department, payBasis, payRate, weeklyHours, manager } = this.termsOn(today());
    // Gives the weekly hours for the time before each step that has taken effect. A step on March
    // 1, 2025 ends the earlier hours on February 28. The hire has nothing before it and adds no
    // entry.
    const earlierHours = this.transitions().flatMap(({ step: { effectiveDate }, before }) =>
      before && effectiveDate <= today() ? { until: addDays(effectiveDate, -1), weeklyHours: before.weeklyHours } : [],
    );
    // Changes the existing object instead of replacing it, because others hold the same job and it
    // is also the key of `careers`.
    Object.assign(job, { jobTitle, department, payBasis, payRate, weeklyHours, earlierHours });
    // For some jobs, the person's own record is the job, and only those decide who the person's
    // manager is. Without a manager, the field is cleared.
    if (job === person) person.managerEeid = manager?.eeid;
  }

  employment(): EmploymentAnswer {
    const { company } = this.subject;
    const terms = this.termsOn(today());
    // The hire is included even if it is still ahead. Later steps count only once they are in
    // effect and change the pay, so a mere change of department adds no salary entry.
    const salaries = this.transitions()
      .filter(({ step, before, after }) => !before || (step.effectiveDate <= today() && hasOtherPay(before, after)))
      .map(({ step, after }) => ({
        rates: ratesOf(after),
        currencyCode: after.currencyCode,
        dateChanged: step.effectiveDate,
      }));
    return {
      jobInfo: {
        employeeNumber: terms.employeeNumber,
        altJobTitle: terms.alternateTitle,
        payType: payTypeOf(terms).code,
        payPeriodCode: terms.payPeriodCode,
        payScaleCode: terms.payScale,
        payScalesStepDetails: terms.payStep,
        payGroupCode: terms.payGroupCode,
        payGroupDescription: catalogOf(company).payGroups.find(({ code }) => code === terms.payGroupCode)?.description,
        usePayScales: !!terms.payScale,
        scheduledWorkHours: terms.scheduledHours,
        employeeTypeCode: terms.employeeType,
        fullOrPartTimeCode: terms.workTime,
        salaryOrHourlyCode: payTypeOf(terms),
        jobCode: codeOfText(terms.jobTitle),
        jobGroupCode: terms.jobGroupCode,
      },
      salaryInfo: { currencyCode: terms.currencyCode, historicalSalaryInfo: salaries.reverse() },
    };
  }

  /** The newest first. */
  history(): JobHistoryRecord[] {
    const { person } = this.subject;
    // Future steps aren't filtered out here, so planned changes appear in the history as well.
    const records = this.transitions().map(({ step, before, after }): JobHistoryRecord => {
      // Compares the JSON texts, because rates and codes are objects that can be equal without
      // being the same one. At the hire, the old value is null, so every term that has a value
      // counts as changed, and one that is null doesn't.
      const change = <Value>(read: (terms: Terms) => Value | null): Change<Value> => {
        const [oldValue, newValue] = [before ? read(before) : null, read(after)];
        if (JSON.stringify(oldValue) === JSON.stringify(newValue)) return { changed: false };
        return { changed: true, oldValue, newValue };
      };
      // Wraps a plain text as a description. A missing or empty text becomes null, so going from
      // no manager to no manager isn't a change.
      const named = (read: (terms: Terms) => string | undefined) =>
        change(terms => (read(terms) ? { description: read(terms) } : null));
      const [jobCode, manager, department, rates] = [
        named(terms => terms.jobTitle),
        named(terms => terms.manager && fullName(terms.manager)),
        named(terms => terms.department),
        change(ratesOf),
      ];
      // One step can have several types. A made-up promotion changes title and pay, so it is
      // listed as promotion, job and compensation.
      const types = [
        !before && HistoryType.Hire,
        step.reason === 'Promotion' && HistoryType.Promotion,
        jobCode.changed && HistoryType.Job,
        rates.changed && HistoryType.Compensation,
        (manager.changed || department.changed) && HistoryType.Organization,
      ];
      return {
        historyId: step.id,
        effectiveDate: step.effectiveDate,
        reasonCode: { description: step.reason },
        historyTypes: types.filter(type => type !== false),
        jobHistoryDetail: {
          jobCode,
          manager,
          orgLevels: [{ label: 'Department', ...department }],
          altJobTitle: change(terms => terms.alternateTitle),
          payScaleCode: named(terms => terms.payScale?.description),
          payScaleStepNumber: change(terms => terms.payStep?.stepNo ?? null),
          scheduledWorkHours: change(terms => terms.scheduledHours),
          payPeriod: named(terms => PAY_PERIODS.find(({ code }) => code === terms.payPeriodCode)?.description),
          fullOrPartTime: named(terms => terms.workTime?.description),
          salaryOrHourly: named(terms => payTypeOf(terms).description),
        },
        salaryHistoryDetail: { rates, currencyCode: change(terms => terms.currencyCode) },
      };
    });
    // Leaving the company isn't a step, so it gets its own record. It is appended last and thus
    // comes first after the reversal.
    if (person.terminatedOn) {
      records.push({
        historyId: 'termination',
        effectiveDate: person.terminatedOn,
        historyTypes: [HistoryType.Termination, HistoryType.Status],
        isStatusChange: true,
        statusHistoryDetailDto: {
          employeeStatusCode: {
            changed: true,
            oldValue: { description: 'Active' },
            newValue: { description: 'Terminated' },
          },
        },
      });
    }
    return records.reverse();
  }

  private transitions(): { step: Step; before?: Terms; after: Terms }[] {
    let terms: Terms | undefined;
    // `before` has to stand ahead of `after`, since evaluating `after` moves `terms` on to the
    // next state. Each state is a new object, so the ones already returned don't change.
    return this.steps.map(step => ({ step, before: terms, after: (terms = { ...terms!, ...step.changes }) }));
  }
}

/**
 * Compares all rates instead of `payRate` alone, so a change in the agreed pay or in the hours
 * behind the rates is noticed too.
 */
const hasOtherPay = (before: Terms, after: Terms) => JSON.stringify(ratesOf(before)) !== JSON.stringify(ratesOf(after));

/**
 * A raise on each anniversary. The last one is before last year, because all pay statements since then show today's
 * rate.
 */
function madeUpPast({ company, person, job }: Subject): Omit<Step, 'id'>[] {
  // ISO dates sort as text, so the first one is the earlier. In 2025 this is December 1, 2023,
  // unless the person left before that.
  const until = [`${Number(today().slice(0, 4)) - 2}-12-01`, person.terminatedOn ?? today()].sort()[0]!;
  const raises: Day[] = [];
  // Somebody hired on March 4, 2019 gets raises in 2020, 2021, 2022 and 2023 if the limit is
  // December 1, 2023. An anniversary on the limit itself brings none.
  for (let day = addMonths(job.hiredOn, 12); day < until; day = addMonths(day, 12)) raises.push(day);
  // Rounds hourly rates to 0.05 and yearly ones to 50.
  const unit = job.payBasis === 'hourly' ? 20 : 1 / 50;
  // Divides by 3.5% for each raise that is still to come. A salary of 60,000 was 57,971.01 before
  // the last raise, rounded to 57,950. With no raises to come, the exact rate is returned, so that
  // the past ends at the pay in the records.
  const rateBefore = (count: number) =>
    count ? Math.round((job.payRate / 1.035 ** count) * unit) / unit : job.payRate;
  // It takes at least three raises. Such people start as an assistant and get today's title on the
  // second anniversary.
  const isPromoted = raises.length > 2;

  const { hasNoScheduledHours, payGroupCode = groupCodeOf(job), payScaleCode, plannedChanges = [] } = job.unusual ?? {};
  const catalog = catalogOf(company);
  const payGroup = catalog.payGroups.find(({ code }) => code === payGroupCode);
  // Falls back to the first pay period if the group is unknown or has no frequency.
  const payPeriodCode = payGroup?.payFrequency?.code ?? PAY_PERIODS[0]!.code;
  const payScale = catalog.payScales.find(({ code }) => code === payScaleCode);
  // Has to contain every term, since all later states build on it. The scheduled hours are those
  // of a whole pay period: 40 a week make 80 for two weeks.
  const hire: Terms = {
    jobTitle: isPromoted ? `Assistant ${job.jobTitle}` : job.jobTitle,
    department: job.department,
    payBasis: job.payBasis,
    payRate: rateBefore(raises.length),
    weeklyHours: job.weeklyHours,
    manager: findPerson(company, person.managerEeid),
    alternateTitle: null,
    employeeNumber: person.eeid,
    jobGroupCode: groupCodeOf(job),
    payGroupCode,
    payPeriodCode,
    currencyCode: payGroup?.currencyCode ?? currencyOf(company),
    scheduledHours: hasNoScheduledHours ? null : roundDecimal(job.weeklyHours * weeksIn(payPeriodCode)),
    agreedPay: null,
    workTime: WORK_TIMES[job.weeklyHours >= 35 ? 0 : 1]!,
    employeeType: EMPLOYEE_TYPES[0]!,
    payScale: payScale ? { code: payScale.code, description: payScale.description } : null,
    payStep: null,
  };
  // Planned changes are dated from today and come after the raises. One with a new `payRate` also
  // clears `agreedPay`, because ratesOf would otherwise go on using the old agreement.
  return [
    { effectiveDate: job.hiredOn, reason: 'New hire', changes: hire },
    ...raises.map((effectiveDate, index) => {
      // Counts the raises that follow this one. With four raises, the first has three to come, and
      // the last has none and reaches today's rate.
      const payRate = rateBefore(raises.length - index - 1);
      return isPromoted && index === 1
        ? { effectiveDate, reason: 'Promotion', changes: { payRate, jobTitle: job.jobTitle } }
        : { effectiveDate, reason: 'Merit increase', changes: { payRate } };
    }),
    ...plannedChanges.map(({ inDays, reason, ...changes }) => ({
      effectiveDate: addDays(today(), inDays),
      reason,
      changes: { ...changes, ...(changes.payRate && { agreedPay: null }) },
    })),
  ];
}
