import { supportedLanguages } from '@frame/language/supported-languages';
import { dateFormatter } from '@tovira/ui/formats/formatters';
import { dayAfter, localDay } from '@tovira/ui/formats/local-days';

const WEEKDAYS = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];

const isInAnyLanguage = (name: string, weekday: number) =>
  Object.keys(supportedLanguages).some(language => {
    // January 1, 2023 was a Sunday.
    const translated = dateFormatter(language, { weekday: 'long' }).format(new Date(2023, 0, weekday + 1));
    return translated.toLowerCase() === name;
  });

/** 0 is Sunday. Monday if the name, such as "Sunday", "Sun" or "dimanche", is missing or unknown. */
function weekdayOf(name: string | null | undefined): number {
  const day = name?.trim().toLowerCase();
  if (!day) return 1;
  const english = WEEKDAYS.findIndex(start => day.startsWith(start));
  const index = english < 0 ? WEEKDAYS.findIndex((_, weekday) => isInAnyLanguage(day, weekday)) : english;
  return index < 0 ? 1 : index;
}

export const ptaWeekFrom = (startDate: string) => ({ startDate, endDate: dayAfter(startDate, 6) });

/** The week of a day. It begins on the user's first weekday; on Monday while that is not known. */
export function ptaWeekOf(day?: string, firstDay?: string | null) {
  const daysBefore = (localDay(day).getDay() - weekdayOf(firstDay) + 7) % 7;
  return ptaWeekFrom(dayAfter(localDay(day), -daysBefore));
}
