import { Injectable } from '@angular/core';
import type { ScheduleRange, VaqDayRange } from '@tovira/time/vaq';
import { addDays, daysBetween, isoDay, localDay } from '@tovira/ui/formats/local-days';
import moment from 'moment-timezone';

export const todayAtNoon = (): number => new Date().setHours(12, 0, 0, 0);

export const calendarDatesOf = ({ from, to }: ScheduleRange): VaqDayRange => ({
  startDate: isoDay(from),
  endDate: isoDay(to),
});

export const datesFrom = (first: string | number, last: string | number): Date[] =>
  Array.from({ length: daysBetween(first, last) + 1 }, (_, index) => addDays(first, index));

/** 1 for Monday to 7 for Sunday. */
export const isoWeekdayOf = (date: string): number => localDay(date).getDay() || 7;

/** For a team whose time zone isn't known. */
export const deviceTimeZone = (): string => moment.tz.guess();

export const dayInZone = (time: number | string, zone: string): string => moment.tz(time, zone).format('YYYY-MM-DD');

/**
 * Noon in the given zone on the date that the device shows. In a distant time zone, the instant itself may be on
 * another date.
 */
export const sameDayInZone = (time: number, zone: string): number => moment.tz(`${isoDay(time)}T12:00`, zone).valueOf();

export const minutesOf = ({ startTime, endTime }: { startTime: string; endTime: string }): number =>
  Math.trunc((Date.parse(endTime) - Date.parse(startTime)) / 60_000);

/** Users can't request changes to a shift that has begun. */
export const hasBegun = ({ startTime }: { startTime: string }): boolean => Date.parse(startTime) <= Date.now();

@Injectable({ providedIn: 'root' })
export class VaqScheduleDateHelper {
  /** The week that begins on this ISO weekday and contains the reference, at the reference's time of day. */
  getWeekRange(startDay: number, reference: number = Date.now()): { start: number; end: number } {
    const start = moment(reference).isoWeekday(startDay);
    if (start.isAfter(reference)) start.subtract(7, 'days');
    return { start: start.valueOf(), end: start.clone().add(6, 'days').valueOf() };
  }
}
