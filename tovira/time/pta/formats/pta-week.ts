import { addDays, isoDay, localDay } from '@tovira/ui/formats/local-days';

const MONDAY = 1;
/** Those in which the server may name a weekday. */
const LANGUAGES = ['en', 'fr', 'es', 'pt', 'de', 'it', 'nl'];

/** 0 is Sunday. Monday if the name is missing or unknown. */
function weekdayOf(name: string | null | undefined): number {
  const wanted = name?.trim().toLowerCase();
  const days = LANGUAGES.flatMap(language => {
    const format = new Intl.DateTimeFormat(language, { weekday: 'long', timeZone: 'UTC' });
    // January 1, 2023 was a Sunday.
    return [0, 1, 2, 3, 4, 5, 6].map(day => ({ day, text: format.format(Date.UTC(2023, 0, 1 + day)).toLowerCase() }));
  });
  return days.find(({ text }) => text === wanted)?.day ?? MONDAY;
}

export const ptaWeekFrom = (startDate: string) => ({ startDate, endDate: isoDay(addDays(startDate, 6)) });

/** The week of a day. It begins on the user's first weekday; on Monday while that is not known. */
export function ptaWeekOf(day?: string, firstDay?: string | null) {
  const daysBefore = (localDay(day).getDay() - weekdayOf(firstDay) + 7) % 7;
  return ptaWeekFrom(isoDay(addDays(localDay(day), -daysBefore)));
}
