import type { SalaryInfo } from '@tovira/core/people';
import { isoDay } from '@tovira/ui/formats/local-days';
import { percentChange } from './pay-rates';

/** By how many percent two changes of the same pay may differ, as rates are rounded. */
const ROUNDING = 0.1;

/** Which change the form was opened for. */
export enum JobSalaryFormState {
  Job = 'Job',
  Salary = 'Salary',
}

/**
 * The employee's last change of pay, by the hourly rate, or by the year if one of the rates is unknown. None if the
 * currency changed with it, or if one pay is only known by the hour and the other one by the year.
 */
export function lastSalaryChange(
  salaryInfo: SalaryInfo | null | undefined,
): { percent: number; isRise: boolean; isOfHourlyRate: boolean; date: string } | null {
  const [latest, before] = salaryInfo?.historicalSalaryInfo ?? [];
  if (!before || latest.currencyCode !== before.currencyCode) return null;
  const percentOf = (rate: 'hourly' | 'annual') =>
    before.rates[rate] ? percentChange(before.rates[rate], latest.rates[rate]) : 0;
  const basis = latest.rates.hourly && before.rates.hourly ? 'hourly' : 'annual';
  if ([latest, before].some(({ rates }) => !rates[basis] && rates.hourly)) return null;
  return {
    percent: percentOf(basis),
    // Not from `percent`, which is 0 for a rise from 0.
    isRise: latest.rates[basis] > before.rates[basis],
    // If the scheduled hours changed as well, the annual pay, which the history shows, has changed differently.
    isOfHourlyRate: Math.abs(percentOf(basis) - percentOf('annual')) > ROUNDING,
    date: latest.dateChanged && isoDay(latest.dateChanged),
  };
}
