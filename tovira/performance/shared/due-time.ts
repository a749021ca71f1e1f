import { dayOfInstant, endOfDay } from '@tovira/ui/formats/local-days';

// Users choose a due day, but the gateway stores an instant.

/** Noon UTC, which falls on the same day for colleagues from Hawaii to Sydney. */
export const dueTimeOf = (day: string): string => `${day}T12:00:00.000Z`;

/** Nothing is overdue before the due day has ended on this device. */
export const endOfDueDay = (dueTime: string): string => endOfDay(dayOfInstant(dueTime));
