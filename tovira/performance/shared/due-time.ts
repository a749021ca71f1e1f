import { dayOfInstant, endOfDay } from '@tovira/ui/formats/local-days';

// Users choose a due day, but the gateway stores an instant.

/** 11:00 UTC, which falls on the same day from American Samoa to Fiji. If the day ends before that here, its end. */
export const dueTimeOf = (day: string): string => [`${day}T11:00:00.000Z`, endOfDay(day)].sort()[0];

/** Nothing is overdue before the due day has ended on this device. */
export const endOfDueDay = (dueTime: string): string => endOfDay(dayOfInstant(dueTime));
