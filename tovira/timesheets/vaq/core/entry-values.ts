import {
  timeOfPunch,
  type VaqEntryValues,
  type VaqPunchRequest,
  type VaqScheduledShift,
  type VaqTimeCode,
  type VaqTimeEdit,
  type VaqTimeEditBody,
  type VaqTimeEditType,
  type VaqTimesheetDay,
  type VaqTimesheetPunch,
} from '@tovira/time/vaq';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';

const MINUTE = 60_000;

/** The number of an entry as the server expects it: as text, if its time code has a fixed number of decimals. */
export const numericOf = (number: number | string, { decimalPlaces }: VaqTimeCode) =>
  decimalPlaces ? roundDecimal(Number(number), decimalPlaces).toFixed(decimalPlaces) : Number(number);

/** A new entry belongs to the day's first part. */
export const partIndexOf = ({ parts }: VaqTimesheetDay, edit?: VaqTimeEdit) =>
  Math.max(
    0,
    parts.findIndex(({ edits }) => edits?.some(({ id }) => id === edit?.id)),
  );

/** What the form of an entry changes, with the custom labor metrics by their codes. */
export function valuesOfEdit({
  customLmValues = [],
  duration,
  startTime,
  endTime,
  currency,
  numeric,
  ...entry
}: VaqTimeEdit | VaqTimeEditBody) {
  // The server may add what follows from it, such as the duration.
  const entered: Record<VaqTimeEditType, Pick<VaqTimeEditBody, keyof VaqEntryValues>> = {
    DURATION_EDIT: { duration },
    HOURLY_TIME_EDIT: { startTime, endTime },
    CURRENCY_EDIT: { currency },
    NUMERIC_EDIT: { numeric: numeric === undefined ? undefined : numericOf(numeric, entry.timeCode) },
  };
  return {
    ...entry,
    ...entered[entry.timeEditType],
    custom: Object.fromEntries(customLmValues.map(metric => [metric.laborMetric.code, metric])),
  };
}

export function editBodyOf({ custom, ...entry }: ReturnType<typeof valuesOfEdit>): VaqTimeEditBody {
  const customLmValues = Object.values(custom);
  return customLmValues.length ? { ...entry, customLmValues } : entry;
}

/** The forms drop the seconds. */
const minuteOf = (instant: string) => new Date(Math.floor(Date.parse(instant) / MINUTE) * MINUTE).toISOString();

/** The day's scheduled shift, if there is one. */
export function scheduledShiftOf({ parts: [part] }: VaqTimesheetDay): Partial<VaqScheduledShift> {
  const { scheduleStartTime: start, scheduleEndTime: end } = part ?? {};
  return start && end ? { startTime: minuteOf(start), endTime: minuteOf(end) } : {};
}

/** What the form of a punch changes. */
export const valuesOfPunch = ({ type, lmMap = null, ...punch }: VaqPunchRequest | VaqTimesheetPunch) => ({
  type,
  timestamp: minuteOf(timeOfPunch(punch)),
  lmMap: type === 'TRANSFER' ? lmMap : null,
});
