import type { PayRates, PayStep } from '@tovira/core/people/employees-api';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { PayScale } from './job-api';

const WEEKS_A_YEAR = 52;
/** Pay periods with other codes, such as daily ones, have no number that holds for every company. */
const PERIODS_A_YEAR: Record<string, number | undefined> = { W: 52, B: 26, S: 24, M: 12 };

const FREQUENCIES = ['hourly', 'weekly', 'period', 'annual'] as const satisfies (keyof PayRates)[];

/** The hours of one pay period, and its code. Both are missing for people without scheduled hours or a known period. */
export interface PaySchedule {
  scheduledHours: number | null;
  payPeriodCode: string | null;
}

/** A rate that can't be calculated is missing. */
export type KnownRates = Partial<PayRates>;

/** Rates as the server has calculated them. */
export interface KnownPay extends PaySchedule {
  rates: KnownRates;
}

/** Hourly rates have four decimals, all others two. */
const roundRate = (rate: number, frequency: keyof PayRates) => roundDecimal(rate, frequency === 'hourly' ? 4 : 2);

/**
 * All rates that follow from one.
 *
 * @param known says how the server converts rates: some companies count 2087 hours a year instead of 2080, or have pay
 *   periods of their own.
 */
export function ratesFrom(
  rate: number,
  frequency: keyof PayRates,
  schedule: PaySchedule,
  known?: KnownPay,
): KnownRates {
  const units = unitsAYear(schedule, known);
  const from = units[frequency];
  const converted = FREQUENCIES.flatMap(to => {
    const unit = units[to];
    return from && unit ? [[to, roundRate((rate * from) / unit, to)]] : [];
  });
  return { ...Object.fromEntries(converted), [frequency]: rate };
}

/** How many hours, weeks and pay periods a year has. */
function unitsAYear({ scheduledHours, payPeriodCode }: PaySchedule, known?: KnownPay): KnownRates {
  const isSamePeriod = known?.payPeriodCode === payPeriodCode;
  const usualPeriods = PERIODS_A_YEAR[payPeriodCode ?? ''];
  const period = isSamePeriod ? unitsIn(known.rates, 'period', usualPeriods) : usualPeriods;
  const usualWeeks = usualPeriods && WEEKS_A_YEAR;
  const hours = scheduledHours && period ? scheduledHours * period : undefined;
  const isSameSchedule = isSamePeriod && (known.scheduledHours || null) === (scheduledHours || null);
  return {
    hourly: isSameSchedule ? unitsIn(known.rates, 'hourly', hours) : hours,
    weekly: isSamePeriod ? unitsIn(known.rates, 'weekly', usualWeeks) : usualWeeks,
    period,
    annual: 1,
  };
}

/** The usual number if it explains the rates, and otherwise the one that does. */
function unitsIn(rates: KnownRates, frequency: keyof PayRates, usual: number | undefined): number | undefined {
  const [annual, rate] = [rates.annual, rates[frequency]];
  if (!annual || !rate) return usual;
  // The rates are rounded to cents.
  return (
    [usual, Math.round(annual / rate)].find(units => units && Math.abs(annual / units - rate) < 0.01) ?? annual / rate
  );
}

/** Which rate to show: the other one if the usual one is 0, because there are no scheduled hours to calculate it. */
export function basisOf(rates: KnownRates, usual: 'hourly' | 'annual' = 'annual'): 'hourly' | 'annual' {
  const other = usual === 'annual' ? 'hourly' : 'annual';
  return !rates[usual] && rates[other] ? other : usual;
}

/** Null if there is no rate to raise. An annual salary has one even if the scheduled hours, and so the hourly rate, are 0. */
export function rateAfterRaise(initial: KnownRates, frequency: keyof PayRates, percent: number): number | null {
  const rate = initial[frequency];
  return rate ? roundRate(rate * (1 + percent / 100), frequency) : null;
}

export const percentChange = (from: number, to: number) => Number((((to - from) / from) * 100).toFixed(10));

/** The steps in force on a day, or null. Those that begin on that very day are not in force yet. */
export function stepsInForce({ stepInfos }: PayScale, day: string): PayStep[] | null {
  const start = utcTime(day);
  return stepInfos?.find(({ effectiveDate }) => utcTime(effectiveDate) < start)?.paySteps ?? null;
}

/** Without an offset `Date.parse` would read a time of day as local. */
const utcTime = (date: string) => Date.parse(/T[\d:.]+$/.test(date) ? `${date}Z` : date);

/**
 * The pay of a step. A company may not say for what its steps' amounts are paid. Then they are taken to be hourly or
 * annual, as the employee is paid, but only if that is near what they earn: otherwise, the frequency is null, and the user
 * has to choose it.
 */
export function payOfStep(
  { frequency: ofScale }: PayScale,
  { stepAmount }: PayStep,
  usual: keyof PayRates,
  schedule: PaySchedule,
  known: KnownPay,
): { rate: number; frequency: keyof PayRates | null } {
  if (ofScale) {
    const rate = ratesFrom(stepAmount, ofScale, schedule, known)[usual];
    return rate ? { rate, frequency: usual } : { rate: stepAmount, frequency: ofScale };
  }
  const distance = (frequency: keyof PayRates) => Math.abs(Math.log(stepAmount / (known.rates[frequency] ?? 0)));
  const isNearest = distance(usual) < Infinity && FREQUENCIES.every(other => distance(usual) <= distance(other));
  return { rate: stepAmount, frequency: isNearest ? usual : null };
}
