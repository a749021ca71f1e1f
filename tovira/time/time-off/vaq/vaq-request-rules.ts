import { countDaysInRange, isoDay, type DateValue } from '@tovira/ui/formats/local-days';
import type { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { VaqAccrualUnit, VaqPartialDay, VaqPolicy, VaqTimeOffRequest } from './vaq-toa-api';

/** What follows from the policy and the days. The form adds the other fields. */
export function composeTimeOffRequest(
  personaId: string,
  policyId: string,
  inHours: boolean,
  startDate: DateValue,
  endDate: DateValue,
  type: VaqTimeOffRequest['type'] = 'DAYS',
  partial?: VaqPartialDay,
) {
  return {
    persona: { id: personaId, employee: null, componentCompany: null },
    policy: { id: policyId, name: '', accrualUnit: inHours ? 'HOURS' : 'DAYS', decimalPrecision: 2 },
    startDate: isoDay(startDate),
    endDate: isoDay(endDate),
    type,
    status: 'PENDINGAPPROVAL',
    partial,
  } satisfies Partial<VaqTimeOffRequest>;
}

/** An amount of time off as text: "7 h 30 m" or "2.5 days". May end with a space. */
export function accrualDurationFilter(
  value: number | null | undefined,
  unit: VaqAccrualUnit,
  translate: (key: string) => string,
  numbers: PlaNumberPipe,
): string {
  if (unit === 'DAYS') {
    const unit = numbers.isSingular(value)
      ? 'vaq.toa.page.timeOff.timeOffRequest.duration.day'
      : 'vaq.toa.page.timeOff.timeOffRequest.duration.days';
    return `${numbers.transform(roundDecimal(value ?? 0, 3))} ${translate(unit)}`;
  }
  if (!value) return '0 h';
  // 8:20 to 16:20 is a little less than 8 hours to a computer.
  const total = Math.round(value * 60);
  const hours = Math.floor(total / 60);
  const minutes = total - hours * 60;
  return (hours ? `${hours} h ` : '') + (minutes ? `${minutes} m` : '');
}

const hoursOf = (time: string) => Number(time.slice(0, 2)) + Number(time.slice(3, 5)) / 60;
/** From 10 pm to 2 am it is 4 hours. */
const hoursBetween = (start: string, end: string) => (hoursOf(end) - hoursOf(start) + 24) % 24;

/**
 * The duration in the policy's unit. For whole days it is an estimate, without weekends: only the server knows the
 * holidays.
 */
export function durationOf(
  { accrualUnit, config }: VaqPolicy,
  startDate: string,
  endDate: string,
  partial?: VaqPartialDay,
): number {
  const hoursPerDay = config?.hoursPerDay || 8;
  if (partial && 'increment' in partial) return partial.increment;
  if (partial && !(partial.startTime && partial.endTime)) return 0;
  const hours = partial
    ? hoursBetween(partial.startTime, partial.endTime)
    : countDaysInRange(startDate, endDate) * hoursPerDay;
  return accrualUnit === 'DAYS' ? hours / hoursPerDay : hours;
}
