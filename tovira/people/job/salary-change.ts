import type { SalaryInfo } from '@tovira/core/people';
import { percentChange } from './pay-rates';

/** Which change the form was opened for. */
export enum JobSalaryFormState {
  Job = 'Job',
  Salary = 'Salary',
}

/** The employee's last change of pay, by the hourly rate; none when the currency changed with it. */
export function lastSalaryChange(
  salaryInfo: SalaryInfo | null | undefined,
): { percent: number; isRise: boolean; isOfHourlyRate: boolean; date: string } | null {
  const [latest, before] = salaryInfo?.historicalSalaryInfo ?? [];
  if (!before || latest.currencyCode !== before.currencyCode) return null;
  const hasRisen = (rate: 'hourly' | 'annual') => latest.rates[rate] > before.rates[rate];
  return {
    percent: before.rates.hourly ? percentChange(before.rates.hourly, latest.rates.hourly) : 0,
    // Not from `percent`, which is 0 for a rise from 0.
    isRise: hasRisen('hourly'),
    // If the scheduled hours changed as well, the annual pay, which the history shows, may have gone the other way.
    isOfHourlyRate: hasRisen('hourly') !== hasRisen('annual'),
    date: latest.dateChanged,
  };
}
