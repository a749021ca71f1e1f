import { addDays, isoDay } from '@tovira/ui/formats/local-days';

const hoursBetween = (from: string, to: string) => (Date.parse(`${to}Z`) - Date.parse(`${from}Z`)) / 3_600_000;

/**
 * The date of a time ("HH:mm") that was entered without one: the work day or, after the midnight of a night shift, the
 * day after it.
 *
 * @param known the local times ("2031-03-04T22:00…") that the work day has already. Those of the changed entry come
 *   first, because it keeps its date
 * @param isAtWork whether the employee is still clocked in, so that the shift may go on after midnight
 */
export function dateOfTime(time: string, workDay: string, known: readonly string[], isAtWork = false): string {
  const same = known.find(one => one.slice(11, 16) === time);
  if (same) return same.slice(0, 10);
  const times = known.map(one => one.slice(0, 16)).sort();
  if (!times.length || (!isAtWork && times.at(-1)!.slice(0, 10) <= workDay)) return workDay;
  const hoursAway = (day: string) =>
    Math.max(0, hoursBetween(`${day}T${time}`, times[0]), hoursBetween(times.at(-1)!, `${day}T${time}`));
  const nextDay = isoDay(addDays(workDay, 1));
  return hoursAway(nextDay) < hoursAway(workDay) ? nextDay : workDay;
}
