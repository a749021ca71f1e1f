/*
 * Works out what a person is paid at each company they work for, and keeps the results as finished
 * statements. `payrollsOf` creates the `Payroll` objects once per person and calls `update` on
 * them at every request, which turns the pay periods since the last call into statements. Each new
 * statement takes its year-to-date figures from the one before it, so periods must be handled
 * oldest first while the list itself stays newest first. Whatever depends on the reader is added
 * on the way out by `shownTo` and is not stored.
 */
import {
  addMonths,
  coidsOf,
  type Company,
  currencyOf,
  type Day,
  daysFrom,
  employeeAt,
  holidayOn,
  hourlyPay,
  type Job,
  paidPeriods,
  type PayPeriod,
  periodPay,
  type Person,
  today,
  weekday,
} from '@stand-ins/records';
import { type DirectDeposit, DirectDepositAllocationType } from '@tovira/pay/direct-deposit/direct-deposit-api';
import {
  type PayCategory,
  type PayItem,
  type PayStatementDetails,
  PtoType,
} from '@tovira/pay/statements/pay-statements-api';
import { Career } from '../people/career';
import { TIME_OFF_PLANS, timeOffOf } from '../time/time-off';
import { insightsOf, payCultureOf, type Statement } from './insights';
import { accountsOf, type Deduction, deductionsOf } from './payroll-setup';
import { donatedOn } from './pledges';
import { cents, electionsOf, sumOf, taxesOn } from './tax-rules';
import { ELSEWHERE } from './withholding';

const companyNameOf = (company: Company, coid: string) =>
  company.affiliates?.find(affiliate => affiliate.coid === coid)?.name ?? company.name;

/**
 * A fixed amount wins over a percentage, even when it is 0. `percent` is a fraction: 0.06 of a
 * gross of 3000 gives 180.
 */
export const amountOf = ({ amount, percent }: Deduction, gross: number) => cents(amount ?? gross * (percent ?? 0));

/** A person's pay at one company. Statements are history: they don't change when the other data does. */
export class Payroll {
  readonly companyName: string;
  readonly job: Job;
  readonly deductions: Deduction[];
  readonly accounts: DirectDeposit[];
  /** Newest first, from the January of three years ago. */
  readonly statements: Statement[] = [];
  /**
   * Pay days up to and including this day have been dealt with, so the next update takes strictly
   * later ones.
   */
  private paidUntil: Day;

  constructor(
    readonly company: Company,
    readonly person: Person,
    readonly coid: string,
  ) {
    this.companyName = companyNameOf(company, coid);
    // At the home company no other job matches, and the person record itself serves as the job.
    this.job = person.otherJobs?.find(other => other.coid === coid) ?? person;
    this.deductions = person.isNewHire ? [] : deductionsOf(company, coid);
    this.accounts = person.isNewHire ? [] : accountsOf(company, person, coid);
    // In 2025 this gives 2021-12-31, so the first update begins with the pay days of January 2022.
    this.paidUntil = `${Number(today().slice(0, 4)) - 4}-12-31`;
  }

  /** Adds the statements of the pay days since the last call: the server may run for days. */
  update(): this {
    const { person, job, paidUntil } = this;
    if (paidUntil === today()) return this;
    this.paidUntil = today();
    // The search starts a month early, and the `payDay` test drops what was already paid. A period
    // counts only if it lies wholly within the employment: one that starts before the hiring day
    // or ends after the termination is left out entirely, not paid in part.
    const periods = paidPeriods(addMonths(paidUntil, -1)).filter(
      ({ start, end, payDay }) => payDay > paidUntil && start >= job.hiredOn && end <= (person.terminatedOn ?? end),
    );
    // Oldest first, because `pay` looks up the previous statement in the list that this loop is
    // filling. New hires get no statements, though `paidUntil` still moves on.
    for (const period of person.isNewHire ? [] : periods.reverse()) this.statements.unshift(this.pay(period));
    return this;
  }

  /** The job with the terms of a day, which may have changed since. */
  jobOn(day: Day): Job {
    const { company, person, coid, job } = this;
    const career = Career.of({ company, person, coid, job, isSelf: true, isManaged: false });
    const { payBasis, payRate, weeklyHours } = career.termsOn(day);
    return { ...job, payBasis, payRate, weeklyHours };
  }

