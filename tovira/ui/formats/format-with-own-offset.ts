import moment from 'moment';

/**
 * Formats a date-time text in its own offset, for screens that show the local time where it was recorded. @param format
 * a pattern of moment
 */
export const formatWithOwnOffset = (dateTime: string, format: string): string =>
  moment.parseZone(dateTime).format(format);
