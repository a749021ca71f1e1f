import moment from 'moment';

/** Formats a date-time text in its own offset. `format` is a pattern of moment. @public */
export const formatWithOwnOffset = (dateTime: string, format: string): string =>
  moment.parseZone(dateTime).format(format);
