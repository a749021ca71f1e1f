import moment from 'moment';

/** A date-time text as the clock showed it where it was written. @param format a pattern of moment */
export const formatWithOwnOffset = (dateTime: string, format: string): string =>
  moment.parseZone(dateTime).format(format);
