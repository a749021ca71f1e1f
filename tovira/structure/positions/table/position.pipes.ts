import { Pipe, inject, type PipeTransform } from '@angular/core';
import { PlaDatePipe, PlaNumberPipe } from '@tovira/ui';
import type { EffectivePeriod, PositionRecord } from '../../core';

const NAME_LIMIT = 40;
/** Periods end at midnight in UTC-05:00, wherever the user is. */
const COMPARISON_OFFSET = -5 * 60 * 60 * 1000;

/** The first incumbent with their FTE. If there is only one, also the initial of their job type. */
export function trancateIncubmentData(
  { incumbents, employeeCount }: Pick<Partial<PositionRecord>, 'incumbents' | 'employeeCount'>,
  limit: number,
  showsJobType: boolean,
  numbers: PlaNumberPipe,
): string {
  const first = incumbents?.at(0);
  if (!first?.incumbent) return '';
  const { incumbent, employeeFte, jobType } = first;
  const name = incumbent.length < limit ? incumbent : `${incumbent.slice(0, limit)} ...`;
  const mark = showsJobType && employeeCount === 1 && jobType ? `(${jobType[0]})` : '';
  return `${name} (${numbers.transform(employeeFte)}) ${mark}`;
}

@Pipe({ name: 'incumbentSummary' })
export class IncumbentSummaryPipe implements PipeTransform {
  private readonly numbers = inject(PlaNumberPipe);

  transform(row: Parameters<typeof trancateIncubmentData>[0], showsJobType: boolean): string {
    return trancateIncubmentData(row, NAME_LIMIT, showsJobType, this.numbers);
  }
}

/** The start of a period, and its end if it is in the past. */
@Pipe({ name: 'formatEffectiveDate' })
export class FormatEffectiveDatePipe implements PipeTransform {
  private readonly dates = inject(PlaDatePipe);

  transform({ start, end }: EffectivePeriod): string {
    const today = new Date(Date.now() + COMPARISON_OFFSET).toISOString().slice(0, 10);
    return (end && end < today ? [start, end] : [start]).map(day => this.dates.transform(day)).join(' - ');
  }
}
