/*
 * Lists the notes of a timesheet day and the places where a new one can go. Both lists run through
 * the day itself, its entries and its punches in that order, and read only the first of the day's
 * parts. They share the helpers below, so a note and a target describe an entry with the same
 * fields, which the texts service later turns into words.
 */
import type { VaqEntryValues, VaqTimeEdit, VaqTimesheetDay, VaqTimesheetNote } from '@tovira/time/vaq';

/** What a note belongs to. */
export interface VaqNotePart extends VaqEntryValues {
  timeCode?: string;
  currencyFormat?: string;
  numericUnit?: string;
  punchType?: string;
  time?: string;
}

export interface VaqTimesheetNoteItem {
  note: VaqTimesheetNote;
  detail: { part: VaqNotePart };
}

/** What a new note can be attached to. Without an id, it is attached to the day. */
export interface VaqTimesheetNoteTarget extends VaqNotePart {
  date: string;
  timesheetEditUuid?: string;
  punchUuid?: string;
}

export const DAY_PART: VaqNotePart = { timeCode: 'Day' };

/**
 * Keeps only the fields that identify the entry, and nothing without a time code. With a duration
 * of 90 and both times, the result has the times and the code but not the 90. The flag decides
 * whether a bare duration counts.
 */
function partOf(edit: VaqTimeEdit, namesDuration: boolean): VaqNotePart {
  if (!edit.timeCode) return {};
  const { duration, startTime, endTime, currency, numeric } = edit;
  const { code: timeCode, currencyFormat, numericUnit } = edit.timeCode;
  return {
    ...(duration && startTime && endTime ? { startTime, endTime, timeCode } : {}),
    ...(duration && !startTime && !endTime && namesDuration ? { duration, timeCode } : {}),
    ...(currency ? { currency, currencyFormat, timeCode } : {}),
    ...(numeric ? { numeric, numericUnit, timeCode } : {}),
  };
}

const editsOf = (day: VaqTimesheetDay) => day.parts?.at(0)?.edits ?? [];
const punchesOf = (day: VaqTimesheetDay) => (day.type === 'TIME_CLOCK' && day.parts?.at(0)?.punches) || [];
const itemsOf = (notes: VaqTimesheetNote[] | undefined, part: VaqNotePart) =>
  (notes ?? []).map(note => ({ note, detail: { part } }));

/** The notes on a day, then those on its entries, then those on its punches. */
export function getDayNoteItems(day?: VaqTimesheetDay | null): VaqTimesheetNoteItem[] {
  // A day without its own list yields nothing, even if its entries have notes, so readTimesheet
  // fills in an empty list first.
  if (!day?.notes) return [];
  return [
    ...itemsOf(day.notes, DAY_PART),
    ...editsOf(day).flatMap(edit => itemsOf(edit.notes, partOf(edit, !edit.currency && !edit.numeric))),
    ...punchesOf(day).flatMap(({ notes, type, time }) => itemsOf(notes, { punchType: type, time })),
  ];
}

/**
 * Entries without any value are left out, for example one whose duration is 0 and that has no
 * times. Punches are not filtered.
 */
export function getDayNoteTargets(day?: VaqTimesheetDay | null): VaqTimesheetNoteTarget[] {
  if (!day) return [];
  const { date } = day;
  return [
    { date },
    ...editsOf(day)
      .filter(edit => edit.duration || edit.startTime || edit.endTime || edit.numeric || edit.currency)
      .map(edit => ({ date, timesheetEditUuid: edit.id, ...partOf(edit, true) })),
    ...punchesOf(day).map(({ id, type, time }) => ({ date, punchUuid: id, punchType: type, time })),
  ];
}
