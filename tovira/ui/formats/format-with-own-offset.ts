import moment from 'moment';

/**
 * Formats a date-time text in its own offset, so that it shows the local time where it was recorded. @param format a
 * pattern of moment
 */
export const formatWithOwnOffset = (dateTime: string, format: string): string =>
  moment.parseZone(dateTime).format(format);
