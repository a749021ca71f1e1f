import {
  timeOfPunch,
  type VaqPunchRequest,
  type VaqTimeCode,
  type VaqTimeEdit,
  type VaqTimeEditBody,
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
export function valuesOfEdit({ customLmValues = [], numeric, ...entry }: VaqTimeEdit | VaqTimeEditBody) {
  return {
    ...entry,
    numeric: numeric === undefined ? undefined : numericOf(numeric, entry.timeCode),
    custom: Object.fromEntries(customLmValues.map(metric => [metric.laborMetric.code, metric])),
  };
}

export function editBodyOf({ custom, ...entry }: ReturnType<typeof valuesOfEdit>): VaqTimeEditBody {
  const customLmValues = Object.values(custom);
  return customLmValues.length ? { ...entry, customLmValues } : entry;
}

/** What the form of a punch changes. It drops the seconds. */
export const valuesOfPunch = ({ type, lmMap = null, ...punch }: VaqPunchRequest | VaqTimesheetPunch) => ({
  type,
  timestamp: new Date(Math.floor(Date.parse(timeOfPunch(punch)) / MINUTE) * MINUTE).toISOString(),
  lmMap: type === 'TRANSFER' ? lmMap : null,
});
