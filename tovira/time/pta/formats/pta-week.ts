import { addDays, isoDay, localDay } from '@tovira/ui/formats/local-days';

const WEEKDAYS = ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'];

export const ptaWeekFrom = (startDate: string) => ({ startDate, endDate: isoDay(addDays(startDate, 6)) });

/** The week of a day. It begins on the user's first weekday; on Monday while that is not known. */
export function ptaWeekOf(day?: string, firstDay = 'Monday') {
  const daysBefore = (localDay(day).getDay() - WEEKDAYS.indexOf(firstDay) + 7) % 7;
  return ptaWeekFrom(isoDay(addDays(localDay(day), -daysBefore)));
}
