import type { PtmDayPart, PtmTimesheetSettings } from '@tovira/time/ptm';
import { sumOf } from '../ptm-timesheet-formats';

type Entry = Partial<PtmDayPart>;

export const overtimeOfEntry = (entry: Entry): number =>
  sumOf(...([0, 1, 2, 3, 4] as const).map(index => entry[`dayOvertime${index}`]));

export const hoursOfEntry = (entry: Entry): number => sumOf(entry.dayRegHours, overtimeOfEntry(entry));

/** The duration of an entry without times, if the server sends only how it is paid. */
export const enteredHoursOf = (entry: Entry): number | undefined =>
  entry.timeIn || entry.timeOut || entry.quantityGoods ? undefined : hoursOfEntry(entry) || undefined;

/** Whether the server has split the entered duration into regular hours and overtime. */
export const isSplitByServer = (entry: Entry): boolean =>
  !!overtimeOfEntry(entry) && !!entry.duration && Math.abs(entry.duration - hoursOfEntry(entry)) < 0.01;

/** Whether an entry is paid by its amount. Pay codes that the user can't enter aren't in the settings. */
export function isPaidByAmount(
  entry: Pick<PtmDayPart, 'payCodeId' | 'amount' | 'dayRegHours'>,
  settings?: PtmTimesheetSettings,
): boolean {
  const payCode = settings?.paycodes.find(({ id }) => id === entry.payCodeId);
  return payCode ? !payCode.isHours && !payCode.isCalculated : !!entry.amount && !entry.dayRegHours;
}
