import { dayAfter, localDay } from '@tovira/ui/formats/local-days';

const WEEKDAYS = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

/** 0 is Sunday. Monday if the name, such as "Sunday" or "Sun", is missing or unknown. */
function weekdayOf(name: string | null | undefined): number {
  const index = WEEKDAYS.findIndex(day => name?.trim().toLowerCase().startsWith(day));
  return index < 0 ? 1 : index;
}

export const ptaWeekFrom = (startDate: string) => ({ startDate, endDate: dayAfter(startDate, 6) });

/** The week of a day. It begins on the user's first weekday; on Monday while that is not known. */
export function ptaWeekOf(day?: string, firstDay?: string | null) {
  const daysBefore = (localDay(day).getDay() - weekdayOf(firstDay) + 7) % 7;
  return ptaWeekFrom(dayAfter(localDay(day), -daysBefore));
}