  /** A statement as its reader sees it now. */
  shownTo(reader: Person, statement: Statement): Statement {
    const written = { ...statement, cultureIsoCode: payCultureOf(reader, this.company) };
    // The list is newest first, so the next index holds the previous pay, or nothing for the
    // oldest one. `indexOf` compares identity, so callers must pass an object from `statements`,
    // not a copy.
    const previous = this.statements[this.statements.indexOf(statement) + 1];
    return {
      ...written,
      details: { ...statement.details, insights: insightsOf(reader, this.company, written, previous) },
    };
  }

  /** The last statement of a year, whose `ytdAmount`s are the year's totals. */
  lastOfYear(year: number): Statement | undefined {
    return this.statements.find(({ payDate }) => payDate.startsWith(String(year)));
  }

  private pay(period: PayPeriod): Statement {
    const { company, person, coid } = this;
    // The year is that of the pay day, not of the period: work done in December and paid in
    // January counts towards the new year. The first pay of a year finds nothing here, and its
    // totals start from 0.
    const before = this.lastOfYear(Number(period.payDay.slice(0, 4)))?.details;
    const earnings = this.earningsOf(period);
    const gross = sumOf(earnings);
    const hours = cents(earnings.reduce((sum, { hours = 0 }) => sum + hours, 0));
    const planned = this.deductions.map(one => ({ code: one.code, name: one.name, amount: amountOf(one, gross) }));
    // `planned` has the same order as `this.deductions`, which is what lets the index find the
    // matching `preTax` flag.
    const preTax = sumOf(planned.filter((_, index) => this.deductions[index].preTax));
    // Donations join the deductions after `preTax` is summed, so they lower the net pay but not
    // the taxable part.
    const donated = sumOf(donatedOn(company, person, coid, period.payDay));
    const deductions = donated ? [...planned, { code: 'GIVE', name: 'Donations', amount: donated }] : planned;
    const { workState, state = {} } = ELSEWHERE[person.eeid] ?? {};
    const taxes = taxesOn({ country: company.country, gross, preTax, workState, state: electionsOf(state) });
    const netPay = cents(gross - sumOf(taxes) - sumOf(deductions));
    // Adds this pay to the running total of the previous statement: 80 hours after 160 give a
    // `ytdAmount` of 240.
    const total = (category: PayCategory, amount: number) => ({
      [category]: { amount, ytdAmount: cents(amount + (before?.summary[category]?.ytdAmount ?? 0)) },
    });
    return {
      payId: `${coid}${person.eeid}${period.payDay.replaceAll('-', '')}`,
      coid,
      companyName: this.companyName,
      payDate: period.payDay,
      beginPayPeriod: period.start,
      endPayPeriod: period.end,
      netPay,
      hours,
      currencyCode: currencyOf(company),
      currencySymbol: company.country === 'GBR' ? '£' : '$',
      details: {
        summary: {
          ...total('GROSS_PAY', gross),
          ...total('TAXES', sumOf(taxes)),
          ...total('DEDUCTIONS', sumOf(deductions)),
          ...total('NET_PAY', netPay),
          ...total('TOTAL_HOURS', hours),
        },
        earnings: withYearToDate(earnings, before?.earnings),
        deductions: withYearToDate(deductions, before?.deductions),
        taxes: withYearToDate(taxes, before?.taxes),
        directDeposit: distribute(netPay, this.accounts),
        paidTimeOff: this.balancesOn(period.end),
        insights: [],
      },
    };
  }

