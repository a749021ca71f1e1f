import type { PayRates, PayStep } from '@tovira/core/people/employees-api';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { PayScale } from './job-api';

const WEEKS_A_YEAR = 52;
const PERIODS_A_YEAR: Record<string, number | undefined> = { W: 52, B: 26, S: 24, M: 12 };

/** Hourly rates have four decimals, all others two. */
const roundRate = (rate: number, frequency: keyof PayRates) => roundDecimal(rate, frequency === 'hourly' ? 4 : 2);

/**
 * All four rates from one; null for a pay period that is not known.
 * @param scheduledHours of one pay period
 */
export function ratesFrom(
  rate: number,
  frequency: keyof PayRates,
  scheduledHours: number,
  payPeriodCode: string,
): PayRates | null {
  const periods = PERIODS_A_YEAR[payPeriodCode];
  if (!periods) return null;
  const hours = scheduledHours * periods;
  const annual = rate * { hourly: hours, weekly: WEEKS_A_YEAR, period: periods, annual: 1 }[frequency];
  return {
    hourly: hours ? roundRate(annual / hours, 'hourly') : 0,
    weekly: roundDecimal(annual / WEEKS_A_YEAR),
    period: roundDecimal(annual / periods),
    annual: roundDecimal(annual),
    [frequency]: rate,
  };
}

/** Null if there is no rate to raise. An annual salary has one even if the scheduled hours, and so the hourly rate, are 0. */
export const rateAfterRaise = (initial: PayRates, frequency: keyof PayRates, percent: number) =>
  initial[frequency] ? roundRate(initial[frequency] * (1 + percent / 100), frequency) : null;

export const percentChange = (from: number, to: number) => Number((((to - from) / from) * 100).toFixed(10));

/** The steps in force on a day, or null. Those that begin on that very day are not in force yet. */
export function stepsInForce({ stepInfos }: PayScale, day: string): PayStep[] | null {
  const start = utcTime(day);
  return stepInfos?.find(({ effectiveDate }) => utcTime(effectiveDate) < start)?.paySteps ?? null;
}

/** Without an offset `Date.parse` would read a time of day as local. */
const utcTime = (date: string) => Date.parse(/T[\d:.]+$/.test(date) ? `${date}Z` : date);
