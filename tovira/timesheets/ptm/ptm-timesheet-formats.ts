import { PtmTimesheetStatus } from '@tovira/time';
import { roundDecimal, type StatusTone } from '@tovira/ui';

/** One figure of the totals. */
export interface TotalBucket {
  label: string;
  hours: number;
}

/** For a field. */
export const formatAmount = (amount: number | undefined): string => roundDecimal(amount ?? 0, 2).toFixed(2);

export const sumOf = (...hours: (number | undefined)[]): number =>
  hours.reduce<number>((sum, value) => sum + (value ?? 0), 0);

export const getHoursTranslationKey = (hours: number | undefined): string =>
  hours === 1 ? 'mobile.ptm.timesheets.oneHour' : 'mobile.ptm.timesheets.hours';

export const formatCurrencySymbol = (symbol: string | null | undefined): string => symbol?.trim() ?? '';

export const STATUS_LOOKS: Record<number, { label: string; tone: StatusTone } | undefined> = {
  [PtmTimesheetStatus.OPEN]: { label: 'mobile.ptm.timesheets.status.open', tone: 'neutral' },
  [PtmTimesheetStatus.SUBMITTED]: { label: 'mobile.ptm.timesheets.status.submitted', tone: 'info' },
  [PtmTimesheetStatus.APPROVED]: { label: 'mobile.ptm.timesheets.status.approved', tone: 'success' },
};