  private earningsOf({ start, end, payDay }: PayPeriod): PayItem[] {
    // The terms of the period's last day apply to the whole period, even if they changed halfway.
    const terms = this.jobOn(end);
    const { payBasis, weeklyHours } = terms;
    const hourly = hourlyPay(terms);
    const days = daysFrom(start, end).filter(day => weekday(day) <= 5);
    const byHour = (code: string, name: string, hours: number) => ({
      code,
      name,
      hours,
      ...(payBasis === 'hourly' && { rate: hourly }),
      amount: cents(hours * hourly),
    });
    const timeOff = timeOffOf(employeeAt(this.person, this.coid));
    const absences = days.flatMap(day => timeOff.absenceOn(day)?.hours ?? []);
    // A holiday is worth a fifth of the weekly hours, so 8 of 40. Kinds without hours in this
    // period get no line.
    const notWorked = [
      byHour('HOL', 'Holiday pay', (days.filter(holidayOn).length * weeklyHours) / 5),
      byHour(
        'PTO',
        'Paid time off',
        absences.reduce((sum, hours) => sum + hours, 0),
      ),
    ].filter(({ hours }) => hours > 0);
    // Regular hours are what remains of two weeks: with 40 a week, 8 of holiday and 16 of time
    // off, 80 - 24 = 56. The amount set by `byHour` is replaced below.
    const regular = byHour(
      'REG',
      'Regular pay',
      notWorked.reduce((rest, { hours }) => rest - hours, weeklyHours * 2),
    );
    // The regular pay absorbs rounding differences, so that every period pays the same.
    regular.amount = cents(periodPay(terms) - sumOf(notWorked));
    // The window is 14 days long, as is the distance between pay days, so one pay day a year falls
    // into it.
    const isFirstOfMarch = payDay.slice(5) >= '03-01' && payDay.slice(5) <= '03-14';
    const bonus = isFirstOfMarch
      ? [{ code: 'BON', name: 'Annual bonus', amount: Math.round(periodPay(terms) / 2) }]
      : [];
    return [regular, ...notWorked, ...bonus];
  }

  private balancesOn(day: Day): PayStatementDetails['paidTimeOff'] {
    const timeOff = timeOffOf(employeeAt(this.person, this.coid));
    return TIME_OFF_PLANS.map(({ code, name }) => ({
      type: PtoType.Hours,
      name,
      amount: cents(timeOff.earned(code, day) - timeOff.taken(code, day)),
    }));
  }
}

/** Items that were paid earlier in the year but not this time are still listed, so that the year's column adds up. */
function withYearToDate(items: PayItem[], before: PayItem[] = []): PayItem[] {
  // If holiday pay of 250 was paid in January, a later statement without a holiday lists it with
  // amount 0 and `ytdAmount` 250.
  const earlier = before.filter(({ code }) => !items.some(item => item.code === code));
  return [
    ...items.map(item => ({
      ...item,
      ytdAmount: cents(item.amount + (before.find(({ code }) => code === item.code)?.ytdAmount ?? 0)),
    })),
    ...earlier.map(({ code, name, ytdAmount }) => ({ code, name, amount: 0, ytdAmount })),
  ];
}

/**
 * Splits the net pay over the active accounts that are past their prenote. With 2000 to pay, a 10
 * percent account gets 200, a fixed one of 300 gets 300, and the account that takes the rest gets
 * 1500. Here a percentage is a whole number, unlike in `amountOf`, and is taken from the full net
 * pay.
 */
function distribute(netPay: number, accounts: DirectDeposit[]): PayItem[] {
  const takesRest = ({ allocation }: DirectDeposit) => allocation.type === DirectDepositAllocationType.AvailableAmount;
  const paid = accounts.filter(({ active, inPrenote }) => active && !inPrenote);
  let rest = netPay;
  // `rest` shrinks with each account, so the one that takes what is left must come last. The sort
  // is stable and leaves the others in their order.
  return paid
    .toSorted((one, other) => Number(takesRest(one)) - Number(takesRest(other)))
    .map(account => {
      const { type, value } = account.allocation;
      const share = type === DirectDepositAllocationType.Percent ? cents((netPay * value) / 100) : value;
      const amount = takesRest(account) ? rest : Math.min(rest, share);
      rest = cents(rest - amount);
      return { name: `${account.description} ***${account.accountNumber.slice(-4)}`, amount };
    });
}

const payrolls = new WeakMap<Person, Payroll[]>();

/**
 * One payroll for each company for which the person works, starting with the home company. Always returns the same
 * objects.
 */
export function payrollsOf(company: Company, person: Person): Payroll[] {
  if (!payrolls.has(person))
    payrolls.set(
      person,
      coidsOf(company, person).map(coid => new Payroll(company, person, coid)),
    );
  // The array is new on each call but the payrolls in it are not, so changes made to their
  // deductions last.
  return payrolls.get(person)!.map(payroll => payroll.update());
}
