import { addDays, type Person, startOfWeek, weekday } from '@stand-ins/records';
import { timeOffOf } from '../time/time-off';
import { workingTimeOf } from '../time/working-time';

/**
 * From next week on, the person works on a different weekday than usual, except in weeks with time off on that day.
 * Otherwise everybody would work on the same days, and no shift could be swapped for one on another day.
 */
export function workOtherDay(person: Person, from: number, to: number): void {
  const nextWeek = addDays(startOfWeek(), 7);
  const days = to - from;
  for (const shift of workingTimeOf(person).shifts) {
    if (shift.day < nextWeek || weekday(shift.day) !== from || timeOffOf(person).firstClash([shift.day])) continue;
    shift.day = addDays(shift.day, days);
    for (const time of [shift.start, shift.end, shift.meal?.start, shift.meal?.end])
      time?.setDate(time.getDate() + days);
  }
}
