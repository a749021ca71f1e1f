import { Injectable } from '@angular/core';
import type { ScheduleRange, VaqDayRange } from '@tovira/time/vaq';
import { addDays, daysBetween, isoDay, localDay } from '@tovira/ui/formats/local-days';
import moment from 'moment-timezone';

export const ONE_WEEK = 7 * 24 * 60 * 60 * 1000;

/** Weeks are stepped by 24-hour days. From noon, a change of the clocks cannot push them into another day. */
export const todayAtNoon = (): number => new Date().setHours(12, 0, 0, 0);

export const calendarDatesOf = ({ from, to }: ScheduleRange): VaqDayRange => ({
  startDate: isoDay(from),
  endDate: isoDay(to),
});

export const datesFrom = (first: string | number, last: string | number): Date[] =>
  Array.from({ length: daysBetween(first, last) + 1 }, (_, index) => addDays(first, index));

/** 1 for Monday to 7 for Sunday. */
export const isoWeekdayOf = (date: string): number => localDay(date).getDay() || 7;

export const dayInZone = (time: number | string, zone: string): string => moment.tz(time, zone).format('YYYY-MM-DD');

/** Noon in the zone of the day that the device's calendar shows: far from the team, the instant itself is another day. */
export const sameDayInZone = (time: number, zone: string): number => moment.tz(`${isoDay(time)}T12:00`, zone).valueOf();

export const minutesOf = ({ startTime, endTime }: { startTime: string; endTime: string }): number =>
  Math.trunc((Date.parse(endTime) - Date.parse(startTime)) / 60_000);

/** What has begun is worked by whoever it is assigned to. */
export const hasBegun = ({ startTime }: { startTime: string }): boolean => Date.parse(startTime) <= Date.now();

@Injectable({ providedIn: 'root' })
export class VaqScheduleDateHelper {
  /** The week that begins on that ISO weekday and holds the reference, at the reference's time of day. */
  getWeekRange(startDay: number, reference: number = Date.now()): { start: number; end: number } {
    const start = moment(reference).isoWeekday(startDay);
    if (start.isAfter(reference)) start.subtract(7, 'days');
    return { start: start.valueOf(), end: start.clone().add(6, 'days').valueOf() };
  }
}
