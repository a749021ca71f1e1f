import type { SalaryInfo } from '@tovira/core/people';
import { isoDay } from '@tovira/ui/formats/local-days';
import { percentChange } from './pay-rates';

/** Which change the form was opened for. */
export enum JobSalaryFormState {
  Job = 'Job',
  Salary = 'Salary',
}

/**
 * The employee's last change of pay, by the hourly rate, or by the year for people without scheduled hours. None when the
 * currency changed with it.
 */
export function lastSalaryChange(
  salaryInfo: SalaryInfo | null | undefined,
): { percent: number; isRise: boolean; isOfHourlyRate: boolean; date: string } | null {
  const [latest, before] = salaryInfo?.historicalSalaryInfo ?? [];
  if (!before || latest.currencyCode !== before.currencyCode) return null;
  const hasRisen = (rate: 'hourly' | 'annual') => latest.rates[rate] > before.rates[rate];
  const basis = latest.rates.hourly || before.rates.hourly ? 'hourly' : 'annual';
  return {
    percent: before.rates[basis] ? percentChange(before.rates[basis], latest.rates[basis]) : 0,
    // Not from `percent`, which is 0 for a rise from 0.
    isRise: hasRisen(basis),
    // If the scheduled hours changed as well, the annual pay, which the history shows, may have gone the other way.
    isOfHourlyRate: hasRisen(basis) !== hasRisen('annual'),
    date: latest.dateChanged && isoDay(latest.dateChanged),
  };
}
